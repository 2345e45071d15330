#pragma once

// What the next level of a drink takes and brings.

#include "features/wine/Dialog_jiushuiUPUI.h"

namespace velora {

class OneWineUplevelConfirm : public Dialog_jiushuiUPUI {
 public:
  void setContext(int wineID);

 private:
  void onCompCreated() override;
  void update();
  void submit();

  int wineID_ = 0;
};

}  // namespace velora
