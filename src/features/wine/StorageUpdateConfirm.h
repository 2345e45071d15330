#pragma once

// Asks whether to make room for one more batch of a drink.

#include "features/wine/Dialog_upStorageUI.h"

namespace velora {

class StorageUpdateConfirm : public Dialog_upStorageUI {
 public:
  void setContext(int wineID);

 private:
  void onCompCreated() override;
  int wineID_ = 0;
};

}  // namespace velora
