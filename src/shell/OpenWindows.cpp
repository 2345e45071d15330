/*
 * Closes what the player has opened in both window systems, the window stack and the older
 * UIManager. Older screens count as windows if anything inside them listens for Back, which is
 * searched through all their children.
 */
#include "shell/OpenWindows.h"

#include "app/InterfaceMgr.h"
#include "runtime/input/Back.h"
#include "shell/legacy/UIManager.h"
#include "ui/trelis/WindowStack.h"

namespace velora {

namespace {

/// Whether Escape presses something there.
bool hearsBack(const rt::DisplayObject& object) {
  const auto* box = dynamic_cast<const rt::Container*>(&object);
  return object.hears(rt::Back.name) ||
         (box && std::ranges::any_of(box->children(), [](const auto& child) { return hearsBack(*child); }));
}

}  // namespace

bool isWindow(const IUIModule& screen) {
  return screen.id() != UIDefines::UIID_MBTOP_BG && hearsBack(*screen.getRes());
}

void closeWindows(const std::function<bool(const trelis::NitekoWindow&)>& stays) {
  trelis::App::windowStack().hideWindows([stays](const auto& window) { return !stays(window); });
  UIManager& older = *InterfaceMgr::g_ui;
  for (const std::string& id : older.getAllUIName()) {
    // Looked up anew after each hiding, in case another screen is found under the same id.
    for (auto screen = older.getUI(id); screen && isWindow(*screen); screen = older.getUI(id)) {
      older.hideUI(id);
    }
  }
}

}  // namespace velora
