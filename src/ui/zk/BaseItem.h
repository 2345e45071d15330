#pragma once

// A cell of a list: a toggle button that shows one row. A plain one is a line of text on a colour for each
// state; see ListItem for those of the screens.

#include "runtime/display/Shape.h"
#include "ui/zk/AbstractButton.h"

namespace velora::zk {

class BaseItem : public AbstractButton {
 public:
  static constexpr double kHeight = 20;

  /// The row that is shown, or none.
  const Value& value() const { return value_; }
  /// The cell hides when there is nothing to show, see Value::present().
  void show(const Value& value);
  void hide();

  double height() const override { return kHeight; }

 protected:
  void configUI() override;
  /// Makes what the cell shows, once. An override does not call this one.
  virtual void initView();
  /// The value has changed, or what is in it.
  virtual void updateView();
  /// Shows the state of the pointer, and whether the cell is selected.
  virtual void setState(MouseState state);

  void draw() override;
  void drawBackground() override {}
  void drawLayout() override;

  void setView(Ref<rt::DisplayObject> view);
  rt::DisplayObject* viewObject() const { return view_.get(); }

 private:
  Value value_;
  Ref<rt::DisplayObject> view_;
  Ref<rt::Shape> fill_;
};

}  // namespace velora::zk
