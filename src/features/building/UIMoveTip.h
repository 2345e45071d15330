#pragma once

// Says that the club has moved, and what its new place pays.

#include "shell/legacy/IUIModule.h"

namespace velora {

class UIMoveTip : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
};

}  // namespace velora
