#pragma once

// Which tasks are the daily ones, what can be had for gold and gifts around tasks, and by which ones new
// players are shown around: rules that the game and the built-in world share.

#include <cstdint>

namespace velora {

struct TaskRules {
  static constexpr std::uint32_t kDailyFrom = 2000;  // their ids lie above

  static constexpr std::uint32_t kCard = 11005;  // of the bag; brings another daily task
  static constexpr int kFinishNow = 20;          // gold that finishes a daily task at once
  static constexpr int kSkipped = 30000;         // money for who has not been shown around to the end

  static constexpr int kFirstStep = 531, kLastStep = 550;
  static constexpr int kFreeFinish = 538;  // the step that finishes all drinks
};

}  // namespace velora
