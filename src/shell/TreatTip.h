#pragma once

// The drinks of parties: what is poured, and what a drink or a dance costs and brings, as its tip tells it.

#include <string>

#include "runtime/display/DisplayObject.h"
#include "shell/Obstacle.h"

namespace velora {

/// Marked up; "" for a kind that the table doesn't have. `forAll`: everybody in the room is treated, and most
/// of it comes once for each.
std::string treatTip(int kind, bool forAll = false);

/// Writes what a drink costs on the button that offers it: a finger sees no tips.
void showPrice(rt::DisplayObject& button, int kind);

/// Whether the player may treat so many.
Obstacle mayTreat(int kind, int guests = 1);

/// The drink of the cellar that is poured for a kind of treat; 0 for what is none.
int wineOfTreat(int kind);
/// Its name.
std::string nameOfTreat(int kind);

}  // namespace velora
