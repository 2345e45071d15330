#pragma once

// A bar that is filled from 0 to 1: by stretching its picture, or by showing only a part of it
// (useScrollRect).

#include "ui/trelis/Image.h"
#include "ui/trelis/Label.h"

namespace velora::trelis {

class ProgressBar : public Component {
 public:
  explicit ProgressBar(const std::string& skin = {}) : firstSkin_(skin) {}
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  void setSkin(const std::string& skin);
  double value() const { return value_; }
  /// Tells listeners of Event::Change at once.
  void setValue(double value);
  void setLabel(const std::string& label) { barLabel_->setText(label); }
  /// "lr" from the left, "bt" from the bottom, "tb" from the top.
  void setDirection(const std::string& direction);
  void setUseScrollRect(bool use);
  void setSizeGrid(const std::string& margins) { bar_->setSizeGrid(margins); }
  Image& bar() const { return *bar_; }
  Label& barLabel() const { return *barLabel_; }

  /// A number is the value.
  void setDataSource(const Value& data) override;

 protected:
  void createChildren() override;
  void changeSize() override;

 private:
  void changeValue();
  Later valueChanged{*this, [this] { changeValue(); }};

  std::string firstSkin_, direction_ = "lr";
  double value_ = 0.5;
  bool useScrollRect_ = false;
  Ref<Image> bar_;
  Ref<Label> barLabel_;
};

}  // namespace velora::trelis
