#pragma once

// Buttons of which exactly one is chosen: the tabs of an older screen. The chosen one takes no taps,
// unless there is something new to be had by one.

#include <functional>
#include <vector>

#include "ui/zk/BaseButton.h"

namespace velora {

class UITabGroup {
 public:
  void addBtn(const Ref<zk::BaseButton>& button);
  /// Calls with the index of a tab that has been chosen, by a tap or by setSel().
  void setClickFunc(std::function<void(int)> callBack) { callBack_ = std::move(callBack); }

  /// -1 before the first choice.
  int curIndex() const { return selIndex_; }
  /// Out of range, or the same again, changes nothing.
  void setSel(int index);
  void setSel_noCallBack(int index);
  /// A tap on the chosen one calls again. To be said before anything is chosen.
  void setAsksAgain() { asksAgain_ = true; }
  /// Whether taps choose.
  void setEnabled(bool enabled) { bCanClick_ = enabled; }

 private:
  bool choose(int index);
  void showChoice();

  std::vector<Ref<zk::BaseButton>> btnArray_;
  std::function<void(int)> callBack_;
  int selIndex_ = -1;
  bool bCanClick_ = true, asksAgain_ = false;
  Scope scope_;
};

}  // namespace velora
