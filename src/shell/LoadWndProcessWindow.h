#pragma once

// The short loading bar that is shown while a window is built for the first time, and the gate through which
// every opening and closing of a window passes: while the bar fills they wait, then all of them happen in
// their order.

#include <deque>
#include <functional>

#include "shell/loadingUI.h"

namespace velora {

class LoadWndProcessWindow {
 public:
  static constexpr int kTick = 100, kTicks = 5;  // ms; the bar is full after so many

  LoadWndProcessWindow();
  ~LoadWndProcessWindow();

  /// Shows the bar. A second call while it fills changes nothing.
  void showDlg();
  /// Runs the action at once when no bar is filling, else when it is full.
  void closeDlg(std::function<void()> action = {});

 private:
  void tick();

  Ref<loadingUI> dlg_;
  int ticks_ = 0;
  Subscription timer_;
  std::deque<std::function<void()>> waiting_;
  Scope scope_;
};

}  // namespace velora
