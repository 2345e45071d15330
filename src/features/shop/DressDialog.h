#pragma once

// The wardrobe: all outfits for the player's sex, those owned, and those not. One is tried on by a tap.

#include "features/shop/DressDialogUI.h"
#include "features/shop/dressUp.h"

namespace velora {

class DressDialog : public DressDialogUI {
 public:
  /// Each opening begins with the outfit worn.
  void show();

 private:
  void onCompCreated() override;
  void offStage() override;
  void update();
  void choose(std::uint32_t outfit);
  void showChoice();
  void save();
  void draw(part_dressUI& cell, const dressUp::Row& outfit);
};

}  // namespace velora
