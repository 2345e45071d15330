#pragma once

// What there is at Halloween, as the game shows it and the built-in server gives it.

#include <array>
#include <cstdint>

namespace velora {

struct HalloweenRules {
  /// The club's level at each stage of the adventure.
  static constexpr std::array kStages{2, 3, 5, 8, 12};
  static constexpr int kFirstPackage = 40123;  // of the club's presents, one for each stage

  enum MemberGift : std::uint32_t { Furniture = 1, Outfit = 2 };
  static constexpr std::array<std::uint32_t, 3> kFurniture{22038, 21073, 20072};
  static constexpr std::uint32_t kMensOutfit = 183, kWomensOutfit = 184;
};

}  // namespace velora
