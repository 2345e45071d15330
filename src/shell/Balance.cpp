/*
 * Fills the three labels from the player's data, once on creation and again at each event it
 * listens for.
 */
#include "shell/Balance.h"

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"

namespace velora {

namespace {
// Has layouts that name BalanceUI make a Balance, which is what gives the strip its behaviour.
const trelis::StandsFor<BalanceUI, Balance> standsFor;
}

void Balance::onCompCreated() {
  for (const auto change : {EventDef::UI_UPDATE_ALL, EventDef::UI_UPDATE_MONEY, EventDef::UI_DRESSUP_BUY})
    EventCenter::instance().addActionListener(this, change);
  update();
}

void Balance::update() {
  const GameUser* user = InterfaceMgr::g_user;
  if (!user) return;  // a screen looked at without a game
  label_gold->setText(std::to_string(user->clubGold));
  label_credit->setText(std::to_string(user->partyData.credit));
  label_money->setText(std::to_string(user->clubMoney));
}

}  // namespace velora
