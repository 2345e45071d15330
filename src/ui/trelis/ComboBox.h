#pragma once

// A button with the chosen text and a list that drops down from it.

#include "ui/trelis/Button.h"
#include "ui/trelis/List.h"

namespace velora::trelis {

class ComboBox : public Component {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  void setSkin(const std::string& skin) { button_->setSkin(skin); }
  /// The options, separated by commas. Nothing is chosen then.
  void setLabels(const std::string& labels);
  int selectedIndex() const { return selectedIndex_; }
  void setSelectedIndex(int index);
  std::string selectedLabel() const;
  bool isOpen() const { return list_->parent() != nullptr; }
  void setIsOpen(bool open);
  Handler selectHandler;

 protected:
  void createChildren() override;
  void changeSize() override;
  void offStage() override { setIsOpen(false); }

 private:
  static constexpr double kRow = 22;
  void buildRows();

  std::vector<std::string> labels_;
  int selectedIndex_ = -1;
  Ref<Button> button_;
  Ref<Box> list_;
  Scope open_;
};

}  // namespace velora::trelis
