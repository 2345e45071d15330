#pragma once

// The players' Z币, for which they get gold, and plans.

#include "sandbox/Player.h"

namespace velora::sandbox {

struct Coins {
  /// In hundredths.
  static constexpr std::uint64_t kOne = 100;
  static constexpr const char* kTooFew = "Z币不足，夜店每升一级送1个Z币";

  virtual ~Coins() = default;
  /// False, and nothing is taken, when there are not so many.
  virtual bool spend(Player&, std::uint64_t /*hundredths*/) { return false; }
};

}  // namespace velora::sandbox
