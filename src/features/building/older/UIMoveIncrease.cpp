/*
 * Hands over the money that a scene has brought. updateInfo() puts the grant on hold, sets the new
 * total and explains the sum; hide() then lets the same amount fly to the balance. So show() comes
 * first, then updateInfo(), then hide().
 */
#include "features/building/older/UIMoveIncrease.h"

#include <cmath>

#include "app/Amount.h"
#include "app/GameUser.h"
#include "features/building/SceneManager.h"
#include "features/building/UIMoveTip.h"
#include "shell/GameScreen.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

const OlderScreen<UIMoveIncrease> screen(UIDefines::UIID_MOVE_INCREASE, [] {
  const auto box = InterfaceMgr::g_ui->showUI(UIDefines::UIID_MOVE_INCREASE).as<UIMoveIncrease>();
  // Grants nothing and passes the player's own total.
  if (box) box->updateInfo(0, InterfaceMgr::g_user->clubMoney + InterfaceMgr::g_user->clubTempMoney);
});

/// The drink income of which the scene has paid so many hundredths of a percent.
std::int64_t drinkIncome(std::uint32_t paid, std::uint32_t share) {
  // Paid 50 at a share of 500: percent is 5, and 50 * 100 / 5 gives an income of 1000. A share
  // below 100 makes percent 0, which has to be caught before the division.
  const std::uint32_t percent = share / 100;
  return percent ? std::llround(paid * 100.0 / percent) : 0;
}

}  // namespace

void UIMoveIncrease::show(Ref<rt::DisplayObject> skin) {
  dim();
  IUIModule::show(std::move(skin));
  for (const char* name : {"btn_quxiao", "btn_queding"}) closingButton(name, [this] { close(); });
  control("rect_bg").setVisible(false);
}

void UIMoveIncrease::updateInfo(std::uint32_t add, std::uint32_t total) {
  income_ = add;
  InterfaceMgr::g_user->holdMoney(add);
  InterfaceMgr::g_user->setMoney(std::int64_t{total});
  text("label_chaopiao").setText("【钞票】+ " + std::to_string(add));
  text("label_shuoming").setText("搬   家");
  const auto* scene = SceneManager::getSceneInfo();
  if (!scene) return;
  text("label_shuoming")
      .setText("当前累积酒水收入【钞票】" + std::to_string(drinkIncome(add, scene->wineIncomeIncrease)) +
               "\n当前场景额外奖励酒水收入的" + decimal(scene->wineIncomeIncrease, 2) +
               "%\n前往新场景将提高奖励");
  UIMoveTip::showScene(scope, control("rect_bg"), scene->id);
}

void UIMoveIncrease::hide() {
  constexpr rt::Point kPurse{230, 380};
  // The exchange empties income_, so a second hide() sends nothing. The purse's place on the stage
  // is taken before the skin is hidden.
  if (const std::uint32_t money = std::exchange(income_, 0))
    InterfaceMgr::g_ui->flyMoney(money, getRes()->toStage(kPurse));
  IUIModule::hide();
}

}  // namespace velora
