#pragma once

// Vampires who spy in friends' clubs: the player's own, and those of others in the player's club.
//
// A grown vampire can be sent into the friend's club that is shown. It walks about there until it is called
// back with what it has taken. What others have taken from the player leaves a marker on the own club's
// floor; a tap on it opens the report.
//
// One request runs at a time, and its answer belongs to the club that was shown when it was sent. An answer
// that was lost is made up for by what the club's next state tells.

#include <vector>

#include "actors/Actor.h"
#include "features/friends/visit.schema.h"
#include "features/vampires/UISpyVampireInfo.h"
#include "features/vampires/spies.schema.h"
#include "shell/Act.h"

namespace velora {

class SpyVampireMgr {
 public:
  using Own = cspkg::CSSpyVampire;
  using Others = cspkg::CSSpyVampireOthers;
  using Loss = cspkg::CSSpyVampireLoseMoneyInfoItem;

  SpyVampireMgr();
  /// How the player's five stand, who was caught, and what the club has lost. Comes with each poll.
  void onGetMySpyVampireInfo(const cspkg::CSSpyVampireStatus& status);

  // --- sending spies out ---

  /// One of each kind, in order; empty until the first state has come.
  const std::vector<Own>& getMyVampireInfo() const { return myVampireInfo_; }
  bool havePlacedVampire(std::uint32_t friendUin) const;
  /// Who spies in the club that is shown, by who sent them. None for nobody.
  const Others* getFriendVampireInfo(std::uint32_t setter) const;

  /// Sends one of the player's five there.
  void sendCallVampire(std::uint32_t spyID);
  void sendRecyleVampire(std::uint32_t spyID);
  /// Tells the owner of a friend's club of somebody's spy.
  void sendReportVampire(std::uint32_t setter);
  /// Takes one who is in the own club into custody.
  void sendForfeitVampire(std::uint32_t setter);

  // --- losses ---

  /// Opens the report of what has been lost.
  void showSpyMessage();

  // --- who walks about ---

  /// Puts a vampire into the club that is shown, with a bubble. Whom somebody has sent walks about; that of
  /// the tutorial, of whom the server knows nothing, waits at the entrance.
  void addSpy(std::uint32_t vampire, std::uint32_t setter = 0);
  void removeSpy();
  const Ref<UISpyVampireInfo>& bubble() const { return bubble_; }

 private:
  using Cmd = cspkg::CSSpyVampireCmd;
  using Club = cspkg::CSFriendListOneFriendDetailInfo;
  template <class Request, class Answer>
  void send(Request Cmd::*request, typename Request::Value value, Answer Cmd::*answer,
            Deed<typename Answer::Value> deed);
  /// Takes somebody's spy out of the club that is shown. `tell` gets what that has brought.
  template <class Request, class Answer>
  void driveOut(std::uint32_t setter, Request Cmd::*request, typename Request::Value value,
                Answer Cmd::*answer, const char* const (&whyNot)[5],
                std::function<void(const typename Answer::Value&)> tell);
  Obstacle mayCallVampire(std::uint32_t spyID) const;

  void enterFriendHome(const Club& club);
  void updateFriendHome(const Club& club);
  void enterMyHome();
  void dropMarker();

  void forget(std::uint32_t setter);
  void tellCaught(const cspkg::CSSpyVampireKilledInfo& caught);

  std::vector<Own> myVampireInfo_;
  std::vector<Others> spies_;  // in the club that is shown
  std::vector<Loss> losses_;   // that no report has told of
  bool hasMarker_ = false;
  Busy busy_;
  int doubted_ =
      0;  // states of the club still to be looked at, since a request failed or its answer was lost
  WeakRef<Actor> spy_;
  Ref<UISpyVampireInfo> bubble_;
  Scope scope_;
};

}  // namespace velora
