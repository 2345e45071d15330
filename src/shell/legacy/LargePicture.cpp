/*
 * Builds a new container around one masked picture for each showing, scales it into the free room
 * and adds it to the stage; the next show(), hide() or the destructor takes it off again. shown_
 * is the only state between calls. Mask and picture use the data's own size, since position and
 * scale are set on the container that holds both.
 */
#include "shell/legacy/LargePicture.h"

#include <algorithm>

#include "runtime/display/Container.h"
#include "runtime/display/Shape.h"
#include "runtime/display/Stage.h"

namespace velora {

void LargePicture::show(rt::Stage& stage, const Ref<rt::PictureData>& data, const rt::Rect& small) {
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
  const auto placeIn = [&data](const rt::Rect& room) {
    const double scale = std::min({1.0, room.width / data->width(), room.height / data->height()});
    const rt::Point size{data->width() * scale, data->height() * scale};
    return rt::Rect{room.centre().x - size.x / 2, room.centre().y - size.y / 2, size.x, size.y};
  };
  const double width = stage.stageWidth(), height = stage.stageHeight();
  rt::Rect place = placeIn({0, 0, width, height});
  // With a stage 800 wide and a small one from 350 to 450, the middle is covered, and 330 remain
  // on either side. The tie goes to the right, because left must be larger to win.
  if (!place.intersect(small).empty()) {
    constexpr double kAside = 20;
    const double left = small.x - kAside, right = small.right() + kAside;
    place = placeIn(left > width - right ? rt::Rect{0, 0, left, height}
                                         : rt::Rect{right, 0, width - right, height});
  }
  shown_->setPosition(place.x, place.y);
  shown_->setScale(place.width / data->width());
  shown_->setFilters({rt::Glow{.colour = 0, .alpha = 0.8, .blurX = 35, .blurY = 35, .strength = 2}});
  stage.add(shown_);
}

void LargePicture::hide() {
  if (const auto shown = std::exchange(shown_, nullptr)) shown->remove();
}

}  // namespace velora
