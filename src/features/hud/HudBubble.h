#pragma once

// A bubble by which the HUD says something: HudBubble.xml, as wide as the layout wants it.

#include "features/hud/HudBubbleUI.h"

namespace velora::hud {

/// Writes a marked-up text into its middle.
inline void say(HudBubbleUI& bubble, const std::string& markup) {
  constexpr double kMargin = 10, kMiddle = 30;
  const double width = bubble.width();
  const bool left = bubble.tag.text() == "left";
  bubble.pic_sheet->setWidth(width);
  bubble.pic_sheet->setScaleX(left ? -1 : 1);
  bubble.pic_sheet->setX(left ? width : 0);
  bubble.label_text->setWidth(width - 2 * kMargin);
  bubble.label_text->setText(markup);
  bubble.label_text->setY(kMiddle - bubble.label_text->getTextHeight() / 2);
}

}  // namespace velora::hud
