#pragma once

// When an outfit's time is over: the game and the built-in world decide it alike, each by itself.

#include <algorithm>
#include <cstdint>
#include <vector>

#include "app/Rented.h"
#include "features/shop/outfits.schema.h"

namespace velora {

struct OutfitRules {
  /// Takes away the outfits whose time is over, and answers them. Who wore one of them wears the first of the
  /// others; who has no other keeps it on. `now` is the server's time in seconds, with its fraction.
  static std::vector<cspkg::CSAvatar> dropOver(cspkg::CSCharacter& character, double now) {
    std::vector<cspkg::CSAvatar> over;
    std::erase_if(character.list, [&](const cspkg::CSAvatar& each) {
      if (!Rented::isOver(each.endUseTime, now)) return false;
      over.push_back(each);
      return true;
    });
    character.count = static_cast<std::uint32_t>(character.list.size());
    if (std::ranges::find(over, character.avatarId, &cspkg::CSAvatar::avatarId) == over.end()) return over;
    const auto next = std::ranges::find_if(character.list, [&](const cspkg::CSAvatar& each) {
      return each.endUseTime == 0 || now < each.endUseTime;
    });
    if (next != character.list.end()) character.avatarId = next->avatarId;
    return over;
  }
};

}  // namespace velora
