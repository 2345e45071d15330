/*
 * Finds the running or next treat by going through the days in order, and puts the wait into
 * words.
 */
#include "features/party/DrinkingTimes.h"

#include "app/TimeUtil.h"
#include "shell/GameUtil.h"

namespace velora {

std::int64_t DrinkingTimes::getNextDrinkingTime(std::int64_t now) {
  constexpr int kFirstDay = 17, kDays = 30, kInApril = 30;
  constexpr struct {
    int hour, minute, lasts;  // minutes
  } kTimes[] = {{12, 30, 60}, {20, 0, 270}};
  // Days run on past April: 31 is 1 May and 46 is 16 May.
  const auto at = [](int day, int hour, int minute) {
    const bool isMay = day > kInApril;
    return TimeUtil::getTimeByData(2012, isMay ? 5 : 4, isMay ? day - kInApril : day, hour, minute, 0);
  };
  // The end is checked first, so the last evening stops at midnight.
  if (now < at(kFirstDay, 0, 0) || now >= at(kFirstDay + kDays, 0, 0)) return kNever;
  for (int day = kFirstDay; day < kFirstDay + kDays; ++day) {
    for (const auto& time : kTimes) {
      const std::int64_t start = at(day, time.hour, time.minute);
      if (now < start) return start - now;
      // An evening lasts until 00:30, so at 00:10 the day before still matches.
      if (now < start + std::int64_t{time.lasts} * 60'000) return kNow;
    }
  }
  return kNever;
}

std::string DrinkingTimes::getNextDrinkTimeStr(std::int64_t time) {
  if (time == kNever) return "";
  return time == kNow ? "进行中" : TimeUtil::UintToTime(static_cast<std::uint32_t>(time / 1000));
}

}  // namespace velora
