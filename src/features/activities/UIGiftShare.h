#pragma once

// What a present of the Halloween adventure held: up to six things.

#include <array>
#include <vector>

#include "shell/legacy/GiftTip.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/PictureAt.h"

namespace velora {

class UIGiftShare : public IUIModule {
 public:
  /// The player has them already.
  static void open(std::vector<GiftEntry> gains);

  void show(Ref<rt::DisplayObject> skin) override;
  void setContext(const std::vector<GiftEntry>& gains);

 private:
  std::array<PictureAt, 6> pictures_;
};

}  // namespace velora
