#pragma once

// The trader's window: what he gives for materials, in lists by the kind of exchange.

#include <vector>

#include "features/shop/ExchangeManager.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/PictureAt.h"
#include "shell/legacy/UITabGroup.h"
#include "shell/legacy/UITooltip.h"
#include "ui/zk/ListItem.h"
#include "ui/zk/SimpleTileList.h"

namespace velora {

class UIExchange : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void onTabClick(int index);
  void turn(int pages);
  void showPage();
  void release() override;

  UITabGroup tabs_;
  Ref<zk::SimpleTileList> list_;
  std::vector<const ExchangeManager::Row*> rows_;
};

/// One exchange: the materials held and needed, the cups, what it gives and how often it can still be had.
class UIItemExchange : public zk::ListItem {
  void initView() override;
  void updateView() override;
  void showMaterials(const ExchangeManager::Row& row);
  void showCups(const ExchangeManager::Row& row);
  void showLock(const ExchangeManager::Row& row);
  rt::DisplayObject& part(std::string_view name) const { return *view().child(name); }
  void write(std::string_view name, const std::string& text) const;

  Ref<zk::BaseButton> exchange_;
  PictureAt materials_[4], prize_, guest_;
  UITooltip materialTips_[4], cupTip_;
};

}  // namespace velora
