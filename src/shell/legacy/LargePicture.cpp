#include "shell/legacy/LargePicture.h"

#include <algorithm>

#include "runtime/display/Container.h"
#include "runtime/display/Shape.h"
#include "runtime/display/Stage.h"

namespace velora {

void LargePicture::show(rt::Stage& stage, const Ref<rt::PictureData>& data, rt::Point pointer) {
  hide();
  constexpr double kCorner = 30;
  auto picture = make<rt::Picture>(data);
  auto shape = make<rt::Shape>();
  shape->roundRect(data->rect(), kCorner, {});
  picture->setMask(shape);
  shown_ = make<rt::Container>();
  shown_->add(picture);
  shown_->setTakesPointer(false);
  shown_->setChildrenTakePointer(false);
  const double scale =
      std::min({1.0, stage.stageWidth() / data->width(), stage.stageHeight() / data->height()});
  size_ = {data->width() * scale, data->height() * scale};
  shown_->setScale(scale);
  shown_->setFilters({rt::Glow{.colour = 0, .alpha = 0.8, .blurX = 35, .blurY = 35, .strength = 2}});
  stage.add(shown_);
  follow(pointer);
}

void LargePicture::follow(rt::Point pointer) {
  if (!shown_ || !shown_->stage()) return;
  constexpr double kAside = 20;
  const double width = shown_->stage()->stageWidth(), height = shown_->stage()->stageHeight();
  rt::Point at{(width - size_.x) / 2, (height - size_.y) / 2};
  if (rt::Rect{at.x, at.y, size_.x, size_.y}.contains(pointer)) {
    at.x = std::max(0.0, pointer.x - size_.x - kAside);
  }
  shown_->setPosition(at.x, std::min(at.y, height - size_.y));
}

void LargePicture::hide() {
  if (const auto shown = std::exchange(shown_, nullptr)) shown->remove();
}

}  // namespace velora
