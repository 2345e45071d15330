/*
 * Lays out text in a field over an optional skin, and lets TextInput make that field editable.
 * Setters for text and format store their value and call textChanged, which leads to changeText();
 * skin and grid go through skinChanged to changeBitmap() in the same way. changeSize() fits the
 * field inside the margins and has the skin redrawn. The field exists only from createChildren()
 * on, so setters that touch it directly need that to have run.
 */
#include "ui/trelis/Label.h"

#include "runtime/display/Picture.h"
#include "ui/trelis/App.h"
#include "ui/trelis/LangManager.h"
#include "ui/trelis/StringUtils.h"

namespace velora::trelis {

// The cast picks the letter size from the overloads of setSize, since the class also brings in the
// one of Component that sets width and height.
const Properties& Label::properties() {
  static const Properties table(
      &Component::properties(),
      {property("text", &Label::setText),
       property("isHtml", &Label::setIsHtml),
       property("font", &Label::setFont),
       property("size", static_cast<void (Label::*)(double)>(&Label::setSize)),
       property("color", &Label::setColor),
       property("bold", &Label::setBold),
       property("underline", &Label::setUnderline),
       property("align", &Label::setAlign).oneOf({"left", "center", "right"}),
       property("leading", &Label::setLeading),
       property("indent", &Label::setIndent),
       property("stroke", &Label::setStroke).as(Property::Kind::Numbers),
       property("multiline", &Label::setMultiline),
       property("wordWrap", &Label::setWordWrap),
       property("autoSize", &Label::setAutoSize).oneOf({"none", "left", "center", "right"}),
       property("selectable", &Label::setSelectable),
       property("asPassword", &Label::setAsPassword),
       property("background", &Label::setBackground),
       property("backgroundColor", &Label::setBackgroundColor),
       property("margin", &Label::setMargin).as(Property::Kind::Numbers),
       property("skin", &Label::setSkin),
       property("sizeGrid", &Label::setSizeGrid).as(Property::Kind::Numbers)});
  return table;
}

void Label::createChildren() {
  format_.family = Styles::fontName;
  format_.size = Styles::fontSize;
  format_.colour = Styles::labelColor;
  bitmap_ = make<rt::Picture>();
  add(bitmap_);
  textField_ = make<rt::InputField>();
  textField_->setEditable(false);
  textField_->setSelectable(false);
  textField_->setAutoSize(rt::TextField::AutoSize::Left);
  textField_->setEndsEarly(true);
  add(textField_);
  setTakesPointer(false);
  setMouseChildren(true);
  // A text given to the constructor has not reached the field yet.
  if (!text_.empty()) textChanged();
}

// The same text again does nothing and sends no event. text_ keeps the text as given, so text()
// returns it as it was before the language table.
void Label::setText(const std::string& text) {
  if (text_ == text) return;
  text_ = text;
  textChanged();
  send(rt::Event(rt::Event::Change.name));
}

void Label::setMarkup(const Markup& markup) {
  // Switched before the text is set, so that the text is taken as markup and not looked up in the
  // language table.
  setIsHtml(true);
  setText(markup.text);
}

// Unlike setText(), this sends no Change event.
void Label::appendText(const std::string& more) {
  text_ += more;
  textChanged();
}

void Label::setIsHtml(bool isHtml) {
  if (isHtml_ == isHtml) return;
  isHtml_ = isHtml;
  textChanged();
}

void Label::changeText() {
  // The format goes in ahead of the text, and both are set anew on each change, so a change of
  // colour alone also sets the text again.
  textField_->setFormat(format_);
  if (isHtml_) {
    textField_->setMarkup(text_);
  } else {
    textField_->setText(App::lang().getLang(text_));
  }
}

void Label::setFormat(const rt::TextFormat& format) {
  if (format_ == format) return;
  format_ = format;
  textChanged();
}

void Label::setFont(const std::string& family) {
  format_.family = family;
  textChanged();
}
void Label::setSize(double size) {
  format_.size = size;
  textChanged();
}
void Label::setColor(std::uint32_t colour) {
  format_.colour = colour;
  textChanged();
}
void Label::setBold(bool bold) {
  format_.bold = bold;
  textChanged();
}
void Label::setUnderline(bool underline) {
  format_.underline = underline;
  textChanged();
}
void Label::setAlign(const std::string& align) {
  // Any word other than "center" and "right" means left.
  format_.align = align == "center"  ? rt::TextAlign::Centre
                  : align == "right" ? rt::TextAlign::Right
                                     : rt::TextAlign::Left;
  textChanged();
}
void Label::setLeading(double leading) {
  format_.leading = leading;
  textChanged();
}
void Label::setIndent(double indent) {
  format_.indent = indent;
  textChanged();
}

void Label::setStroke(const std::string& stroke) {
  if (stroke_ == stroke) return;
  stroke_ = stroke;
  // An empty stroke takes the outline away instead of filling in the fields from Styles.
  if (stroke.empty()) return textField_->setOutline(std::nullopt);
  const auto fields = StringUtils::fillArray(
      std::array<double, 6>{Styles::labelStroke[0], Styles::labelStroke[1], Styles::labelStroke[2],
                            Styles::labelStroke[3], Styles::labelStroke[4], Styles::labelStroke[5]},
      stroke);
  // A strong glow of this blur is an outline that reaches about half as far, and a little more when it is
  // stronger.
  textField_->setOutline(rt::TextField::Outline{.colour = static_cast<std::uint32_t>(fields[0]),
                                                .alpha = fields[1],
                                                .width = std::max(fields[2], fields[3]) * 0.6});
}

void Label::setMargin(const std::string& margins) {
  // The present margins serve as defaults, so fields left out keep their value: after "4,2,4,2", a
  // text of "8" gives 8,2,4,2. Left and top place the field at once, while right and bottom come
  // into play in changeSize().
  margin_ = StringUtils::fillArray(margin_, margins);
  textField_->setPosition(margin_[0], margin_[1]);
  sizeChanged();
}

void Label::setMultiline(bool multiline) {
  textField_->setMultiline(multiline);
}
void Label::setWordWrap(bool wrap) {
  wordWrap_ = wrap;
  // Without a width there is nothing to wrap at; the wish stays in wordWrap_ and changeSize()
  // applies it once a width is set.
  if (explicitWidth() != 0) textField_->setWordWrap(wrap);
  sizeChanged();
}

void Label::setAutoSize(const std::string& side) {
  using Side = rt::TextField::AutoSize;
  textField_->setAutoSize(side == "left"     ? Side::Left
                          : side == "center" ? Side::Centre
                          : side == "right"  ? Side::Right
                                             : Side::None);
}

void Label::setSelectable(bool selectable) {
  textField_->setSelectable(selectable);
  // createChildren() switched the pointer off for the label, and selecting text needs it.
  setTakesPointer(selectable);
}

void Label::setAsPassword(bool password) {
  textField_->setPassword(password);
}

void Label::setBackground(bool shown) {
  background_ = shown;
  showBackground();
}

void Label::setBackgroundColor(std::uint32_t colour) {
  backgroundColor_ = colour;
  showBackground();
}

void Label::showBackground() {
  // The colour is remembered while the background is hidden, so the two setters can be called in
  // either order.
  textField_->setBackground(background_ ? std::optional(backgroundColor_) : std::nullopt);
}

void Label::setSkin(const std::string& skin) {
  if (skin_ == skin) return;
  skin_ = skin;
  skinChanged();
}

void Label::setSizeGrid(const std::string& margins) {
  sizeGrid_ = StringUtils::fillArray(SizeGrid{4, 4, 4, 4}, margins);
  skinChanged();
}

void Label::changeBitmap() {
  if (skin_.empty() || !App::asset().hasClass(skin_)) return;
  const auto picture = App::asset().getBitmapData(skin_);
  if (!picture) return;
  contentWidth = picture->width();
  contentHeight = picture->height();
  // Drawn for the present size of the label, which is why changeSize() calls for the skin again.
  bitmap_->setData(BitmapUtils::scale9Bmd(picture, sizeGrid_, static_cast<int>(width()),
                                          static_cast<int>(height()), skin_));
}

void Label::changeSize() {
  constexpr double kLine = 18;  // of a text without a height
  textField_->setWordWrap(wordWrap_ && explicitWidth() != 0);
  if (explicitWidth() != 0) {
    // Wrapped text without a height lets the field grow downwards; every other label with a width
    // gets a fixed box.
    const bool asHighAsNeeded = wordWrap_ && explicitHeight() == 0;
    textField_->setAutoSize(asHighAsNeeded ? rt::TextField::AutoSize::Left : rt::TextField::AutoSize::None);
    // Margins are taken off the set size: a width of 200 with 5 left and 5 right leaves 190, and a
    // height of 30 with 3 above and 3 below leaves 24. Without a height the field starts from 18,
    // whatever the margins.
    textField_->setWidth(explicitWidth() - margin_[0] - margin_[2]);
    textField_->setHeight(explicitHeight() == 0 ? kLine : explicitHeight() - margin_[1] - margin_[3]);
  } else {
    keepSize(0, 0);
    textField_->setAutoSize(rt::TextField::AutoSize::Left);
  }
  // The stretched background was made for the former size.
  if (!skin_.empty()) skinChanged();
  Component::changeSize();
}

int Label::measure(double (rt::TextField::*size)() const) const {
  // Applies what is still pending first, or the numbers would belong to an earlier text or format.
  // The cast is needed because measuring is const while validate() changes the label.
  const_cast<Label*>(this)->validate();
  const bool endsEarly = textField_->endsEarly();
  // A shortened line would be measured as shown, so shortening is off for the moment of measuring
  // and then put back as it was.
  textField_->setEndsEarly(false);
  const double whole = (*textField_.*size)();
  textField_->setEndsEarly(endsEarly);
  // Cuts the fraction off: 57.9 becomes 57.
  return static_cast<int>(whole);
}

int Label::getTextWidth() const {
  return measure(&rt::TextField::textWidth);
}

int Label::getTextHeight() const {
  return measure(&rt::TextField::textHeight);
}

void Label::setDataSource(const Value& data) {
  // A number goes in as its text and so takes the same way as any other text, language table
  // included.
  if (data.isText() || data.isNumber()) return setText(data.text());
  Component::setDataSource(data);
}

// ---- TextInput

const Properties& TextInput::properties() {
  static const Properties table(&Label::properties(), {property("maxChars", &TextInput::setMaxChars),
                                                       property("restrict", &TextInput::setRestrict),
                                                       property("editable", &TextInput::setEditable)});
  return table;
}

void TextInput::createChildren() {
  // Comes first because it makes the field that the lines below change; they also replace its
  // read-only settings.
  Label::createChildren();
  setWidth(128);
  setHeight(22);
  setEditable(true);
  setSelectable(true);
  // What is being written stays whole instead of ending with "…".
  textField().setEndsEarly(false);
  textField().on(scope, rt::Event::Change, [this] {
    // Copies the entry straight into text_. Going through setText() would call textChanged and
    // write the text back into the field, by way of the language table, while the person is
    // typing.
    text_ = textField().text();
    send(rt::Event(rt::Event::Change.name));
  });
}

}  // namespace velora::trelis
