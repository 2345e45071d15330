/*
 * Swaps the HUD on display and keeps the current one as large as the stage. Kept HUDs that are not
 * current miss resizes, so show() sizes a HUD each time before its onShow(), and adds it to the
 * layer last.
 */
#include "ui/trelis/HudManager.h"

#include "ui/trelis/Layers.h"

namespace velora::trelis {

HudManager& App::hud() {
  return layer<HudManager>();
}

void HudManager::createChildren() {
  App::stage().on(scope, rt::Event::Resize, [this] {
    if (current_) current_->setSize(App::stage().stageWidth(), App::stage().stageHeight());
  });
}

void HudManager::show(const Ref<Hud>& hud) {
  if (current_) {
    current_->onHide();
    removeChild(current_);
  }
  current_ = hud;
  hud->setSize(App::stage().stageWidth(), App::stage().stageHeight());
  hud->onShow();
  add(hud);
}

void HudManager::setViewToHud(const Ref<rt::DisplayObject>& window) {
  if (current_ && !current_->holds(window.get())) current_->add(window);
}

void HudManager::clearView(const Ref<rt::DisplayObject>& window) {
  if (current_) current_->removeChild(window);
}

bool HudManager::hitTestAdv() {
  const rt::Point at = fromStage(rt::Runtime::current().input().pointer());
  auto pixel = rt::PictureData::create(1, 1, 0, 1);
  // Shifts the layer so that the pixel under the pointer lands on 0,0: a pointer at 130.7,42.2
  // moves it by -130,-42.
  pixel->draw(*this, rt::Matrix::move(-std::floor(at.x), -std::floor(at.y)));
  return pixel->solidAt(0, 0);
}

}  // namespace velora::trelis
