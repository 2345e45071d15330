#pragma once

// A skin button with a label, which can look different while the button is selected.

#include "ui/zk/BaseButton.h"
#include "ui/zk/IconLabel.h"

namespace velora::zk {

class Button : public BaseButton {
 public:
  IconLabel& iconLabel() const { return *label_; }
  const std::string& label() const { return label_->text(); }
  void setLabel(const std::string& label) { label_->setText(label); }
  rt::DisplayObject* icon() const { return label_->icon(); }
  void setIcon(Ref<rt::DisplayObject> icon) { label_->setIcon(std::move(icon)); }

 protected:
  void configUI() override;
  void configStyle() override;
  void drawBackground() override;

 private:
  Ref<IconLabel> label_;
};

}  // namespace velora::zk
