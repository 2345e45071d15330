/*
 * Sells membership cards: the tab decides between months and years, two buttons change the number
 * of cards, and a question comes before the order. The state is the tab and m_numSel; kind and
 * price are derived from them, and updateInfo writes out everything that depends on them. The
 * order itself goes to Membership, whose bought signal closes the window.
 */
#include "features/membership/UIVipBuy.h"

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "features/membership/Membership.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/Needs.h"
#include "shell/Obstacle.h"
#include "tables/ResManager.h"
#include "tables/gifts.schema.h"

namespace velora {

namespace {
using Rules = MemberRules;
}

void UIVipBuy::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  closingButton("btn_quxiao", [this] { close(); });
  for (const char* tab : {"btn_yueka", "btn_nianka"}) tabs_.addBtn(button(tab, {}));
  button("btn_jianyi", [this] { count(-1); });
  button("btn_jiayi", [this] { count(1); });
  for (const char* name : {"btn_xufeivip", "btn_kaitong"}) {
    button(name, [this] { buy(); })->greyWhile(rt::the<Membership>().busy());
  }
  control("group_vermo").setVisible(false);  // prices of other platforms' tiers
  control("group_calix").setVisible(false);

  text("label_default1").setWordWrap(true);
  rt::TextField& present = text("label_default2");
  present.setText("每张年卡同时赠送一份年卡大礼包");
  tip_.msg =
      "成功充值后，自动发放到消息里\n打开可以获得：\n"
      "混搭格子(7天),钞票50W,吸血鬼之泪*5,黑暗之花*5,任务刷新卡*3\n请在消息里领取";
  tip_.addTip(Ref<rt::DisplayObject>(&present));

  rt::the<Membership>().bought.listen(scope, [this] { close(); });
  // New rights change the growth text and which of the two buy buttons is seen; new money changes
  // the colour of the price.
  for (const auto change : {EventDef::VIP_INFO_UPDATE, EventDef::UI_UPDATE_MONEY}) {
    listen(scope, change, [this] { updateInfo(); });
  }
  // Set before the first tab is selected, because show doesn't call updateInfo itself. A change of
  // tab starts again from one card, as the number affordable at one price may be too high for the
  // other.
  tabs_.setClickFunc([this](int) {
    m_numSel = 1;
    updateInfo();
  });
  tabs_.setSel(0);
}

std::uint32_t UIVipBuy::kind() const {
  return tabs_.curIndex() == 0 ? Rules::Month : Rules::Year;
}

// Widened to 64 bits before the multiplication, so that the product can't overflow in 32.
std::int64_t UIVipBuy::price() const {
  return std::int64_t{Rules::price(kind())} * m_numSel;
}

// Going up stops at what the gold pays for or at kMostCards, whichever is less: 250 gold at a
// price of 100 allows 2. Going down stops at 1 and ignores the gold, so a number that has become
// too dear can still be lowered.
void UIVipBuy::count(int step) {
  const std::uint32_t most =
      std::min(InterfaceMgr::g_user->clubGold / Rules::price(kind()), Rules::kMostCards);
  if (step > 0 ? m_numSel >= most : m_numSel <= 1) return;
  m_numSel += step;
  updateInfo();
}

void UIVipBuy::updateInfo() {
  const GameUser& user = *InterfaceMgr::g_user;
  text("label_shuliang").setText(std::to_string(m_numSel));
  text("label_jinbi").setText(std::to_string(price()));
  text("label_jinbi").setColour(needsGold(price()) ? 0xFF0000 : 0xFFCC00);
  text("label_default1").setText(growth(user.vipRights, kind(), m_numSel));
  control("btn_xufeivip").setVisible(user.vipRights.level > 0);
  control("btn_kaitong").setVisible(user.vipRights.level == 0);
}

std::string UIVipBuy::growth(const cspkg::CSVIPRights& held, std::uint32_t kind, std::uint32_t cards) {
  if (held.level >= Rules::kLevels) return "额外赠送成长值：0(成长值已达上限)";
  const std::uint32_t bonus = Rules::bonus(kind, cards, held.exp);
  const auto* next = ResManager::row<cspkg::CSResVIPRights>(static_cast<int>(held.level) + 1);
  // Taking the smaller value first keeps the unsigned difference from wrapping. With 600 needed
  // and 500 held, a bonus of 50 leaves 50, and one of 200 leaves 0.
  const std::uint32_t needed = next ? next->exp - std::min(next->exp, held.exp + bonus) : 0;
  return "额外赠送成长值：" + std::to_string(bonus) + "\n升级到下一级需要" + std::to_string(needed) +
         "成长值";
}

void UIVipBuy::buy() {
  if (const Obstacle obstacle = needsGold(price())) return obstacle.tell();
  const bool months = kind() == Rules::Month;
  // The kind and number are copied when the question is put, so the order matches its text even if
  // the selection changes before the answer.
  GameUtil::showUIYesNo(scope,
                        "你确定花费" + std::to_string(price()) + "金币开通" + std::to_string(m_numSel) +
                            (months ? "个月VIP吗?" : "年VIP吗?"),
                        [kind = kind(), cards = m_numSel] { rt::the<Membership>().buy(kind, cards); });
}

namespace {
const OlderScreen<UIVipBuy> screen(UIDefines::UIID_BUY_VIP);
}  // namespace

}  // namespace velora
