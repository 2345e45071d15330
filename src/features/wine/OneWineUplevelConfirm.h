#pragma once

// What the next level of a drink takes and brings.

#include "features/wine/OneWineUplevelConfirmUI.h"

namespace velora {

class OneWineUplevelConfirm : public OneWineUplevelConfirmUI {
 public:
  void setContext(int wineID);

 private:
  void onCompCreated() override;
  void update();
  void submit();

  int wineID_ = 0;
};

}  // namespace velora
