#pragma once

// A text of several lines that can be scrolled. With `middle`, one that leaves room stands in the middle of
// it.

#include "ui/trelis/ScrollBar.h"

namespace velora::trelis {

class TextArea : public TextInput {
 public:
  explicit TextArea(const std::string& text = {}) : TextInput(text) {}
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  void setScrollBarSkin(const std::string& skin);
  void setMiddle(bool middle);

 protected:
  void createChildren() override;
  void changeSize() override;
  void changeText() override;

 private:
  void place();

  Ref<VScrollBar> scrollBar_;
  bool middle_ = false;
};

}  // namespace velora::trelis
