#pragma once

// What the coloured places of the mixing queue are for, and which comfort opens them.

#include "features/wine/Dialog_teshujiuUI.h"

namespace velora {

class SpecialWineDescribe : public Dialog_teshujiuUI {
  void onCompCreated() override;
};

}  // namespace velora
