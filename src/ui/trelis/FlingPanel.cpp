/*
 * Scrolls its children by moving a clip rectangle over them, with a drag or the mouse wheel.
 * window_ is the rectangle to be set and scrollRect() the one in force, so the latter is read back
 * before window_ is reused. Drag and wheel both end in fixOffLimit(), which settles the place and
 * writes it through scrollSet().
 */
#include "ui/trelis/FlingPanel.h"

#include <cmath>

#include "runtime/display/Shape.h"
#include "ui/trelis/Wheel.h"

namespace velora::trelis {

namespace {
constexpr double kEndless = 100'000;  // longer than any content
constexpr double kWheelNotch = 60;    // how far one notch of the mouse wheel moves where there are no steps
}  // namespace

const Properties& FlingPanel::properties() {
  static const Properties table(
      &Box::properties(),
      {property("direction", &FlingPanel::setDirection).oneOf({"横", "竖", "横竖"}),
       property("stepH", &FlingPanel::setStepH), property("stepV", &FlingPanel::setStepV)});
  return table;
}

void FlingPanel::createChildren() {
  auto sensor = make<rt::Shape>();
  sensor->rect({0, 0, kEndless, kEndless}, {.fill = 0, .fillAlpha = 0});
  sensor_ = sensor;
  add(sensor_);
  setSize(100, 100);
  setScrollRect(window_);
  drag_ = std::make_unique<DragBehavior_Util>(*this, 15, 0.1, true);  // 10 units of dead zone
  drag_->draged_callback = [this](const auto&) {
    fixOffLimit();
    return false;
  };
  onWheel(scope, *this, [this](int notches) {
    // Content taller than the window takes the wheel up and down; otherwise it moves across.
    const bool down = content().height > window_.height;
    const int step = down ? stepV_ : stepH_;
    (down ? window_.y : window_.x) += notches * (step > 0 ? step : kWheelNotch);
    // Has to precede fixOffLimit(), which reloads window_ from the scroll rect and would lose the
    // notch.
    setScrollRect(window_);
    fixOffLimit();
  });
}

void FlingPanel::setDirection(const std::string& direction) {
  const bool across = direction.find("横") != std::string::npos,
             down = direction.find("竖") != std::string::npos;
  drag_->setDirection((across ? 12 : 0) + (down ? 3 : 0));
}

void FlingPanel::changeSize() {
  window_.width = explicitWidth();
  window_.height = explicitHeight();
  if (const auto now = scrollRect()) {
    window_.x = now->x;
    window_.y = now->y;
  }
  setScrollRect(window_);
  Box::changeSize();
}

rt::Rect FlingPanel::content() const {
  rt::Rect all;
  for (const auto& child : children()) {
    // Counting the sensor, 100000 units each way, would put the limits far beyond the real
    // content.
    if (child != sensor_ && child->visible()) all = all.unite(child->bounds());
  }
  return {0, 0, all.right(), all.bottom()};
}

void FlingPanel::scrollSet(double x, double y) {
  window_.x = x;
  window_.y = y;
  setScrollRect(window_);
}

void FlingPanel::fixOffLimit() {
  if (const auto now = scrollRect()) window_ = *now;
  const rt::Rect all = content();
  // Rounds to the nearest step, then clamps. With step 50, length 300 and window 100, 130 settles
  // on 150, while 230 rounds to 250 and is held at 200. Content shorter than the window gives 0.
  const auto settled = [](double at, int step, double length, double window) {
    if (step != -1) {
      const double last = std::floor(length / step - 0.5);
      at = std::max(std::min(std::floor(at / step + 0.5), last), 0.0) * step;
    }
    return std::max(0.0, std::min(length - window, at));
  };
  scrollSet(settled(window_.x, stepH_, all.width, window_.width),
            settled(window_.y, stepV_, all.height, window_.height));
}

}  // namespace velora::trelis
