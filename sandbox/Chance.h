#pragma once

// Chance for all that players win and lose by. A draw follows from what it is for, so that it can be made
// again: to tell what was drawn before, and so that asking anew after a refusal changes nothing. Nobody can
// foretell it, since a secret of this world belongs into each:
//
//   auto chance = chanceOf(world(), "lottery", {player.uin, ++draws.ever});
//   const auto& drawn = rows[chance() % rows.size()];

#include <initializer_list>
#include <random>
#include <string>
#include <string_view>

#include "sandbox/World.h"

namespace velora::sandbox {

/// Of the world. Where it is empty all can be foretold, as tests need it.
struct Secret {
  static constexpr const char* kName = "secret";
  std::string key;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Secret, key)
};

std::mt19937_64 chanceOf(World& world, std::string_view game, std::initializer_list<std::uint64_t> draw);

}  // namespace velora::sandbox
