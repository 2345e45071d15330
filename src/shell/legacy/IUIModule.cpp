/*
 * Runs an older screen's skin from its arrival to its removal. take() measures it and fit() finds
 * its scale; after that place() is what puts it on the stage, for each step of the pop-up as well
 * as for setPos(). hide() gives up keys, taps and backdrop at once but lets the skin fade, and
 * hideOver() then releases and removes it.
 */
#include "shell/legacy/IUIModule.h"

#include "app/InterfaceMgr.h"
#include "base/Log.h"
#include "runtime/Runtime.h"
#include "runtime/input/Back.h"
#include "shell/legacy/UIDefines.h"
#include "shell/legacy/UIManager.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

// At each level a direct child wins over deeper ones, which are searched depth first. A null skin
// gives null, so "group/name" needs no check of its own when the group is missing.
rt::DisplayObject* IUIModule::find(rt::DisplayObject* skin, std::string_view name) {
  if (const std::size_t slash = name.find('/'); slash != std::string_view::npos) {
    return find(find(skin, name.substr(0, slash)), name.substr(slash + 1));
  }
  auto* box = dynamic_cast<rt::Container*>(skin);
  if (!box) return nullptr;
  if (rt::DisplayObject* here = box->child(name)) return here;
  for (const auto& child : box->children()) {
    if (rt::DisplayObject* inside = find(child.get(), name)) return inside;
  }
  return nullptr;
}

void IUIModule::take(Ref<rt::DisplayObject> skin) {
  skin_ = std::move(skin);
  drawn_ = skin_->localBounds();
  fit();
}

void IUIModule::fit() {
  constexpr double kDesign = 800;
  const rt::Stage& stage = rt::Runtime::current().stage();
  // Never enlarges: a stage 600 wide gives 0.75 at most, and a skin taller than the stage shrinks
  // further. The lower bound of 1 avoids dividing by the height of a skin that draws nothing.
  fit_ = std::min({1.0, stage.stageWidth() / kDesign, rt::Stage::kHeight / std::max(drawn_.height, 1.0)});
  width_ = drawn_.width * fit_;
  height_ = drawn_.height * fit_;
}

void IUIModule::showNoTween(Ref<rt::DisplayObject> skin) {
  take(std::move(skin));
}

void IUIModule::show(Ref<rt::DisplayObject> skin) {
  take(std::move(skin));
  // Large boxes start at 0.4 of their size, small ones at 0.2.
  smallest_ = popped_ = drawn_.width > 400 || drawn_.height > 300 ? 0.4 : 0.2;
  skin_->setAlpha(0);
  // Puts the skin at its starting size before the tween's first step.
  place();
  tween(1, 1, false);
}

void IUIModule::hide() {
  isHiding_ = true;
  giveKeysBack();
  skin_->setTakesPointer(false);  // nor are taps for it while it fades
  if (auto* box = dynamic_cast<rt::Container*>(skin_.get())) box->setChildrenTakePointer(false);
  tween(smallest_, 0, true);
}

/// They are for what lies behind, though the skin may still be fading.
void IUIModule::giveKeysBack() {
  back_.end();
  rt::Stage& stage = rt::Runtime::current().stage();
  if (skin_->holds(stage.focus())) stage.setFocus(nullptr);
  // Reached from hide() and again from hideOver(); the exchange takes the backdrop away only once.
  if (std::exchange(dimmed_, false)) InterfaceMgr::g_ui->hideUI(UIDefines::UIID_MBTOP_BG);
}

void IUIModule::tween(double size, double alpha, bool out) {
  rt::Tweens& tweens = rt::Runtime::current().tweens();
  const int time = out ? 300 : 500;
  // Held by the closing callback, so the module lives until hideOver() has run.
  const Ref<IUIModule> self(this);  // whoever showed it has let go of it by the time it is away
  tweens.to(scope, skin_, time, {{rt::prop::alpha, alpha}});
  // Starts from the current popped_, so hiding in the middle of the pop-up does not jump.
  popping_ = tweens.run(scope, skin_.get(), popped_, size, time,
                        [this](double now) {
                          popped_ = now;
                          place();
                        },
                        {.ease = out ? rt::Ease::BackIn : rt::Ease::BackOut, .onEnd = [self, out] {
                           if (out) self->hideOver();
                         }});
}

void IUIModule::hideOver() {
  giveKeysBack();
  release();
  // After hideNoTween() the pop-up may still be running, and it must not go on moving a removed
  // skin.
  popping_.end();
  rt::Runtime::current().tweens().stop(skin_.get());
  skin_->remove();
}

void IUIModule::place() {
  // Scaling works from the skin's origin, so the position makes up for it and the drawn middle
  // stays put. Drawn from -20 and 200 wide, the middle is 80; at base 100 and half size x becomes
  // 100 + 100 - 40 = 160, and the middle lies at 200, the box's own.
  const rt::Point middle = drawn_.centre();
  skin_->setScale(fit_ * popped_);
  skin_->setPosition(baseX_ + width_ / 2 - middle.x * skin_->scaleX(),
                     baseY_ + height_ / 2 - middle.y * skin_->scaleY());
}

void IUIModule::setPos(int x, int y) {
  baseX_ = x;
  baseY_ = y;
  place();
}

void IUIModule::setSize(double width, double height) {
  skin_->setWidth(width);
  skin_->setHeight(height);
}

void IUIModule::close() {
  InterfaceMgr::g_ui->hideUI(id_);
}

void IUIModule::dim() {
  dimmed_ = true;
  InterfaceMgr::g_ui->showUI(UIDefines::UIID_MBTOP_BG);
}

rt::DisplayObject& IUIModule::control(std::string_view name) {
  if (rt::DisplayObject* found = find(skin_.get(), name)) return *found;
  trace("the skin of ", id_, " has no ", name);
  // Kept for the module's life, so that the returned reference stays valid.
  standIns_.push_back(make<rt::Container>());
  return *standIns_.back();
}

rt::TextField& IUIModule::text(std::string_view name) {
  if (auto* field = dynamic_cast<rt::TextField*>(find(skin_.get(), name))) return *field;
  trace("the skin of ", id_, " has no text ", name);
  const auto standIn = make<rt::TextField>();
  standIns_.push_back(standIn);
  return *standIn;
}

Ref<zk::BaseButton> IUIModule::button(std::string_view name, std::function<void()> tapped) {
  const auto made = zk::ButtonUtil::toButton(&control(name));
  made->on(scope, rt::PointerEvent::Click, [this, tapped = std::move(tapped)] {
    // The tap may close the screen, so this reference keeps the module until the handler is done.
    const Ref<IUIModule> self(this);
    if (!isHiding_ && tapped) tapped();
  });
  return made;
}

Ref<zk::BaseButton> IUIModule::closingButton(std::string_view name, std::function<void()> tapped) {
  const auto made = button(name, std::move(tapped));
  // Bound to back_, which giveKeysBack() ends, so the back key is free as soon as hiding starts.
  rt::pressedByBack(back_, *made);
  return made;
}

}  // namespace velora
