#pragma once

// The bubble over a spy: how long it stays at least, then what it has taken, and what the player can do about
// it. The own one is called back; one of somebody else's is reported, or taken into custody at home.

#include "actors/Actor.h"
#include "shell/legacy/IUIModule.h"

namespace velora {

class UISpyVampireInfo : public IUIModule {
 public:
  /// Puts it over somebody's head. It shows the head of the player who sent them, and goes with hideAlone().
  static Ref<UISpyVampireInfo> over(Actor& spy);

  void showAlone(Ref<rt::DisplayObject> skin) override;
  /// Says how things stand now.
  void updateInfo();

 private:
  void opened();
  void showTutorial(int step);
  void showMoney(std::uint32_t money, const char* button);
  /// With room for a button.
  void unfold(bool whole);
  void act(void (*what)(const Actor& spy));

  WeakRef<Actor> spy_;
  bool isOpen_ = false;
};

}  // namespace velora
