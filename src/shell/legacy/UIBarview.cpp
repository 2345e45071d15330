/*
 * Shows part of a bar through a rectangular mask. Each update works the mask out anew from the
 * full bounds, which are measured before the mask joins the picture, so earlier values leave no
 * trace.
 */
#include "shell/legacy/UIBarview.h"

#include <algorithm>

#include "runtime/display/Container.h"

namespace velora {

UIBarview::UIBarview(const Ref<rt::DisplayObject>& view, Mode mode)
    : view_(view), mode_(mode), full_(view->localBounds()), mask_(make<rt::Shape>()) {
  view_->setTakesPointer(false);
  mask_->rect(full_, {});
  if (auto* box = dynamic_cast<rt::Container*>(view_.get())) {
    box->add(mask_);
  } else {  // a mask without a parent lies in that of what it masks
    mask_->setPosition(view_->x(), view_->y());
    mask_->setScaleX(view_->scaleX());
    mask_->setScaleY(view_->scaleY());
  }
  view_->setMask(mask_);
}

void UIBarview::update(double current, double maximum) {
  const double part = maximum > 0 ? std::clamp(current / maximum, 0.0, 1.0) : 0;
  rt::Rect shown = full_;
  if (mode_ == Mode_Up) {
    shown.height *= part;
    // With bounds from y 0 to 40, half gives height 20 and y 20: the lower edge stays.
    shown.y = full_.bottom() - shown.height;
  } else {
    shown.width *= part;
  }
  mask_->clear();
  mask_->rect(shown, {});
}

}  // namespace velora
