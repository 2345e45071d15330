/*
 * Turns a value into the place of a knob on a track, and a finger's place back into a value. In a
 * Slider, drags and presses on the track go through follow() to setValue(), which fits the value,
 * places the knob and sends Change. A ScrollBar sets such a slider between two arrow buttons,
 * passes its Change on as its own and lays the three out in a row. The range is kept in the slider
 * alone.
 */
#include "ui/trelis/ScrollBar.h"

#include <cmath>

#include "ui/trelis/TimerManager.h"

namespace velora::trelis {

const Properties& Slider::properties() {
  static const Properties table(
      &Component::properties(),
      {property("skin", &Slider::setSkin),
       property("sizeGrid", &Slider::setSizeGrid).as(Property::Kind::Numbers),
       property("min", &Slider::setMin), property("max", &Slider::setMax), property("tick", &Slider::setTick),
       property("value", &Slider::setValue),
       property("direction", &Slider::setDirection).oneOf({"horizontal", "vertical"})});
  return table;
}

void Slider::createChildren() {
  track_ = make<Image>();
  track_->setSizeGrid("4,4,4,4");
  bar_ = make<Button>();
  add(track_);
  add(bar_);
  setMouseChildren(true);
  bar_->on(scope, rt::PointerEvent::Press, [this](rt::PointerEvent& event) {
    const rt::Point at = fromStage(event.stage);
    // How far into the knob the finger is; follow() takes this off again, so the knob does not
    // jump when it is seized.
    grabbed_ = horizontal_ ? at.x - bar_->x() : at.y - bar_->y();
    // Listens on the stage, so the drag goes on when the finger leaves the knob. Release ends it.
    App::stage().pointer.listen(drag_, [this](const rt::PointerEvent& e) {
      if (e.type() == rt::PointerEvent::Move.name) follow(e.stage);
      if (e.type() == rt::PointerEvent::Release.name) drag_.end();
    });
    // Otherwise the press would also reach the track's handler below, which would move the knob's
    // middle under the finger.
    event.stop();
  });
  on(scope, rt::PointerEvent::Press, [this](rt::PointerEvent& event) {  // on the track
    grabbed_ = (horizontal_ ? bar_->width() : bar_->height()) / 2;
    follow(event.stage);
  });
}

void Slider::setSkin(const std::string& skin) {
  track_->setUrl(skin);
  bar_->setSkin(skin + "$bar");
  contentWidth = track_->width();
  contentHeight = track_->height();
  sizeChanged();
}

void Slider::setDirection(const std::string& axis) {
  horizontal_ = axis == "horizontal";
  place();
}

double Slider::fitted(double value) const {
  // Rounds to the nearest multiple of the tick, counted from 0 and not from min: with a tick of 5,
  // 12 becomes 10 and 12.5 becomes 15. Clamping comes last, so a limit that is no multiple can
  // still result: 13 with a max of 13 gives 15, then 13.
  if (tick_ > 0) value = std::floor(value / tick_ + 0.5) * tick_;
  // clamp needs its limits in order, and min and max can be set one at a time.
  return std::clamp(value, min_, std::max(min_, max_));
}

double Slider::room() const {
  // The way the knob can travel; 0 when it is longer than the track.
  return std::max(0.0, horizontal_ ? width() - bar_->width() : height() - bar_->height());
}

void Slider::setTick(double tick) {
  tick_ = tick;
  place();
}

void Slider::setValue(double value) {
  const double next = fitted(value);
  // Compared after fitting, so pulling on beyond an end sends no further Change.
  if (next == value_) return;
  value_ = next;
  place();
  send(rt::Event(rt::Event::Change.name));
}

void Slider::setSlider(double min, double max, double value) {
  min_ = min;
  max_ = std::max(min, max);
  setValue(value);
  // setValue() returns early when the value is the same, yet the new range moves the knob: 50 lies
  // halfway in 0 to 100, but at a quarter in 0 to 200.
  place();
}

void Slider::place() {
  // An empty range puts the knob at the start and avoids dividing by 0. For 50 in 0 to 200 with 80
  // of room, the knob stands at 20.
  const double part = max_ > min_ ? (value_ - min_) / (max_ - min_) : 0;
  if (horizontal_) {
    bar_->setPosition(part * room(), (height() - bar_->height()) / 2);
  } else {
    bar_->setPosition((width() - bar_->width()) / 2, part * room());
  }
}

void Slider::follow(rt::Point stage) {
  if (room() <= 0) return;
  const rt::Point at = fromStage(stage);
  // The reverse of place(): a finger at 30 that seized the knob at 10 gives 20 / 80 of the range 0
  // to 200, which is 50. Places past the ends are clamped by setValue().
  setValue(((horizontal_ ? at.x : at.y) - grabbed_) / room() * (max_ - min_) + min_);
}

void Slider::changeSize() {
  track_->setSize(width(), height());
  place();
  Component::changeSize();
}

void Slider::setDataSource(const Value& data) {
  if (data.isNumber()) return setValue(data.number());
  Component::setDataSource(data);
}

// ---- ScrollBar

const Properties& ScrollBar::properties() {
  static const Properties table(
      &Component::properties(),
      {property("skin", &ScrollBar::setSkin), property("scrollSize", &ScrollBar::setScrollSize),
       property("value", &ScrollBar::setValue),
       property("direction", &ScrollBar::setDirection).oneOf({"horizontal", "vertical"})});
  return table;
}

void ScrollBar::createChildren() {
  slider_ = make<Slider>();
  up_ = make<Button>();
  down_ = make<Button>();
  add(slider_);
  add(up_);
  add(down_);
  setMouseChildren(true);
  slider_->on(scope, rt::Event::Change, [this] { send(rt::Event(rt::Event::Change.name)); });
  up_->on(scope, rt::PointerEvent::Press, [this] { step(-1); });
  down_->on(scope, rt::PointerEvent::Press, [this] { step(1); });
}

void ScrollBar::step(int way) {
  constexpr int DELAY_TIME = 500;  // ms until a held arrow goes on by itself
  const auto once = [this, way] { setValue(value() + way * scrollSize_); };
  once();
  // Has to come before the new timer is set: the delay, the repetition and the release listener
  // all hang on held_, and ending it stops whatever an earlier press left running.
  held_.end();
  // After the delay the same step is repeated frame by frame until the release.
  App::timer().doOnce(held_, DELAY_TIME, [this, once] { App::timer().doFrameLoop(held_, 1, once); });
  App::stage().pointer.listen(held_, [this](const rt::PointerEvent& event) {
    if (event.type() == rt::PointerEvent::Release.name) held_.end();
  });
}

void ScrollBar::setSkin(const std::string& skin) {
  skin_ = skin;
  slider_->setSkin(skin);
  up_->setSkin(skin + "$up");
  down_->setSkin(skin + "$down");
  sizeChanged();
}

void ScrollBar::setDirection(const std::string& axis) {
  horizontal_ = axis == "horizontal";
  slider_->setDirection(axis);
  sizeChanged();
}

void ScrollBar::setScroll(double min, double max, double value) {
  slider_->setSlider(min, max, value);
  // A max of 0 means that there is nothing to scroll: the arrows are disabled and the knob is
  // hidden, while the track stays.
  up_->setDisabled(max <= 0);
  down_->setDisabled(max <= 0);
  slider_->bar().setVisible(max > 0);
}

void ScrollBar::changeSize() {
  if (skin_.empty()) return;
  if (horizontal_) {
    slider_->setX(up_->width());
    // A set length is shared out, the arrows first: 100 with arrows of 15 leaves 70 for the
    // slider, from 15 to 85. Without one the slider keeps its own length and the bar's length
    // follows from the three parts.
    if (explicitWidth() != 0) slider_->setWidth(explicitWidth() - up_->width() - down_->width());
    down_->setX(slider_->x() + slider_->width());
    contentWidth = down_->x() + down_->width();
    // The thicker of arrow and slider decides the bar's breadth.
    contentHeight = std::max(up_->height(), slider_->height());
  } else {
    slider_->setY(up_->height());
    if (explicitHeight() != 0) slider_->setHeight(explicitHeight() - up_->height() - down_->height());
    down_->setY(slider_->y() + slider_->height());
    contentHeight = down_->y() + down_->height();
    contentWidth = std::max(up_->width(), slider_->width());
  }
  Component::changeSize();
}

void ScrollBar::setDataSource(const Value& data) {
  if (data.isNumber()) return setValue(data.number());
  Component::setDataSource(data);
}

}  // namespace velora::trelis
