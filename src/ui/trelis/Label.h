#pragma once

// Text of a screen: in one format, with an outline, margins and a stretched background if wanted.
//
// A label without a width is as wide as its text. In one with a width a longer line ends with "…", or goes on
// below with wordWrap: without a height as far as it needs, else it ends with "…" there. A figure that is too
// long gets smaller letters.
//
// A plain text passes through the language table before it is shown. A marked-up one is shown as it is: what
// players or servers wrote goes through rt::escapeMarkup() before it becomes part of one, see setMarkup().

#include "runtime/display/Picture.h"
#include "runtime/text/InputField.h"
#include "ui/trelis/AssetManager.h"
#include "ui/trelis/Component.h"

namespace velora::trelis {

/// Text with markup that the game itself put together. Saying so is what makes it one.
struct Markup {
  std::string text;
};

class Label : public Component {
 public:
  explicit Label(const std::string& text = {}) : text_(text) {}
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  const std::string& text() const { return text_; }
  /// Shows a plain text; in a label whose layout says isHtml, a marked-up one. Tells listeners of
  /// Event::Change.
  void setText(const std::string& text);
  void setMarkup(const Markup& markup);
  void appendText(const std::string& more);
  bool isHtml() const { return isHtml_; }
  void setIsHtml(bool isHtml);

  // Format.
  const rt::TextFormat& format() const { return format_; }
  void setFormat(const rt::TextFormat& format);
  void setFont(const std::string& family);
  void setSize(double size);
  using Component::setSize;
  void setColor(std::uint32_t colour);
  void setBold(bool bold);
  void setUnderline(bool underline);
  void setAlign(const std::string& align);
  void setLeading(double leading);
  void setIndent(double indent);
  /// "colour,alpha,blurX,blurY,strength,quality" of the outline; missing fields as in Styles, "" for none.
  const std::string& stroke() const { return stroke_; }
  void setStroke(const std::string& stroke);

  // The text's box.
  void setMargin(const std::string& margins);
  void setMultiline(bool multiline);
  void setWordWrap(bool wrap);
  void setAutoSize(const std::string& side);
  void setSelectable(bool selectable);
  void setAsPassword(bool password);
  void setBackground(bool shown);
  void setBackgroundColor(std::uint32_t colour);
  void setSkin(const std::string& skin);
  void setSizeGrid(const std::string& margins);

  /// Of the whole text, also where less of it is shown.
  int getTextWidth() const;
  int getTextHeight() const;
  rt::InputField& textField() const { return *textField_; }

  /// A text or a number is shown.
  void setDataSource(const Value& data) override;

 protected:
  void createChildren() override;
  void changeSize() override;
  virtual void changeText();

  Later textChanged{*this, [this] { changeText(); }};

 private:
  friend class TextInput;
  int measure(double (rt::TextField::*size)() const) const;
  void changeBitmap();
  void showBackground();
  Later skinChanged{*this, [this] { changeBitmap(); }};

  std::string text_, stroke_, skin_;
  bool isHtml_ = false, wordWrap_ = false;
  rt::TextFormat format_;
  std::array<int, 4> margin_{};
  SizeGrid sizeGrid_{2, 2, 2, 2};
  bool background_ = false;
  std::uint32_t backgroundColor_ = 0xFFFFFF;
  Ref<rt::Picture> bitmap_;
  Ref<rt::InputField> textField_;
};

/// A label that the person writes into.
class TextInput : public Label {
 public:
  explicit TextInput(const std::string& text = {}) : Label(text) {}
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  /// The most characters that can be entered; 0 for no limit.
  void setMaxChars(int most) { textField().setMostCharacters(most); }
  /// What can be entered, such as "0-9" or "a-z 0-9".
  void setRestrict(const std::string& allowed) { textField().setAllowed(allowed); }
  void setEditable(bool editable) { textField().setEditable(editable); }

 protected:
  void createChildren() override;
};

}  // namespace velora::trelis
