#pragma once

// The tiles of the club room: what stands on each, who may not go there, and the way from one to another.
//
// Every tile holds one block value. Whoever asks whether a tile is blocked says what for; the table in
// Node::isBlock has the answer. Apart from that a tile knows whether a wall light hangs over it.
//
// The grid is always as large as the largest room with the private rooms beside it, so a room that grows
// needs no new one. What lies outside the present room counts as blocked.

#include <array>
#include <vector>

#include "club/Tiles.h"

namespace velora {

struct Node {
  enum Block {
    BLOCK_NONE = 0,
    BLOCK_FURNITURE = 1,
    BLOCK_DANCETILE = 2,  // people cross it
    BLOCK_WALLIGHT = 3,   // the kind of pieces that hang on a wall; they set wallBlock instead
    BLOCK_WALK = 4,       // a place at a piece of furniture that somebody uses; also what a walker asks for
    BLOCK_PARTY_WALK = 5,
    BLOCK_ALL = 6,
  };
  int walkable = BLOCK_NONE;
  int taken = BLOCK_NONE;  // by somebody who uses a piece of furniture here: BLOCK_WALK or BLOCK_PARTY_WALK
  bool wallBlock = false;

  int value() const { return taken != BLOCK_NONE ? taken : walkable; }
  /// Whether the tile is blocked for something of this kind.
  bool isBlock(int kind) const;
};

/// The tiles of a way, from its start to its end, both included. Empty when there is none.
using Path = std::vector<RoomTile>;

class TileGrid {
 public:
  /// Forgets all blocks.
  void clearGrid(TileSize room);

  int sizeX() const { return size_.width; }
  int sizeY() const { return size_.height; }
  TileSize getCurSize() const { return size_; }
  void setRoomSize(TileSize room);
  /// Columns beside the room that belong to it: those of the private rooms, while a party shows them.
  void setSpWidth(int columns) { strip_ = columns; }
  int getSpWidth() const { return strip_; }

  /// Whether a tile is in the room, the columns beside it left out.
  bool inRoom(RoomTile tile) const {
    return tile.x >= 0 && tile.y >= 0 && tile.x < size_.width && tile.y < size_.height;
  }
  /// None outside the room and the columns beside it.
  const Node* getNode(RoomTile tile) const;

  bool isBlock(MapTile tile, int kind) const;
  /// BLOCK_ALL outside.
  int getBlockValue(MapTile tile) const;
  /// Also outside the present room, for what will be there when it has grown.
  void setBlock(MapTile tile, int value);
  /// Somebody uses the tile, whatever it is otherwise, until it is taken by BLOCK_NONE.
  void take(MapTile tile, Node::Block value);
  /// Sets all tiles of a thing that stands at `front`.
  void setMultiBlock(MapTile front, TileSize size, int value);

  /// Whether a wall light hangs over a tile; true outside the room.
  bool isWallBlock(MapTile tile) const;
  void setWallBlock(MapTile tile, bool blocked);

  /// The shortest way for a walker, who goes along x and y only. It may begin on a blocked tile, for people
  /// get up from where they sat; it can't lead to one, unless it is where the walker stands.
  Path findPath(RoomTile start, RoomTile end) const { return findPath(start, end, false); }
  /// The same as if nobody stood in the way.
  Path findPathPastPeople(RoomTile start, RoomTile end) const { return findPath(start, end, true); }

 private:
  Path findPath(RoomTile start, RoomTile end, bool pastPeople) const;

  static constexpr int kWidth = GDef::MAX_ROOM_X + GDef::SP_ROOM_LENGTH, kHeight = GDef::MAX_ROOM_Y;

  Node* at(RoomTile tile) {
    return tile.x >= 0 && tile.y >= 0 && tile.x < kWidth && tile.y < kHeight
               ? &nodes_[tile.x * kHeight + tile.y]
               : nullptr;
  }

  TileSize size_{0, 0};
  int strip_ = 0;
  std::array<Node, kWidth * kHeight> nodes_;
};

}  // namespace velora
