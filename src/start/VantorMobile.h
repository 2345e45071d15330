#pragma once

// The game from the tap on its icon to the sign-in dialog, and the owner of everything that lives as long as
// it.
//
// The managers are made in one order and put into the registry. Then one thing leads to the next: the sign-in
// pictures come in, the game's picture is shown, the other packs load, the version is checked, the player
// signs in. Nothing that is missing on the way stops it; what the player should know of it is said.

#include <functional>
#include <memory>

#include "app/Servers.h"
#include "base/Scope.h"
#include "runtime/display/Container.h"
#include "runtime/input/Event.h"
#include "ui/trelis/Screens.h"

namespace velora {

class GameConfig;

class VantorMobile {
 public:
  /// `builtInServers` starts the servers that the game brings along. It is asked when the settings name none.
  explicit VantorMobile(std::function<Servers()> builtInServers);
  ~VantorMobile();

  /// The club and what else is below all screens.
  rt::Container& main() const { return *main_; }

 private:
  struct Managers;

  void onLoadLoginUI();
  void playZenviaLogo();
  void start();
  void checkVersion();
  void signIn();
  void tellDamage();
  void tellNoServers();
  void onKeyDown(const rt::KeyEvent& event);
  void onClosing();
  void askToLeave();

  std::unique_ptr<GameConfig> config_;
  Ref<rt::Container> main_;
  bool noServers_ = true;  // the built-in ones have not started
  std::unique_ptr<Managers> managers_;
  Ref<trelis::Dialog> leaving_;  // the question whether to leave
  Subscription damage_;          // until it has been told
  Scope scope_;
};

}  // namespace velora
