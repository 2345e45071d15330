#pragma once

// What the next mixing glass takes. It opens one more place of the queue.

#include "features/wine/MixingGlassUpgradeUI.h"

namespace velora {

class MixingGlassUpgrade : public MixingGlassUpgradeUI {
 public:
  /// For the glass after the present one.
  void setContext();

 private:
  void onCompCreated() override;
  void submit();
};

}  // namespace velora
