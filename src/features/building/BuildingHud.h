#pragma once

// The display over the club while it is furnished: above, balance and comfort with what this visit changes;
// below, either the lists of furniture or, around the piece that is being moved about, its buttons.

#include "features/building/BuildHudBottomPartUI.h"
#include "features/building/BuildHudControllerUI.h"
#include "features/building/BuildHudLTUI.h"
#include "features/building/BuildingHudUI.h"
#include "features/building/BuildingItem.h"
#include "features/building/SelectedBuildingProperty.h"
#include "runtime/input/DoubleClick.h"

namespace velora {

/// What the server has in large figures, what this visit adds or takes in small ones.
class BuildingHudUpperController {
 public:
  explicit BuildingHudUpperController(BuildHudLTUI& ui);
  void update();

 private:
  static void updataLabel(trelis::Label& label, std::int64_t value);
  BuildHudLTUI& ui_;
  Scope scope_;
};

/// The lists, and what a tap on their cards does.
class BuildingHudBottomController {
 public:
  explicit BuildingHudBottomController(BuildHudBottomPartUI& ui);
  void onShow();
  void tab_switch(FurnitureLists::Tab tab, int filter = -1);
  /// Shows where a piece can be bought.
  void find(std::uint32_t id);

 private:
  static constexpr int ITEM_JIANJU = 135;

  FurnitureLists::Tab tab() const { return static_cast<FurnitureLists::Tab>(ui_.tab_level1->selectIndex()); }
  trelis::SelectableButtonGroup& filters() const;
  /// The lists have changed: they are shown anew, from the start or, with `stay`, where they were.
  void updateList(bool stay = false);
  /// Makes and fills the cards that can be seen.
  void fill();
  void take(const FurnitureLists::Row& offer);
  void take(const FurnitureLists::Stack& stack);
  /// Puts a floor, a wall or the club's door in place of the present one, unless it can't be paid.
  void changeExFrn(const FurnitureLists::Row& row, const std::function<bool()>& pay);

  BuildHudBottomPartUI& ui_;
  std::vector<const FurnitureLists::Row*> offers_;
  std::vector<FurnitureLists::Stack> stored_;
  std::vector<Ref<BuildingItem>> cells_;  // by their place in the list; none before they are seen
  Ref<rt::DisplayObject> length_;         // as long as the list
  std::size_t entries_ = 0;
  bool stale_ = false;
  rt::DoubleClick tap_;
  Scope scope_;
};

class BuildingHud : public BuildingHudUI {
 public:
  enum State { STATE_SELECTING, STATE_EDITING };

  void onShow() override;
  void setState(State state);
  /// Shows the buttons for this piece, on the stage: below it, or above it where there is no room.
  void edit(const SelectedBuildingProperty& piece);
  /// Puts them beside where the piece is now.
  void follow(const SelectedBuildingProperty& piece);

 private:
  void onCompCreated() override;

  std::optional<BuildingHudUpperController> upperPartController_;
  std::optional<BuildingHudBottomController> bottomPartController_;
};

}  // namespace velora
