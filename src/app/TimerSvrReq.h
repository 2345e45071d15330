#pragma once

// The game's clock: an event every second, on which all countdowns run, and with the first and then every
// sixtieth of them a question to the server how the club stands. Its answer replaces money, gold, level,
// stamina and the rest, and everybody hears of it (ClubReplies.h). One that crossed a change of what the player
// owns takes nothing back: it is asked for again.

#include "base/Scope.h"

namespace cspkg {
struct CSOnTimerRsp;
}

namespace velora {

class TimerSvrReq {
 public:
  static constexpr int ON_SECOND_TIME = 1000;  // ms
  static constexpr int TIME_SEND = 60;         // ticks
  static constexpr int TIME_AGAIN = 5;         // when the answer tells nothing, or there is none

  void startTimer();
  void stopTimer() { timer_.end(); }
  /// Asks now. Not while the club is being furnished.
  void sendMsg();

 private:
  void onTimer();
  void take(const cspkg::CSOnTimerRsp& state, bool isOld, std::int64_t sinceAsked);

  int svrTimeReq_ = TIME_SEND;
  bool again_ = true;  // there was no answer yet, or the last one was out of date
  Subscription timer_;
  Scope scope_;
};

}  // namespace velora
