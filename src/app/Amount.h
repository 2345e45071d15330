#pragma once

// Large sums, where there is little room for them.

#include <cstdint>
#include <string>

namespace velora {

/// A sum in full; from `limit` on in ten-thousands, with so many decimals at most: "17万", "12.3456万".
std::string shortAmount(std::int64_t value, std::int64_t limit, int decimals = 0);

/// A number that is counted in tenths, hundredths and so on: 1250 with 2 decimals is "12.5".
std::string decimal(std::int64_t parts, int decimals);

}  // namespace velora
