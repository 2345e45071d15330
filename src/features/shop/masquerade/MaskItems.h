#pragma once

// The cells of the masquerade's lists: a costume or a piece of furniture, what it costs, and a button to get
// it. What they show is a row of the exchanges, of which only the first material counts.

#include "features/shop/ExchangeManager.h"
#include "shell/legacy/PictureAt.h"
#include "shell/legacy/UITooltip.h"
#include "ui/zk/BaseButton.h"
#include "ui/zk/ListItem.h"

namespace velora {

class MaskItem : public zk::ListItem {
 protected:
  void begin(const char* skin);
  const ExchangeManager::Row* row() const;
  rt::DisplayObject& part(std::string_view name) const { return *view().child(name); }
  void showPrice(const std::string& price);

  PictureAt picture_;
  UITooltip tip_;
  Ref<zk::BaseButton> exchange_;
};

class UIItemMaskFrn : public MaskItem {
  void initView() override { begin("item_jiajuduihuan"); }
  void updateView() override;
};

/// Once a costume is owned, it can be put on in a room.
class UIItemMaskAvatar : public MaskItem {
  void initView() override;
  void updateView() override;
  void dress();
  std::uint32_t outfit() const;

  Ref<zk::BaseButton> dress_;
};

}  // namespace velora
