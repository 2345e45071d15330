/*
 * Lists the vampires with level, progress, invitation and the worth of a visit. show() makes the
 * bars and then calls update(), which runs again with each rating event and rewrites the rows from
 * VampireRow. The giant star rule depends on membership rights and the holiday activity, so it is
 * worked out anew each time.
 */
#include "features/vampires/UIVampireInfo.h"

#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/MemberRights.h"
#include "app/StarRules.h"
#include "core/EventCenter.h"
#include "features/activities/IActivityMgr.h"
#include "features/vampires/VampireRows.h"
#include "features/wine/IClubWine.h"
#include "shell/GameScreen.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/items.schema.h"

namespace velora {

namespace {

const OlderScreen<UIVampireInfo> screen(UIDefines::UIID_VAMPIREINFO);

}  // namespace

std::uint64_t UIVampireInfo::wineEstimate(const cspkg::CSResNeutralVampireAttr& vampire) {
  const auto* size = ResManager::row<cspkg::CSResExpansion>(InterfaceMgr::g_user->clubExpandLevel);
  // Without a row for the club's size there is no flow of guests to reckon with, so the estimate
  // is 0.
  if (!size) return 0;
  // Whole numbers, rounded down: a flow of 30 and a speedupWine of 90 give 2700 / 60 = 45 cups,
  // while 7 and 10 give 1.
  const std::uint32_t cups = size->FlowOfPeoplePerMin * vampire.speedupWine / 60;
  std::uint64_t money = 0;
  for (const auto& drink : g_clubWine->drinks()) {
    const auto* row = ResManager::row<cspkg::CSResWine>(drink.id, drink.level);
    // Each drink is reckoned with the full number of cups, but no more than its stock: of 45 cups
    // with 10 in store, 10 count, at a price of 5 that is 50. The price is widened first so that
    // the product does not overflow 32 bits.
    if (row) money += std::uint64_t{row->sellPriceOfPerUnitWine} * std::min(drink.curStoreNum, cups);
  }
  return money;
}

void UIVampireInfo::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  for (const char* name : {"btn_quxiao", "btn_queding"}) closingButton(name, [this] { close(); });
  listen(scope, EventDef::UI_UPDATE_EVALUTION, [this] { update(); });
  // The bars have to exist before update() runs, which uses them unchecked. There are five, so
  // MAX_NEUTRAL_VAMPIRE must not go beyond that.
  for (std::size_t i = 0; i < bars_.size(); ++i) {
    bars_[i].emplace(Ref<rt::DisplayObject>(&control("jdt_exp" + std::to_string(i + 1))),
                     UIBarview::Mode_Right);
  }
  update();
}

void UIVampireInfo::update() {
  const int membership = memberLevel();
  const StarRules stars{.rights = memberRights(), .holidays = g_activityMgr->isActive(ActivityDef::NATIONAL)};
  // The first type that brings giant stars; it and those after it get the star picture, and the
  // tip names it.
  const int giant = stars.vampire();
  for (int type = 0; type < GDef::MAX_NEUTRAL_VAMPIRE; ++type) {
    const std::string number = std::to_string(type + 1);
    const VampireRow vampire = VampireRow::of(type);
    // A type without a table row keeps what its row showed before.
    if (!vampire.row) continue;
    text("label_vampirenameandlv" + number).setText(vampire.row->name);
    text("label_exp" + number).setText(std::to_string(vampire.row->level));
    text("label_vampireused" + number).setText("酒水消费：钞票" + std::to_string(wineEstimate(*vampire.row)));
    text("label_star" + number).setText(vampire.invitedToday() ? "" : vampire.invitation());
    control("pic_jinriyiyaoqing" + number).setVisible(vampire.invitedToday());
    control("pic_star" + number).setVisible(type >= giant);
    // When nothing more is needed, the bar gets 1 of 1 and is full, which also avoids a division
    // by 0. Otherwise 30 gained of 120 fills a quarter.
    bars_[type]->update(vampire.needed > 0 ? vampire.gained : 1, std::max(vampire.needed, 1));
    if (type == giant) text("label_tips").setText("巨型星星将在召唤" + vampire.row->name + "后出现");
  }
  control("group_vip").setVisible(membership > 0);
  // At most one of the five badges shows, the one equal to the level; at level 0 the whole group
  // is hidden.
  for (int level = 1; level <= 5; ++level) {
    control("btn_vip" + std::to_string(level)).setVisible(level == membership);
  }
}

}  // namespace velora
