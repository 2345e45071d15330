#pragma once

// What roses for somebody at a party take and bring: rules that the game and the built-in world share.

#include <array>
#include <cstdint>

#include "features/party/codes.schema.h"
#include "features/party/roses.schema.h"

namespace velora {

struct RoseRules {
  static constexpr std::uint32_t kRose = 12013;  // in the bag

  std::uint32_t type;  // CS_FLOWER_
  int roses;
  std::uint32_t gold;       // 0 when they come out of the bag
  std::uint32_t furniture;  // that the other one gets; 0 for none

  std::uint32_t fromBag() const { return gold != 0 ? 0 : static_cast<std::uint32_t>(roses); }
};

inline constexpr std::array<RoseRules, 3> kBunches{{{rtppkg::CS_FLOWER_SAMLLL, 9, 0, 0},
                                                    {rtppkg::CS_FLOWER_MIDDLE, 99, 0, 28098},
                                                    {rtppkg::CS_FLOWER_BIG, 520, 5200, 22032}}};

}  // namespace velora
