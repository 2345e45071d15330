#pragma once

// The layer of windows. They are stacked, and only the top one is on display; closing it brings the next one
// back. A window is seen as soon as it has its pictures; it takes taps before.
//
// The game shows a short loading bar while it makes a window. Requests that come meanwhile wait for it, keep
// their order and are all carried out.

#include <deque>

#include "ui/trelis/Screens.h"
#include "ui/trelis/TweenContainer.h"

namespace velora::trelis {

class windowStackProxy : public TweenContainer {
 public:
  void showWindow(const Ref<NitekoWindow>& window, bool mask = false);
  /// Closes the window on display. Another one is taken out of the stack where it stands.
  void hideWindow(const Ref<NitekoWindow>& window);
  /// Closes those for which `goes` says so, also among those that are still to be shown.
  void hideWindows(std::function<bool(const NitekoWindow&)> goes);

  /// Calls back once the loading bar has gone. The game sets it; without one, at once.
  std::function<void(std::function<void()>)> closeLoadingDlg;

  /// Calls back at the end of this frame, or of the one in which the window on display has its pictures.
  void whenSeen(std::function<void()> then);

  /// This one is on display now.
  Signal<NitekoWindow&> opened;

  const std::vector<Ref<NitekoWindow>>& windows() const { return windows_; }
  NitekoWindow* top() const { return windows_.empty() ? nullptr : windows_.back().get(); }

 protected:
  void createChildren() override;

 private:
  void request(std::function<void()> what);
  void next();
  void put(const Ref<NitekoWindow>& window, bool mask);
  void take(const Ref<NitekoWindow>& window);
  void cover(const Ref<NitekoWindow>& before);
  void reveal();
  void fit();

  std::vector<Ref<NitekoWindow>> windows_;  // the last one is on display
  std::deque<std::function<void()>> requests_;
  bool waiting_ = false;
  Ref<rt::DisplayObject> mask_;
  Ref<NitekoWindow> covered_;  // stays to be seen until the one on display has its pictures
  Scope coming_;
  Subscription awaited_;
};

}  // namespace velora::trelis
