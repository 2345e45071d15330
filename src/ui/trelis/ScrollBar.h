#pragma once

// A slider sets a value within a range; a scroll bar is one between two arrows. A scroll bar without a skin
// takes no room and shows nothing; it only keeps its value.

#include "ui/trelis/Button.h"
#include "ui/trelis/Image.h"

namespace velora::trelis {

class Slider : public Component {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  /// The track; the bar's skin is the same name followed by "$bar".
  void setSkin(const std::string& skin);
  void setSizeGrid(const std::string& margins) { track_->setSizeGrid(margins); }
  void setMin(double min) { setSlider(min, max_, value_); }
  void setMax(double max) { setSlider(min_, max, value_); }
  void setTick(double tick);
  double value() const { return value_; }
  /// Rounded to whole ticks and kept in range. Tells listeners of Event::Change when it is another one.
  void setValue(double value);
  void setSlider(double min, double max, double value);
  void setDirection(const std::string& axis);
  Button& bar() const { return *bar_; }

  void setDataSource(const Value& data) override;

 protected:
  void createChildren() override;
  void changeSize() override;

 private:
  double fitted(double value) const;
  double room() const;
  void place();
  void follow(rt::Point stage);

  double min_ = 0, max_ = 100, tick_ = 1, value_ = 0, grabbed_ = 0;
  bool horizontal_ = false;
  Ref<Image> track_;
  Ref<Button> bar_;
  Scope drag_;
};

class HSlider : public Slider {
  void createChildren() override {
    Slider::createChildren();
    setDirection("horizontal");
  }
};
class VSlider : public Slider {};

class ScrollBar : public Component {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  void setSkin(const std::string& skin);
  /// How far one press of an arrow goes.
  void setScrollSize(double size) { scrollSize_ = size; }
  double value() const { return slider_->value(); }
  void setValue(double value) { slider_->setValue(value); }
  void setScroll(double min, double max, double value);
  void setDirection(const std::string& axis);

  double width() const override { return skin_.empty() ? 0 : Component::width(); }
  double height() const override { return skin_.empty() ? 0 : Component::height(); }
  void setDataSource(const Value& data) override;

 protected:
  void createChildren() override;
  void changeSize() override;

 private:
  void step(int way);

  std::string skin_;
  double scrollSize_ = 1;
  bool horizontal_ = false;
  Ref<Slider> slider_;
  Ref<Button> up_, down_;
  Scope held_;
};

class HScrollBar : public ScrollBar {
  void createChildren() override {
    ScrollBar::createChildren();
    setDirection("horizontal");
  }
};
class VScrollBar : public ScrollBar {};

}  // namespace velora::trelis
