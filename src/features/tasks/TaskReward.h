#pragma once

// What a task brings, as its two windows show it.

#include <string>

namespace cspkg {
struct CSResRewards;
struct CSResTask;
}  // namespace cspkg

namespace velora {

struct TaskReward {
  enum Id { None, Money, Experience };  // others are an item or a piece of furniture

  std::string picture;  // empty for none
  std::uint32_t amount = 0;

  static TaskReward of(const cspkg::CSResRewards& reward);
};

/// All that a task brings. The money of a daily task depends on how hard it is.
struct TaskRewards {
  std::uint32_t money = 0, experience = 0;
  TaskReward thing;

  static TaskRewards of(const cspkg::CSResTask& row);
};

}  // namespace velora
