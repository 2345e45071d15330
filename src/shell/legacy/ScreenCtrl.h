#pragma once

// Puts each older screen into its area of the stage: when it is shown, and again whenever the stage has
// another size. And switches between the whole screen and a window.

#include "core/EventCenter.h"
#include "shell/legacy/IUIModule.h"

namespace velora {

class UIManager;

class ScreenCtrl : public IActionListener {
 public:
  explicit ScreenCtrl(UIManager& screens);

  static void centre(IUIModule& module);

  /// Whether the game fills the whole screen.
  static bool bFullScreen();
  /// Asks for the other of the two. The screens follow once the window has done so.
  static void ScreenChange();
  /// The Escape key leaves the whole screen. False when there is nothing to leave.
  static bool onScreenEsc();

  void onAction(const IEvent& event) override;

 private:
  void place(std::string_view id);
  void onScreenChg();
  void tellState(bool screenChange);

  UIManager& screens_;
  Scope scope_;
};

}  // namespace velora
