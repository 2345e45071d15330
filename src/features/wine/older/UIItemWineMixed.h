#pragma once

// A drink in the older mixing window: what it costs, its stock in up to eight units, and its upgrades. Its
// batches are picked in the drinks window.

#include "features/wine/FinishBox.h"
#include "features/wine/WineStore.h"
#include "features/wine/older/SkinCell.h"
#include "shell/legacy/UIBarview.h"
#include "shell/legacy/UITooltip.h"

namespace velora {

/// A unit of a drink's stock, and what is on its way to it.
struct StockUnit {
  enum State { FULL = 1, PARTLY, EMPTY, NEXT, LOCKED };
  State state = LOCKED;
  int wineId = 0;
  int numOfStock = 0, currNum = 0;    // portions that it holds when full, and now
  bool showAdd = false;               // a batch that is being mixed comes here
  bool showPreAdd = false;            // one that has just been picked
  int currAdd = -1, currPreAdd = -1;  // so much of it; -1 for all
  std::string tip;
  bool operator==(const StockUnit&) const = default;

  /// All eight. Stock stands in the last ones; what comes goes on downwards from there.
  static std::vector<StockUnit> of(const WineStoreInfo& drink);
};

class UIItemStock : public SkinCell {
 public:
  UIItemStock() : SkinCell("item_jiutong") {}

 private:
  void initView() override;
  void updateView() override;

  std::vector<UIBarview> fills_;
  Ref<zk::BaseButton> grow_;
  UITooltip tip_;
};

class UIItemWineMixed : public SkinCell {
 public:
  UIItemWineMixed() : SkinCell("item_tiaojiu") {}

 private:
  void initView() override;
  void updateView() override;
  void dispose() override;
  void updateTime();
  int wineID() const;

  Ref<trelis::Image> picture_;
  Ref<zk::BaseButton> levelUp_, unlock_, cancel_, finishNow_;
  bool canUnlock_ = false;
  std::vector<StockUnit> lower_, upper_;  // units 1 to 4, and 5 to 8
  Ref<zk::SimpleTileList> lowerList_, upperList_;
  FinishBox finish_;
  UITooltip tip_, stockTip_, growTip_;
};

}  // namespace velora
