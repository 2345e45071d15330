#pragma once

// Congratulates on a new colour of mixing places.

#include "features/wine/DialogWineUpNoticeUI.h"
#include "features/wine/WineNotices.h"

namespace velora {

class WineUpdateNotice : public DialogWineUpNoticeUI {
 public:
  void say(const WineNotice& notice);

 private:
  void onCompCreated() override;
};

}  // namespace velora
