#pragma once

// The emoticons that an older screen offers to write, page by page. One that is chosen joins the end of the
// text, the panel goes, and the player writes on.
//
//   faces_.emplace(panel, "rect_biaoqing", panel, "label_fenyeshop", input);

#include "core/Emoticons.h"
#include "runtime/text/InputField.h"
#include "shell/legacy/Pages.h"
#include "shell/legacy/UITooltip.h"
#include "ui/zk/ListItem.h"

namespace velora {

/// Its tip is the code that stands for it.
class UIItemFace : public zk::ListItem {
  void initView() override {
    createSkin("item_biaoqin");
    tip_.addTip(Ref<rt::DisplayObject>(this));
  }
  void updateView() override;
  Ref<rt::Container> place_;
  UITooltip tip_;
};

class FacePicker {
 public:
  /// As with Pages. The pictures come when they are there.
  FacePicker(rt::Container& panel, const char* area, rt::Container& turns, const char* label,
             rt::InputField& input);

 private:
  Pages<UIItemFace, Emoticons::Icon> pages_;
  Scope scope_;
};

}  // namespace velora
