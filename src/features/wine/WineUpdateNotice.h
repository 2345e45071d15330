#pragma once

// Congratulates on a drink: a new one, more room for it, a higher level; and on a new colour of mixing
// places.

#include "features/wine/WineNotices.h"
#include "features/wine/WineUpdateNoticeUI.h"

namespace velora {

class WineUpdateNotice : public WineUpdateNoticeUI {
 public:
  void updatePage(int picId, const std::string& wineName);
  void updateStore(int picId, const std::string& wineName, int units);
  void updateWine(int picId, const std::string& wineName, int level);
  void say(const WineNotice& notice);

 private:
  void onCompCreated() override;
};

}  // namespace velora
