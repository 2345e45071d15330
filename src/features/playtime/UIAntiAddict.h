#pragma once

// The warning that somebody has played for long. It goes by itself after a while; for those who have played
// far too long it stays.

#include "shell/legacy/IUIModule.h"

namespace velora {

class UIAntiAddict : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  static constexpr int HEALTHY_DELAY = 10'000, TIRED_DELAY = 20'000;  // ms
  void say(const std::string& markup, int closesAfter = 0);
  static void openIdentityPage();
};

}  // namespace velora
