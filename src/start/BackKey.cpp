#include "start/BackKey.h"

#include <algorithm>
#include <initializer_list>
#include <string_view>

#include "runtime/Runtime.h"
#include "ui/zk/BaseButton.h"

namespace velora {

namespace {

using Names = std::initializer_list<std::string_view>;

/// Where a finger would tap it, if it can.
bool tap(const rt::DisplayObject& button) {
  rt::Runtime& game = rt::Runtime::current();
  const rt::Point middle = button.boundsIn(game.stage()).centre();
  // In older screens a button holds the skin that has its name.
  const auto* older = dynamic_cast<const zk::BaseButton*>(button.parent());
  const rt::DisplayObject& taker = older ? *older : button;
  if (!taker.holds(game.stage().hit(middle))) return false;
  game.input().press(middle);
  game.input().release(middle);
  return true;
}

/// The front-most that can be reached.
bool tapFirst(const rt::Container& in, const Names& names) {
  for (int i = in.count() - 1; i >= 0; --i) {
    const rt::DisplayObject& child = *in.childAt(i);
    if (!child.visible() || child.alpha() <= 0) continue;
    if (std::ranges::find(names, std::string_view(child.name())) != names.end() && tap(child)) return true;
    const auto* inside = dynamic_cast<const rt::Container*>(&child);
    if (inside && tapFirst(*inside, names)) return true;
  }
  return false;
}

}  // namespace

bool closeFrontScreen() {
  const rt::Container& stage = rt::Runtime::current().stage();
  return tapFirst(stage, {"btn_close", "button_close", "btn_quxiao", "btn_guanbi", "button_calcel",
                          "button_cancel"}) ||
         tapFirst(stage, {"button_ok", "btn_queding"});
}

}  // namespace velora
