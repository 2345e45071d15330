/*
 * Fills the tiles of a reward box and centres the row in it.
 */
#include "shell/Rewards.h"

#include "ui/trelis/Rows.h"

namespace velora {

void showReward(RewardTileUI& tile, const Reward& reward) {
  tile.pic->setDataSource(reward.picture);
  tile.label_count->setText(reward.amount);
}

void showRewards(RewardBoxUI& box, const std::vector<Reward>& rewards) {
  trelis::showRows<RewardTileUI>(*box.list, rewards, showReward);
  const auto& tiles = box.list->items();
  // Without a tile for the last reward there is nothing to measure.
  if (rewards.empty() || rewards.size() > tiles.size()) return;
  const trelis::Component& last = *tiles[rewards.size() - 1];
  // In a box 400 wide, with the last tile ending at 160, the list starts at 120.
  box.list->setX((box.width() - last.x() - last.width()) / 2);
}

}  // namespace velora
