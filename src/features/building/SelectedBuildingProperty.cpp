/*
 * Looks after the one piece of furniture that is selected while the club is furnished. The piece
 * either stands on the map or hangs in holder_, which follows the pointer; attachOnMouse() and
 * unAttachFromMouse() lead from one state to the other, and most methods ask isAttached() first.
 * While it hangs, checkPlace() shows whether it would fit on the tile below. It glows and blinks
 * as long as this object lives, and takeAway() or putBack() settle where it goes.
 */
#include "features/building/SelectedBuildingProperty.h"

#include <algorithm>

#include "app/EventDef.h"
#include "club/Diagram.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "runtime/Runtime.h"
#include "runtime/input/Back.h"
#include "ui/trelis/App.h"
#include "ui/trelis/AssetManager.h"

namespace velora {

SelectedBuildingProperty::SelectedBuildingProperty(Ref<Furniture> piece, Type type, RoomTile tile)
    : piece_(std::move(piece)),
      type_(type),
      cannot_(make<rt::Picture>(trelis::App::asset().getBitmapData("png.common.bg_cannot"))) {
  // A piece from the club keeps its place and direction for putBack(). Any other goes straight
  // onto the tile if it fits there, and hangs if not.
  if (type == TYPE_SCENE_FURNITURE) {
    furnitureOrigPos_ = piece_->getPos();
    furnitureOrigDir_ = piece_->getDir();
  } else if (map().canAddFurniture(piece_->getID(), tile, piece_->getDir())) {
    map().addFurnitureExisted(piece_, tile, piece_->getDir());
  } else {
    // The position has to be set before hanging, since attachOnMouse() puts the holder where the
    // piece is.
    piece_->updatePosDir(tile, piece_->getDir(), false);
    attachOnMouse();
  }
  piece_->setFilters({rt::Glow{.colour = 0xFFD800, .strength = 20}});
  map().diagram().showGrid(true);
  map().diagram().checkTitleCanAddFur(*piece_, !isAttached());
  isAttached() ? static_cast<void>(checkPlace()) : map().diagram().checkPlace(*piece_, piece_->getPos());
  rt::Runtime::current().timers().every(scope_, 100, [this] { blink(); });
  // While the club is held the buttons are hidden, and the key does nothing.
  piece_->on(scope_, rt::Back, [] {});
}

SelectedBuildingProperty::~SelectedBuildingProperty() {
  // The holder goes before the map is asked for, so this happens even when the game has ended. The
  // rest needs the map, and takes glow and fading off a piece that may stay in the club.
  holder_->remove();
  if (!InterfaceMgr::g_map) return;  // the game has ended
  piece_->setFilters({});
  piece_->setAlpha(1);
  map().diagram().setCannitputHide();
}

// Each tick moves the opacity by 0.1 and turns round at 1 or more and at 0.7 or less. During a
// drag it rests, so the 0.5 of setDragged() stays.
void SelectedBuildingProperty::blink() {
  if (dragged_) return;
  if (piece_->alpha() >= 1) fades_ = true;
  if (piece_->alpha() <= 0.7) fades_ = false;
  piece_->setAlpha(piece_->alpha() + (fades_ ? -0.1 : 0.1));
}

void SelectedBuildingProperty::setDragged(bool dragged) {
  dragged_ = dragged;
  piece_->setAlpha(dragged ? 0.5 : 1);
}

rt::Point SelectedBuildingProperty::place() const {
  return isAttached() ? holder_->toStage({}) : piece_->getPosInScreen();
}

// A hanging piece is tried first. Otherwise the furniture that the map finds at the point decides,
// so another piece there wins; the rough bounding box counts when the map finds none.
bool SelectedBuildingProperty::isUnder(rt::Point stage) const {
  if (isAttached() && holder_->covers(stage, true)) return true;
  if (const auto seen = map().getHitFurniture(stage)) return seen == piece_;
  return piece_->stage() && piece_->boundsIn(*piece_->stage()).contains(stage);
}

// --- hanging ---

RoomTile SelectedBuildingProperty::tileBelow() const {
  return toRoom(map().screenToTile(holder_->toStage({})));
}

void SelectedBuildingProperty::attachOnMouse() {
  if (isAttached()) return;
  map().removeFurniture(piece_, false);
  // The holder takes over the piece's position and the piece goes to its origin, so nothing jumps
  // on the screen. The order matters: the position is read before it is reset.
  holder_->setPosition(piece_->x(), piece_->y());
  piece_->setPosition(0, 0);
  holder_->add(piece_);
  map().add(holder_);
}

void SelectedBuildingProperty::hangAt(rt::Point stage, double taken) {
  const auto hang = [this](rt::Point at) {
    const rt::Point place = map().fromStage(at);
    holder_->setPosition(place.x, place.y);
  };
  // Hung at the wished point first, so that the box below is measured there; the second call
  // corrects it.
  hang(stage);
  static constexpr double kInSight = 100;
  const auto missing = [](double from, double size, double length, double taken) {
    const double seen = std::min(size, kInSight) + taken;
    // Keeps 100 of the piece, or all of a smaller one, inside the window. For a width of 300 at
    // -250 in a window of 800, the range is -200 to 700, so it shifts by 50. The height taken is
    // kept free at both the top and the bottom.
    return std::clamp(from, seen - size, length - seen) - from;
  };
  const rt::Stage& window = rt::Runtime::current().stage();
  const rt::Rect box = piece_->boundsIn(window);
  hang(stage + rt::Point{missing(box.x, box.width, window.stageWidth(), 0),
                         missing(box.y, box.height, window.stageHeight(), taken)});
}

bool SelectedBuildingProperty::checkPlace() {
  const RoomTile tile = tileBelow();
  // A wall piece takes its direction from the tile, and has to turn before the test, which depends
  // on the direction.
  if (piece_->isWallObject())
    piece_->changeDir(FurnitureRow::directionAt(piece_->row(), tile, piece_->getDir()));
  map().diagram().checkPlace(*piece_, tile);
  const bool can = map().canAddFurniture(piece_->getID(), tile, piece_->getDir());
  if (can) {
    cannot_->remove();
  } else {
    const rt::Point middle = piece_->bounds().centre();
    cannot_->setPosition(middle.x - cannot_->width() / 2, middle.y - cannot_->height() / 2);
    holder_->add(cannot_);
  }
  return can;
}

bool SelectedBuildingProperty::unAttachFromMouse() {
  // The drag ends even if the piece can't be put down; it then goes on hanging and false is
  // returned.
  setDragged(false);
  if (!isAttached()) return true;
  if (!checkPlace()) return false;
  // Read while the holder is still on the map, since the tile comes from its place on the stage.
  const RoomTile tile = tileBelow();
  holder_->remove();
  map().addFurnitureExisted(piece_, tile, piece_->getDir());
  map().diagram().setAllTitleHide();
  fire(EventDef::UI_UPDATE_BUILD_COMFORT);
  return true;
}

bool SelectedBuildingProperty::canTurn() const {
  return !piece_->isWallObject() && piece_->getNextDir() != piece_->getDir();
}

// False means that a standing piece has no room in the next direction and stays as it was. A
// hanging one turns anywhere, and just has its place checked again.
bool SelectedBuildingProperty::turn() {
  if (!canTurn()) return true;
  const int next = piece_->getNextDir();
  if (isAttached()) {
    piece_->changeDir(next);
    checkPlace();
    return true;
  }
  // The piece's own tiles are freed first, or it would stand in its own way; if it doesn't fit,
  // they are blocked again.
  piece_->removeBlock();
  const bool fits = map().canAddFurniture(piece_->getID(), piece_->getPos(), next);
  if (fits) {
    piece_->updatePosDir(piece_->getPos(), next);
    map().diagram().checkPlace(*piece_, piece_->getPos());
  } else {
    piece_->setBlock();
  }
  return fits;
}

// --- leaving ---

void SelectedBuildingProperty::takeAway() {
  if (isAttached()) {
    holder_->remove();
  } else {
    map().removeFurniture(piece_, false);
  }
}

// Meant for a piece that stood in the club when selected, as the constructor notes the old place
// for that type alone. It has to be taken away first, from the holder or from its new tile.
void SelectedBuildingProperty::putBack() {
  takeAway();
  map().addFurnitureExisted(piece_, furnitureOrigPos_, furnitureOrigDir_);
}

}  // namespace velora
