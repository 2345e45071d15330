#pragma once

// The materials that an upgrade takes, in four cells of which only those with a material are there.

#include "features/wine/ClubWine.h"
#include "ui/trelis/Label.h"

namespace velora {

/// The box holds item0 to item3. True when everything is in the bag.
bool showMaterials(trelis::Box& cells, const std::vector<WineMixGlassInfo>& materials);

/// Asks whether to pay for what is missing, and buys it.
void askToBuyMissing(Scope& scope, const std::vector<WineMixGlassInfo>& materials);

/// A price or a condition; red when the player has less.
trelis::Markup needed(std::int64_t value, std::int64_t has);

}  // namespace velora
