#pragma once

// What the player does in a party room, in the lower right corner. Buttons of other features are theirs, see
// IPartyManager.h; what waits behind one stands over its corner.

#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UITooltip.h"

namespace velora {

class UIPartyTool : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  void setScreenState(bool full, bool screenChange = true) override;

 private:
  static void goBack();
  void setUpTreats();
  void treatAll(int type);
  void showCounts(bool news);
  void showMusic();

  std::array<UITooltip, 10> tips_;
  std::map<std::string, int> counts_;  // as they are shown
  Subscription shot_;                  // while its button is hidden
};

}  // namespace velora
