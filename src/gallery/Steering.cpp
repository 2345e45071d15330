#include "gallery/Steering.h"

#include "app/InterfaceMgr.h"
#include "club/GameMap.h"
#include "features/chat/ChatTrial.h"
#include "features/login/PelmoraLoginDialog.h"
#include "features/login/SelectGender.h"
#include "features/party/IPartyManager.h"
#include "gallery/Gallery.h"
#include "shell/EzDialogController.h"
#include "shell/MsgBoxUI.h"
#include "ui/trelis/DialogLayer.h"

namespace velora {

namespace {

constexpr int kQuietFrames = 4;    // one thing may lead to the next after a moment
constexpr int kMovingFrames = 24;  // what moves for longer moves for ever
constexpr int kMoment = 20;        // ms of real time
constexpr int kMoments = 500;      // then a server keeps silent that nobody knows of

/// However busy the machine is, the game's time stands still until the answers are there.
void awaitAnswers(rt::Http& http, const std::function<bool()>& silence, int& moments) {
  for (std::size_t left = http.underWay(); left > 0 && !silence() && moments > 0; --moments) {
    http.wait(kMoment);
    http.poll();
    if (std::exchange(left, http.underWay()) != left) moments = kMoments;
  }
}

void click(rt::DisplayObject& button) {
  button.send(rt::PointerEvent(rt::PointerEvent::Click, {}, true));
}

/// Before signing in, the game may have something to tell.
void passNotice() {
  const auto& shown = trelis::App::dialog().shown();
  const auto notice = shown.empty() ? Ref<MsgBoxUI>() : shown.back().as<MsgBoxUI>();
  if (notice) click(*notice->button_ok);
}

}  // namespace

void Steering::pass(std::int64_t milliseconds) {
  int moments = kMoments;
  while (milliseconds > 0) {
    awaitAnswers(runtime_.http(), silence, moments);
    const std::int64_t step = std::min(milliseconds, runtime_.frameLength());
    advance_(step);
    milliseconds -= step;
    runtime_.frame();
  }
}

void Steering::hear() {
  int moments = kMoments;
  awaitAnswers(runtime_.http(), silence, moments);
}

/// For each frame, in milliseconds at most.
int Steering::realWait() const {
  if (runtime_.http().underWay() > 0) return silence() ? 1 : kMoment;
  return runtime_.tcp().open() > 0 ? 3 : 0;
}

bool Steering::until(const std::function<bool()>& condition, int seconds) {
  int moments = kMoments;
  for (int frame = 0; frame < seconds * runtime_.frameRate() && !condition(); ++frame) {
    runtime_.files().finish();
    awaitAnswers(runtime_.http(), silence, moments);
    runtime_.http().wait(realWait());
    advance_(runtime_.frameLength());
    runtime_.frame();
  }
  return condition();
}

bool Steering::settle(int seconds) {
  int quiet = 0;
  return until(
      [&] {
        quiet = runtime_.http().underWay() > 0 || g_partyManager->isEnteringParty() ? 0 : quiet + 1;
        return quiet > (runtime_.tweens().count() > 0 ? kMovingFrames : kQuietFrames);
      },
      seconds);
}

bool Steering::enterClub(const std::string& account) {
  EzDialogController& screens = *InterfaceMgr::g_nuiDialog;
  bool signedIn = false;
  rt::the<ChatTrial>().greets = true;
  return until([&] {
    if (!signedIn) passNotice();
    if (!signedIn && screens.isShowNUI<PelmoraLoginDialog>()) {
      const auto dialog = screens.getNUI<PelmoraLoginDialog>();
      dialog->input_uinInput->setText(account);
      dialog->input_passWordInput->setText("secret");  // the built-in servers take any
      click(*dialog->btn_login);
      signedIn = true;
    }
    if (screens.isShowNUI<SelectGender>()) {
      const auto dialog = screens.getNUI<SelectGender>();
      if (!dialog->btn_submit->disabled()) click(*dialog->btn_submit);
    }
    return isInClub();
  });
}

}  // namespace velora
