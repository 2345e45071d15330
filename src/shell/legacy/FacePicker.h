#pragma once

// The emoticons that an older screen offers to write, page by page.
//
//   faces_.emplace(panel, "rect_biaoqing", panel, "label_fenyeshop");
//   faces_->chosen = [this](const std::string& code) { input_->setText(input_->text() + code); };

#include "core/Emoticons.h"
#include "shell/legacy/Pages.h"
#include "ui/zk/ListItem.h"

namespace velora {

class UIItemFace : public zk::ListItem {
  void initView() override { createSkin("item_biaoqin"); }
  void updateView() override;
  Ref<rt::Container> place_;
};

class FacePicker {
 public:
  /// As with Pages. The pictures come when they are there.
  FacePicker(rt::Container& panel, const char* area, rt::Container& turns, const char* label);

  std::function<void(const std::string& code)> chosen;

 private:
  Pages<UIItemFace, Emoticons::Icon> pages_;
  Scope scope_;
};

}  // namespace velora
