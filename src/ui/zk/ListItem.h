#pragma once

// A cell drawn from a symbol. Each screen has its own:
//
//   class GoodsItem : public ListItem {
//     void initView() override { createSkin("item_wupin"); }
//     void updateView() override {
//       view().child<rt::TextField>("label_wupin")->setText(value().as<Goods>()->name);
//     }
//   };
//
// The cell is as large as its view. Of a view with eight frames it shows that of its state.

#include "ui/zk/BaseItem.h"
#include "ui/zk/Reflection.h"

namespace velora::zk {

class ListItem : public BaseItem {
 public:
  /// Of a record, the text that the view's child "tf" shows unless updateView() is overridden.
  std::string labelName;

  double width() const override { return viewObject() ? viewObject()->width() : 0; }
  double height() const override { return viewObject() ? viewObject()->height() : 0; }

 protected:
  /// Calls createSkin(). Whatever else it begins ends with the cell's scope, or in dispose().
  void initView() override = 0;
  void updateView() override;
  void setState(MouseState state) override;
  void drawLayout() override { setState(mouseState()); }

  /// Makes the view. One that no pack holds is empty, and logged.
  void createSkin(const std::string& symbol);
  rt::Clip& view() const { return static_cast<rt::Clip&>(*viewObject()); }
};

}  // namespace velora::zk
