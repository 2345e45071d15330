#pragma once

#include <cstdint>

namespace velora {

inline constexpr std::uint32_t kDay = 24 * 60 * 60;  // seconds

}  // namespace velora
