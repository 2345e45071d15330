#pragma once

// A panel that opens and closes. It finds its parts by their tags: buttons "btn_open", "btn_close",
// "btn_openandclose" or "btn_toggle", and groups "opened" and "closed" that show only then. Parts of a folder
// inside it are that one's.
//
// The children "box_msg_ouiter" and "box_msg" announce something (_hasMsg) while it is closed, and while it
// is open. Event::Change tells of each change before its parts begin to move; state_open() is then where it
// goes to. A change while they still move turns them round.

#include "runtime/input/DoubleClick.h"
#include "ui/trelis/Adapt.h"
#include "ui/trelis/Button.h"

namespace velora::trelis {

class Folder : public AdaptBox, public IItem {
 public:
  void initItems() override;
  bool state_open() const { return open_; }
  /// Parts move only where that can be seen.
  void setStateOpen(bool open);
  /// For a tap; a double click is one.
  void toggleState() {
    if (!tap_.isSecond()) setStateOpen(!open_);
  }
  void updateState();
  void setOpenGroupPosition(double x);
  bool _hasMsg = false;

 private:
  void search(const rt::Container& in);
  Later stateChanged{*this, [this] { updateState(); }};

  bool open_ = false;
  rt::DoubleClick tap_;
  Ref<Button> openButton_, closeButton_, toggleButton_;
  std::vector<Ref<Component>> opened_, closed_;
  Subscription insideBadge_;
};

}  // namespace velora::trelis
