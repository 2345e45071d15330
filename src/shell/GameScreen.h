#pragma once

// The screens of the game, each by a name of its own. A feature names its own beside them, once:
//
//   const GameScreen cellar("WineMain", GameScreen::window<WineMainDialog>());
//   const GameScreen card("WineCard",
//                         [] { InterfaceMgr::g_nuiDialog->showNUI<WineCard>()->setWine(20001); });
//   const OlderScreen<UIMessage> board(UIDefines::UIID_MESSAGE);
//
// Then velora --open WineMain shows it in a club, and tests/GameScreens_test.cpp tries it in a running game.
// An older screen is named by its id, and needs no other line for UIManager to find its class.

#include <functional>
#include <map>
#include <source_location>
#include <string>

#include "app/InterfaceMgr.h"
#include "shell/EzDialogController.h"
#include "shell/legacy/UIManager.h"

namespace velora {

class GameScreen {
 public:
  using Open = std::function<void()>;

  /// `open` shows it as the game does, with something in it to look at.
  GameScreen(const std::string& name, Open open,
             const std::source_location& from = std::source_location::current());

  template <class Window>
  static Open window() {
    return [] { InterfaceMgr::g_nuiDialog->showNUI<Window>(); };
  }
  /// Shows an older screen as soon as its skin is there.
  static Open older(std::string_view id);

  static std::map<std::string, Open>& all();
};

template <class Module>
struct OlderScreen {
  explicit OlderScreen(std::string_view id,
                       const std::source_location& from = std::source_location::current())
      : OlderScreen(id, GameScreen::older(id), from) {}
  OlderScreen(std::string_view id, GameScreen::Open open,
              const std::source_location& from = std::source_location::current()) {
    UIManager::builtIn()[std::string(id)] = [] { return make<Module>(); };
    GameScreen(std::string(id), std::move(open), from);
  }
};

}  // namespace velora
