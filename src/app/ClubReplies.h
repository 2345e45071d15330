#pragma once

// What the server tells of the player's club, and who takes which part of it.
//
//   const Hears told(&cspkg::CSClubRsp::message, &MsgGiftMgr::onGetMsg);
//   const Hears minute(&cspkg::CSOnTimerRsp::wineCabinet, &ClubWine::onGetServerTimerInfo);
//
// Such a line beside a manager is all that it takes: no list names who hears what. GameUser has taken time,
// numbers and bag before anybody else hears of a reply, and at sign-in the room stands. Within a phase there
// is no order, so what other features know may still be out of date. Who needs it to be right waits for
// Phase::Entered, or asks when it shows something.

#include "app/JoinsGame.h"
#include "base/Signal.h"

namespace cspkg {
struct CSClubRsp;
struct CSOnTimerRsp;
}  // namespace cspkg

namespace velora {

struct ClubReplies {
  Signal<const cspkg::CSClubRsp&> owned, entered;
  Signal<const cspkg::CSOnTimerRsp&> minute, news;
  Scope scope;
};

template <class Reply>
using PhaseOf = Signal<const Reply&> ClubReplies::*;

namespace Phase {
/// All that the player has: at sign-in, and whenever it is read anew because an answer was lost.
inline constexpr PhaseOf<cspkg::CSClubRsp> Owned = &ClubReplies::owned;
/// Once after signing in, when the club can be seen.
inline constexpr PhaseOf<cspkg::CSClubRsp> Entered = &ClubReplies::entered;
/// How things stand, each minute. Not while furniture is being moved.
inline constexpr PhaseOf<cspkg::CSOnTimerRsp> Minute = &ClubReplies::minute;
/// Each minute, whatever the player does: what the server tells only once.
inline constexpr PhaseOf<cspkg::CSOnTimerRsp> News = &ClubReplies::news;
}  // namespace Phase

template <class Reply>
inline constexpr PhaseOf<Reply> kUsualPhase = nullptr;
template <>
inline constexpr PhaseOf<cspkg::CSClubRsp> kUsualPhase<cspkg::CSClubRsp> = Phase::Owned;
template <>
inline constexpr PhaseOf<cspkg::CSOnTimerRsp> kUsualPhase<cspkg::CSOnTimerRsp> = Phase::Minute;

struct Hears {
  /// One part of a reply.
  template <class Reply, class Part, class Manager, class Taken>
  Hears(Part Reply::*part, void (Manager::*take)(Taken), PhaseOf<Reply> phase = kUsualPhase<Reply>) {
    join(phase, [part, take](const Reply& reply) { (rt::the<Manager>().*take)(reply.*part); });
  }
  /// Several parts at once.
  template <class Reply, class Manager>
  explicit Hears(void (Manager::*take)(const Reply&), PhaseOf<Reply> phase = kUsualPhase<Reply>) {
    join(phase, [take](const Reply& reply) { (rt::the<Manager>().*take)(reply); });
  }
  /// Nothing of it: only that it has come.
  template <class Reply, class Manager>
  Hears(void (Manager::*begin)(), PhaseOf<Reply> phase) {
    join(phase, [begin](const Reply&) { (rt::the<Manager>().*begin)(); });
  }

 private:
  template <class Reply, class Take>
  static void join(PhaseOf<Reply> phase, Take take) {
    featureStarts().push_back([phase, take](Registration&) {
      ClubReplies& replies = rt::the<ClubReplies>();
      (replies.*phase).listen(replies.scope, take);
    });
  }
};

}  // namespace velora
