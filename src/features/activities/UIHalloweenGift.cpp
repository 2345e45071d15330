/*
 * Runs a dialog with two gift buttons and three links to membership pages. show() wires the
 * buttons, then dispByPlatform() works out mayClaim_ from the platform word and the user's levels,
 * and showGifts() draws the gift buttons from that flag, so the two must run in this order. Later
 * UI_UPDATE_HALLOWEEN_ACT events call showGifts() alone.
 */
#include "features/activities/UIHalloweenGift.h"

#include "app/EventDef.h"
#include "app/GameConfig.h"
#include "app/GameUser.h"
#include "app/Platform.h"
#include "features/activities/HalloweenActivity.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/WebPage.h"

namespace velora {

namespace {

const OlderScreen<UIHalloweenGift> screen(UIDefines::UIID_HALLOWEEN_GIFT_M);

constexpr struct {
  const char* button;
  HalloweenActivity::MemberGift gift;
} kGifts[] = {{"btn_lingqujiaju", HalloweenActivity::Furniture},
              {"btn_lingqushizhuang", HalloweenActivity::Outfit}};

/// Where memberships are sold, and on which platforms each of them counts.
constexpr struct {
  const char *button, *page;
  std::string_view platforms[3];
  int GameUser::*level;
} kTiers[] = {{"btn_vermo", "/plexa/index.shtml", {"amicor", "plexa", "home"}, &GameUser::nVermoVip},
              {"btn_calix", "/kxgame/index.shtml", {"kxgame", "ludexa", "home"}, &GameUser::nCalixVip},
              {"btn_kaitonghuiyuan", "/kxvip/index.shtml", {"zplus", "kxvip", "home"}, &GameUser::nVipKX}};

}  // namespace

void UIHalloweenGift::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  closingButton("btn_quxiao", [this] { close(); });
  for (const auto& each : kGifts) {
    button(each.button, [this, gift = each.gift] {
      if (!mayClaim_) return GameUtil::showUIOK("您没有这个特权，无法领取礼包");
      HalloweenActivity::instance().getMemberGift(gift);
    })->greyWhile(HalloweenActivity::instance().claiming());
  }
  for (const auto& tier : kTiers) {
    button(tier.button, [page = tier.page] { openPage(InterfaceMgr::g_config->config.payCentre, page); });
  }
  dispByPlatform();
  showGifts();
  listen(scope, EventDef::UI_UPDATE_HALLOWEEN_ACT, [this] { showGifts(); });
}

void UIHalloweenGift::dispByPlatform() {
  bool isKnown = false;
  for (const auto& tier : kTiers) {
    // On "plexa" one tier counts, so one link shows and nVermoVip alone decides. "home" stands in
    // each row: there the three links show, and a level above 0 in one of them is enough.
    const bool counts = std::ranges::find(tier.platforms, Platform::word) != std::end(tier.platforms);
    isKnown = isKnown || counts;
    mayClaim_ = mayClaim_ || (counts && (*InterfaceMgr::g_user).*tier.level > 0);
    control(tier.button).setVisible(counts);
  }
  // A platform word that no tier lists would leave the dialog without links, so they are shown
  // after all. mayClaim_ gains nothing from this.
  for (const auto& tier : kTiers) {
    if (!isKnown) control(tier.button).setVisible(true);
  }
}

void UIHalloweenGift::showGifts() {
  for (const auto& each : kGifts) {
    rt::DisplayObject& button = control(each.button);
    button.setVisible(!HalloweenActivity::hasGot(each.gift));
    GameUtil::dislayObjToGray(Ref<rt::DisplayObject>(&button), !mayClaim_);
  }
}

}  // namespace velora
