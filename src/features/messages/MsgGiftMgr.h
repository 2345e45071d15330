#pragma once

// The player's messages: news of friends, gifts and what friends ask for, gift packages, answers on boards.
//
// Screens show its lists and call it for whatever is tapped. `answered` tells what became of a message, and
// MOBILE_UPDATE_MSGCOUNT that the lists have changed. A message has one request at a time; isWaiting() says
// so. One that the server refuses stays as it is. After a lost answer messages and balances are read anew.

#include <map>
#include <set>
#include <vector>

#include "app/InterfaceMgr.h"
#include "base/Signal.h"
#include "features/messages/IMsgGift.h"
#include "features/messages/messages.schema.h"
#include "shell/Act.h"

namespace cspkg {
struct CSResPackage;
}

namespace velora {

/// A friend in the gift picker.
struct GiftFriendInfo {
  std::uint32_t uinKX = 0;
  int level = 0;
  std::string name, urlPortrait;
  bool selected = false;
};

class MsgGiftMgr : public IMsgGift {
 public:
  using Messages = std::vector<cspkg::CSMessage>;

  // --- what there is ---

  /// Newest first.
  const Messages& friendsMsg() const { return friends_; }
  const Messages& giftBagMsg() const { return packages_; }
  /// Those that the player can't answer stand at the end.
  Messages giftsMsg() const;
  const Messages& msgBoardMsg() const { return notices_; }
  /// Those on boards are not counted: no button leads to them.
  int getMsgNum() const override;

  enum Outcome {
    Open,     // the message stands as it is, or is a gift that can be returned now
    Done,     // it has been answered
    Ignored,  // it has been taken away
  };
  Signal<const cspkg::CSMessage&, Outcome> answered;
  bool isWaiting(const cspkg::CSMessage& message) const {
    const auto found = waiting_.find(keyOf(message));
    return found != waiting_.end() && found->second;
  }

  // --- answering ---

  /// Takes what the message brings.
  void sendFetchMsg(const cspkg::CSMessage& message);
  /// Gives the friend what they gave, or what they ask for.
  void sendReturnMsg(const cspkg::CSMessage& gift);
  void sendHelpMsg(const cspkg::CSMessage& wish);
  void sendDelMsg(const cspkg::CSMessage& message);
  /// Takes all news, gifts and packages and helps everybody, and shows what came of it.
  void sendFetchAll();
  bool isFetchingAll() const { return bool(fetchingAll_); }
  /// Dismisses the notice of a board by its place, or all with kAllNotices.
  static constexpr std::uint32_t kAllNotices = 51;
  void delMsg(std::uint32_t index);

  // --- giving ---

  static constexpr int kMostADay = 50, kMostAtOnce = 10;
  /// How many friends can still be given something today, or asked for something.
  int leftToGive() const { return kMostADay - static_cast<int>(today().given.size()); }
  int leftToAsk() const { return kMostADay - static_cast<int>(today().asked.size()); }
  /// Whether this friend can be given this.
  Obstacle mayGive(std::uint32_t uin, std::uint32_t item) const;
  /// Whether the player has come far enough for this gift.
  static Obstacle mayChoose(const cspkg::CSResPackage& gift);
  std::vector<GiftFriendInfo> getSendFriends() const { return friendsWithout(today().given); }
  std::vector<GiftFriendInfo> getWantFriends() const { return friendsWithout(today().asked); }
  /// Gives a gift to some friends, or asks them for it. False, and the player knows why, when nothing was
  /// sent. `sent` tells whether the server took it.
  bool sendNewSendMsg(const std::vector<std::uint32_t>& friends, const cspkg::CSResPackage& gift);
  bool sendNewWantMsg(const std::vector<std::uint32_t>& friends, const cspkg::CSResPackage& gift);
  Signal<bool> sent;

  // --- what others ask ---

  void onGetMsg(const cspkg::CSMessageInfo& info);
  void sendGetAllMsg() override;
  /// Opens the older window where gifts are given, with this one chosen to ask for.
  void showGiftUI(const cspkg::CSResPackage* gift = nullptr);

 private:
  using Cmd = cspkg::CSMessageCmd;
  using Key = std::pair<std::uint32_t, std::uint32_t>;
  static Key keyOf(const cspkg::CSMessage& message) { return {message.msgType, message.msgId}; }
  static cspkg::CSMessageID idOf(const cspkg::CSMessage& message) {
    return {.msgType = message.msgType, .msgId = message.msgId};
  }

  /// Whom the player has given something on one day, and whom asked. The newest first.
  struct Day {
    std::vector<std::uint32_t> given, asked;
  };
  const Day& today() const;

  template <class Request, class Answer>
  void answer(const cspkg::CSMessage& message, Request Cmd::*request,
              std::type_identity_t<typename Request::Value> value, Answer Cmd::*member,
              std::type_identity_t<std::function<void(const typename Answer::Value&)>> take);
  void onGetPackage(const cspkg::CSMessage& message, const cspkg::CSMessageGiftPackage& package);
  void giveBack(const cspkg::CSMessage& message, bool help);  // asks before it takes gold
  void give(const cspkg::CSMessage& message, bool help);
  bool sendNew(std::uint32_t type, const std::vector<std::uint32_t>& friends,
               const cspkg::CSResPackage& gift);
  void onFetched(const cspkg::CSMessage& message);
  void onAllFetched(const cspkg::CSGetAllRsp& got);

  /// Reads the list of friends anew for who has written since it came, once for each.
  void lookForSenders();
  /// Whether it still stands as it is.
  bool isThere(const cspkg::CSMessage& message) const;
  void end(const cspkg::CSMessage& message, Outcome outcome);
  void changed();
  std::vector<GiftFriendInfo> friendsWithout(const std::vector<std::uint32_t>& done) const;
  void openGiftUI();

  Messages friends_, gifts_, packages_, notices_;
  std::set<std::uint32_t> sought_;  // who wrote and was no friend yet
  bool known_ = false;              // the server has told its messages
  mutable Day day_;
  mutable std::int64_t dayTime_ = 0;  // server time within that day, in ms
  std::int64_t readAt_ = 0;           // server time of the lists

  std::map<Key, Busy> waiting_;
  Busy fetchingAll_, dismissing_, giving_, wanting_;
  bool reading_ = false;
  int changes_ = 0;  // made by answers: lists that were asked for before are out of date
  std::uint32_t wantedGift_ = 0;
  bool showGiftUI_ = false;  // once the lists have been read
  Scope scope_;
};

}  // namespace velora
