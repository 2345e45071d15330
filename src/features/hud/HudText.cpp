/*
 * Works out the HUD's figures and writes them as marked-up text. Tips computes an income from its
 * own fields alone, apart from the share that the playtime rules leave; ownTips fills those fields
 * from the player's club. comfortTip reads the live managers as well, while the reminders depend
 * on nothing but their arguments.
 */
#include "features/hud/HudText.h"

#include <cmath>
#include <cstdio>

#include "app/Amount.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "features/playtime/IAntiAddictSys.h"
#include "features/staff/IStaff.h"
#include "features/wine/IClubWine.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora::hud {

std::string figure(const std::string& text) {
  return "<font color='#00ff6c'>" + text + "</font>";
}

std::string figure(std::int64_t number) {
  return figure(std::to_string(number));
}

std::uint32_t Tips::anHour() const {
  // Rises with comfort but ever more slowly: 0 gives 0.01, 20000 gives 0.51, and 1.01 is never
  // reached.
  const double share = 0.01 + comfort / (comfort + 20000.0);
  const double whole = (leadDancer ? 60.0 : 48.0) * flow * baseFee * share * served / 100;
  // The fraction is cut off, not rounded, before the playtime share is taken: 1468.8 goes in as
  // 1468.
  return g_antiAddictSys->shareOf(static_cast<std::uint32_t>(whole));
}

// A level without a row in its table counts as 0, which makes the whole income 0. Negative comfort
// is raised to 0 first, since as an unsigned number it would become huge.
Tips ownTips() {
  const GameUser& user = *InterfaceMgr::g_user;
  const auto* room = ResManager::row<cspkg::CSResExpansion>(user.clubExpandLevel);
  const auto* level = ResManager::row<cspkg::CSResUpgrade>(user.clubLevel);
  return {.flow = room ? room->FlowOfPeoplePerMin : 0,
          .baseFee = level ? level->baseOfFee : 0,
          .comfort = static_cast<std::uint32_t>(std::max(user.clubComfort, 0)),
          .served = g_clubWine->cellar().served,
          .leadDancer = g_staff->hasLeadDancer()};
}

std::string incomeLine(const std::string& name, std::uint32_t anHour) {
  if (anHour == 0) return "<font color='#ff9a9a'>" + name + ":0/小时</font>";
  return name + ":<font color='#ff6600'>" + shortAmount(anHour, kIncomeLimit) + "</font>/小时";
}

std::string comfortTip() {
  const GameUser& user = *InterfaceMgr::g_user;
  const auto& rooms = InterfaceMgr::g_stateRoomMgr;
  // %g drops needless zeros: 12.5 becomes 12.5%, and 12.0 becomes 12%.
  const auto percent = [](double number) {
    char text[32];
    std::snprintf(text, sizeof text, "%g%%", number);
    return std::string(text);
  };
  std::string tip = "当前奢华度 " + figure(user.clubComfort);
  tip += "<br/>装修+ " + figure(InterfaceMgr::g_scene->getAllFrnComfort());
  tip += "<br/>奖杯+ " + figure(InterfaceMgr::g_exchangeManager->getExchangeComfort());
  tip += "<br/>包房样式+ " + figure(rooms->getComfortAdd());
  // Kept in hundredths of a percent: 1250 reads 12.5%.
  tip += "<br/>雇佣+ " + figure(percent(InterfaceMgr::g_hire->hireComfort() / 100.0));
  // A factor, of which the part above 1 is shown, rounded to a tenth of a percent: 1.125 gives
  // 125, then 12.5%. The rounding also removes the noise of the subtraction.
  tip += "<br/>包房等级+ " + figure(percent(std::lround((rooms->getComfortPerAdd() - 1) * 1000) / 10.0));
  tip += "<br/>当前小费" + figure("+" + std::to_string(ownTips().anHour())) + "/小时";

  std::string warnings;
  if (!g_clubWine->cellar().allOnSale) warnings += "<br/>酒水不足导致小费收入下降";
  if (g_staff->vacantPosts() > 0) warnings += "<br/>雇佣职位有空缺，小费收入还可提高";
  return warnings.empty() ? tip : tip + " <font color='#ff6b6b'>↓" + warnings + "</font>";
}

// The order of the checks is the order of importance. Being sold out is passed over while wine is
// being mixed, so that a vacant post can come up instead.
Reminder reminderFor(const Standing& club) {
  if (!club.onSale) return TIP_HASWINE;
  if (club.soldOut && !club.mixing) return TIP_SOMEWINEEMPTY;
  if (club.vacantPosts > 0) return TIP_HIRE;
  return club.hasRoom && !club.mixing ? TIP_CANMIXWINE : TIP_NONE;
}

std::string reminderText(Reminder reminder, bool menuOpen) {
  // Indexed by Reminder, so the rows keep its order. TIP_NONE has no row and must not be passed
  // in.
  static constexpr struct {
    const char *open, *closed, *red, *end;
  } kTexts[] = {{"酒水全空，收入为", "酒水全空<br/>收入为", "0", "啦"},
                {"有酒水缺货，收入", "有酒水缺货<br/>收入", "大减", "啦"},
                {"雇佣有空缺！", "雇佣有空缺！<br/>", "小费收入", "还可提高"},
                {"酒水库存未满，当前", "酒水库存未满<br/>当前", "可调酒", ""}};
  const auto& text = kTexts[reminder];
  return std::string(menuOpen ? text.open : text.closed) + "<font color='#ff0000'>" + text.red + "</font>" +
         text.end;
}

}  // namespace velora::hud
