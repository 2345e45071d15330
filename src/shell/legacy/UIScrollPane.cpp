/*
 * Scrolls a holder inside a clipped window. The buttons, the wheel, the drag and a change of
 * height all go through moveThumb(), which keeps the thumb within its way and derives the place of
 * the content from it. So position_ leads and the content follows, except in heightChanged(),
 * which works out the thumb from where the content stands.
 */
#include "shell/legacy/UIScrollPane.h"

#include <algorithm>

#include "runtime/Runtime.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

namespace {

constexpr double kPadding = 6;  // by which the thumb reaches over the buttons
// Ways of the thumb, not of the content: the longer the content, the farther one step takes it.
constexpr double kStep = 48, kWheelStep = 10;

}  // namespace

UIScrollPane::UIScrollPane(rt::Container& screen, std::string_view placeholder) {
  rt::DisplayObject *thumb = screen.child("btn_scrollbar"), *up = screen.child("btn_up"),
                    *down = screen.child("btn_down"), *area = screen.child(placeholder);
  if (!thumb || !up || !down || !area)
    throw std::invalid_argument("a scroll pane lacks a part of its screen");
  top_ = up->bounds().bottom() - kPadding;
  bottom_ = down->bounds().y - thumb->height() + kPadding;
  // moveThumb() shifts the thumb by differences from this, so the button's own y need not equal
  // it.
  position_ = thumb->y();

  auto window = make<rt::Container>();
  const rt::Rect place = area->bounds();
  showHeight_ = place.height;
  window->setPosition(place.x, place.y);
  window->setScrollRect(rt::Rect{0, 0, place.width, place.height});
  window->add(content_);
  screen.addAt(window, screen.indexOf(area));
  area->remove();

  thumb_ = zk::ButtonUtil::toButton(thumb);
  up_ = zk::ButtonUtil::toButton(up);
  down_ = zk::ButtonUtil::toButton(down);
  thumb_->on(scope_, rt::PointerEvent::Press, [this] { drag(); });
  up_->on(scope_, rt::PointerEvent::Press, [this] { moveThumb(position_ - kStep); });
  down_->on(scope_, rt::PointerEvent::Press, [this] { moveThumb(position_ + kStep); });
  screen.on(scope_, rt::PointerEvent::Wheel,
            [this](rt::PointerEvent& event) { moveThumb(position_ - event.wheel * kWheelStep); });
  content_->heightChange.listen(scope_, [this] { heightChanged(); });
  heightChanged();
}

void UIScrollPane::drag() {
  rt::Stage& stage = rt::Runtime::current().stage();
  const auto pointer = [this] {
    return thumb_->parent()->fromStage(rt::Runtime::current().input().pointer()).y;
  };
  drag_.end();
  // The grip is taken once, at the press, so the thumb does not jump to the pointer. Listening on
  // the stage keeps the drag going when the pointer leaves the thumb.
  stage.on(drag_, rt::PointerEvent::Move,
           [this, pointer, grip = pointer() - position_] { moveThumb(pointer() - grip); });
  stage.on(drag_, rt::PointerEvent::Release, [this] { drag_.end(); });
}

void UIScrollPane::moveThumb(double y) {
  if (!thumb_->visible()) return;
  // The inner max keeps the bounds in order for clamp() when the buttons leave the thumb no room.
  const double moved = std::clamp(y, top_, std::max(top_, bottom_)) - position_;
  position_ += moved;
  thumb_->setY(thumb_->y() + moved);
  const double way = std::max(bottom_ - top_, 1.0);
  content_->setY((top_ - position_) * (content_->contentHeight() - showHeight_) / way);
}

void UIScrollPane::heightChanged() {
  const double range = content_->contentHeight() - showHeight_, offset = -content_->y();
  // moveThumb() does nothing while the thumb is hidden, so it has to show first. What is in view
  // stays: at offset 50 a range that grows from 100 to 200 takes the thumb from half its way to a
  // quarter. An offset beyond the new end goes back to the top.
  thumb_->setVisible(true);
  moveThumb(range > 0 && offset <= range ? offset * (bottom_ - top_) / range + top_ : top_);
  if (range <= 0) content_->setY(0);
  thumb_->setVisible(range > 0);
}

}  // namespace velora
