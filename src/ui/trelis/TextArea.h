#pragma once

// A text of several lines that can be scrolled.

#include "ui/trelis/ScrollBar.h"

namespace velora::trelis {

class TextArea : public TextInput {
 public:
  explicit TextArea(const std::string& text = {}) : TextInput(text) {}
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  void setScrollBarSkin(const std::string& skin);

 protected:
  void createChildren() override;
  void changeSize() override;

 private:
  Ref<VScrollBar> scrollBar_;
};

}  // namespace velora::trelis
