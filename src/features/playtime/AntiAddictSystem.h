#pragma once

// The limit on how long minors may play in a day.
//
// Nothing in this edition starts it: start() after entering the game would be all. From then on the server
// says whether a player is limited and how long they have played today, and each second is counted here.
// Tired players (from 3 hours on) get half of what the club earns, those who play on (from 5 hours) nothing
// (IAntiAddictSys::shareOf), and a warning comes up now and then.

#include <cstdint>

#include "app/InterfaceMgr.h"
#include "features/playtime/IAntiAddictSys.h"

namespace velora {

class AntiAddictSystem : public IAntiAddictSys {
 public:
  enum LimitType { LIMITED, ADULT, UNREGISTERED };  // the last is limited too, until it is known who plays

  /// Asks the server, unless it has answered already.
  void start();
  /// Counts no longer.
  void stop() { counting_.end(); }

  bool bActive = false;  // the server has answered
  Status getStatus() const override;
  std::uint32_t getOnLineTime() const override { return static_cast<std::uint32_t>(onLineTime_); }
  int getLimitType() const { return limitType_; }

 private:
  void onAnswer(int limitType, std::uint32_t secondsPlayed);
  void onSecond();
  void warn();

  int limitType_ = ADULT;
  std::int64_t onLineTime_ = 0;  // ms
  bool warning_ = false;         // the warning is being loaded
  Subscription counting_;
  Scope scope_;
};

}  // namespace velora
