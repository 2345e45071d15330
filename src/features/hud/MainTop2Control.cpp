/*
 * Paints the counters for stamina, gold and money from g_user and opens or closes the income
 * panel. The constructor binds tooltips, clicks and events, then paints once, so the counters are
 * filled before the first event comes. Later events repaint from the user's current values, as no
 * amounts are kept here. Tooltips build their text in callbacks with the same helpers that the
 * stamina counter uses.
 */
#include "features/hud/MainTop2Control.h"

#include "app/Amount.h"
#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "core/EventCenter.h"
#include "features/hud/HudText.h"
#include "features/wine/IClubWine.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/legacy/mui_ToolTip.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

// The limit comes from the upgrade table's row for the club level; without such a row the user's
// own actorHPMax stands in.
int mostStamina() {
  const auto* row = ResManager::row<cspkg::CSResUpgrade>(InterfaceMgr::g_user->clubLevel);
  return row ? static_cast<int>(row->maxSP) : InterfaceMgr::g_user->actorHPMax;
}

// A negative time is raised to 0 before the cast, since -1 would otherwise turn into 4294967295.
std::string untilNextPoint() {
  return TimeUtil::UintToTime(
      static_cast<std::uint32_t>(std::max(InterfaceMgr::g_user->leftHPRecoverTime, 0)), false);
}

}  // namespace

MainTop2Control::MainTop2Control(MainHudTop2UI& ui) : mui_(ui) {
  mui_ToolTip::bindToolTip(scope_, *mui_.button_iconTili,
                           {[] {
                              const int now = InterfaceMgr::g_user->actorHP, most = mostStamina();
                              std::string tip =
                                  "体力： " + hud::figure(std::to_string(now) + "/" + std::to_string(most));
                              // The recovery line is added below the limit alone, by the same test
                              // that shows label_time.
                              if (now < most) tip += "<br/>" + untilNextPoint() + "后恢复一点";
                              return tip;
                            },
                            true});
  mui_ToolTip::bindToolTip(
      scope_, *mui_.button_iconGold,
      {[] { return "你拥有 " + hud::figure(InterfaceMgr::g_user->clubGold) + " 金币<br/>充值可获得金币"; },
       true});
  mui_ToolTip::bindToolTip(
      scope_, *mui_.group_money,
      {[] { return "你拥有 " + hud::figure(InterfaceMgr::g_user->clubMoney) + " 钞票"; }, true});
  mui_.group_rec2->setClickHandler([this] { askForPotion(); });
  mui_.grou_rec->setClickHandler([] { HudButton::press("grou_rec"); });
  mui_.button_down->setClickHandler([this] { showIncome(true); });
  mui_.button_up->setClickHandler([this] { showIncome(false); });

  listen(scope_, EventDef::UI_UPDATE_HP, [this] { updateTili(); });
  listen(scope_, EventDef::UI_UPDATE_MONEY, [this] {
    updateMoney();
    updateGold();
  });
  const auto all = [this] {
    updateTili();
    updateGold();
    updateMoney();
  };
  listen(scope_, EventDef::UI_UPDATE_ALL, all);
  all();
}

void MainTop2Control::updateTili() {
  const int now = InterfaceMgr::g_user->actorHP, most = mostStamina();
  mui_.label_tili->setText(std::to_string(now));
  // The cast keeps the fraction: 30 of 120 gives 0.25, where whole numbers would give 0. A limit
  // of 0 or less shows a full bar instead of dividing by zero.
  mui_.bar_tili->setValue(most > 0 ? double(now) / most : 1);
  mui_.label_time->setVisible(now < most);
  if (now < most) mui_.label_time->setText(untilNextPoint());
}

void MainTop2Control::updateGold() {
  mui_.label_gold->setText(shortAmount(InterfaceMgr::g_user->clubGold, hud::kGoldLimit));
}

void MainTop2Control::updateMoney() {
  mui_.label_money->setText(shortAmount(InterfaceMgr::g_user->clubMoney, hud::kMoneyLimit));
  // The two income lines are refreshed here and nowhere else in this class, together with the
  // money.
  mui_.label_jiushuishouru->setText(hud::incomeLine("酒水收入", g_clubWine->cellar().hourlyIncome));
  mui_.label_xiaofeishouru->setText(hud::incomeLine("小费收入", hud::ownTips().anHour()));
}

void MainTop2Control::showIncome(bool open) {
  fire(EventDef::MOUSE_DOWN);
  // Opening repaints first, so the panel doesn't show income figures left from the last money
  // event.
  if (open) updateMoney();
  mui_.group_shouru->setStateOpen(open);
  // One of the two arrows is visible at a time: the one that leads to the other state.
  mui_.button_down->setVisible(!open);
  mui_.button_up->setVisible(open);
}

void MainTop2Control::askForPotion() {
  constexpr int kPotion = 10501;
  fire(EventDef::MOUSE_DOWN);
  GameUtil::showUIYesNo(scope_, "是否使用体力药水？", [] {
    // The newbie task is looked up when the callback runs, not when the question is put; with an
    // id other than 0 no potion is used.
    if (InterfaceMgr::g_task->getNewbieTaskID() == 0) InterfaceMgr::g_bag->useItem(kPotion);
  });
}

}  // namespace velora
