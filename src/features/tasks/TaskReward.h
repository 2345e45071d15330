#pragma once

// What a task brings, as its two windows show it.

#include <string>

namespace cspkg {
struct CSResRewards;
}

namespace velora {

struct TaskReward {
  enum Id { None, Money, Experience };  // others are an item or a piece of furniture

  std::string picture;  // empty for none
  std::uint32_t amount = 0;

  static TaskReward of(const cspkg::CSResRewards& reward);
};

}  // namespace velora
