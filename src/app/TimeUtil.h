#pragma once

// The servers' clock, named countdowns, dates and how they are written.
//
// The server's time is kept as its difference to this device's running time; every reply that carries it sets
// it anew. Times are milliseconds since 1970 (UTC) unless a function says seconds; date texts and calendar
// days are local.

#include <cstdint>
#include <string>

#include "wire/UInt64.h"

namespace velora {

class TimeUtil {
 public:
  /// Milliseconds since the start.
  static std::int64_t clientTime();
  static void adjustServerTime(std::uint32_t seconds, std::uint32_t milliseconds = 0);
  /// As replies tell it: seconds, and in the upper half the milliseconds behind them.
  static void adjustServerTime(const wire::UInt64& time) { adjustServerTime(time.low(), time.high()); }
  static std::int64_t getServerTime();
  static std::int64_t getServerSeconds() { return getServerTime() / 1000; }
  /// Whether a server has told its time.
  static bool valid();

  // Countdowns by name, in seconds. One that was never set, or has run out, reads 0.
  static constexpr const char* CD_FIRST_WINE = "cdfirstwine";
  static constexpr const char* CD_TOTAL_WINE = "cdtotalwine";
  static constexpr const char* CD_STOCK_WINE = "cdstockwine";  // followed by the drink's id
  /// Begins with the server's present second: it counts what is left in whole ones.
  static void setCountDownTime(const std::string& key, double seconds);
  static double getCountDownTime(const std::string& key);
  static void removeCountDownTime(const std::string& key);

  // What is done once a day, by a key such as this one with the account number behind it. The store behind it
  // keeps nothing on this edition, so every day seems new.
  static constexpr const char* ACTION_SHOW_MSG = "timeaction_showmsg";
  static void setActionTime(const std::string& keyAction);
  /// Whether it is still to be done today.
  static bool isActionTimeSame(const std::string& keyAction);

  // Dates. Month 1 is January.
  static bool isLeapYear(int year) { return (year % 4 == 0 && year % 100 != 0) || year % 400 == 0; }
  static std::int64_t getTimeByData(int year, int month, int day, int hour, int minute, int second);
  /// Of a text such as "2012-10-23 12:00:00"; 0 for none, and for what is no date.
  static std::int64_t getTimeByDesc(const std::string& timeDesc);
  /// Month and day of such a text: "10.23".
  static std::string getTimeFormatMonthDay(const std::string& timeDesc);
  /// Whether it is now, by the server's clock, between two such texts, both included.
  static bool isTimeInDuration(const std::string& start, const std::string& end);
  static bool isTimeDuration(std::int64_t start, std::int64_t end);
  static bool isSameDaye(std::int64_t time1, std::int64_t time2);

  // Texts.
  static std::string formatDate(std::int64_t milliSec);  // 2012/01/05 03:04:05
  static std::string getNowTime() { return formatDate(getServerTime()); }
  static std::string addZero(unsigned input) { return (input < 10 ? "0" : "") + std::to_string(input); }
  /// Hours, minutes and seconds; without hours only the last two.
  static std::string UintToTime(std::uint32_t seconds, bool hours = true);
  /// How long something lasts, in its largest units, so many at most, and rounded up: "7天", "1小时30分",
  /// "2分钟"; "<1秒" when nothing is left.
  static std::string getFormatedCountDown(double seconds, int units = 2);
};

}  // namespace velora
