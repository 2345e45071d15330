#pragma once

// A push button: a skin with one frame for each state, a label in its middle, a handler for clicks.
//
// The skin is a vertical strip: normal above, pressed below. A disabled button shows the normal frame in
// grey. With `toggle` a click flips `selected`; without it, a selected button ignores the pointer, which is
// how the present tab of a tab bar stays.

#include "base/Busy.h"
#include "ui/trelis/App.h"
#include "ui/trelis/Label.h"

namespace velora::trelis {

class Button : public Component {
 public:
  explicit Button(const std::string& skin = {}, const std::string& label = {})
      : firstSkin_(skin), firstLabel_(label) {}
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  const std::string& skin() const { return skin_; }
  void setSkin(const std::string& skin);
  const std::string& label() const { return btnLabel_->text(); }
  void setLabel(const std::string& label);
  bool selected() const { return selected_; }
  void setSelected(bool selected);
  bool toggle() const { return toggle_; }
  void setToggle(bool toggle) { toggle_ = toggle; }
  const Handler& clickHandler() const { return clickHandler_; }
  void setClickHandler(const Handler& handler) { clickHandler_ = handler; }

  /// Margins of the skin that keep their size when the button is larger.
  void setSizeGrid(const std::string& margins);
  /// Colours of the label in its states: normal, pressed, disabled.
  void setLabelColors(const std::string& colours);
  /// The label's inset: left, top, right, bottom.
  void setLabelMargin(const std::string& margins);
  void setLabelSize(double size);
  void setLabelBold(bool bold);
  void setLabelStroke(const std::string& stroke) { btnLabel_->setStroke(stroke); }
  Label& btnLabel() const { return *btnLabel_; }

  void setDisabled(bool disabled) override;
  /// Disabled, too, for as long as this is under way. There is one such thing at a time.
  void greyWhile(const Busy& busy);
  /// A text is the label.
  void setDataSource(const Value& data) override;

 protected:
  enum State { Normal = 0, Pressed = 1, Disabled = 2 };

  void createChildren() override;
  void changeSize() override;
  /// Scales the skin's frames to the button's size.
  virtual void changeClips();
  virtual void changeLabelSize();
  virtual void changeState();
  virtual void onMouse(const rt::PointerEvent& event);

  Later clipsChanged{*this, [this] { changeClips(); }};
  Later labelChanged{*this, [this] { changeLabelSize(); }};
  Later stateChanged{*this, [this] { changeState(); }};

  /// Whether the frames follow the button's size; else the button follows theirs.
  bool autoSize = true;
  std::array<std::uint32_t, 4> labelColors{Styles::buttonLabelColors[0], Styles::buttonLabelColors[1],
                                           Styles::buttonLabelColors[2], Styles::buttonLabelColors[3]};
  std::array<int, 4> labelMargin{};
  rt::Picture& bitmap() const { return *bitmap_; }

 private:
  void show(State state);
  void changeDisabled();
  Ref<rt::PictureData> frame(State state);

  std::string firstSkin_, firstLabel_, skin_;
  Frames frames_;  // shared with every button of this skin and size
  SizeGrid sizeGrid_{4, 4, 4, 4};
  State state_ = Normal;
  bool selected_ = false, toggle_ = false;
  bool off_ = false, waits_ = false;  // by setDisabled(), by greyWhile()
  Subscription waiting_;
  Handler clickHandler_;
  Ref<rt::Picture> bitmap_;
  Ref<Label> btnLabel_;
};

/// A box to tick, with its text beside it.
class CheckBox : public Button {
 public:
  using Button::Button;
  static const Properties& properties() { return Button::properties(); }

  /// A yes or no ticks the box.
  void setDataSource(const Value& data) override;

 protected:
  void createChildren() override;
  void changeLabelSize() override;
};

/// An underlined text to tap.
class LinkButton : public Button {
 public:
  explicit LinkButton(const std::string& label = {}) : Button({}, label) {}
  static const Properties& properties() { return Button::properties(); }

 protected:
  void createChildren() override;
  void changeLabelSize() override {}
};

}  // namespace velora::trelis
