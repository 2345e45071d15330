#pragma once

// The number that waits for the player at what opens it.

#include <algorithm>
#include <string>

#include "ui/BadgeUI.h"

namespace velora {

/// Shows a number in a layout's <Badge>, at most 999, and no badge for 0.
inline void showCount(BadgeUI& badge, int count) {
  badge.label_messageCount->setText(std::to_string(std::min(count, 999)));
  badge.label_messageCount->setSize(count > 99 ? 11 : 14);
  badge.setVisible(count > 0);
}

}  // namespace velora
