/*
 * Keeps a row of toggle buttons at one choice. A tap flips its button by itself, so the handler
 * first puts all of them back to selIndex_ and only then decides whether the tap counts.
 */
#include "shell/legacy/UITabGroup.h"

namespace velora {

void UITabGroup::addBtn(const Ref<zk::BaseButton>& button) {
  const int index = static_cast<int>(btnArray_.size());
  btnArray_.push_back(button);
  button->setSelectedEvent(rt::PointerEvent::Click);
  button->setToggle(true);
  button->on(scope_, rt::PointerEvent::Click, [this, index] {
    showChoice();  // the tap has flipped the button
    if (!bCanClick_) return;
    if (index != selIndex_) return setSel(index);
    // Reached only with asksAgain_, as the chosen button otherwise takes no taps. The copy lets
    // the function replace callBack_ while it runs.
    if (const auto call = callBack_) call(index);
  });
}

void UITabGroup::setSel(int index) {
  if (!choose(index)) return;
  if (const auto call = callBack_) call(index);
}

void UITabGroup::setSel_noCallBack(int index) {
  choose(index);
}

bool UITabGroup::choose(int index) {
  if (index < 0 || index >= static_cast<int>(btnArray_.size()) || index == selIndex_) return false;
  selIndex_ = index;
  showChoice();
  return true;
}

void UITabGroup::showChoice() {
  for (int i = 0; i < static_cast<int>(btnArray_.size()); ++i) {
    btnArray_[i]->setSelected(i == selIndex_);
    btnArray_[i]->setTakesPointer(asksAgain_ || i != selIndex_);
  }
}

}  // namespace velora
