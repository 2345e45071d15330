/*
 * Shows a bubble over a spy in the club and keeps it up to date. over() hangs it on the actor,
 * showAlone() waits until its unfolding has played, and opened() then wires the buttons and the
 * timer. From there updateInfo() runs on each second's event and shows either a countdown or the
 * money with one button. Until the unfolding is over, updateInfo() does nothing.
 */
#include "features/vampires/UISpyVampireInfo.h"

#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "club/MapSign.h"
#include "core/EventCenter.h"
#include "features/tasks/IVampireTask.h"
#include "features/vampires/SpyVampireMgr.h"
#include "features/vampires/VampireTutorial.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HeadPictures.h"

namespace velora {

namespace {

const OlderScreen<UISpyVampireInfo> screen(UIDefines::UIID_SPY_INFO);

constexpr const char *kRecall = "btn_huishou", *kReport = "btn_jubao", *kConfiscate = "btn_moshou";
constexpr double kStrip = 56, kWhole = 128;  // its height, without and with a button

}  // namespace

Ref<UISpyVampireInfo> UISpyVampireInfo::over(Actor& spy) {
  constexpr double kAboveFeet = 60;
  // Its top starts at -kStrip, so that its lower edge lies on the sign's origin; unfold() keeps to
  // the same rule.
  const auto bubble =
      InterfaceMgr::g_ui->createUI(UIDefines::UIID_SPY_INFO, -35, -kStrip).as<UISpyVampireInfo>();
  if (!bubble) return nullptr;
  // The reference is weak, so the bubble does not keep a spy alive who has left. Each use has to
  // check it.
  bubble->spy_ = WeakRef<Actor>(&spy);
  const auto sign = make<MapSign>();
  sign->setPosition(0, -kAboveFeet);
  sign->add(Ref<rt::DisplayObject>(bubble->getRes()));
  spy.addWrapper(sign);
  return bubble;
}

void UISpyVampireInfo::showAlone(Ref<rt::DisplayObject> skin) {
  IUIModule::showAlone(std::move(skin));
  constexpr int kLast = 13;  // of the frames in which it unfolds
  if (auto* clip = dynamic_cast<rt::Clip*>(&control("tipsdonghua_jiandiexixuegui"))) {
    clip->onFrame(scope, kLast, [this, clip] {
      clip->stop();
      // The exchange lets opened() run once even if the frame is reached again; otherwise the
      // timer would be listened to twice.
      if (!std::exchange(isOpen_, true)) opened();
    });
  }
}

void UISpyVampireInfo::opened() {
  button(kRecall, [this] {
    act([](const Actor& spy) {
      // In the tutorial the recall goes to the tutorial and not to the server. An ordinary recall
      // names the spy by its own id, while reporting and confiscating name the player who sent it.
      rt::the<VampireTutorial>().isRunning() ? rt::the<VampireTutorial>().recall()
                                             : rt::the<SpyVampireMgr>().sendRecyleVampire(spy.spyID);
    });
  })->setName(kRecall);
  button(kReport, [this] {
    act([](const Actor& spy) { rt::the<SpyVampireMgr>().sendReportVampire(spy.spySetterID); });
  })->setName(kReport);
  button(kConfiscate, [this] {
    act([](const Actor& spy) { rt::the<SpyVampireMgr>().sendForfeitVampire(spy.spySetterID); });
  })->setName(kConfiscate);
  if (const auto spy = spy_.get()) {
    // A spy without a setter counts as the player's own here and gets the player's head.
    const std::uint32_t sender = spy->spySetterID ? spy->spySetterID : InterfaceMgr::g_user->userid;
    HeadPictures::getPortrait({{sender, Ref<rt::DisplayObject>(&control("pic_touxiang"))}});
  }
  listen(scope, EventDef::CLIENT_SECOND_TIMER, [this] { updateInfo(); });
  updateInfo();
}

// The spy is looked up at the tap, so a tap after it has left does nothing. As what is a plain
// function pointer, the callbacks cannot capture and get the spy as their argument.
void UISpyVampireInfo::act(void (*what)(const Actor&)) {
  if (const auto spy = spy_.get()) what(*spy);
}

void UISpyVampireInfo::updateInfo() {
  const auto spy = spy_.get();
  if (!isOpen_ || !spy) return;
  // Everything is cleared first, because the branches below return early and each sets just its
  // own part. Without this, a button or text of the previous second would stay.
  for (const char* name : {kRecall, kReport, kConfiscate}) control(name).setVisible(false);
  for (const char* name : {"label_wenzi1", "label_wenzi2", "label_wenzi3"}) text(name).setText("");
  unfold(false);
  if (rt::the<VampireTutorial>().isRunning()) return showTutorial(g_vampireTask->getCurStep());

  const auto* record = rt::the<SpyVampireMgr>().getFriendVampireInfo(spy->spySetterID);
  // Without a record for this setter the bubble stays an empty strip.
  if (!record) return;
  const bool isOwn = spy->spySetterID == InterfaceMgr::g_user->userid;
  const int stays = isOwn ? GDef::SPY_VAMPIRE_RECYLE_TIME : GDef::SPY_VAMPIRE_REPORT_TIME;
  // Held at 0 in case the server's time is still before the start; otherwise the countdown would
  // show more than the whole stay.
  const int passed = std::max(static_cast<int>(TimeUtil::getServerSeconds() - record->setStartTime), 0);
  // With a stay of 900 seconds and 880 passed, 20 seconds are shown and no button. At 900 the
  // money appears.
  if (passed < stays) {
    text("label_wenzi1").setText(TimeUtil::UintToTime(stays - passed));
    text("label_wenzi2").setText(isOwn ? "后回收" : "后举报");
    return;
  }
  const bool atHome = InterfaceMgr::g_buddy->isAtHome();
  // The player's own spy can be recalled wherever it is. Somebody else's can be confiscated at
  // home and reported in a friend's club.
  showMoney(record->stolenMoney, isOwn ? kRecall : atHome ? kConfiscate : kReport);
  if (isOwn || atHome) text("label_wenzi3").setText(TimeUtil::UintToTime(passed));
}

void UISpyVampireInfo::showTutorial(int step) {
  if (step == IVampireTask::maxTaskNum) return showMoney(VampireTutorial::kMoney, kRecall);
  // The tutorial's time is fixed and does not run down; the last step brings the button instead.
  text("label_wenzi1").setText(TimeUtil::UintToTime(GDef::SPY_VAMPIRE_RECYLE_TIME - 1));
  text("label_wenzi2").setText("后回收");
}

void UISpyVampireInfo::showMoney(std::uint32_t money, const char* button) {
  text("label_wenzi1").setMarkup("钞票<font color='#00ff6c'>" + std::to_string(money) + "</font>");
  // updateInfo() has hidden all three buttons before, so this is the one that shows.
  control(button).setVisible(true);
  unfold(true);
}

void UISpyVampireInfo::unfold(bool whole) {
  control("pic_duan").setVisible(!whole);
  control("pic_chang").setVisible(whole);
  // The bubble grows upwards: its top moves from -56 to -128 and the lower edge stays at 0 over
  // the spy.
  getRes()->setY(whole ? -kWhole : -kStrip);
}

}  // namespace velora
