#pragma once

// A party in the list: who gives it, who may come, how many are there, what there is to drink and to play.

#include "features/hall/rooms.schema.h"
#include "shell/legacy/PictureAt.h"
#include "shell/legacy/UITooltip.h"
#include "ui/zk/ListItem.h"

namespace velora {

class UIItemParty : public zk::ListItem {
  void initView() override;
  void updateView() override;

  /// In the places from the first one on.
  void showGoods(const rmpkg::CSGoodsInfo& goods);
  void showGood(std::size_t place, const std::string& picture, const std::string& tip);

  static constexpr std::size_t kPlaces = 6;
  PictureAt head_;
  std::array<PictureAt, kPlaces> goods_;
  std::array<UITooltip, kPlaces> tips_;
  UITooltip cityTip_;
};

}  // namespace velora
