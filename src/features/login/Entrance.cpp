/*
 * Leads from sign-in to the club: loadMainUI shows the loading dialog and fetches the main UI
 * pack, startTimer hands over to the HUD, and backToLogin returns to the sign-in dialog.
 * uiLoading_ links the three calls, and whichever ends the loading takes the dialog out of it.
 */
#include "features/login/Entrance.h"

#include "app/JoinsGame.h"
#include "app/MusicLogic.h"
#include "features/hud/IHuds.h"
#include "features/login/PelmoraLoginDialog.h"
#include "features/login/SelectGender.h"
#include "shell/EzDialogController.h"

namespace velora {

namespace {
const JoinsGame<Entrance> joins(InterfaceMgr::g_entrance);
}

void Entrance::loadMainUI(std::function<void(bool loaded)> done) {
  uiLoading_ = InterfaceMgr::g_nuiDialog->showNUI<Loginloding>();
  // Drops the listeners of an earlier attempt, so its outcome no longer calls an old done.
  load_.end();
  const auto pack = zk::QLoader::add("res/ui/ui_main.pack", zk::QLoader::TYPE_FILE, true);
  uiLoading_->setLoader(pack);
  pack->complete.listen(load_, [done](const zk::ObjectEvent&) { done(true); });
  pack->ioError.listen(load_, [done](const std::string&) { done(false); });
}

void Entrance::startTimer(bool isNewUser, std::function<void()> fun) {
  const auto goOn = [isNewUser, fun = std::move(fun)] {
    g_huds->showMain();
    fun();
    // Checked after fun has run, so the dialog isn't opened a second time if it is showing by
    // then.
    if (isNewUser && !InterfaceMgr::g_nuiDialog->isShowNUI<SelectGender>()) {
      InterfaceMgr::g_nuiDialog->showNUI<SelectGender>();
    }
  };
  const auto loading = std::exchange(uiLoading_, nullptr);
  // Without a loading dialog there is nothing to wait for, and the HUD is shown at once.
  loading ? loading->startTimer(goOn) : goOn();
}

void Entrance::backToLogin() {
  if (const auto loading = std::exchange(uiLoading_, nullptr)) loading->close();
  InterfaceMgr::g_nuiDialog->showNUI<PelmoraLoginDialog>();
}

}  // namespace velora
