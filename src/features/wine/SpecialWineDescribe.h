#pragma once

// What the coloured places of the mixing queue are for, and which comfort opens them.

#include "features/wine/SpecialWineDescribeUI.h"

namespace velora {

class SpecialWineDescribe : public SpecialWineDescribeUI {
  void onCompCreated() override;
};

}  // namespace velora
