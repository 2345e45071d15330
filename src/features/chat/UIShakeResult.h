#pragma once

// Whom a shake has found: up to three people, each on a card from which the player greets them, follows them
// to their party, or looks at what they tell of themselves. The next shake can begin here, too; a shadow on
// its button shows how long that takes.

#include <optional>

#include "features/chat/ShakeUsrInfo.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/PictureAt.h"
#include "shell/legacy/UIBarview.h"
#include "shell/legacy/UITooltip.h"
#include "ui/zk/ListItem.h"
#include "ui/zk/SimpleTileList.h"

namespace velora {

class UIShakeItem : public zk::ListItem {
 protected:
  void initView() override;
  void updateView() override;

 private:
  PictureAt head_;
  UITooltip city_, sign_;
  Ref<zk::BaseButton> party_;
};

class UIShakeResult : public IUIModule {
 public:
  static constexpr int INTERVAL = 200;  // ms between two looks of the shadow

  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void release() override { list_->dispose(); }
  void showResult();
  /// Of the people on the cards, what is known now.
  void update();
  void countDown();

  std::vector<ShakeUsrInfo> people_;
  Ref<zk::SimpleTileList> list_;
  std::optional<UIBarview> wait_;
  Subscription tick_;
};

}  // namespace velora
