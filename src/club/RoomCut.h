#pragma once

// Cuts a picture of the largest room down to the present one. Floors and the building grid are drawn once for
// all sizes, with the room's back corner in the middle of the upper edge. Walls and the floor's edge are rows
// of pieces, which end where the room ends.

#include "club/Tiles.h"
#include "runtime/display/Picture.h"

namespace velora {

/// The room's part of the picture, in its place beside the whole picture's upper left corner.
Ref<rt::Picture> cutToRoom(const rt::PictureData& whole, TileSize room);

enum class End { Left, Right };
/// The last piece of a row: with the outline along its outer side that all other sides have.
Ref<rt::PictureData> lastPiece(const rt::PictureData& piece, End end);

}  // namespace velora
