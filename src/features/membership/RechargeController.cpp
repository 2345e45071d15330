/*
 * Ties the controls of the dialog to the shared Recharge object. The tabs and the text field
 * settle a channel and an amount, each change of them renews the price line, and the buy button
 * hands both to pay(). Outcome and balance come back through signals, which choose the box to show
 * and fill the labels.
 */
#include "features/membership/RechargeController.h"

#include <array>

#include "app/Amount.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "features/membership/charge.schema.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/MsgBox.h"

namespace velora {

namespace {

// Stands in the field as real text, so whoever reads the field has to tell it from an amount.
constexpr const char* kPrompt = "请输入充值数量";

}  // namespace

void RechargeController::onCompCreated() {
  Recharge& recharge = rt::the<Recharge>();
  tab_mode->setSelectHandler([this] { onSelectMode(); });
  tab_money->setSelectHandler([this] { onSelectGold(); });
  textInput_num->on(scope, rt::PointerEvent::Click, [this] {
    if (textInput_num->text() == kPrompt) textInput_num->setText("");
  });
  textInput_num->on(scope, rt::Event::Change, [this] { onTextInput(); });
  button_chongzhi->setClickHandler([this] { sendChargeReq(); });
  const auto showButton = [this, &recharge] { button_chongzhi->setVisible(!recharge.paying); };
  recharge.paying.changed.listen(scope, showButton);
  // Called once by hand, since a purchase may already be under way when the dialog is created, and
  // then no change would announce it.
  showButton();
  button_chakan->setClickHandler([&recharge] { recharge.askBalance(); });
  btn_chongzhi1->setClickHandler([] { Recharge::goToWebPage(); });
  btn_chongzhi->setClickHandler([] { Recharge::goToWebPage(); });
  for (const auto& back : {btn_fanhuixiugai, btn_fanhuixiugai1}) {
    back->setClickHandler([this] { showBox(box_chongzhi); });
  }

  recharge.balanceCame.listen(scope, [this](const cspkg::CSBalanceRsp& balance) {
    // Zb counts hundredths and Zd tenths: 1234 reads 12.34 as Zb, but 123.40 as Zd.
    label_zbi->setText("Z币:" + Recharge::decimals(balance.Zb / 100.0));
    label_zdian->setText("Z点:" + Recharge::decimals(balance.Zd / 10.0));
  });
  recharge.ended.listen(scope, [this](const Recharge::Outcome& outcome) { onChargeRsp(outcome); });
  listen(scope, EventDef::UI_UPDATE_MONEY, [this] { updateGold(); });
  updateGold();
  updatePayAmout();
}

void RechargeController::updateGold() {
  constexpr std::uint32_t kLimit = 10'000;
  label_gbi->setText(shortAmount(InterfaceMgr::g_user->clubGold, kLimit));
}

void RechargeController::onSelectMode() {
  m_payChannel = tab_mode->selectedIndex() == 0 ? Recharge::Coins : Recharge::Paxo;
  updatePayAmout();
}

void RechargeController::onSelectGold() {
  constexpr std::array kAmounts{300, 500, 1000};
  const std::size_t chosen = tab_money->selectedIndex();
  // The tabs 0 to 2 stand for the fixed amounts; a later one brings up the field for an amount of
  // the player's own.
  textInput_num->setVisible(chosen >= kAmounts.size());
  // What stands in the field counts as soon as it is there again.
  m_buyGoldNum = chosen < kAmounts.size() ? kAmounts[chosen] : typedGold();
  updatePayAmout();
}

int RechargeController::typedGold() const {
  std::string text = textInput_num->text();
  // The text is a copy, so a number that is too large is limited in the result while the field
  // stays as it is.
  return text == kPrompt ? 0 : Recharge::typed(text);
}

void RechargeController::onTextInput() {
  std::string text = textInput_num->text();
  if (text == kPrompt) return;
  if (text.starts_with('0')) return textInput_num->setText("");
  m_buyGoldNum = Recharge::typed(text);
  // Written only when typed() has changed the text, which leaves the field alone during ordinary
  // typing.
  if (text != textInput_num->text()) textInput_num->setText(text);
  updatePayAmout();
}

void RechargeController::updatePayAmout() {
  label_desc->setText(Recharge::priceLine(m_payChannel, m_buyGoldNum));
}

void RechargeController::sendChargeReq() {
  // An empty field, the prompt and text without a number all end up as 0. pay() would drop that
  // silently, so the player is told here.
  if (m_buyGoldNum == 0) return MsgBox::ShowMsgBox(kPrompt);
  rt::the<Recharge>().pay(m_payChannel, m_buyGoldNum);
}

// Success and failure each have their own label and box. The label is filled before its box
// appears.
void RechargeController::onChargeRsp(const Recharge::Outcome& outcome) {
  (outcome.isBought ? label_chenggong : label_yuanyin)->setText(outcome.text);
  showBox(outcome.isBought ? box_chongzhi1 : box_chongzhijieguo);
}

void RechargeController::showBox(const Ref<trelis::Box>& box) {
  // Shows the given box and hides the other two, so a single call moves the dialog from any state
  // to the next.
  for (const auto& each : {box_chongzhi, box_chongzhijieguo, box_chongzhi1}) each->setVisible(each == box);
}

namespace {
// Nothing calls these two objects by name; constructing them at program start is their whole
// purpose.
const HudButton gold(HudButton::kRecharge, HudButton::windowAtOnce<RechargeController>(), HudButton::Rests);
const GameScreen screen("Recharge", GameScreen::window<RechargeController>());
}  // namespace

}  // namespace velora
