#pragma once

// What the next mixing glass takes. It opens one more place of the queue.

#include "features/wine/DialogWineUpgradeConfirmUI.h"

namespace velora {

class MixingGlassUpgrade : public DialogWineUpgradeConfirmUI {
 public:
  /// For the glass after the present one.
  void setContext();

 private:
  void onCompCreated() override;
  void submit();
};

}  // namespace velora
