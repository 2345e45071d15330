#pragma once

// Rules of the staff that the game and the built-in world share.
//
// An assistant is known by its number, which is below 10: 1 to 3 are the junior, the intermediate and the
// senior one for 12 hours, 4 to 6 the same for 24, 7 to 9 for 48. Everybody else is a friend's account.

#include <cstdint>

namespace velora {

struct StaffRules {
  enum Post { Dj, Bartender, Waiter, Guard, LeadDancer, kPosts };

  static constexpr std::uint32_t kAssistants = 9, kGrades = 3;
  static constexpr bool isAssistant(std::uint32_t id) { return id <= kAssistants; }
  /// From 1.
  static constexpr std::uint32_t grade(std::uint32_t assistant) { return (assistant + 2) % kGrades + 1; }
  /// How many contracts an assistant takes, each for twelve hours: 1, 2 or 4.
  static constexpr std::uint32_t contracts(std::uint32_t assistant) {
    return assistant == 0 ? 1 : 1u << (assistant - 1) / kGrades;
  }
  static constexpr const char* nameOf(std::uint32_t assistant) {
    constexpr const char* kNames[] = {"低级助手", "中级助手", "高级助手"};
    return kNames[grade(assistant) - 1];
  }
  /// The item that is such a contract.
  static constexpr std::uint32_t contractOf(std::uint32_t assistant) { return 12000 + grade(assistant); }
  /// In hundredths of a percent of the club's comfort.
  static constexpr std::uint32_t comfortOf(std::uint32_t assistant) {
    constexpr std::uint32_t kComfort[] = {100, 400, 1000};
    return kComfort[grade(assistant) - 1];
  }
  /// What an assistant looks like at a post: a row of the table of figures.
  static constexpr std::uint32_t assistantLook(std::uint32_t post) {
    constexpr std::uint32_t kLooks[kPosts] = {1, 14, 5, 3, 49};
    return post < kPosts ? kLooks[post] : 0;
  }

  /// Seconds for which somebody is hired.
  static constexpr std::uint32_t kTerm = 12 * 3600;
  static constexpr std::uint32_t termOf(std::uint32_t id) {
    return isAssistant(id) ? kTerm * contracts(id) : kTerm;
  }
  /// Paper money that a hired friend gets. Dismissing costs more, so that nobody earns by it.
  static constexpr std::uint32_t kWage = 100;
  /// Seconds from one tip of the waiter to the next.
  static constexpr std::uint32_t kTipPeriod = 3600;
};

}  // namespace velora
