#pragma once

// Trying party rooms out: velora --open club_fangzhudiban goes to a party.

#include <functional>

namespace velora {

struct PartyTrial {
  /// What `--open` does for a screen that belongs into a room. `then` runs there.
  static std::function<void()> room(std::function<void()> then = {});
  /// Into a masquerade.
  static std::function<void()> masquerade(std::function<void()> then);
};

}  // namespace velora
