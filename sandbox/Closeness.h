#pragma once

// How close players are to their friends, for features that ask for it or bring them closer.

#include <vector>

#include "sandbox/Player.h"

namespace velora::sandbox {

struct Closeness {
  virtual ~Closeness() = default;
  /// The level with the closest friend.
  virtual std::uint32_t highest(Player&) { return 0; }
  /// The close friends.
  virtual std::vector<std::uint32_t> friendsOf(Player&) { return {}; }
  /// Whether the player has, or ever had, a close friend.
  virtual bool hadFriend(Player&) { return false; }
  /// Brings two close friends closer.
  virtual void grow(Player&, Player&, std::uint32_t /*by*/) {}
};

}  // namespace velora::sandbox
