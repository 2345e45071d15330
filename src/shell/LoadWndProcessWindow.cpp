/*
 * Holds back the opening and closing of windows while a loading bar fills for half a second.
 * showDlg starts a repeating timer, tick moves the bar on, and closeDlg queues its action or runs
 * it at once, depending on whether that timer is live.
 */
#include "shell/LoadWndProcessWindow.h"

#include "base/Attempt.h"
#include "ui/trelis/WindowStack.h"

namespace velora {

LoadWndProcessWindow::LoadWndProcessWindow() {
  trelis::App::windowStack().closeLoadingDlg = [this](std::function<void()> action) {
    closeDlg(std::move(action));
  };
}

LoadWndProcessWindow::~LoadWndProcessWindow() {
  trelis::App::windowStack().closeLoadingDlg = {};
}

void LoadWndProcessWindow::showDlg() {
  if (timer_) return;
  if (!dlg_) dlg_ = make<loadingUI>();
  ticks_ = 0;
  dlg_->progress_timer->setValue(0);
  dlg_->show();
  timer_ = rt::Runtime::current().timers().every(scope_, kTick, [this] { tick(); });
}

void LoadWndProcessWindow::tick() {
  dlg_->progress_timer->setValue(double(++ticks_) / kTicks);
  if (ticks_ < kTicks) return;
  // Ended before the queue runs, so that a waiting action which calls closeDlg has its own action
  // run at once.
  timer_.end();
  trelis::App::windowStack().whenSeen([this] {
    // By now showDlg may have started the bar again, which then has to stay.
    if (!timer_) dlg_->close();
  });
  for (auto waiting = std::exchange(waiting_, {}); auto& action : waiting)
    attempt("what waited for a window", action);
}

void LoadWndProcessWindow::closeDlg(std::function<void()> action) {
  if (!action) return;
  if (timer_) {
    waiting_.push_back(std::move(action));
  } else {
    action();
  }
}

}  // namespace velora
