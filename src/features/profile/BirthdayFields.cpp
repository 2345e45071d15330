/*
 * Corrects the written fields after each change, as strings, so that an empty or half-written one
 * can stay as it is. The handlers share february_, which show() and yearChanged() set and
 * monthLength() reads. sent() relies on none of this: it builds a valid date from whatever the
 * fields hold and leaves them untouched.
 */
#include "features/profile/BirthdayFields.h"

#include <algorithm>
#include <tuple>

#include "app/TimeUtil.h"

namespace velora {

namespace {

constexpr int kFirstYear = 1900;

/// -1 for an empty field.
int numberOf(const std::string& field) {
  int number = field.empty() ? -1 : 0;
  // Expects digits. The cap at 9999 keeps long input from overflowing.
  for (const char c : field) number = std::min(number * 10 + (c - '0'), 9999);
  return number;
}

// The 0 for February is not read, as month 2 is handled first. An empty month arrives as -1 and
// allows 31 days.
int lengthOf(int month, int february) {
  constexpr int kDays[] = {31, 0, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
  return month == 2 ? february : month >= 1 && month <= 12 ? kDays[month - 1] : 31;
}

// An empty field counts as -1, so it is never filled in here.
void atMost(std::string& field, int most) {
  if (numberOf(field) > most) field = std::to_string(most);
}

}  // namespace

int BirthdayFields::monthLength() const {
  return lengthOf(numberOf(month), february_);
}

void BirthdayFields::show(const Date& date) {
  year = std::to_string(date.year ? date.year : 1987);
  month = std::to_string(date.month ? date.month : 2);
  day = std::to_string(date.day ? date.day : 14);
  february_ = TimeUtil::isLeapYear(numberOf(year)) ? 29 : 28;
}

void BirthdayFields::yearChanged(const Date& today) {
  if (year.starts_with('0')) year.clear();
  // A year still being written changes nothing: after 2000, "19" leaves february_ at 29.
  if (year.size() != 4) return;
  const int written = numberOf(year);
  if (written > static_cast<int>(today.year)) year = "2012";
  if (written < kFirstYear) year = std::to_string(kFirstYear);
  february_ = TimeUtil::isLeapYear(written) ? 29 : 28;
  if (numberOf(month) == 2) atMost(day, february_);
}

void BirthdayFields::monthChanged(const Date& today) {
  if (month.starts_with('0')) month.clear();
  atMost(month, 12);
  if (numberOf(year) == static_cast<int>(today.year)) atMost(month, static_cast<int>(today.month));
  // A shorter month pulls the day along: 31 May becomes 30 June.
  atMost(day, monthLength());
}

void BirthdayFields::dayChanged(const Date& today) {
  if (day.starts_with('0')) day.clear();
  atMost(day, monthLength());
  const bool thisMonth =
      numberOf(year) == static_cast<int>(today.year) && numberOf(month) == static_cast<int>(today.month);
  // The field may go one day past today; sent() turns that into today.
  if (thisMonth) atMost(day, static_cast<int>(today.day) + 1);
}

// Empty months and days are -1 and clamp to 1. The day is limited by the corrected month and year,
// so 29 February of "19" becomes 28 February 1900.
BirthdayFields::Date BirthdayFields::sent(const Date& today) const {
  const int y = year.empty() ? 1990 : std::max(numberOf(year), kFirstYear);
  const int m = std::clamp(numberOf(month), 1, 12);
  const int d = std::clamp(numberOf(day), 1, lengthOf(m, TimeUtil::isLeapYear(y) ? 29 : 28));
  const Date date{static_cast<std::uint32_t>(y), static_cast<std::uint32_t>(m),
                  static_cast<std::uint32_t>(d)};
  const auto order = [](const Date& each) { return std::tuple(each.year, each.month, each.day); };
  return order(date) > order(today) ? today : date;
}

}  // namespace velora
