#pragma once

// What the player sees between the sign-in dialog and the club.

#include "app/InterfaceMgr.h"
#include "features/login/Loginloding.h"

namespace velora {

class Entrance : public IEntrance {
 public:
  void loadMainUI(std::function<void(bool loaded)> done) override;
  void startTimer(bool isNewUser, std::function<void()> fun) override;
  void backToLogin() override;

 private:
  Ref<Loginloding> uiLoading_;
  Scope load_;
};

}  // namespace velora
