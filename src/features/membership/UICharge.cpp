/*
 * Runs the older screen on the same Recharge object as the dialog. Two groups of buttons and a
 * text field settle channel and amount, the price line follows them, and the buy button passes
 * both to pay(). The screen is made of groups of which one is visible at a time: the choice of the
 * amount, the success, or the failure that belongs to the channel.
 */
#include "features/membership/UICharge.h"

#include <array>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "features/membership/IMemberGifts.h"
#include "features/membership/charge.schema.h"
#include "runtime/Runtime.h"
#include "runtime/text/InputField.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"

namespace velora {

namespace {

// The position is also the index of the button in m_buyGoldGroup. The fourth button has no entry
// and stands for a typed amount.
constexpr std::array kAmounts{300, 500, 1000};

}  // namespace

void UICharge::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  // Stars hold the place until a balance has come.
  text("label_zbi").setText("***");
  text("label_zdian").setText("***");
  for (std::size_t i = 0; i < kAmounts.size(); ++i) {
    // The skin counts from 1, so 300 at index 0 goes to label_default1.
    text("label_default" + std::to_string(i + 1)).setText(std::to_string(kAmounts[i]));
  }
  for (const char* channel : {"btn_ZbiZdian", "btn_paxo"}) m_payChanelGroup.addBtn(button(channel, {}));
  for (const char* amount :
       {"btn_danxuankuang1", "btn_danxuankuang2", "btn_danxuankuang3", "btn_danxuankuang4"}) {
    m_buyGoldGroup.addBtn(button(amount, {}));
  }
  // Both groups are preselected before they get their handlers. This agrees with the initial
  // values of the fields, 300 gold by Coins, so no handler has to run.
  m_payChanelGroup.setSel(0);
  m_payChanelGroup.setClickFunc([this](int index) { OnPayChanelGroupClick(index); });
  m_buyGoldGroup.setSel(0);
  m_buyGoldGroup.setClickFunc([this](int index) { OnBuyGoldGroupClick(index); });

  Recharge& recharge = rt::the<Recharge>();
  closingButton("btn_quxiao", [this] { close(); });
  button("btn_chaxunZbi", [&recharge] { recharge.askBalance(); });
  button("btn_lijichongzhi", [this, &recharge] { recharge.pay(m_payChannel, m_buyGoldNum); });
  recharge.paying.changed.listen(
      scope, [this, &recharge] { control("btn_lijichongzhi").setVisible(!recharge.paying); });
  for (const char* back : {"btn_jixuchongzhi", "group_chongzhishibai1/btn_fanhuixiugai",
                           "group_chongzhishibai2/btn_fanhuixiugai"}) {
    button(back, [this] { showGroup("group_chongzhishuliang"); });
  }
  for (const char* page : {"btn_chongzhizbiqingdian", "btn_zhanghuchongzhi"}) {
    button(page, [] { Recharge::goToWebPage(); });
  }
  // The skin may hold a plain text here; then there is no typing, and the fixed amounts still
  // work.
  if (auto* typed = dynamic_cast<rt::InputField*>(&text("label_zhifu"))) {
    typed->setAllowed("0-9");
    // Together with the digits allowed above, this bounds the input at 999999 before typed()
    // applies its own limit.
    typed->setMostCharacters(6);
    typed->on(scope, rt::Event::Change, [this] { onTextInput(); });
    // Index 3 lies behind the fixed amounts, where the amount is 0 until something is typed.
    typed->on(scope, rt::PointerEvent::Click, [this] { m_buyGoldGroup.setSel(3); });
  }
  recharge.balanceCame.listen(scope, [this](const cspkg::CSBalanceRsp& balance) {
    // Zb comes in hundredths, Zd in tenths: 250 reads 2.50 and 25.00.
    text("label_zbi").setText(Recharge::decimals(balance.Zb / 100.0));
    text("label_zdian").setText(Recharge::decimals(balance.Zd / 10.0));
  });
  recharge.ended.listen(scope, [this](const Recharge::Outcome& outcome) { onChargeRsp(outcome); });
  control("pic_shoucichongzhi").setVisible(rt::the<MemberGifts>().canGetFirstChargeGift);
  showGroup("group_chongzhishuliang");
  updatePayAmout();
}

void UICharge::OnPayChanelGroupClick(int index) {
  showGroup("group_chongzhishuliang");
  m_payChannel = index == 0 ? Recharge::Coins : Recharge::Paxo;
  // A change of channel starts again at 300 gold. The selection is moved without its callback
  // because the next line does that work itself.
  m_buyGoldGroup.setSel_noCallBack(0);
  OnBuyGoldGroupClick(0);
}

void UICharge::OnBuyGoldGroupClick(int index) {
  // Emptied so that an old typed number does not stand beside a newly chosen amount.
  text("label_zhifu").setText("");
  // For the fourth button the amount is 0, which pay() ignores.
  m_buyGoldNum = index < static_cast<int>(kAmounts.size()) ? kAmounts[index] : 0;
  updatePayAmout();
}

void UICharge::onTextInput() {
  rt::TextField& field = text("label_zhifu");
  std::string typed = field.text();
  if (typed.starts_with('0')) return field.setText("");
  m_buyGoldNum = Recharge::typed(typed);
  if (typed != field.text()) field.setText(typed);
  updatePayAmout();
}

void UICharge::updatePayAmout() {
  text("label_zhifutishi").setText(Recharge::priceLine(m_payChannel, m_buyGoldNum));
}

void UICharge::onChargeRsp(const Recharge::Outcome& outcome) {
  const bool bought = outcome.isBought;
  const char* group = bought                            ? "group_chongzhichenggong"
                      : m_payChannel == Recharge::Coins ? "group_chongzhishibai1"
                                                        : "group_chongzhishibai2";
  text(std::string(group) + (bought ? "/label_chenggongtishi" : "/label_shibaitishi")).setText(outcome.text);
  // Read again, since a first purchase clears the flag before the outcome is sent.
  control("pic_shoucichongzhi").setVisible(rt::the<MemberGifts>().canGetFirstChargeGift);
  showGroup(group);
}

void UICharge::showGroup(std::string_view name) {
  for (const std::string_view group : {"group_chongzhishuliang", "group_chongzhichenggong",
                                       "group_chongzhishibai1", "group_chongzhishibai2"}) {
    // A name that is not in the list would hide all four groups.
    control(group).setVisible(group == name);
  }
}

namespace {
const OlderScreen<UICharge> screen(UIDefines::UIID_UICHARGE);
}  // namespace

}  // namespace velora
