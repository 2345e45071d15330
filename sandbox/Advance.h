#pragma once

// Money that comes in by itself, a moment earlier: Player::has() asks for it.

#include <cstdint>

namespace velora::sandbox {

class Player;

struct Advance {
  virtual ~Advance() = default;
  /// Brings forward what comes within so many seconds. It does not come again.
  virtual void payAhead(Player&, std::uint32_t /*seconds*/) {}
};

}  // namespace velora::sandbox
