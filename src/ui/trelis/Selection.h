#pragma once

// Controls to pick one of several options.
//
// RadioGroup and Tab take their buttons from the layout (item0, item1, ...) or build one for each of their
// labels. A button that is chosen ignores taps, so that choosing it again does nothing. Each change tells the
// listeners of UIEvent "select" and runs selectHandler with the index.

#include "ui/trelis/Button.h"
#include "ui/trelis/ViewStack.h"

namespace velora::trelis {

inline constexpr rt::EventType<UIEvent> SELECT{"select"};

/// A button with its text to the right; a tap selects it and never deselects it.
class RadioButton : public CheckBox {
 public:
  using CheckBox::CheckBox;
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  /// Its own value, or its name when none was set.
  Value value() const { return value_.none() ? Value(name()) : value_; }
  void setValue(const Value& value) { value_ = value; }

 protected:
  void createChildren() override;

 private:
  Value value_;
};

class ButtonSelection : public Box, public IItem {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  void initItems() override;
  int selectedIndex() const { return selectedIndex_; }
  /// An index without an item deselects all.
  void setSelectedIndex(int index);
  const std::vector<Ref<Button>>& items() const;
  Button* selection() const;
  void setSelection(const Button* item);
  const Handler& selectHandler() const { return selectHandler_; }
  void setSelectHandler(const Handler& handler) { selectHandler_ = handler; }

  /// Texts, separated by commas; an item is built for each, in a row.
  void setLabels(const std::string& labels) { style("", labels_ = labels); }
  void setSkin(const std::string& skin) { style("", skin_ = skin); }
  void setLabelColors(const std::string& value) { style("labelColors", value); }
  void setLabelStroke(const std::string& value) { style("labelStroke", value); }
  void setLabelMargin(const std::string& value) { style("labelMargin", value); }
  void setLabelSize(const std::string& value) { style("labelSize", value); }
  void setLabelBold(const std::string& value) { style("labelBold", value); }

  /// A number is the index.
  void setDataSource(const Value& data) override;

 protected:
  explicit ButtonSelection(int selectedIndex) : selectedIndex_(selectedIndex) {}
  virtual bool accepts(const Button&) const { return true; }
  virtual Ref<Button> build(const std::string& skin, const std::string& label) const = 0;

 private:
  void style(const std::string& name, const std::string& value);
  void buildItems();
  Later labelsChanged{*this, [this] { buildItems(); }};

  std::vector<Ref<Button>> items_;
  int selectedIndex_;
  Handler selectHandler_;
  std::string labels_, skin_;
  std::map<std::string, std::string> styles_;
};

class RadioGroup : public ButtonSelection {
 public:
  RadioGroup() : ButtonSelection(-1) {}
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  /// The chosen item's value, or nothing.
  Value selectedValue() const;
  /// Chooses the first item with this value, if there is one.
  void setSelectedValue(const Value& value);

 protected:
  bool accepts(const Button& item) const override { return dynamic_cast<const RadioButton*>(&item); }
  Ref<Button> build(const std::string& skin, const std::string& label) const override {
    return velora::make<RadioButton>(skin, label);
  }
};

class Tab : public ButtonSelection {
 public:
  Tab() : ButtonSelection(0) {}

 protected:
  Ref<Button> build(const std::string& skin, const std::string& label) const override {
    return skin.empty() ? Ref<Button>(velora::make<LinkButton>(label)) : velora::make<Button>(skin, label);
  }
};

/// Buttons of which one is chosen, or (mode "doubleView") pairs itemOn0 and itemOff0 of which one shows.
class SelectableButtonGroup : public Box, public IItem {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  void initItems() override;
  const std::string& mode() const { return mode_; }
  void setMode(const std::string& mode);
  int selectIndex() const { return selectIndex_; }
  void setSelectIndex(int index);
  int itemCount() const { return static_cast<int>(std::max(items_.size(), onViews_.size())); }

 private:
  void updateState();
  Later stateChanged{*this, [this] { updateState(); }};

  std::string mode_ = "button";
  std::vector<Ref<Button>> items_;
  std::vector<Ref<Component>> onViews_, offViews_;
  int selectIndex_ = 0;
  Scope itemScope_;
};

}  // namespace velora::trelis
