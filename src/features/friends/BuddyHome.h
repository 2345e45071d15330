#pragma once

// Takes the player to a friend's club and home again.
//
// There is one map, so the friend's club replaces the own one, which is kept as it stands and put back in the
// end. While the friend's club is still on its way, the one that the player leaves stays on the screen, under
// the display of a friend's club, whose button leads home at any time. A journey that fails ends where it
// began.
//
// A visit brings a gift, once a day from each friend (VisitGifts.h). It counts also when the answer comes
// after the player has given up.

#include <deque>

#include "app/GameServer.h"
#include "app/InterfaceMgr.h"
#include "base/Signal.h"
#include "features/friends/IVisits.h"
#include "features/friends/visit.schema.h"
#include "features/hud/IHuds.h"

namespace velora {

class BuddyHome : public IGameBuddy, public IVisits {
 public:
  static constexpr int kPatience = 15'000;  // ms, for the answer
  static constexpr int kAskAgain = 60'000;  // ms, how the club is now
  static constexpr int kFurnishing = 300;   // ms, in which kPiecesAtOnce come in
  static constexpr int kPiecesAtOnce = 6;

  enum State { STATE_AT_HOME, STATE_GO_BUDDY, STATE_AT_BUDDY };

  bool isAtHome() const override { return state_ == STATE_AT_HOME; }
  /// Another club is shown, or the player has set out for one or given that up.
  Signal<> moved;
  /// Also from a journey that has not ended yet. False when the player is there.
  bool enterOwnHome();

  std::uint32_t clubUinKX() const override;
  bool enterBuddyHome(std::uint32_t uin, const std::string& portrait) override;
  void returnHome() override;
  void closeFriendBar() override;
  FriendClub friendClub() const override { return club_; }
  bool canEnterPartyFromBuddy() const override;
  void setAtHome() override;
  ClubContent ownClub() const override;

 private:
  using Detail = cspkg::CSFriendListOneFriendDetailInfo;
  using End = ServerReply::End;
  struct Journey {
    std::uint32_t uin = 0;
    std::string portrait;
    bool opensBoard = false;
    int number = 0;
  };

  void onReply(const Journey& journey, const Detail* club, End end);
  void fail(const std::string& why);
  /// Ends the journey that is under way, without a word.
  void stay();
  void go(State state);
  VisitPrizeInfo takeGift(const Detail& club);
  /// Takes the gift in the club that is shown, and tells what it is.
  void receiveGift(const Detail& club);

  void arrive(const Journey& journey, const Detail& club);
  void layOut(const cspkg::CSClubDecorationList& pieces);
  static void put(const cspkg::CSClubDecorationItem& item);
  void furnish();
  void sendOwnAvatar() const;
  void askAgain();
  void leaveClub();
  void showOwnClub();

  State state_ = STATE_AT_HOME, oldState_ = STATE_AT_HOME;
  Journey journey_;  // the last one
  FriendClub club_;
  std::uint32_t visited_ = 0;  // whose club counted as visited last
  ClubContent own_;            // while another one is shown
  std::deque<cspkg::CSClubDecorationItem> coming_;
  Subscription patience_, furnishing_;
  Scope there_;  // what goes on for as long as this friend's club is shown
  Scope scope_;
};

}  // namespace velora
