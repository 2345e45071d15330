/*
 * Puts an IconLabel on the skin as the button's target, so that it is sized along with it, and
 * switches its style with the selection.
 */
#include "ui/zk/Button.h"

namespace velora::zk {

void Button::configUI() {
  BaseButton::configUI();
  label_ = make<IconLabel>();
  label_->setTabEnabled(false);
  label_->setAlign(IconLabel::CENTER);
  setTarget(label_);
}

void Button::configStyle() {
  BaseButton::configStyle();
  label_->setStyle(getStyleProp("labelStyle"));
}

void Button::drawBackground() {
  BaseButton::drawBackground();
  const Value whenSelected = getStyleProp("selectedLabelStyle");
  // Without a selectedLabelStyle the label keeps the style that configStyle() gave it.
  if (!whenSelected.none()) label_->setStyle(selected() ? whenSelected : getStyleProp("labelStyle"));
}

}  // namespace velora::zk
