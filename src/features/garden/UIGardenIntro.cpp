/*
 * Registers a notice under its screen id; once shown, it is dimmed and one button closes it.
 */
#include "features/garden/UIGardenIntro.h"

#include "shell/GameScreen.h"

namespace velora {

namespace {
const OlderScreen<UIGardenIntro> screen(UIDefines::UIID_GARDEN_INTRO);
}  // namespace

void UIGardenIntro::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  closingButton("btn_qidai", [this] { close(); });
}

}  // namespace velora
