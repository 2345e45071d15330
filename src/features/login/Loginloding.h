#pragma once

// Covers the screen while the game's pictures and data come in after signing in.

#include "features/login/LoginlodingUI.h"
#include "ui/zk/QLoader.h"

namespace velora {

class Loginloding : public LoginlodingUI {
 public:
  /// Follows a load.
  void setLoader(const Ref<zk::QLoader>& loader);
  void setProgress(double part);
  /// Closes at 100 %, then goes on.
  void startTimer(std::function<void()> fun);

 private:
  void onCompCreated() override { setProgress(0); }

  Scope load_;
};

}  // namespace velora
