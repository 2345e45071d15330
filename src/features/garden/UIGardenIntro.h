#pragma once

// The garden's notice: it is still to come. Nothing opens it.

#include "shell/legacy/IUIModule.h"

namespace velora {

class UIGardenIntro : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
};

}  // namespace velora
