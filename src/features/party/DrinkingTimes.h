#pragma once

// When Mirelle treats everybody at parties: at noon and in the evening, from 17 April to 16 May 2012.

#include <cstdint>
#include <string>

namespace velora {

struct DrinkingTimes {
  static constexpr std::int64_t kNow = -1, kNever = 0;
  /// How many ms it is to the next one.
  static std::int64_t getNextDrinkingTime(std::int64_t now);
  /// "01:02:03"
  static std::string getNextDrinkTimeStr(std::int64_t time);
};

}  // namespace velora
