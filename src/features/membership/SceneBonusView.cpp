/*
 * Shows the bonus as a gift tab and lets the player collect it. The amount is kept by GiftClaims:
 * a click on the tab asks for it, the view displays it, and the button takes it. The view reports
 * itself as taker just while it is on the stage.
 */
#include "features/membership/SceneBonusView.h"

#include <cstdio>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "features/membership/GiftClaims.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

bool SceneBonusView::isHide() const {
  return !GiftClaims::hasBonus();
}

bool SceneBonusView::isDone() const {
  // An amount that is known but not yet taken keeps the gift open, even when no further bonus
  // waits.
  return !GiftClaims::hasBonus() && rt::the<GiftClaims>().bonus() == 0;
}

void SceneBonusView::onCompCreated() {
  button_ok->setDisabled(true);
  tabbutton->child("clip")->setVisible(false);  // until there is something to collect
  button_ok->setClickHandler([this] { collect(); });
  const auto* scene = ResManager::row<cspkg::CSResScene>(InterfaceMgr::g_user->sceneID);
  char rate[16] = "0%";
  // The share is stored in hundredths of a percent: 150 gives "1.5%".
  if (scene) std::snprintf(rate, sizeof rate, "%g%%", scene->wineIncomeIncrease / 100.0);
  txt_rate->setText(rate);
  rt::the<GiftClaims>().noBonusYet.listen(scope, [this] { updateInfo(0); });
  rt::the<GiftClaims>().bonusUnknown.listen(scope, [this] { button_ok->setDisabled(false); });
}

void SceneBonusView::onStage() {
  SceneBonusViewUI::onStage();
  rt::the<GiftClaims>().setTaker(true);
}

void SceneBonusView::offStage() {
  rt::the<GiftClaims>().setTaker(false);
  SceneBonusViewUI::offStage();
}

void SceneBonusView::onClick() {
  GiftClaims& claims = rt::the<GiftClaims>();
  claims.askBonus();
  // Asked first, read afterwards. When the amount is 0, the figure shown last stays.
  if (!GiftClaims::hasBonus()) updateInfo(claims.bonus() > 0 ? claims.bonus() : m_addMoney);
  button_ok->setDisabled(claims.bonus() == 0);
}

void SceneBonusView::updateInfo(std::uint32_t add) {
  m_addMoney = add;
  tabbutton->child("clip")->setVisible(add > 0);
  txt_addMoney->setText("+ " + std::to_string(add));
  const auto* scene = ResManager::row<cspkg::CSResScene>(InterfaceMgr::g_user->sceneID);
  const std::uint64_t share = scene ? scene->wineIncomeIncrease : 0;
  // Works back from the bonus to the total, rounded to the nearest: 200 at a share of 300 gives
  // 2000150 / 300 = 6667. The 64 bits keep the product from overflowing, and a share of 0 must not
  // get here.
  if (share > 0) txt_totalMoney->setText(std::to_string((add * std::uint64_t{10000} + share / 2) / share));
}

void SceneBonusView::collect() {
  if (rt::the<GiftClaims>().bonus() == 0) return onClick();  // nobody knew how much it is
  label_getMoneyCount->setText("+ " + std::to_string(m_addMoney));
  tween_getMoney->playDisappearEffect();
  rt::the<GiftClaims>().takeBonus();
  // Fired after the taking, so listeners find the new state.
  fire(EventDef::UI_UPDATE_VIP_GIFT_STATUS);
}

}  // namespace velora
