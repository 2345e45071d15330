#pragma once

// The building grid: while the club is furnished, lines on the floor, marks on the tiles where the selected
// piece can't stand, and under the piece itself marks that say whether it can be put down there.
//
// checkTitleCanAddFur() decides for every tile once, when a piece is selected; checkPlace() then shows the
// piece's own tiles as it moves.

#include <set>
#include <vector>

#include "club/Furniture.h"

namespace velora {

class Diagram {
 public:
  /// The layer under the furniture, for grid and forbidden tiles, and the one above everything. Their origins
  /// are the upper left corner of the grid picture.
  Diagram(rt::Container& lower, rt::Container& upper) : lower_(lower), upper_(upper) {}

  void getMap(TileSize room);
  void removeMap();
  /// The room has grown, perhaps while a piece is selected.
  void changeSize(TileSize room);
  /// The lines alone. They are out of the way while the player chooses a floor.
  void showGrid(bool shown);

  /// Marks where `piece` can't stand. `hadAdded` says that it stands in the club, on tiles that count as
  /// free.
  void checkTitleCanAddFur(const Furniture& piece, bool hadAdded = true);
  /// Shows how the piece would stand on this tile; nothing when it is outside the room.
  void checkPlace(const Furniture& piece, RoomTile tile);
  void setAllTitleHide();
  /// Ends the selection.
  void setCannitputHide();

 private:
  void lay();
  void mark(rt::Container& layer, const char* picture, RoomTile tile);

  rt::Container& lower_;
  rt::Container& upper_;
  TileSize room_{0, 0};
  bool gridShown_ = true;
  Ref<rt::PictureData> whole_;
  Ref<rt::Picture> grid_;
  Ref<rt::Container> forbiddenMarks_ = make<rt::Container>();
  WeakRef<const Furniture> selected_;
  bool hadAdded_ = false;
  std::vector<bool> forbidden_;  // by tile; empty without a selection
  std::vector<RoomTile> marked_;
  Scope scope_;
};

}  // namespace velora
