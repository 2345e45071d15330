#pragma once

// Whose party it is, what it is called, how many are there and how long it goes on: in the upper right
// corner. When the hour is over, it asks the server to end the room.

#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UITooltip.h"

namespace velora {

class UIPartyTop1 : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void showTime();
  void showPeople();
  void showHead();
  static void showHost();

  std::array<UITooltip, 4> tips_;
};

}  // namespace velora
