#pragma once

// Keeps the list of friends (IFriendList.h) as the server tells it, in two lists: a public one, which begins
// with the king, and a private one.
//
// Both are asked for together, and the list is made anew when both have been answered; what one of them did
// not bring stays as it was. Names that the lists leave out are asked for in tens.
//
// For screens that show friends, `changed` tells when there are new entries, or an entry has a name or is out
// of work. The player's own comfort moves the own entry without a word, so that cards don't change places
// under the finger: a screen finds it there when it comes up again.

#include <deque>
#include <map>
#include <optional>

#include "app/GameServer.h"
#include "base/Signal.h"
#include "features/friends/IFriendList.h"
#include "features/friends/friends.schema.h"

namespace velora {

class BuddyInfoCtrl : public IFriendList {
 public:
  static constexpr std::int64_t kRefreshTime = 30 * 60 * 1000;
  static constexpr std::int64_t kFindAgain = 5000;  // ms, while there are no friends
  static constexpr int DETAIL_NUM_PER_TIME = 10;

  BuddyInfoCtrl();

  /// Asks for both lists, now and every half hour.
  void sendGetAllInfo() override;
  /// Asks again soon, as half an hour would be long without friends.
  void findAgain();

  const std::vector<Ref<BuddyInfo>>& getBuddiesInfo() const override { return vecBuddiesInfo_; }
  Ref<BuddyInfo> getBuddyInfo(std::uint32_t uinKX) const override;
  Ref<BuddyInfo> getMyInfo() const override;
  bool isKingFriend() const override { return isKingFriend_; }
  bool canSetSpyInKing(std::uint32_t uin) const override {
    return isKingFriend_ || !king_ || king_->uinKX != uin;
  }
  Detail detailOf(std::uint32_t uin) const override;
  void askDetails(const std::vector<std::uint32_t>& uins) override;

  // Looking for friends by their names. Nothing in the game does so yet.

  /// Those that were found, or all friends while nobody looks for any.
  const std::vector<Ref<BuddyInfo>>& getSearchBuddiesInfo() const {
    return search_ ? search_->found : vecBuddiesInfo_;
  }
  /// False when that is what was looked for last.
  bool searchFriends(const std::string& text);
  void resetFriends();
  /// Takes somebody off the list until it comes again. Ends a search.
  void delBuddyInfo(std::uint32_t uin);

  Signal<> changed;
  /// All entries are new ones.
  Signal<> renewed;

 private:
  enum Which { Public, Private };
  struct Held {
    std::optional<cspkg::CSFriendListBriefInfo> list;
    bool arrived = false;  // since the entries were made the last time
  };

  struct Search {
    std::string text;
    std::vector<Ref<BuddyInfo>> found;
  };

  void load();
  void sendGetList(Which which, std::uint32_t how);
  void onGetList(Which which, const cspkg::CSFriendListBriefInfo* list, ServerReply::End end);
  void merge();
  void sortByComfort();
  void number();
  void sendGetDetails();
  void onGetDetails(const std::vector<std::uint32_t>& asked,
                    const cspkg::CSFriendListMoreDetailInfo* details);
  void onSecond();
  void onComfort();

  std::uint32_t userid_ = 0;  // whose friends they are
  Held held_[2];
  std::vector<Ref<BuddyInfo>> vecBuddiesInfo_;
  Ref<BuddyInfo> king_;
  bool isKingFriend_ = false;
  std::optional<Search> search_;
  std::deque<std::uint32_t> nameless_;
  bool asking_ = false;
  std::map<std::uint32_t, Detail> details_;
  Subscription refresh_, again_;
  Scope scope_;
};

}  // namespace velora
