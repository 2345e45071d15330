#pragma once

// What the player should know before leaving: how long stamina, drinks and staff will last.

#include <string>

namespace velora {

struct LeaveState {
  int stamina = 0, maxStamina = 0;
  int recoverSeconds = 0;  // until the next point of stamina

  std::string drink;       // the one that is sold out next, or is sold out already
  int drinkMinutes = 0;    // until then; 0: it is
  std::string vacantPost;  // the last one that nobody fills
  std::string staff;       // whose time ends next, when all posts are filled
  int staffSeconds = 0;
};

std::string leaveTips(const LeaveState& state);
/// Of the running game; empty before the player's state is there.
std::string leaveTips();

}  // namespace velora
