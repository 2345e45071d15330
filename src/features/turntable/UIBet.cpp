/*
 * Lets the player choose one of the fixed stakes for a vampire and sends the bet. open() brings up
 * the window and tells it the vampire; confirm() checks the chosen stake with mayBet() and leaves
 * the rest to VampireTableMgr. No money is taken here.
 */
#include "features/turntable/UIBet.h"

#include "app/GameUser.h"
#include "features/party/IPartyTrial.h"
#include "features/turntable/VampireTableMgr.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/Obstacle.h"

namespace velora {

namespace {

const OlderScreen<UIBet> screen(UIDefines::UIID_VTABLE_BET, PartyTrial::room([] { UIBet::open(4); }));

// At club level 3 the day's limit is 600000, so after 550000 a stake of 100000 is refused. With
// 120000 in hand a stake of 50000 could be paid, but the reserve asks for 150000. The sums are in
// 64 bits so that they cannot wrap.
Obstacle mayBet(std::uint32_t stake) {
  const GameUser& user = *InterfaceMgr::g_user;
  const std::int64_t most = std::int64_t{TurntableRules::kMostADay} * user.clubLevel;
  if (std::int64_t{rt::the<VampireTableMgr>().getBetAmountToday()} + stake > most)
    return {.text = "对不起，达到每天下注上限"};
  if (user.clubMoney < stake) return {.text = "钞票不足，无法下注哦！"};
  if (user.clubMoney < std::int64_t{TurntableRules::kReserve} + stake)
    return {.text = "老板，要留点本钱经营夜店哦！\n本钱少于10万无法下注"};
  return Obstacle::none();
}

}  // namespace

void UIBet::open(int vampire) {
  if (const auto box = InterfaceMgr::g_ui->showUI(UIDefines::UIID_VTABLE_BET).as<UIBet>())
    box->setVampire(vampire);
}

void UIBet::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  // The buttons are numbered from 1 but added in the order of kStakes, so curIndex() is an index
  // into it.
  for (int i = 1; i <= static_cast<int>(std::size(TurntableRules::kStakes)); ++i)
    stakes_.addBtn(button("btn_danxuanxiang" + std::to_string(i), {}));
  stakes_.setSel(0);
  button("btn_queding", [this] { confirm(); });
  for (const char* name : {"btn_quxiao", "btn_quxiao2"}) closingButton(name, [this] { close(); });
}

void UIBet::setVampire(int vampire) {
  vampire_ = vampire;
  for (int each = 0; each < TurntableRules::kVampires; ++each)
    control("pic_beilv" + std::to_string(each + 1)).setVisible(each == vampire_);
  constexpr int kFirstPortrait = 11033;
  portrait_.show(control("pic_icon"), "res/icon/task/" + std::to_string(kFirstPortrait + vampire_) + ".png");
}

void UIBet::confirm() {
  const std::uint32_t stake = TurntableRules::kStakes[stakes_.curIndex()];
  if (const Obstacle obstacle = mayBet(stake)) return obstacle.tell();
  rt::the<VampireTableMgr>().sendVampireTurntableBet(stake, vampire_);
  close();
}

}  // namespace velora
