#pragma once

// The three fields in which a player writes the own birthday. While one is being written, it is kept
// plausible; only what is sent has to be a real date.

#include <string>

#include "features/profile/profile.schema.h"

namespace velora {

struct BirthdayFields {
  using Date = cspkg::CSPersonalInfoBirthday;

  std::string year = "1970", month = "1", day = "1";

  /// What nobody has told yet shows as 14 February 1987.
  void show(const Date& date);

  // To be called after each change of a field, with the present day.
  void yearChanged(const Date& today);
  void monthChanged(const Date& today);
  void dayChanged(const Date& today);

  /// A real date, not after today. An empty field counts as 1, the year as 1990.
  Date sent(const Date& today) const;

 private:
  int monthLength() const;
  int february_ = 28;  // by the last whole year that was written
};

}  // namespace velora
