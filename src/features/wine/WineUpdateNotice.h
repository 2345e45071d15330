#pragma once

// Congratulates on a new colour of mixing places.

#include "features/wine/WineNotices.h"
#include "features/wine/WineUpdateNoticeUI.h"

namespace velora {

class WineUpdateNotice : public WineUpdateNoticeUI {
 public:
  void say(const WineNotice& notice);

 private:
  void onCompCreated() override;
};

}  // namespace velora
