#pragma once

// The way of somebody who lets others pass.

#include "club/TileGrid.h"

namespace velora {

/// The quickest way on which a walker keeps off other people, as far as that can be foreseen: around them, or
/// with rests, in which a tile comes again. `others` are the tiles where each of them will be from now on, one
/// for each step; who gets to the entrance is gone. Without such a way it is the shortest one past people.
Path wayAmongPeople(const TileGrid& room, RoomTile start, RoomTile end, const std::vector<Path>& others);

}  // namespace velora
