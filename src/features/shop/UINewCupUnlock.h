#pragma once

// Announces a cup that exchanging has won, with its comfort. One shows at a time; others are not repeated.

#include "features/shop/Cups.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/PictureAt.h"

namespace velora {

class UINewCupUnlock : public IUIModule {
 public:
  static void announce(Cups::Cup cup, std::uint32_t comfort);

  void show(Ref<rt::DisplayObject> skin) override;

 private:
  PictureAt cup_;
};

}  // namespace velora
