/*
 * Shows the room's grid and marks where a carried piece of furniture may go. checkTitleCanAddFur
 * works out the closed tiles once per piece and draws them on lower_, above the grid; checkPlace
 * then only looks them up to mark the tiles under the piece on upper_. It marks nothing until that
 * has been done.
 */
#include "club/Diagram.h"

#include <algorithm>

#include "club/GameMap.h"
#include "club/Placement.h"
#include "club/RoomCut.h"
#include "core/MobileLoaderManager.h"
#include "runtime/Runtime.h"
#include "ui/trelis/App.h"
#include "ui/trelis/AssetManager.h"

namespace velora {

namespace {

constexpr const char* kAllowed = "png.hudparts.building.floor2";
constexpr const char* kRefused = "png.hudparts.building.floor3";
constexpr const char* kForbidden = "png.hudparts.building.floor4";

/// While a piece is carried, others may be shown faintly.
void makeOpaque() {
  for (const auto& piece : InterfaceMgr::g_map->getFurnitureList()) piece->setAlpha(1);
}

}  // namespace

void Diagram::getMap(TileSize room) {
  room_ = room;
  makeOpaque();
  lower_.setVisible(true);
  // The picture is loaded once. When it arrives, lay uses the room_ of that moment, so a change of
  // size in between is not lost.
  if (whole_) return lay();
  MobileLoaderManager::getBitmapLoader(scope_, "zenviaGameLogo/Dialoggrid.PNG",
                                       [this](const Ref<rt::PictureData>& whole) {
                                         whole_ = whole;
                                         lay();
                                       });
}

void Diagram::removeMap() {
  makeOpaque();
  setCannitputHide();
  lower_.setVisible(false);
}

void Diagram::changeSize(TileSize room) {
  room_ = room;
  if (grid_) lay();
  const auto piece = selected_.get();
  // selected_ outlasts setCannitputHide, so an empty forbidden_ is what tells that no piece is
  // being placed.
  if (!piece || forbidden_.empty()) return;
  // A copy, because the next call clears marked_.
  const auto shown = marked_;
  checkTitleCanAddFur(*piece, hadAdded_);
  if (!shown.empty()) checkPlace(*piece, shown.front());
}

void Diagram::showGrid(bool shown) {
  gridShown_ = shown;
  if (grid_) grid_->setVisible(shown);
}

void Diagram::lay() {
  if (grid_) grid_->remove();
  grid_ = cutToRoom(*whole_, room_);
  grid_->setVisible(gridShown_);
  // At index 0 the grid stays beneath the marks, even when it is laid again later.
  lower_.addAt(grid_, 0);
}

void Diagram::mark(rt::Container& layer, const char* picture, RoomTile tile) {
  auto mark = make<rt::Picture>(trelis::App::asset().getBitmapData(picture));
  const MapPoint at = tileToPoint(toMap(tile));
  // Centres the picture on the tile's point: one 60 wide starts 30 to its left.
  mark->setPosition(at.x - lower_.x() - mark->width() / 2, at.y - lower_.y() - mark->height() / 2);
  layer.add(mark);
}

void Diagram::checkTitleCanAddFur(const Furniture& piece, bool hadAdded) {
  const GameMap& map = *InterfaceMgr::g_map;
  // The tiles a piece already stands on don't count against it, so it can be put back or moved by
  // less than its own size.
  const auto own =
      hadAdded && piece.hasPos() ? tilesOf(piece.getPos(), piece.getSize()) : std::vector<RoomTile>();
  setCannitputHide();
  selected_ = WeakRef<const Furniture>(&piece);
  hadAdded_ = hadAdded;
  forbidden_.assign(room_.width * room_.height, false);
  lower_.add(forbiddenMarks_);
  for (int x = 0; x < room_.width; ++x) {
    for (int y = 0; y < room_.height; ++y) {
      const RoomTile tile{x, y};
      if (std::find(own.begin(), own.end(), tile) != own.end() || mayCoverTile(map, piece.row(), tile))
        continue;
      // Tiles are stored column by column: in a room 8 high, tile (2, 3) has index 19. checkPlace
      // must use the same formula.
      forbidden_[x * room_.height + y] = true;
      mark(*forbiddenMarks_, kForbidden, tile);
    }
  }
}

void Diagram::checkPlace(const Furniture& piece, RoomTile tile) {
  const bool inRoom = tile.x >= 0 && tile.y >= 0 && tile.x < room_.width && tile.y < room_.height;
  std::vector<RoomTile> tiles;
  if (inRoom && !forbidden_.empty()) tiles = tilesOf(tile, piece.getSize());
  // A piece near the back edge can reach out of the room; those tiles have no entry in forbidden_
  // and get no mark.
  std::erase_if(tiles, [](RoomTile t) { return t.x < 0 || t.y < 0; });
  if (tiles == marked_) return;
  setAllTitleHide();
  marked_ = tiles;
  for (RoomTile t : tiles) mark(upper_, forbidden_[t.x * room_.height + t.y] ? kRefused : kAllowed, t);
}

void Diagram::setAllTitleHide() {
  upper_.removeChildren();
  // Must go together with the pictures, or checkPlace would take the same tiles for already
  // marked.
  marked_.clear();
}

void Diagram::setCannitputHide() {
  setAllTitleHide();
  forbidden_.clear();
  forbiddenMarks_->removeChildren();
  forbiddenMarks_->remove();
}

}  // namespace velora
