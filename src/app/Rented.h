#pragma once

// What is rented: a piece of furniture or an outfit that is the player's until some time of the server, in
// seconds; 0 is for ever. The game and the built-in world decide alike, each by itself, when it goes back.

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

namespace velora {

struct Rented {
  /// `now` may have a fraction.
  static bool isOver(std::uint32_t end, double now) { return end != 0 && now > end; }

  /// A club is never without floor, wall and door: what takes the place of one that goes back is the first in
  /// the storage that stays, if there is one. `fits` tells by the id which are of its kind.
  template <class Stacks, class Fits>
  static auto standIn(Stacks& stored, Fits fits) {
    return std::ranges::find_if(stored,
                                [&](const auto& each) { return each.endUseTime == 0 && fits(each.id); });
  }

  /// What is left of it, behind a word for that: "还剩7天"; "已过期" once it is over.
  static std::string timeLeft(std::uint32_t end, const std::string& word);
  /// Tells the player what has gone back, by its names.
  static void tellOver(const std::vector<std::string>& names);
};

}  // namespace velora
