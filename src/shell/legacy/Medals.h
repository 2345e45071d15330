#pragma once

// The mark of a paid membership: of the five in a group, btn_vip1 to btn_vip5, the one of its level.

#include <string>

#include "shell/legacy/IUIModule.h"

namespace velora {

/// The group hides without a membership.
inline void showMedal(rt::DisplayObject& group, std::uint32_t level) {
  group.setVisible(level > 0);
  for (std::uint32_t each = 1; each <= 5; ++each) {
    if (auto* medal = IUIModule::find(&group, "btn_vip" + std::to_string(each)))
      medal->setVisible(each == level);
  }
}

}  // namespace velora
