#pragma once

// A furnished club with people in it, for looking at the scene.

#include "club/Furniture.h"

namespace velora {

/// Puts it on the stage. Without the server's tables it brings the few rows that it needs.
void showClubScene();

/// A row of the decoration table, for clubs that are made up. What makes wall lights of its tiles hangs on a
/// wall.
Furniture::Row sampleRow(int id, const char* type, int typeID, int subTypeID, int resID, TileSize size,
                         int directions, int block);

}  // namespace velora
