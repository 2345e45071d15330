/*
 * Shows each stage with its two presents and passes clicks on to HalloweenActivity. show sets up
 * the buttons and tooltips once, then updateHalloweenActInfo sets what is visible or grey, and
 * does so again after each change of the presents or the club's level. Progress is read afresh
 * from HalloweenActivity every time, so the window keeps none of it.
 */
#include "features/activities/UIHalloweenAct.h"

#include "app/EventDef.h"
#include "app/GameConfig.h"
#include "features/activities/UIFarmGift.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/WebPage.h"
#include "tables/gifts.schema.h"

namespace velora {

namespace {

const OlderScreen<UIHalloweenAct> screen(UIDefines::UIID_HALLOWEEN_ACT);

constexpr int kStages = static_cast<int>(HalloweenActivity::kStages.size());
// The names lack the stage's number, which is added on use: "btn_nitevolingqu" becomes
// "btn_nitevolingqu3" for stage 3.
constexpr struct {
  const char *button, *tip;
  bool club;
} kGifts[] = {{"btn_nitevolingqu", "tips_nitevolibao", true},
              {"btn_nongchanglingqu", "tips_nongchanglibao", false}};

}  // namespace

void UIHalloweenAct::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  closingButton("btn_quxiao", [this] { close(); });
  // Keeps only the pointer, so the path must be a literal or live as long as the button. The
  // configured address is read at the click.
  const auto page = [](const char* path) {
    return [path] { openPage(InterfaceMgr::g_config->config.partnerGames, path); };
  };
  button("btn_icon1", [] { UIFarmGift::goToFarm(); });
  button("btn_icon2", page("/362?from=halloween"));
  button("btn_icon3", page("/420?from=halloween"));

  for (int stage = 1; stage <= kStages; ++stage) {
    const std::string number = std::to_string(stage);
    for (const auto& gift : kGifts) {
      // A stage not yet reached still shows its button in grey, so the click checks the level
      // itself. All ten buttons wait on the one busy flag, so a claim for any of them greys the
      // others too.
      button(gift.button + number, [club = gift.club, stage] {
        if (HalloweenActivity::isReached(stage)) HalloweenActivity::instance().onGetGift(club, stage);
      })->greyWhile(HalloweenActivity::instance().claiming());
      UITooltip& tip = (gift.club ? clubTips_ : farmTips_).at(static_cast<std::size_t>(stage - 1));
      const auto* package = HalloweenActivity::packageOf(stage);
      // The farm's presents have no row in the table, only a numbered name; a club package that is
      // not found gives an empty tip.
      tip.msg = !gift.club ? "农场礼包" + number : package ? package->desc : "";
      tip.addTip(Ref<rt::DisplayObject>(&control(gift.tip + number)));
    }
  }
  updateHalloweenActInfo();
  for (const auto change : {EventDef::UI_UPDATE_HALLOWEEN_ACT, EventDef::UPDATE_CLUB_LEVEL}) {
    listen(scope, change, [this] { updateHalloweenActInfo(); });
  }
}

void UIHalloweenAct::updateHalloweenActInfo() {
  for (int stage = 1; stage <= kStages; ++stage) {
    const std::string number = std::to_string(stage);
    const bool reached = HalloweenActivity::isReached(stage);
    control("pic_gou" + number).setVisible(reached);
    control("pic_weiwancheng" + number).setVisible(!reached);
    for (const auto& gift : kGifts) {
      rt::DisplayObject& button = control(gift.button + number);
      // Hidden only when the stage is reached and its present fetched. At club level 5, stages 1
      // to 3 are reached and lose their buttons one by one, while 4 and 5 keep theirs in grey.
      button.setVisible(!reached || !HalloweenActivity::hasGot(gift.club, stage));
      GameUtil::dislayObjToGray(Ref<rt::DisplayObject>(&button), !reached);
    }
  }
}

}  // namespace velora
