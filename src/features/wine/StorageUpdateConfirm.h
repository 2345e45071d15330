#pragma once

// Asks whether to make room for one more batch of a drink.

#include "features/wine/StorageUpdateConfirmUI.h"

namespace velora {

class StorageUpdateConfirm : public StorageUpdateConfirmUI {
 public:
  void setContext(int wineID);

 private:
  void onCompCreated() override;
  int wineID_ = 0;
};

}  // namespace velora
