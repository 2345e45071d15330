#pragma once

// The buttons at the right edge of the own club: the pinned task and, in the edition on a web page, the
// adventure and the members' present at Halloween. A task that has just been done shows itself here, with a
// tip for a few seconds.

#include "shell/legacy/IUIModule.h"

namespace velora {

class UIActEnter : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override { showNoTween(std::move(skin)); }
  void showNoTween(Ref<rt::DisplayObject> skin) override;
  /// Which buttons there are.
  void dispEnterIcon();

 private:
  void onLevel();
  void onStickTask();
  void showTip(std::string_view tip);
  void hideTips();
  void openAdventure();
  static void openTask();

  Subscription tipTimer_;
};

}  // namespace velora
