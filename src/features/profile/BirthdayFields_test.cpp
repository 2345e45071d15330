/*
 * Runs BirthdayFields through a table of edits: each row shows a date, writes some fields one by
 * one, and compares both the text left in the fields and the date that would be sent. The two
 * often differ, since fields may stay empty or half-written.
 */
#include "features/profile/BirthdayFields.h"

#include <gtest/gtest.h>

namespace velora {
namespace {

using Date = BirthdayFields::Date;
// A fixed day, so that the rows about the future do not depend on the clock.
const Date kToday{2013, 6, 10};

// Empty fields leave just the dashes, so "--" means that all three are empty.
std::string shown(const BirthdayFields& fields) {
  return fields.year + "-" + fields.month + "-" + fields.day;
}

TEST(BirthdayFields, StayPlausibleWhileTheyAreWritten) {
  enum Field { Year, Month, Day };
  const struct {
    Date before;
    std::vector<std::pair<Field, std::string>> written;
    std::string after;
    Date sent;
  } cases[] = {
      {{}, {}, "1987-2-14", {1987, 2, 14}},
      {{1990, 5, 15}, {{Year, ""}, {Month, ""}, {Day, ""}}, "--", {1990, 1, 1}},
      {{1990, 5, 15}, {{Month, ""}}, "1990--15", {1990, 1, 15}},
      {{1990, 5, 15}, {{Month, ""}, {Day, "32"}}, "1990--31", {1990, 1, 31}},
      {{1990, 5, 31}, {{Month, "13"}}, "1990-12-31", {1990, 12, 31}},
      {{1990, 5, 31}, {{Month, "6"}}, "1990-6-30", {1990, 6, 30}},
      {{1990, 5, 31}, {{Month, "0"}, {Day, "05"}, {Year, "0"}}, "--", {1990, 1, 1}},
      {{1990, 2, 28}, {{Year, "2099"}, {Day, "29"}}, "2012-2-28", {2012, 2, 28}},
      {{1990, 2, 28}, {{Year, "1896"}, {Day, "29"}}, "1900-2-29", {1900, 2, 28}},
      {{2000, 2, 28}, {{Day, "29"}}, "2000-2-29", {2000, 2, 29}},
      {{2000, 2, 29}, {{Year, "19"}}, "19-2-29", {1900, 2, 28}},
      {{2000, 2, 29}, {{Year, "2001"}}, "2001-2-28", {2001, 2, 28}},
      {{2013, 5, 3}, {{Month, "7"}, {Day, "12"}}, "2013-6-11", {2013, 6, 10}},
      {{2012, 9, 3}, {{Year, "2013"}}, "2013-9-3", {2013, 6, 10}},
  };
  for (const auto& c : cases) {
    BirthdayFields fields;
    fields.show(c.before);
    // Each write is followed at once by its own handler, so order counts. In 2013, month 7 first
    // drops to 6; only then does day 12 meet the limit for this month and become 11. sent() gives
    // the 10th.
    for (const auto& [field, text] : c.written) {
      (field == Year ? fields.year : field == Month ? fields.month : fields.day) = text;
      field == Year    ? fields.yearChanged(kToday)
      : field == Month ? fields.monthChanged(kToday)
                       : fields.dayChanged(kToday);
    }
    EXPECT_EQ(shown(fields), c.after);
    EXPECT_EQ(fields.sent(kToday), c.sent) << c.after;
  }
}

}  // namespace
}  // namespace velora
