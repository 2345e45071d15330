/*
 * Wraps a text field that is made when text or style first needs it, and keeps the last string set
 * beside it. Setting text invalidates the size, and configStyle() copies the style's properties
 * onto the field.
 */
#include "ui/zk/TextBase.h"

#include "ui/zk/Global.h"

namespace velora::zk {

rt::TextField& TextBase::textField() {
  if (!field_) {
    field_ = Global::instance().getTextField();
    field_->setSelectable(false);
    field_->setMultiline(false);
    field_->setWordWrap(false);
    // The field sizes itself until setSize() turns this off.
    field_->setAutoSize(rt::TextField::AutoSize::Left);
    field_->setText("");
    add(field_);
  }
  return *field_;
}

void TextBase::setText(const std::string& text) {
  text_ = text;
  textField().setText(text);
  invalidate(Size);
}

void TextBase::setHtmlText(const std::string& markup) {
  text_ = markup;
  textField().setMarkup(markup);
  invalidate(Size);
}

void TextBase::setSize(double width, double height) {
  Component::setSize(width, height);
  // Without a field there is nothing to resize here; one made later starts with automatic size.
  if (!field_) return;
  field_->setAutoSize(rt::TextField::AutoSize::None);
  field_->setWidth(width);
  field_->setHeight(height);
}

void TextBase::configStyle() {
  Component::configStyle();
  const auto each = [this](const char* part, const auto& take) {
    const Value properties = getStyleProp(part);
    if (!properties.record()) return;
    for (const auto& [name, value] : *properties.record()) take(name, value);
  };
  rt::TextField& field = textField();
  each("textFieldStyle", [&](const std::string& name, const Value& value) {
    if (name == "textColor") field.setColour(static_cast<std::uint32_t>(value.number()));
    // present() takes a text that is not empty for a yes, so even the text "false" switches this
    // on.
    if (name == "selectable") field.setSelectable(value.present());
    if (name == "wordWrap") field.setWordWrap(value.present());
    if (name == "multiline") field.setMultiline(value.present());
  });
  // Starts from the field's current format, so that properties the style does not name keep their
  // values.
  rt::TextFormat format = field.format();
  each("textFormatStyle", [&](const std::string& name, const Value& value) {
    if (name == "size") format.size = value.number();
    if (name == "color") format.colour = static_cast<std::uint32_t>(value.number());
    if (name == "bold") format.bold = value.present();
    if (name == "italic") format.italic = value.present();
    if (name == "underline") format.underline = value.present();
  });
  field.setFormat(format);
}

}  // namespace velora::zk
