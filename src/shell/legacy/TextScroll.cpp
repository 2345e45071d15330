/*
 * Ties two arrows, a thumb, the wheel and dragging to the first visible line of a text, which
 * counts from 1. Dragging never moves the thumb itself: it sets the line, and the text's Scroll
 * event has placeThumb() follow. held_ and pushed_ tell whether the thumb or the text is being
 * dragged.
 */
#include "shell/legacy/TextScroll.h"

#include <algorithm>
#include <cmath>

#include "runtime/Runtime.h"

namespace velora {

namespace {

constexpr int kWheelLines = 3;  // for each notch, as over the text itself

}  // namespace

// The thumb's place in the skin is the upper end of its way. top_ reads the member thumb_, which
// must therefore be declared before it.
TextScroll::TextScroll(rt::DisplayObject& screen, Ref<zk::BaseButton> up, Ref<zk::BaseButton> thumb,
                       Ref<zk::BaseButton> down, double way)
    : up_(std::move(up)), thumb_(std::move(thumb)), down_(std::move(down)), top_(thumb_->y()), way_(way) {
  for (const auto& [arrow, lines] : {std::pair{up_, -1}, std::pair{down_, 1}}) {
    arrow->setAutoRepeat(true);
    arrow->on(scope_, zk::BaseButton::Pressed, [this, lines = lines] { scroll(lines); });
  }
  screen.on(scope_, rt::PointerEvent::Wheel, [this](rt::PointerEvent& event) {
    scroll(-static_cast<int>(std::lround(event.wheel * kWheelLines)));
  });
  thumb_->on(scope_, rt::PointerEvent::Press, [this](rt::PointerEvent& event) {
    // Keeps the distance from the thumb's edge to the pointer, so that the thumb doesn't jump when
    // taken.
    held_ = thumb_->parent()->fromStage(event.stage).y - thumb_->y();
  });
  rt::Runtime::current().stage().pointer.listen(scope_,
                                                [this](const rt::PointerEvent& event) { drag(event); });
  placeThumb();
}

void TextScroll::show(const Ref<rt::TextField>& text) {
  // The former text must no longer move the thumb.
  shown_.end();
  text_ = text;
  pushed_.reset();
  text_->on(shown_, rt::PointerEvent::Press, [this](rt::PointerEvent& event) {
    pushed_ = {text_->fromStage(event.stage).y, text_->firstLine()};
  });
  text_->on(shown_, rt::Event::Scroll, [this] { placeThumb(); });
  placeThumb();
}

void TextScroll::drag(const rt::PointerEvent& event) {
  if (!event.held) {
    held_.reset();
    pushed_.reset();
  }
  if (pushed_) push(text_->fromStage(event.stage).y);
  if (!held_) return;
  const double wanted = thumb_->parent()->fromStage(event.stage).y - *held_;
  const double part = std::clamp((wanted - top_) / way_, 0.0, 1.0);
  text_->setFirstLine(1 + static_cast<int>(std::lround(part * (text_->highestFirstLine() - 1))));
}

void TextScroll::push(double y) {
  const double line = std::max(text_->line(text_->firstLine()).height, 1.0);
  text_->setFirstLine(pushed_->line + static_cast<int>(std::lround((pushed_->y - y) / line)));
}

void TextScroll::placeThumb() {
  // Zero when the whole text fits; the controls then hide and the division is skipped.
  const int steps = text_->highestFirstLine() - 1;
  for (const auto& part : {up_, thumb_, down_}) part->setVisible(steps > 0);
  if (steps > 0) thumb_->setY(top_ + way_ * (text_->firstLine() - 1) / steps);
}

}  // namespace velora
