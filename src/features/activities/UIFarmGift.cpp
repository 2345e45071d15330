/*
 * Shows a box about a present that lies in the partner's farm game, and opens that game's page for
 * this box, the adventure's window and the question in whyNoGift.
 */
#include "features/activities/UIFarmGift.h"

#include "app/GameConfig.h"
#include "shell/GameScreen.h"
#include "shell/WebPage.h"

namespace velora {

namespace {
const OlderScreen<UIFarmGift> screen(UIDefines::UIID_HALLOWEEN_FARM_GIFT);
}

void UIFarmGift::open() {
  // older() only returns the opener; the last pair of brackets runs it.
  GameScreen::older(UIDefines::UIID_HALLOWEEN_FARM_GIFT)();
}

void UIFarmGift::goToFarm() {
  openPage(InterfaceMgr::g_config->config.partnerGames, "/353");
}

void UIFarmGift::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  text("label_1").setWordWrap(true);
  text("label_1").setText("恭喜你获得KX农场礼包，已放入KX农场背包中");
  closingButton("btn_guanbi", [this] { close(); });
  button("btn_nongchang", [] { goToFarm(); });
  control("btn_queding").setVisible(false);  // shares by the page around the game
}

}  // namespace velora
