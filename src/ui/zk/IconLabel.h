#pragma once

// A text with an icon beside, above or below it.

#include "ui/zk/TextBase.h"

namespace velora::zk {

class IconLabel : public TextBase {
 public:
  enum Align { CENTER, LEFT, RIGHT, TOP, BOTTOM };
  static constexpr double kGap = 2;  // between text and icon

  rt::DisplayObject* icon() const { return icon_.get(); }
  /// A new one replaces the old one.
  void setIcon(Ref<rt::DisplayObject> icon);
  /// Where the icon stands against the text.
  Align iconAlign() const { return iconAlign_; }
  void setIconAlign(Align align);
  /// Where both stand in the label: CENTER, LEFT or RIGHT.
  Align align() const { return align_; }
  void setAlign(Align align);
  /// What text and icon take side by side.
  double actualWidth() { return textField().width() + kGap + (icon_ ? icon_->width() : 0); }

  /// A label has no skin.
  void setSkinClass(const SymbolClass&) override {}
  void setSkin(Ref<rt::DisplayObject>) override {}

  /// Where text and icon stand in a box, from their own sizes; an icon of no size is none.
  struct Places {
    rt::Rect text;
    rt::Point icon;
  };
  static Places place(rt::Point box, rt::Point text, rt::Point icon, Align iconAlign, Align align);

 protected:
  bool focusManaged() const override { return true; }
  void configStyle() override;
  void drawLayout() override;

 private:
  Ref<rt::DisplayObject> icon_;
  Align iconAlign_ = LEFT, align_ = LEFT;
};

}  // namespace velora::zk
