#pragma once

// Congratulates on a drink: a new one, more room for it, a higher level; and on a new colour of mixing
// places.

#include <string>

#include "features/wine/DialogWineUpNoticeUI.h"

namespace velora {

class WineUpdateNotice : public DialogWineUpNoticeUI {
 public:
  void updatePage(int picId, const std::string& wineName);
  void updateStore(int picId, const std::string& wineName, int units);
  void updateWine(int picId, const std::string& wineName, int level);
  /// 0 to 3.
  void updateColour(int colour);

 private:
  void onCompCreated() override;
  void say(const std::string& text, const std::string& picture, int units, int stars);
};

}  // namespace velora
