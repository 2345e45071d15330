#pragma once

// The older bag: things by kind, five to a page. Players see MyItemWindow; this one opens by its name only.

#include <vector>

#include "features/shop/deals.schema.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/PictureAt.h"
#include "shell/legacy/UITabGroup.h"
#include "ui/zk/ListItem.h"
#include "ui/zk/SimpleTileList.h"

namespace velora {

class UIBag : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void release() override;
  void fill();
  void turn(int page);

  UITabGroup tabs_;
  Ref<zk::SimpleTileList> list_;
  std::vector<std::uint32_t> items_;
};

class UIItemBag : public zk::ListItem {
  void initView() override;
  void updateView() override;
  const cspkg::CSPackageItem* item() const;

  Ref<zk::BaseButton> use_, sell_;
  PictureAt picture_;
};

}  // namespace velora
