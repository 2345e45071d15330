#pragma once

// Says that the club has moved, and what its new place pays.

#include "shell/legacy/IUIModule.h"

namespace velora {

class UIMoveTip : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  /// Puts the picture of a scene where the skin has its frame.
  static void showScene(Scope& scope, rt::DisplayObject& frame, std::uint32_t scene);
};

}  // namespace velora
