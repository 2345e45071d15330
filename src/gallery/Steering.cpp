#include "gallery/Steering.h"

#include "app/InterfaceMgr.h"
#include "club/GameMap.h"
#include "features/login/PelmoraLoginDialog.h"
#include "features/login/SelectGender.h"
#include "features/party/IPartyManager.h"
#include "shell/EzDialogController.h"
#include "shell/MsgBoxUI.h"
#include "ui/trelis/DialogLayer.h"

namespace velora {

namespace {

constexpr int kQuietFrames = 4;           // one thing may lead to the next after a moment
constexpr int kMovingFrames = 24;         // what moves for longer moves for ever
constexpr std::int64_t kPatience = 1000;  // ms of the game's time that pass() leaves an answer on its way
constexpr int kMoment = 20;               // ms of real time
constexpr int kMoments = 500;             // then a server keeps silent that nobody knows of

/// However busy the machine is, the game's time stands still until the next answer is there.
void awaitAnswer(rt::Http& http, const std::function<bool()>& silence, int& moments) {
  const std::size_t underWay = http.underWay();
  while (underWay > 0 && http.underWay() == underWay && !silence() && moments > 0) {
    --moments;
    http.wait(kMoment);
    http.poll();
  }
  if (http.underWay() != underWay) moments = kMoments;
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
  std::int64_t unanswered = 0;  // for how long something has been under way
  int moments = kMoments;
  for (std::int64_t left = milliseconds; left > 0;) {
    const std::int64_t step = std::min(left, runtime_.frameLength());
    advance_(step);
    left -= step;
    runtime_.frame();
    unanswered = runtime_.http().underWay() > 0 ? unanswered + step : 0;
    if (unanswered > kPatience) awaitAnswer(runtime_.http(), silence, moments);
  }
}

void Steering::hear() {
  int moments = kMoments;
  while (runtime_.http().underWay() > 0 && !silence() && moments > 0) {
    awaitAnswer(runtime_.http(), silence, moments);
  }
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
    awaitAnswer(runtime_.http(), silence, moments);
    runtime_.http().wait(realWait());
    pass(runtime_.frameLength());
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
    return InterfaceMgr::g_map->gameRunning() && InterfaceMgr::dressup->avatarId() != 0;
  });
}

}  // namespace velora
