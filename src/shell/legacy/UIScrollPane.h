#pragma once

// A part of an older screen that scrolls: by the thumb between two buttons, by the buttons, and by the wheel
// anywhere on the screen. All but the content hides while the content fits.
//
//   pane_.emplace(*skin, "rect_neirong");      // the content takes the place of this child
//   pane_->content()->addThingMc(line);

#include "runtime/display/Container.h"
#include "shell/legacy/UIMcHolder.h"
#include "ui/zk/BaseButton.h"

namespace velora {

class UIScrollPane {
 public:
  /// The screen has the children btn_scrollbar (the thumb), btn_up and btn_down.
  UIScrollPane(rt::Container& screen, std::string_view placeholder);

  const Ref<UIMcHolder>& content() const { return content_; }

 private:
  void drag();
  void moveThumb(double y);
  void heightChanged();

  Ref<zk::BaseButton> thumb_, up_, down_;
  Ref<UIMcHolder> content_ = make<UIMcHolder>();
  double showHeight_ = 0;
  double top_ = 0, bottom_ = 0;  // between which the thumb moves
  double position_ = 0;          // where it is
  Scope drag_, scope_;
};

}  // namespace velora
