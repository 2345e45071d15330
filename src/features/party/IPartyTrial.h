#pragma once

// Trying party rooms out: velora --open club_fangzhudiban goes to a party, and there a tap on the room walks,
// sits down, or opens the ring of actions around somebody. In a game that was not begun so, taps on a room
// move the view alone.

#include <functional>

namespace velora {

struct PartyTrial {
  /// What `--open` does for a screen that belongs into a room. `then` runs there.
  static std::function<void()> room(std::function<void()> then = {});
  /// Into a masquerade.
  static std::function<void()> masquerade(std::function<void()> then);
  /// The same for one that leads into a room.
  static std::function<void()> taps(std::function<void()> then);
};

}  // namespace velora
