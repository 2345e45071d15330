#pragma once

// A component around one line of text.

#include "ui/zk/Component.h"

namespace velora::zk {

class TextBase : public Component {
 public:
  /// Made on first use.
  rt::TextField& textField();
  const std::string& text() const { return text_; }
  void setText(const std::string& text);
  /// The same text, marked up.
  void setHtmlText(const std::string& markup);

  void setSize(double width, double height) override;

 protected:
  /// textFieldStyle: textColor, selectable, wordWrap, multiline. textFormatStyle: size, color, bold, italic,
  /// underline.
  void configStyle() override;

 private:
  std::string text_;
  Ref<rt::TextField> field_;
};

}  // namespace velora::zk
