#pragma once

// What the player's hand does to the club while it is furnished: the controller's states 1 to 4, and the end
// of an edit.
//
//   1  nothing is selected: a tap on a piece selects it
//   2  the selected piece stands in the club: a finger that moves on it lifts and drags it
//   3  it hangs where it can't stand; it lands by itself as soon as it can
//   4  it is dragged, 50 above the finger; near an edge of the stage the club scrolls
//
// A drag that begins beside the piece moves the view. One piece is edited at a time; selecting another one
// cancels the edit, only ok() keeps it.

#include <memory>
#include <optional>

#include "club/Controller.h"
#include "features/building/SelectedBuildingProperty.h"

namespace velora {

class BuildingEditor;

/// What all four have in common.
class BuildingState : public BaseControllerState {
 public:
  explicit BuildingState(BuildingEditor& editor) : editor_(editor) {}
  /// Selects the piece there.
  void onTap(rt::Point stage) override;

 protected:
  BuildingEditor& editor_;
};

class ControllerStateBuildingSelect : public BuildingState {
 public:
  using BuildingState::BuildingState;
  void onSwitchIn(ControllerSwitchSignal&) override;
};

class ControllerStateBuildingSelected : public BuildingState {
 public:
  using BuildingState::BuildingState;
  void onSwitchIn(ControllerSwitchSignal&) override;
  void onMouseDown(const rt::PointerEvent& event) override;
  void onMouseMove(const rt::PointerEvent& event) override;
  void onMouseUp(const rt::PointerEvent& event) override;
  void onTap(rt::Point stage) override;
  void onFrame() override;

 private:
  std::optional<rt::Point> grip_;  // where a finger holds the piece, before it is dragged
  bool onPiece_ = false;           // the last press meant it; a tap counts for what it began on
};

class ControllerStateBuildingNoPlace : public ControllerStateBuildingSelected {
 public:
  using ControllerStateBuildingSelected::ControllerStateBuildingSelected;
  void onFrame() override;
};

class ControllerStateBuildingMoving : public BuildingState {
 public:
  using BuildingState::BuildingState;
  void onSwitchIn(ControllerSwitchSignal&) override;
  void onSwitchOut(ControllerSwitchSignal&) override { scrolling_.end(); }
  void onMouseDown(const rt::PointerEvent&) override {}
  void onMouseMove(const rt::PointerEvent& event) override;
  void onMouseUp(const rt::PointerEvent& event) override;
  void onFrame() override;

 private:
  void scroll();
  rt::Point finger_, hold_;  // the piece's place, from the finger
  Subscription scrolling_;
  Scope scope_;
};

class BuildingEditor {
 public:
  BuildingEditor();

  static Controller& controller();
  /// None while nothing is edited.
  SelectedBuildingProperty* piece() const { return piece_.get(); }
  /// Cancels the edit before, unless that can't be done.
  void select(const Ref<Furniture>& piece);
  /// A piece that has been paid or taken from storage comes to the free place nearest to the middle of the
  /// screen, or onto a tile.
  void add(const Furniture::Row& row, SelectedBuildingProperty::Type type, std::uint32_t endUseTime,
           std::optional<RoomTile> tile = {});
  /// Nothing is edited any more, whatever became of it.
  void end();

  // The buttons beside the piece

  void ok();
  /// A piece of the club goes back to where it stood, one from storage into storage, a purchase is undone.
  /// False when that can't be done now.
  bool cancel();
  /// Asks first.
  void sell();
  bool recycle();
  void turn();

  /// Shows the buttons. They are out of the way while the club is held.
  void showPanel(bool held);
  /// They stay beside the piece, whatever moves it: the club's view, its zoom, another window.
  void followPiece();

 private:
  /// Where a new piece can stand, nearest to the middle of the stage; the view comes along.
  static RoomTile startOf(const Furniture::Row& row);
  bool sellNow();
  /// The edit ends without the piece.
  void remove();

  std::unique_ptr<SelectedBuildingProperty> piece_;
  ControllerStateBuildingSelect select_{*this};
  ControllerStateBuildingSelected selected_{*this};
  ControllerStateBuildingNoPlace noPlace_{*this};
  ControllerStateBuildingMoving moving_{*this};
};

}  // namespace velora
