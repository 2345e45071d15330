#include "features/vampires/VampireWelcomeWindow.h"

#include "runtime/display/Shape.h"
#include "runtime/display/Stage.h"
#include "shell/GameScreen.h"

namespace velora {

namespace {

const GameScreen screen("VampireWelcome", [] {
  InterfaceMgr::g_nuiDialog->showNUI<VampireWelcomeWindow>()->setVampire(0, {});
});

}  // namespace

void VampireWelcomeWindow::onCompCreated() {
  auto ground = make<rt::Shape>();  // no tap goes past the window
  const double wide = 2 * rt::Stage::kHeight;
  validate();
  const rt::Rect drawn = bounds();  // stays in the middle
  ground->rect({drawn.x - wide, drawn.y - wide, drawn.width + 2 * wide, drawn.height + 2 * wide},
               {.fillAlpha = 0});
  addAt(ground, 0);
  // Another window that covers this one does not count.
  child<trelis::Button>("btn_close")->setClickHandler([this] {
    close();
    if (const auto closed = std::exchange(closed_, {})) closed();
  });
}

void VampireWelcomeWindow::setVampire(int type, std::function<void()> closed) {
  vs_vampireHead->setSelectedIndex(type);
  if (const auto earlier = std::exchange(closed_, std::move(closed))) earlier();
}

}  // namespace velora
