/*
 * Keeps at most one of its buttons selected. A member's Change event leads to setSelectedButton(),
 * which clears the whole group, selects that one button and sends change. append() and remove()
 * keep the member list and each button's own group in step.
 */
#include "ui/zk/ButtonGroup.h"

namespace velora::zk {

Ref<ButtonGroup> ButtonGroup::groupButtons(const std::vector<Ref<AbstractButton>>& buttons) {
  const auto group = make<ButtonGroup>();
  group->appendAll(buttons);
  return group;
}

void ButtonGroup::appendAll(const std::vector<Ref<AbstractButton>>& buttons) {
  for (const auto& button : buttons) append(button);
}

void ButtonGroup::append(const Ref<AbstractButton>& button) {
  if (!button || button->group() == this) return;
  // The old group has to let go first, since its remove() sets the button's group to none.
  if (const auto before = button->group()) before->remove(button);
  button->setToggle(true);
  button->setGroup(Ref<ButtonGroup>(this));
  const Subscription change = button->on(scope_, rt::Event::Change, [this](rt::Event& event) {
    // Change bubbles, so one that comes from something inside the button is ignored.
    if (event.target() == event.current()) {
      setSelectedButton(Ref<AbstractButton>(static_cast<AbstractButton*>(event.target())));
    }
  });
  members_.push_back({button, change});
  if (button->selected()) setSelectedButton(button);
}

void ButtonGroup::remove(const Ref<AbstractButton>& button) {
  const int index = indexOf(button);
  if (index < 0) return;
  const Ref<ButtonGroup> self(this);  // the last button to leave lets go of the group
  members_[index].change.end();
  members_.erase(members_.begin() + index);
  if (selected_.get() == button) selected_ = nullptr;
  button->setGroup(nullptr);
}

void ButtonGroup::setSelectedButton(const Ref<AbstractButton>& button) {
  for (int i = 0; i < count(); ++i) {
    // The tapped button is cleared too and then selected again below, so tapping the selected one
    // does not leave the group without a selection. A null button does clear it.
    if (const auto other = getButtonByIndex(i)) other->setSelected(false);
  }
  selected_ = button;
  if (button) button->setSelected(true);
  change.send();
}

int ButtonGroup::selectedButtonIndex() const {
  return indexOf(selected_.get());
}

void ButtonGroup::setSelectedButtonIndex(int index) {
  // An index out of range is ignored, so -1 does not clear the selection.
  if (index >= 0 && index < count()) setSelectedButton(getButtonByIndex(index));
}

Ref<AbstractButton> ButtonGroup::getButtonByIndex(int index) const {
  return index >= 0 && index < count() ? members_[index].button.get() : nullptr;
}

int ButtonGroup::indexOf(const Ref<AbstractButton>& button) const {
  for (int i = 0; button && i < count(); ++i) {
    if (members_[i].button.get() == button) return i;
  }
  return -1;
}

}  // namespace velora::zk
