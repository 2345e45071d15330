#pragma once

// What the server tells of the player's balance, experience and stamina, where it is in doubt.
//
// Answers can overtake each other. So what one of them changes is asked for again if something else was being
// changed meanwhile, and a total that is older than what is shown is not taken. GameUser sees to it for all of
// them; nobody else has to.

#include <algorithm>
#include <cstdint>

#include "core/NetClient.h"
#include "runtime/Runtime.h"

namespace velora {

struct Totals {
  /// TimerSvrReq asks again with the next second in which nothing is being changed.
  bool isInDoubt = false;

  /// For what an answer adds: one that crossed it may have told a total with that already.
  void checkAddition() {
    const auto& crossing = NetClient::instance().crossing();
    if (crossing && crossing->happened) isInDoubt = true;
  }
  /// For what is told as it stands: whether a later answer has done so.
  bool areOutdated() {
    checkAddition();
    NetClient& net = NetClient::instance();
    if (net.crossing()) return net.crossing()->overtaken;
    net.changedElsewhere();  // a stream server tells it
    isInDoubt = true;
    return false;
  }

  /// By how much the player can't pay for what is bought and not saved yet: the world has the last word.
  std::int64_t shortOfMoney = 0, shortOfGold = 0;
  static std::int64_t shortOf(std::int64_t balance, std::int64_t unsaved) {
    return std::clamp<std::int64_t>(-balance, 0, std::max<std::int64_t>(unsaved, 0));
  }
};

}  // namespace velora
