/*
 * Searches a display tree depth-first, testing each child before what is inside it, and picks the
 * frontmost open screen to search in.
 */
#include "features/tasks/FindControl.h"

#include "ui/trelis/DialogLayer.h"
#include "ui/trelis/HudManager.h"
#include "ui/trelis/WindowStack.h"

namespace velora {

rt::Container* frontScreen() {
  using trelis::App;
  if (const auto& dialogs = App::dialog().shown(); !dialogs.empty()) return dialogs.back().get();
  if (auto* window = App::windowStack().top()) return window;
  return App::hud().getCurHud();
}

rt::DisplayObject* findControl(const rt::Container& in, const std::string& name) {
  const std::size_t slash = name.find('/');
  for (const auto& child : in.children()) {
    const auto* box = dynamic_cast<const rt::Container*>(child.get());
    if (child->name() == name.substr(0, slash)) {
      if (slash == std::string::npos) return child.get();
      // The rest of the path may lie at any depth inside this box. Later siblings aren't tried
      // when it fails, though an outer call still goes on.
      return box ? findControl(*box, name.substr(slash + 1)) : nullptr;
    }
    if (!box) continue;
    if (rt::DisplayObject* found = findControl(*box, name)) return found;
  }
  return nullptr;
}

}  // namespace velora
