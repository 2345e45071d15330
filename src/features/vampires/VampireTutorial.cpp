/*
 * Walks the player through the first spy by reacting to the step that g_vampireTask counts. The
 * public methods check the current step, do its work and call end, which fires the finish event
 * and shows the speech anew. Beside this a timer runs follow, which asks meant for the control of
 * the current step and moves the arrow there. Entering a club ends the choice of a friend, and
 * leaving it goes back to that choice.
 */
#include "features/vampires/VampireTutorial.h"

#include "app/EventDef.h"
#include "app/JoinsGame.h"
#include "core/EventCenter.h"
#include "features/friends/IVisitedClub.h"
#include "features/friends/IVisits.h"
#include "features/vampires/SpyVampireMgr.h"
#include "features/vampires/UIFriendSpyBtn.h"
#include "features/vampires/UISpyMsg.h"
#include "features/vampires/UIVamPireExpUp.h"
#include "features/vampires/UIVampireGuide.h"
#include "runtime/Runtime.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIManager.h"
#include "ui/trelis/App.h"
#include "ui/trelis/HudManager.h"
#include "ui/trelis/WindowStack.h"

namespace velora {

namespace {

const JoinsGame<VampireTutorial> joins;

rt::DisplayObject* find(std::string_view screen, std::string_view control) {
  const auto shown = InterfaceMgr::g_ui->getUI(screen);
  return shown ? IUIModule::find(shown->getRes(), control) : nullptr;
}

/// By another screen.
bool isCovered(const rt::DisplayObject& control) {
  rt::Stage& stage = rt::Runtime::current().stage();
  const rt::DisplayObject* front = stage.hit(control.boundsIn(stage).centre());
  const auto holds = [](const rt::DisplayObject* outer, const rt::DisplayObject* inner) {
    while (inner && inner != outer) inner = inner->parent();
    return inner != nullptr;
  };
  return front && !holds(front, &control) && !holds(&control, front);
}

}  // namespace

VampireTutorial::VampireTutorial() {
  rt::the<VisitedClub>().entered.listen(scope_, [this](const auto&) { arrived(); });
  // Leaving a club after the tutorial is over must not start it again, hence the check.
  rt::the<VisitedClub>().left.listen(scope_, [this] {
    if (!isRunning()) return;
    g_vampireTask->goBack(Choosing);
    show();
  });
}

// --- the steps ---

void VampireTutorial::begin() {
  g_vampireTask->startListen();
  show();
}

void VampireTutorial::end(Step step) {
  fire(EventDef::TASK_VAMPIRE_FINISH, static_cast<int>(step));
  show();
}

void VampireTutorial::goOn() {
  // Read once and kept, because end may move the count on while the lines below still need to know
  // which step was answered.
  const int step = g_vampireTask->getCurStep();
  if (step != Asked && step != Told) return;
  end(static_cast<Step>(step));
  if (step == Asked && !InterfaceMgr::g_buddy->isAtHome()) {  // a friend is chosen already
    InterfaceMgr::g_ui->hideUI(UIDefines::UIID_FRIEND_SPY_BTN);
    UIFriendSpyBtn::showFor(g_visits->clubUinKX());
    // No club will be entered in this case, so the arrival is played by hand to end the choice.
    arrived();
  }
  if (const auto& bubble = rt::the<SpyVampireMgr>().bubble()) bubble->updateInfo();
}

void VampireTutorial::arrived() {
  if (!isRunning()) return;
  g_visits->closeFriendBar();
  g_vampireTask->goBack(Calling);  // who was called elsewhere has stayed there
  end(Choosing);
}

void VampireTutorial::call() {
  // The same button serves outside its step as well, so a tap at another time must change nothing.
  if (g_vampireTask->getCurStep() != Calling) return;
  rt::the<SpyVampireMgr>().addSpy(UIVamPireExpUp::kFirstGrown);
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_FRIEND_SPY_BTN);
  end(Calling);
}

void VampireTutorial::recall() {
  if (g_vampireTask->getCurStep() != Recalling) return;
  end(Recalling);
  rt::the<SpyVampireMgr>().removeSpy();
  g_visits->returnHome();
  fire(EventDef::UI_UPDATE_NORMALFRIEND);
  UISpyMsg::tellTutorial(kMoney);
  // The steps may be over by now and show then no longer points, so the arrow is asked for here,
  // to lead to the button of the report.
  point();
}

// --- what is seen ---

