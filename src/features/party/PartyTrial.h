#pragma once

// Trying the rooms out: velora --open club_fangzhudiban goes to a party, and there a tap on the room walks,
// sits down, or opens the ring of actions around somebody. In a game that was not begun so, taps on a room
// move the view alone.

#include <functional>

#include "club/Controller.h"

namespace velora {

struct PartyTrial {
  /// What `--open` does for a screen that belongs into a room. `then` runs there.
  static std::function<void()> room(std::function<void()> then = {});
  /// The same for one that leads into a room.
  static std::function<void()> taps(std::function<void()> then);
};

/// What the player's hand does in a room.
class PartyInput : public ControllerStateNormal {
 public:
  bool passesTaps = false;

  void onMouseDown(rt::PointerEvent& event) override;
  void onClick(rt::PointerEvent& event) override;
  void onShake() override {}

 private:
  rt::Point pressed_;
};

}  // namespace velora
