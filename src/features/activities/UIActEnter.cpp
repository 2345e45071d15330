/*
 * Decides which event buttons the club's screen offers and raises short tips beside them.
 * dispEnterIcon works out the buttons afresh from the clock, the user's record and the pinned
 * task, at the start and after each event that may change them. A new club level or a finished
 * task goes through showTip instead, whose single timer serves both tips. The adventure and the
 * task open only while no newbie task is under way.
 */
#include "features/activities/UIActEnter.h"

#include <algorithm>

#include "app/GameUser.h"
#include "app/Platform.h"
#include "app/TimeUtil.h"
#include "features/activities/HalloweenActivity.h"
#include "features/activities/IActivityMgr.h"
#include "features/tasks/ITaskList.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"

namespace velora {

namespace {

constexpr int kTipShows = 5000;  // ms
constexpr const char *kTaskStart = "2012-11-08 00:00:00", *kTaskEnd = "2012-11-15 23:59:59";

bool isHalloween() {
  return Platform::word == "plexa" && g_activityMgr->isActive(ActivityDef::HALLOWEEN);
}

}  // namespace

void UIActEnter::showNoTween(Ref<rt::DisplayObject> skin) {
  IUIModule::showNoTween(std::move(skin));
  button("btn_huodong3", [this] { openAdventure(); });
  button("btn_huodong2", [] { GameScreen::older(UIDefines::UIID_HALLOWEEN_GIFT_M)(); });
  // Two buttons stand for the same task, one while it is open and one when it is done, and both
  // open it.
  for (const char* task : {"btn_guoqinhuikui", "btn_guoqinhuikuiOK"}) {
    button(task, [this] {
      hideTips();
      openTask();
    });
  }
  // Has to come before dispEnterIcon, which takes a visible tip as a sign that the task has just
  // been done.
  hideTips();
  dispEnterIcon();

  for (const auto change :
       {EventDef::SERVER_TIME_EVENT, EventDef::UI_TASK_UPDATE, EventDef::UI_UPDATE_HALLOWEEN_ACT}) {
    listen(scope, change, [this] { dispEnterIcon(); });
  }
  listen(scope, EventDef::UPDATE_CLUB_LEVEL, [this] { onLevel(); });
  listen(scope, EventDef::UI_UPDATE_STICK_TASK, [this] { onStickTask(); });
}

void UIActEnter::dispEnterIcon() {
  control("btn_huodong3").setVisible(isHalloween());
  const bool hasBoth = HalloweenActivity::hasGot(HalloweenActivity::Furniture) &&
                       HalloweenActivity::hasGot(HalloweenActivity::Outfit);
  // Goes away once both presents are fetched; with only one of them it stays.
  control("btn_huodong2").setVisible(isHalloween() && !hasBoth);
  const auto task = g_taskList->getStickTask();
  rt::DisplayObject& justDone = control("tips_renwuwancheng2");
  // The tip can only stay visible here, never appear, and it goes as soon as no task is pinned.
  justDone.setVisible(justDone.visible() && task);
  // A task that has just been done keeps its button while the tip is up, even outside the dates
  // above.
  const bool shown = task && (justDone.visible() || TimeUtil::isTimeInDuration(kTaskStart, kTaskEnd));
  control("btn_guoqinhuikui").setVisible(shown && !task->done);
  control("btn_guoqinhuikuiOK").setVisible(shown && task->done);
}

void UIActEnter::onLevel() {
  // Only a level that equals a stage's counts: 8 raises the tip, 9 does not.
  if (isHalloween() && std::ranges::count(HalloweenActivity::kStages, InterfaceMgr::g_user->clubLevel) > 0) {
    showTip("tips_renwuwancheng");
  }
}

void UIActEnter::onStickTask() {
  if (!g_taskList->getStickTask()) return;
  // Switches to the done button at once. The tip shown next then keeps the button through any
  // dispEnterIcon that runs meanwhile, provided the task is marked done.
  control("btn_guoqinhuikui").setVisible(false);
  control("btn_guoqinhuikuiOK").setVisible(true);
  showTip("tips_renwuwancheng2");
}

void UIActEnter::showTip(std::string_view tip) {
  control(tip).setVisible(true);
  // Ends the earlier countdown, which would otherwise cut the new tip short. If one tip comes at 0
  // s and the other at 3 s, both disappear at 8 s, since hideTips clears them together.
  tipTimer_.end();
  tipTimer_ = rt::Runtime::current().timers().after(scope, kTipShows, [this] { hideTips(); });
}

void UIActEnter::hideTips() {
  tipTimer_.end();
  for (const char* tip : {"tips_renwuwancheng", "tips_renwuwancheng2"}) control(tip).setVisible(false);
}

void UIActEnter::openAdventure() {
  if (InterfaceMgr::g_task->getNewbieTaskID() != 0) return;
  hideTips();
  // Reports the click to the server without waiting for the answer.
  HalloweenActivity::instance().onClickIcon();
  GameScreen::older(UIDefines::UIID_HALLOWEEN_ACT)();
}

void UIActEnter::openTask() {
  const auto task = g_taskList->getStickTask();
  if (task && InterfaceMgr::g_task->getNewbieTaskID() == 0) g_taskList->openTask(task->id);
}

namespace {
const OlderScreen<UIActEnter> screen(UIDefines::UIID_ACT_ENTER);
const HudPanel panel(UIDefines::UIID_ACT_ENTER);
}  // namespace

}  // namespace velora
