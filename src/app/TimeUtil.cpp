/*
 * Keeps the server's time as an offset to the running clock and derives the rest from it.
 * Countdowns are stored as ends in server time, so each adjustment shifts what is left of them.
 * Date texts pass through a lenient number reader and the C library's local time, and the
 * once-a-day marks use the device's date instead of the server's.
 */
#include "app/TimeUtil.h"

#include <algorithm>
#include <cmath>
#include <ctime>
#include <map>
#include <sstream>
#include <vector>

#include "base/Day.h"
#include "base/Log.h"
#include "core/LocalStorage.h"
#include "runtime/Runtime.h"

namespace velora {

namespace {

struct Clocks {
  std::int64_t timeDiffer = 0;
  bool timeValid = false;
  std::map<std::string, std::int64_t> ends;  // server time
};
Clocks& clocks() {
  return rt::the<Clocks>();
}

// Uses localtime_r, which fills the caller's own struct rather than a shared one.
std::tm localDate(std::int64_t milliseconds) {
  const std::time_t seconds = milliseconds / 1000;
  std::tm date{};
  localtime_r(&seconds, &date);
  return date;
}

/// The numbers of a date text, as many as there are.
std::vector<int> numbers(std::string text) {
  // Without this "2012-10" would read as 2012 and -10.
  for (char& c : text) {
    if (c == '-' || c == ':') c = ' ';
  }
  std::istringstream in(text);
  std::vector<int> all;
  // Stops at the first thing that is no number, so "soon" gives an empty list.
  for (int number; in >> number;) all.push_back(number);
  return all;
}

}  // namespace

std::int64_t TimeUtil::clientTime() {
  return rt::Runtime::current().clock().now();
}

void TimeUtil::adjustServerTime(std::uint32_t seconds, std::uint32_t milliseconds) {
  // Widened before the multiplication, since present-day seconds times 1000 do not fit 32 bits.
  // The milliseconds are held below a full second.
  clocks().timeDiffer = std::int64_t{seconds} * 1000 + std::min(milliseconds, 999u) - clientTime();
  clocks().timeValid = true;
}

std::int64_t TimeUtil::getServerTime() {
  return clientTime() + clocks().timeDiffer;
}
bool TimeUtil::valid() {
  return clocks().timeValid;
}

void TimeUtil::setCountDownTime(const std::string& key, double seconds) {
  // Counts from the start of the present second: 5 s set at 100.7 end at 105.0, so 4.3 are left at
  // once.
  clocks().ends[key] = getServerSeconds() * 1000 + static_cast<std::int64_t>(seconds * 1000);
}

double TimeUtil::getCountDownTime(const std::string& key) {
  const auto end = clocks().ends.find(key);
  return end == clocks().ends.end()
             ? 0
             : std::max(0.0, static_cast<double>(end->second - getServerTime()) / 1000);
}

void TimeUtil::removeCountDownTime(const std::string& key) {
  clocks().ends.erase(key);
}

std::int64_t TimeUtil::getTimeByData(int year, int month, int day, int hour, int minute, int second) {
  std::tm date{};
  date.tm_year = year - 1900;
  date.tm_mon = month - 1;
  date.tm_mday = day;
  date.tm_hour = hour;
  date.tm_min = minute;
  date.tm_sec = second;
  // Lets mktime find out whether daylight saving time applies on that date.
  date.tm_isdst = -1;
  return std::int64_t{std::mktime(&date)} * 1000;
}

std::int64_t TimeUtil::getTimeByDesc(const std::string& timeDesc) {
  const auto n = numbers(timeDesc);
  return n.size() < 6 ? 0 : getTimeByData(n[0], n[1], n[2], n[3], n[4], n[5]);
}

std::string TimeUtil::getTimeFormatMonthDay(const std::string& timeDesc) {
  const auto n = numbers(timeDesc);
  return n.size() < 3 ? "" : std::to_string(n[1]) + "." + std::to_string(n[2]);
}

bool TimeUtil::isTimeInDuration(const std::string& start, const std::string& end) {
  if (start.empty()) return trace("wrong start time!"), false;
  if (end.empty()) return trace("wrong end time!"), false;
  const std::int64_t from = getTimeByDesc(start), to = getTimeByDesc(end);
  // 0 is how getTimeByDesc() reports an unreadable text; without the check an unreadable start
  // would pass as 1970.
  return from != 0 && to != 0 && isTimeDuration(from, to);
}

bool TimeUtil::isTimeDuration(std::int64_t start, std::int64_t end) {
  const std::int64_t now = getServerTime();
  return now >= start && now <= end;
}

void TimeUtil::setActionTime(const std::string& keyAction) {
  LocalStorage::saveData(keyAction, rt::Runtime::current().clock().date() / 1000 / kDay);
}

bool TimeUtil::isActionTimeSame(const std::string& keyAction) {
  const std::any saved = LocalStorage::getData(keyAction);
  // The cast asks for exactly this type; a saved value of another one counts as nothing saved.
  const auto* day = std::any_cast<std::int64_t>(&saved);
  // True means not done today: nothing is saved, or the saved day is another one.
  return !day || *day != rt::Runtime::current().clock().date() / 1000 / kDay;
}

bool TimeUtil::isSameDaye(std::int64_t time1, std::int64_t time2) {
  const std::tm a = localDate(time1), b = localDate(time2);
  // The day of the year recurs, so the year must match too.
  return a.tm_year == b.tm_year && a.tm_yday == b.tm_yday;
}

std::string TimeUtil::formatDate(std::int64_t milliSec) {
  const std::tm date = localDate(milliSec);
  char text[32];
  std::strftime(text, sizeof text, "%Y/%m/%d %H:%M:%S", &date);
  return text;
}

// Hours are not capped: 360,000 s give "100:00:00". Without them whole hours are dropped, so 3725
// s give "02:05".
std::string TimeUtil::UintToTime(std::uint32_t seconds, bool hours) {
  const std::string rest = addZero(seconds / 60 % 60) + ":" + addZero(seconds % 60);
  return hours ? addZero(seconds / 3600) + ":" + rest : rest;
}

// Picks the smallest unit to show, rounds up to it, then writes from the largest down. With one
// unit, 3725 s become 3720 after the lag, then 7200: "2小时". `units` must be at least 1.
std::string TimeUtil::getFormatedCountDown(double seconds, int units) {
  static constexpr struct {
    std::int64_t seconds;
    const char* name;
  } kUnits[] = {{kDay, "天"}, {3600, "小时"}, {60, "分"}, {1, "秒"}};
  if (seconds <= 0) return "<1秒";
  // Leaves at least 1, so largest() always finds a unit.
  auto left = static_cast<std::int64_t>(std::ceil(seconds));
  const auto largest = [&left] {
    return std::ranges::find_if(kUnits, [&](const auto& unit) { return unit.seconds <= left; });
  };
  const auto last = largest() + std::min<std::ptrdiff_t>(units, std::end(kUnits) - largest()) - 1;
  // This clock may lag behind the server's by a reply's way: a week that was just bought has no eighth day.
  constexpr std::int64_t kLag = 5;
  // Skipped when seconds are shown, where five fewer would be noticed.
  if (last->seconds > kLag) left = std::max<std::int64_t>(left - kLag, 1);
  left = (left + last->seconds - 1) / last->seconds * last->seconds;
  if (left < 3600 && left % 60 == 0) return std::to_string(left / 60) + "分钟";
  std::string text;
  // Looked up again because rounding may have reached a larger unit: 3599 s in one unit become
  // 3600, which is "1小时" and not sixty minutes.
  for (auto unit = largest(); unit <= last; left %= unit++->seconds) {
    if (left >= unit->seconds) text += std::to_string(left / unit->seconds) + unit->name;
  }
  return text;
}

}  // namespace velora
