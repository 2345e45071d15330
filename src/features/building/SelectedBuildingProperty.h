#pragma once

// The piece of furniture that the player is moving about: selected in the club, or just taken from a list.
//
// It glows and blinks for as long as this object lives, and the building grid shows where it can stand. It
// stands in the club, or hangs above everything there: attachOnMouse() lifts it, unAttachFromMouse() puts it
// down where it can stand.

#include "club/Furniture.h"
#include "runtime/display/Container.h"

namespace velora {

class SelectedBuildingProperty {
 public:
  /// Where it came from.
  enum Type { TYPE_BUY_FURNITURE, TYPE_STORAGE_FURNITURE, TYPE_SCENE_FURNITURE };

  /// A piece that isn't in the club yet is put on this tile, or hangs there when it can't stand on it.
  SelectedBuildingProperty(Ref<Furniture> piece, Type type, RoomTile tile);
  ~SelectedBuildingProperty();
  SelectedBuildingProperty(const SelectedBuildingProperty&) = delete;

  const Ref<Furniture>& furnityreObj() const { return piece_; }
  Type editingBuildingType() const { return type_; }
  bool isAttached() const { return holder_->parent() != nullptr; }
  /// Its front corner on the stage.
  rt::Point place() const;
  /// Whether a finger there means it: it is seen there, or nothing but the empty floor right beside it.
  bool isUnder(rt::Point stage) const;

  /// Lifts it off its tiles; it stays where it is seen.
  void attachOnMouse();
  /// Hangs it there. Enough of it stays within the window to take hold of, clear of what is `taken` above and
  /// below.
  void hangAt(rt::Point stage, double taken = 0);
  /// While a finger drags it, it is see-through.
  void setDragged(bool dragged);
  /// Whether it can stand where it hangs. Shows that on the grid and on the piece.
  bool checkPlace();
  /// Puts it down there. False when it can't.
  bool unAttachFromMouse();
  /// What hangs on a wall looks away from it, and other pieces may have one side only.
  bool canTurn() const;
  /// To its next direction. False, and it stays as it is, when a piece in the club has no room for that.
  bool turn();

  /// Takes it away, from the club or off the pointer.
  void takeAway();
  /// Back to where it stood when it was selected.
  void putBack();

 private:
  RoomTile tileBelow() const;
  void blink();

  const Ref<Furniture> piece_;
  const Type type_;
  RoomTile furnitureOrigPos_;
  int furnitureOrigDir_ = 0;
  Ref<rt::Container> holder_ = make<rt::Container>();  // on the map; its origin is the piece's
  Ref<rt::Picture> cannot_;
  bool dragged_ = false, fades_ = true;
  Scope scope_;
};

}  // namespace velora
