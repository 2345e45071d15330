#pragma once

// Puts each older screen into its area of the stage: when it is shown, and again whenever the stage has
// another size.

#include "core/EventCenter.h"
#include "shell/legacy/IUIModule.h"

namespace velora {

class UIManager;

class ScreenCtrl : public IActionListener {
 public:
  explicit ScreenCtrl(UIManager& screens);

  static void centre(IUIModule& module);

  void onAction(const IEvent& event) override;

 private:
  void place(std::string_view id);

  UIManager& screens_;
  Scope scope_;
};

}  // namespace velora
