#pragma once

// The club's two back walls and its door.
//
// A wall is a row of pieces, one for each tile, that repeat after a few. The door stands in the left wall;
// the pieces around it are cut where one looks through it. Wall and door come from packs of their own, in any
// order.

#include <vector>

#include "club/RoomCut.h"
#include "club/Tiles.h"
#include "runtime/display/Container.h"
#include "runtime/display/Picture.h"
#include "runtime/files/Pack.h"

namespace velora {

class GameWall : public rt::Container {
 public:
  /// An empty room.
  void reset(TileSize room);
  /// The room has grown.
  void expandWall(TileSize room);

  /// Each takes the number of a decoration. 0, and one that the table doesn't have, changes nothing.
  void createWall(int wallID);
  void addDoor(int doorID);
  bool isShown() const { return !pieces_.empty(); }
  /// The comfort that they give.
  int getWallComfortAdd() const { return wallComfort_; }
  int getDoorComfortAdd() const { return doorComfort_; }

 private:
  struct Piece {
    Ref<rt::PictureData> picture;
    rt::Point anchor;  // the middle of its tile, on the picture
  };
  /// A frame of a pack's clip; no picture when the frame has none.
  static Piece frameOf(const Ref<rt::Pack>& pack, const std::string& symbol, int frame);
  /// What of a wall piece is left beside the door; `shift` leads from the door's tile to that of the piece.
  Piece withoutDoor(const Piece& piece, rt::Point shift) const;

  Piece pieceAt(int index, bool last, End end) const;
  void build();
  void put(const Piece& piece, RoomTile tile);

  TileSize room_{0, 0};
  int wallComfort_ = 0, doorComfort_ = 0;
  std::vector<Piece> pieces_;  // those of the left wall, then those of the right one
  Piece door_, opening_;
  Scope wallLoad_, doorLoad_;  // the latest of each
};

}  // namespace velora
