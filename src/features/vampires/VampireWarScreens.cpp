/*
 * Puts two windows of the vampire war on the screen: the seconds left and the prize for winning.
 * The manager's VWAR_TIMER events drive the countdown for as long as its scope lives. The prize
 * takes a longer way: announce() loads the module, queues the box in showList, and setPrize()
 * fills it once it is open.
 */
#include "features/vampires/VampireWarScreens.h"

#include "actors/codes.schema.h"
#include "app/EventDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "core/EventCenter.h"
#include "features/vampires/VampireWarManager.h"
#include "features/vampires/WarRules.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/showList.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

namespace {

/// Begins a war, once the server has said which vampire is about.
void openWar() {
  // The war starts this long after the request goes out, whether or not an answer has come by
  // then.
  constexpr int kAnswer = 500;  // ms
  InterfaceMgr::g_client->sendTimerReq();
  rt::Runtime::current().timers().after(InterfaceMgr::g_ui->scope, kAnswer,
                                        [] { rt::the<VampireWarManager>().startWarReal(); });
}
const OlderScreen<UIVWarTimer> timer(UIDefines::UIID_VWAR_TIMER, openWar);
// Opened by its id alone the window has no server reply to show, so it gets a prize made up here.
const OlderScreen<UIVWarPrize> prize(UIDefines::UIID_VWAR_PRIZE, [] {
  UIVWarPrize::announce(
      {.addRewardsType = cspkg::CS_REWARDS_TYPE_PACKAGE, .addRewardsValue = 10603, .addRewardsCount = 1});
});

}  // namespace

// --- the countdown ---

void UIVWarTimer::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  number_ = make<UINumber>("num_time", -5, UINumber::ALIGN_MID);
  number_->setRectTarget(control("rect_daojishi"));
  setSeconds(0);
  listen(scope, EventDef::VWAR_TIMER, [this](int seconds) { setSeconds(seconds); });
}

// The picture is visible from 25 seconds up and hidden from 24 down to 1. Zero leaves it as it is,
// so the call from show() does not touch it.
void UIVWarTimer::setSeconds(int seconds) {
  constexpr int kKnownBy = 24;
  number_->show(seconds);
  if (seconds > 0) control("pic_zuojiantixing").setVisible(seconds > kKnownBy);
}

// --- the prize ---

void UIVWarPrize::announce(const cspkg::CSKillEvilVampireRsp& prize) {
  // The level is copied at the call. Loading and waiting for a turn take time, and the money shown
  // must not follow a level that rises meanwhile.
  InterfaceMgr::g_mdLoader->loadFor(
      InterfaceMgr::g_ui->scope, UIDefines::UIID_VAMPIREINFO,
      [prize, level = InterfaceMgr::g_user->clubLevel] {
        rt::the<showList>().setUIInArray([prize, level]() -> Ref<rt::DisplayObject> {
          const auto box = InterfaceMgr::g_ui->showUI(UIDefines::UIID_VWAR_PRIZE).as<UIVWarPrize>();
          if (!box) return nullptr;
          box->setPrize(prize, level);
          return Ref<rt::DisplayObject>(box->getRes());
        });
      });
}

void UIVWarPrize::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  closingButton("btn_queding", [this] { close(); });
  control("pic_icon").setVisible(false);
}

// A package without a row in the table, or another type of reward, leaves name and icon empty; the
// reward's label is then blank, while experience and money are still shown. At club level 4 the
// money is 2000 + 500 * 4 = 4000.
void UIVWarPrize::setPrize(const cspkg::CSKillEvilVampireRsp& prize, int clubLevel) {
  std::string name, icon;
  if (prize.addRewardsType == cspkg::CS_REWARDS_TYPE_MONEY) {
    name = "钞票";
    icon = "10002";
  } else if (const auto* row = prize.addRewardsType == cspkg::CS_REWARDS_TYPE_PACKAGE
                                   ? ResManager::row<cspkg::CSResPackage>(prize.addRewardsValue)
                                   : nullptr) {
    name = row->name;
    icon = std::to_string(row->iconId);
  }
  text("label_clubexp").setText("获得经验:+" + std::to_string(WarRules::kExp));
  text("label_welcome").setText("获得钞票:+" + std::to_string(WarRules::money(clubLevel)));
  text("label_icon").setText(name.empty() ? "" : "奖励" + name + "+" + std::to_string(prize.addRewardsCount));
  icon_.show(control("pic_icon"), icon.empty() ? "" : "res/icon/item/" + icon + ".png");
}

}  // namespace velora
