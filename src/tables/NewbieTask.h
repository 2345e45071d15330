#pragma once

#include <cstdint>

namespace velora {

/// Whether a new player is shown around by this task. Those are neither counted nor announced.
constexpr bool isNewbieTask(std::uint32_t id) {
  return id > 500 && id < 560;
}

}  // namespace velora
