#pragma once

// Cuts a picture of the largest room down to the present one. Floors and the building grid are drawn once for
// all sizes, with the room's back corner in the middle of the upper edge.

#include "club/Tiles.h"
#include "runtime/display/Picture.h"

namespace velora {

/// The room's part of the picture, in its place beside the whole picture's upper left corner.
Ref<rt::Picture> cutToRoom(const rt::PictureData& whole, TileSize room);

}  // namespace velora
