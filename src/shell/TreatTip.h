#pragma once

// What a drink or a dance costs at a party and brings, as its tip tells it.

#include <string>

namespace velora {

/// Marked up; "" for a kind that the table doesn't have. `forAll`: everybody in the room is treated, and most
/// of it comes once for each.
std::string treatTip(int kind, bool forAll = false);

}  // namespace velora