void VampireTutorial::show() {
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_VAMPIRE_NEWTASK);
  if (!isRunning()) return;
  // The screen may have to be loaded first, so showing and pointing wait for the callback.
  InterfaceMgr::g_mdLoader->loadFor(scope_, UIDefines::UIID_VAMPIRE_NEWTASK, [this] {
    InterfaceMgr::g_ui->showUI(UIDefines::UIID_VAMPIRE_NEWTASK);
    point();
  });
}

/// The control that leads on.
rt::DisplayObject* VampireTutorial::meant() {
  // Gives null when the control is not on screen at the moment; follow then hides the arrow and
  // tries again.
  switch (g_vampireTask->getCurStep()) {
    case Asked:
      return find(UIDefines::UIID_VAMPIRE_NEWTASK, "btn_yuanyi");
    case Choosing: {
      trelis::NitekoWindow* window = trelis::App::windowStack().top();
      // The friend bar is told from other windows by its invite button. Under any other window
      // there is nothing to point at; with no window open, the arrow goes to the HUD button that
      // opens the bar.
      const bool isFriendBar = IUIModule::find(window, "button_invite") != nullptr;
      if (window) return isFriendBar ? IUIModule::find(window, "pic_icon") : nullptr;
      trelis::Hud* hud = trelis::App::hud().getCurHud();
      return hud ? hud->child("button_open") : nullptr;
    }
    case Calling:
      return find(UIDefines::UIID_FRIEND_SPY_BTN, "pic_xinvampire1/btn_zhaohuan");
    case Told:
      return find(UIDefines::UIID_VAMPIRE_NEWTASK, "btn_queding");
    case Recalling: {
      const auto& bubble = rt::the<SpyVampireMgr>().bubble();
      return bubble ? IUIModule::find(bubble->getRes(), "btn_huishou") : nullptr;
    }
    // Reached once the steps are through, when the report is what is left to close.
    default:
      return find(UIDefines::UIID_SPY_MSG, "btn_queding");
  }
}

/// Keeps the arrow on the control that is meant, wherever that goes.
void VampireTutorial::point() {
  // A second call while the timer runs would add another one. Calling follow first places the
  // arrow without waiting for the first 80 ms.
  if (pointing_) return;
  follow();
  constexpr int kOften = 80;
  pointing_ = rt::Runtime::current().timers().every(scope_, kOften, [this] { follow(); });
}

/// Shows the arrow with a frame that holds a control of this width.
void VampireTutorial::frame(double width) {
  constexpr double kNarrow = 76;
  const bool wide = width > kNarrow;
  // The clip is replaced only when the control changes between narrow and wide, so following a
  // control does not create a new one every 80 ms.
  if (arrow_ && wide == wide_) return arrow_->setVisible(true);
  if (arrow_) arrow_->remove();
  wide_ = wide;
  arrow_ = rt::Clip::create(wide ? "pic_changfangxing" : "pic_fangxing");
  if (!arrow_) return;
  // The arrow lies over the control it points at and must let the tap through.
  arrow_->setTakesPointer(false);
  arrow_->setChildrenTakePointer(false);
  rt::Runtime::current().stage().add(arrow_);
}

void VampireTutorial::follow() {
  rt::Stage& stage = rt::Runtime::current().stage();
  const rt::DisplayObject* control = meant();
  // Ends only when there is no control and no step left. A control missing during the tutorial
  // merely hides the arrow, and the timer goes on looking.
  if (!control && !isRunning()) {
    pointing_.end();
    if (arrow_) std::exchange(arrow_, nullptr)->remove();
    return;
  }
  if (!control || !control->stage() || !control->visible() || isCovered(*control)) {
    if (arrow_) arrow_->setVisible(false);
    return;
  }
  const rt::Rect place = control->boundsIn(stage);
  frame(place.width);
  if (!arrow_) return;
  const rt::Point middle{wide_ ? 68.0 : 44.0, 79};  // of what the arrow frames
  // Over the spy it stands below, so that what has been taken can be read.
  const int up = g_vampireTask->getCurStep() == Recalling ? -1 : 1;
  arrow_->setScaleY(up);
  // Flipping mirrors the clip about its origin, so the offset changes sign too. For a narrow
  // control centred at 200, 300 the arrow is placed at 156, 221, or flipped at 156, 379.
  arrow_->setPosition(place.centre().x - middle.x, place.centre().y - up * middle.y);
}

}  // namespace velora
