#pragma once

// While the club is furnished, pieces stand in it that the server doesn't know yet. They don't count for the
// club's comfort (GameUser::setCalComfort) before they are saved.

#include <functional>

namespace velora {

struct UnsavedFurniture {
  /// What they add; none while the club is open.
  std::function<int()> comfort;
};

}  // namespace velora
