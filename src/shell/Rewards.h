#pragma once

// Fills the box in which a dialog hands something over:
//
//   <Dialog><RewardBox var="box"/></Dialog>
//
//   showRewards(*box, {{"png.elements.money", "2000"}, {"res/icon/item/12001.png", "×2"}});

#include <string>
#include <vector>

#include "ui/RewardBoxUI.h"
#include "ui/RewardTileUI.h"

namespace velora {

struct Reward {
  std::string picture;  // a symbol or an address
  std::string amount;
};

void showReward(RewardTileUI& tile, const Reward& reward);

/// Shows up to four things in the middle of the box.
void showRewards(RewardBoxUI& box, const std::vector<Reward>& rewards);

}  // namespace velora
