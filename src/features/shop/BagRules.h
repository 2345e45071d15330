#pragma once

// The bag's limit, which the game and the built-in world share.

namespace velora {

struct BagRules {
  static constexpr int kMostOfAKind = 9999;
};

}  // namespace velora
