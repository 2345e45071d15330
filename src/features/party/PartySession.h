#pragma once

// Takes the player into party rooms, from one to another, and home again.
//
// The session is always in one of five states:
//
//   Outside     in the own club or a friend's. A party may be asked for meanwhile.
//   Connecting  on the way to a room. From outside, what was shown is still shown; from another room, nothing.
//   Inside      the map shows the room. The server hears of the player every five seconds.
//   Leaving     home, as soon as the server has let the player go, or after a moment.
//   Changing    the same, for another room.
//
// From the wish for a party until the player is there, or has given it up, a window says that they are on the
// way. What is asked on it ends with it, so that a late answer takes nobody anywhere.
//
// The own club is kept when the player comes from outside, and put back when the way leads home. Whatever
// ends a stay or a journey ends in goHome(), which says why: a refusal, a server that is full or silent, a
// lost connection, a host who throws the player out.

#include <optional>

#include "club/ClubContent.h"
#include "features/party/IPartyManager.h"
#include "features/party/IPartyTcp.h"
#include "features/party/PartyInput.h"
#include "features/party/PartyScene.h"
#include "shell/Obstacle.h"
#include "ui/trelis/Screens.h"

namespace velora {

class PartySession : public IPartyState, public IPartyManager {
 public:
  static constexpr int HEART_TIME = 5000;      // ms
  static constexpr int kPatience = 15'000;     // ms, for the way into a room
  static constexpr int kLeavePatience = 3000;  // ms, for the way out of one

  enum State { Outside, Connecting, Inside, Leaving, Changing };

  PartySession();

  State state() const { return state_; }
  PartyScene& scene() { return scene_; }

  // --- IPartyManager ---
  void enterParty(const PartyTarget& target) override;
  Scope* beginJoin() override;
  void endJoin(const std::string& why) override;
  void tryCreateParty() override;
  void createParty(const PartyWish& wish) override;
  void exitParty() override;
  bool isEnteringParty() const override { return window_ != nullptr; }

  const rtppkg::CSRoomInfo& room() const override { return room_; }
  bool isPartyOwner() const override;
  void setHotValue(std::uint32_t now, std::uint32_t total) override;
  void setGreat(std::uint32_t praise);
  void onDrinkActive(const rtppkg::CSPlayerDrinkActiveRsp& paid) override;
  void onDrinkPassive(const rtppkg::CSPlayerDrinkPassiveRsp& treat) override;
  const std::vector<rtppkg::CSPlayer>& getPlayerInfo() const override { return scene_.players(); }
  Ref<Actor> findActor(std::uint32_t uin) const override { return scene_.find(uin); }
  Ref<Actor> getSelfActor() const override { return scene_.self(); }
  void lookAt(const Actor& who) const override { PartyScene::lookAt(who); }
  Ref<Actor> getRingActor() const override;

  /// Asks the host whether to throw somebody out. `name` is marked up.
  void sendKickBuddy(std::uint32_t uin, const std::string& name);
  /// Shows those bars around the room that are not there.
  static void showBars();

  /// Seconds until the party's hour is over; none for an official room, which has no end.
  std::optional<int> getPartyTimeLeft() const;
  /// Asks the server to end a room whose hour is over, at most every five seconds.
  void sendDestroyParty();

  // --- IPartyState ---
  bool isInParty() const override { return isInParty_; }

 private:
  /// Of a journey: to which server, and what is asked for there.
  struct Journey {
    Servers::Address server;
    std::function<void()> errand;
    bool isOwn = false;  // to a party that the player gives, which may go by the connection that there is
  };

  /// To a party, from where the player is now.
  Obstacle maySetOut() const;
  void showWay();
  void endWay();
  /// The player wants to stay where they are; who has left a room already goes home.
  void giveUp();
  void travel(Journey journey);
  void setOut();
  void leave(State state);
  void onLeft(int how);
  void onEnded(LinkEnd how);
  void onError(const rtppkg::CSErrorPkg& error);
  void onRoom(const rtppkg::CSRoomData& data);
  void onRoomDestroy(const rtppkg::CSRoomDestroyRsp& result);
  void leaveRoom();
  /// Ends whatever is under way. The own club is shown again, complete.
  void goHome(const std::string& why);
  void restoreClub();

  State state_ = Outside;
  Ref<trelis::Dialog> window_;  // while the player is on the way
  bool isInParty_ = false;
  Journey journey_;  // the last one
  rtppkg::CSRoomInfo room_;
  std::int64_t entered_ = 0;        // ms of the game's time
  std::optional<ClubContent> own_;  // while it isn't shown
  std::int64_t destroyAsked_ = 0;   // ms, likewise
  PartyScene scene_;
  PartyInput input_;
  Subscription heart_, patience_;
  Subscription creating_;  // until the server says whether the player may give a party
  Scope way_, question_, scope_;
};

}  // namespace velora
