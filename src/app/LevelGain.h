#pragma once

// What a club gets when it rises: the paper money and stamina of every level that it has reached.

#include <cstdint>

namespace velora {

struct LevelGain {
  std::int64_t money = 0;
  int stamina = 0;

  /// Of the levels after `before`, up to `now`.
  static LevelGain of(int before, int now);
};

}  // namespace velora
