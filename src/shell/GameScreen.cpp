/*
 * Keeps what opens each screen in one map by name, which constructors fill and all() hands out.
 */
#include "shell/GameScreen.h"

#include "base/Claims.h"
#include "shell/legacy/ModuleLoader.h"

namespace velora {

GameScreen::GameScreen(const std::string& name, Open open, const std::source_location& from) {
  static Claims screens("screen");
  screens.claim(name, from);
  all()[name] = std::move(open);
}

std::map<std::string, GameScreen::Open>& GameScreen::all() {
  // Made at first use, so constructors of static objects in other files can fill it already.
  static std::map<std::string, Open> screens;
  return screens;
}

GameScreen::Open GameScreen::older(std::string_view id) {
  return [id = std::string(id)] {
    UIManager& layer = *InterfaceMgr::g_ui;
    InterfaceMgr::g_mdLoader->loadFor(layer.scope, id, [&layer, id] { layer.showUI(id); });
  };
}

}  // namespace velora
