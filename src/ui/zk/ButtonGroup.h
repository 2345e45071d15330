#pragma once

// Buttons of which one at most is selected: a press on one deselects the others.
//
// A group lives as long as one of its buttons does, and keeps none of them alive.

#include "base/Signal.h"
#include "ui/zk/AbstractButton.h"

namespace velora::zk {

class ButtonGroup : public Counted {
 public:
  static Ref<ButtonGroup> groupButtons(const std::vector<Ref<AbstractButton>>& buttons);

  /// A button was pressed, or chosen by the program; also the one that was selected already.
  Signal<> change;

  /// Puts a button at the end and makes it a toggle. It leaves the group that it was in. One that is selected
  /// becomes the group's selected button.
  void append(const Ref<AbstractButton>& button);
  void appendAll(const std::vector<Ref<AbstractButton>>& buttons);
  /// The button keeps its look.
  void remove(const Ref<AbstractButton>& button);

  Ref<AbstractButton> selectedButton() const { return selected_.get(); }
  /// None deselects them all.
  void setSelectedButton(const Ref<AbstractButton>& button);
  /// -1 when none is selected.
  int selectedButtonIndex() const;
  /// Out of range changes nothing.
  void setSelectedButtonIndex(int index);

  int count() const { return static_cast<int>(members_.size()); }
  /// None when out of range.
  Ref<AbstractButton> getButtonByIndex(int index) const;

 private:
  struct Member {
    WeakRef<AbstractButton> button;
    Subscription change;
  };
  friend class AbstractButton;
  void forgetLost() {
    std::erase_if(members_, [](const Member& member) { return member.button.expired(); });
  }
  int indexOf(const Ref<AbstractButton>& button) const;

  std::vector<Member> members_;
  WeakRef<AbstractButton> selected_;
  Scope scope_;
};

}  // namespace velora::zk
