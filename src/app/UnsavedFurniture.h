#pragma once

// While the club is furnished, pieces stand in it that the server doesn't know yet. They don't count for the
// club's comfort (GameUser::setCalComfort) before they are saved.
//
// Discarding leads back to the storage of before. What the player has got since is not lost by that: it comes
// in by receiveFurniture().

#include <cstdint>
#include <functional>

namespace velora {

struct UnsavedFurniture {
  /// What they add; none while the club is open.
  std::function<int()> comfort;
  /// Hears of each piece that the player gets meanwhile; none while the club is open.
  std::function<void(std::uint32_t id, int count, std::uint32_t endUseTime)> received;
  /// Whether something would be lost with the game; none while the club is open.
  std::function<bool()> isChanged;
};

/// The server has put pieces into the player's storage.
void receiveFurniture(std::uint32_t id, int count, std::uint32_t endUseTime);

}  // namespace velora
