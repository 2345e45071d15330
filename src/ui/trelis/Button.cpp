/*
 * Draws a push button from a strip of frames and follows the pointer, with a tick box and a link
 * built on the same code. Setters store a value and mark the clips, the label or the state as
 * changed; the marked work runs later, so several changes in a row cost one pass. The picture and
 * the label's colour are set in changeState(), which first finishes any pending scaling. Pointer
 * events, selection and disabling all reach it through show().
 */
#include "ui/trelis/Button.h"

#include "runtime/input/Back.h"
#include "ui/trelis/StringUtils.h"

namespace velora::trelis {

const Properties& Button::properties() {
  static const Properties table(
      &Component::properties(),
      {property("skin", &Button::setSkin),
       property("label", &Button::setLabel),
       property("selected", &Button::setSelected),
       property("toggle", &Button::setToggle),
       property("clickHandler", &Button::setClickHandler),
       {"back",
        [](Component& button, const Value& back) {
          if (back.truth()) rt::pressedByBack(static_cast<Button&>(button).scope, button);
        },
        Property::Kind::YesOrNo},
       property("sizeGrid", &Button::setSizeGrid).as(Property::Kind::Numbers),
       property("labelColors", &Button::setLabelColors).as(Property::Kind::Numbers),
       property("labelMargin", &Button::setLabelMargin).as(Property::Kind::Numbers),
       property("labelSize", &Button::setLabelSize),
       property("labelBold", &Button::setLabelBold),
       property("labelStroke", &Button::setLabelStroke).as(Property::Kind::Numbers)});
  return table;
}

void Button::createChildren() {
  bitmap_ = make<rt::Picture>();
  add(bitmap_);
  btnLabel_ = make<Label>();
  btnLabel_->setAlign("center");
  // An empty one would still take taps, above and below a small picture.
  btnLabel_->setVisible(false);
  btnLabel_->on(scope, rt::Event::Change, [this] { btnLabel_->setVisible(!btnLabel_->text().empty()); });
  add(btnLabel_);
  for (const auto& type : {rt::PointerEvent::RollOut, rt::PointerEvent::Press, rt::PointerEvent::Release,
                           rt::PointerEvent::Click}) {
    on(scope, type, [this](rt::PointerEvent& event) { onMouse(event); });
  }
  // The constructor's texts wait until here, because setLabel() needs the label child to exist.
  setSkin(firstSkin_);
  setLabel(firstLabel_);
}

void Button::setSkin(const std::string& skin) {
  if (skin_ == skin) return;
  skin_ = skin;
  frames_ = App::asset().getClips(skin, 1, Styles::buttonStateCount);
  if (autoSize && frames_) {
    contentWidth = frames_->front()->width();
    contentHeight = frames_->front()->height();
  }
  // Without a set size the button is as large as its frames, so there is nothing to scale.
  if (explicitWidth() != 0 || explicitHeight() != 0) clipsChanged();
  stateChanged();
  labelChanged();
}

void Button::setLabel(const std::string& label) {
  btnLabel_->setText(label);
  stateChanged();
}

void Button::setSelected(bool selected) {
  if (selected_ == selected) return;
  selected_ = selected;
  show(selected ? Pressed : Normal);
}

void Button::setSizeGrid(const std::string& margins) {
  // The base passed in is four fours each time, not the margins set before; the label's colours
  // and margins pass in their present values instead.
  sizeGrid_ = StringUtils::fillArray(SizeGrid{4, 4, 4, 4}, margins);
  clipsChanged();
  stateChanged();
}

void Button::setLabelColors(const std::string& colours) {
  labelColors = StringUtils::fillArray(labelColors, colours);
  stateChanged();
}

void Button::setLabelMargin(const std::string& margins) {
  labelMargin = StringUtils::fillArray(labelMargin, margins);
  labelChanged();
}

void Button::setLabelSize(double size) {
  btnLabel_->setSize(size);
  labelChanged();
}

void Button::setLabelBold(bool bold) {
  btnLabel_->setBold(bold);
  labelChanged();
}

void Button::changeSize() {
  clipsChanged();
  stateChanged();
  labelChanged();
  Component::changeSize();
}

// Scales the skin's own cut and not frames_, so repeated resizing does not lose detail step by
// step. A grey frame that frame() may have added to the cut is left out, since the loop ends at
// buttonStateCount.
void Button::changeClips() {
  if (skin_.empty() || !autoSize) return;
  const Frames cut = App::asset().getClips(skin_, 1, Styles::buttonStateCount);
  if (!cut) return;
  auto scaled = std::make_shared<std::vector<Ref<rt::PictureData>>>();
  for (int i = 0; i < Styles::buttonStateCount; ++i) {
    scaled->push_back(BitmapUtils::scale9Bmd((*cut)[i], sizeGrid_, static_cast<int>(width()),
                                             static_cast<int>(height()), skin_ + "_" + std::to_string(i)));
  }
  // At the skin's own size the button goes on with the frames that all share.
  frames_ = scaled->front() == cut->front() ? cut : scaled;
}

Ref<rt::PictureData> Button::frame(State state) {
  if (!frames_) return nullptr;
  // The grey frame is made on first use and appended, so that Disabled, 2, finds it behind the two
  // of the strip. The list may be shared, and the length test keeps a second button from adding
  // another.
  if (state == Disabled && frames_->size() == Styles::buttonStateCount) {
    frames_->push_back(BitmapUtils::createGrayBitmap(*frames_->front()));
  }
  return static_cast<std::size_t>(state) < frames_->size() ? (*frames_)[state] : nullptr;
}

void Button::changeState() {
  clipsChanged.now();
  bitmap_->setData(frame(state_));
  btnLabel_->setColor(labelColors[state_]);
}

void Button::show(State state) {
  state_ = state;
  stateChanged();
}

// Centres one line of text by its height. Size 12 gives 12 * 1.45 + 4 = 21.4; in a button 30 high
// with a top margin of 3 and a bottom one of 1, y is 4.3 + 3 - 1 = 6.3.
void Button::changeLabelSize() {
  const double lineHeight = btnLabel_->format().size * 1.45 + 4;
  btnLabel_->setWidth(width() - labelMargin[0] - labelMargin[2]);
  btnLabel_->setHeight(lineHeight);
  btnLabel_->setPosition(labelMargin[0], (height() - lineHeight) / 2 + labelMargin[1] - labelMargin[3]);
}

void Button::onMouse(const rt::PointerEvent& event) {
  if (disabled() || (selected_ && !toggle_)) return;
  if (event.type() == rt::PointerEvent::Click.name) {
    // Flipped before the handler runs, so the handler reads the new selected().
    if (toggle_) setSelected(!selected_);
    clickHandler_.execute();
  } else if (!selected_) {
    show(event.type() == rt::PointerEvent::Press.name ? Pressed : Normal);
  }
}

void Button::setDisabled(bool disabled) {
  off_ = disabled;
  changeDisabled();
}

// The listener keeps a reference to `busy`, which must therefore outlive it. follow() is also
// called once directly, to take over the present state.
void Button::greyWhile(const Busy& busy) {
  const auto follow = [this, &busy] {
    waits_ = bool(busy);
    changeDisabled();
  };
  waiting_.end();
  waiting_ = busy.changed.listen(scope, follow);
  follow();
}

void Button::changeDisabled() {
  const bool grey = off_ || waits_;
  if (grey == disabled()) return;
  // The base method is called by name, since the override here would write the combined result
  // into off_ and the button would stay grey after the wait.
  Component::setDisabled(grey);
  show(grey ? Disabled : Normal);
}

void Button::setDataSource(const Value& data) {
  if (data.isText()) return setLabel(data.text());
  Component::setDataSource(data);
}

// ---- CheckBox

void CheckBox::createChildren() {
  // Set before the base creates the children, because setSkin() reads it there: the box keeps its
  // own size whatever the size of the component.
  autoSize = false;
  setToggle(true);
  Button::createChildren();
  btnLabel().setAlign("left");
}

void CheckBox::changeLabelSize() {
  // The box's picture must be in place before it is measured; otherwise the label would be set
  // beside an old or empty one.
  stateChanged.now();
  const Ref<rt::PictureData>& box = bitmap().data();
  const double boxWidth = box ? box->width() : 0, boxHeight = box ? box->height() : 0;
  btnLabel().setPosition(boxWidth + labelMargin[0], (boxHeight - btnLabel().height()) / 2 + labelMargin[1]);
}

void CheckBox::setDataSource(const Value& data) {
  if (data.isBool()) return setSelected(data.truth());
  Button::setDataSource(data);
}

// ---- LinkButton

void LinkButton::createChildren() {
  autoSize = false;
  std::copy(std::begin(Styles::linkLabelColors), std::end(Styles::linkLabelColors), labelColors.begin());
  Button::createChildren();
  btnLabel().setUnderline(true);
  btnLabel().setAlign("left");
}

}  // namespace velora::trelis
