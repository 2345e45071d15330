/*
 * Shows the rewards of answering all messages, with a text below on what is still waiting. For an
 * answer, showInfo builds the tiles, fit lays out the window for their number, and tellRest writes
 * the text and sets the panel's height. That order matters, since tellRest uses the list's
 * visibility and the label's place, both set by fit. A later change of the message count runs
 * tellRest alone.
 */
#include "features/messages/GiftRecvTip.h"

#include "app/EventDef.h"
#include "club/Pictures.h"
#include "core/EventCenter.h"
#include "features/messages/MsgGiftMgr.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/Rewards.h"
#include "tables/ResManager.h"
#include "ui/trelis/Rows.h"

namespace velora {

void GiftRecvTip::showInfo(const cspkg::CSGetAllRsp& got) {
  std::vector<Reward> rewards;
  if (got.money != 0) rewards.push_back({"png.renwu.money", "+" + std::to_string(got.money)});
  if (got.exp != 0) rewards.push_back({"png.icon.vipgift.exp", "+" + std::to_string(got.exp)});
  for (const auto& item : got.goods) {
    // Goods without a row in the table have no picture and are left out.
    const auto* row = ResManager::row<cspkg::CSResPackage>(static_cast<int>(item.id));
    if (row) rewards.push_back({pictureOf(*row), "×" + std::to_string(item.num)});
  }
  // The number is taken before the next line moves the rewards away.
  fit(static_cast<int>(rewards.size()));
  trelis::showRows<RewardTileUI>(*list, std::move(rewards), showReward);
  showPage();
  hasHelped_ = got.help != 0;
  tellRest();
  show();
}

void GiftRecvTip::fit(int rewards) {
  constexpr int kAcross = 4, kWay = 118, kDown = 124, kTop = 70, kLeft = 26, kGap = 12;
  // Rounds up to full rows and stops at two: 5 rewards give (5 + 3) / 4 = 2, and 9 give 2 as well,
  // with the pager for the rest.
  const int rows = std::min((rewards + kAcross - 1) / kAcross, 2);
  list->setVisible(rows > 0);
  // Centres a short row by half the width of the free places: a single reward moves by 3 * 118 / 2
  // = 177, to 203.
  list->setX(kLeft + std::max(kAcross - rewards, 0) * kWay / 2);
  list->setHeight(std::max(rows * kDown - kGap, 1));
  pager->setHeight(list->height());
  label_neirong->setY(kTop + rows * kDown);
}

void GiftRecvTip::showPage() {
  pager->updatePage(list->curPageIndex(), list->totalPage());
}

/// What has to be answered one by one is known once all messages have been read anew.
void GiftRecvTip::tellRest() {
  const MsgGiftMgr& messages = rt::the<MsgGiftMgr>();
  std::string rest;
  for (const auto& [count, what] : {std::pair{messages.friendsMsg().size(), "条好友动态"},
                                    std::pair{messages.giftsMsg().size(), "条礼物信息"},
                                    std::pair{messages.giftBagMsg().size(), "个礼包"}}) {
    if (count > 0) rest += (rest.empty() ? "还剩" : "、") + std::to_string(count) + what;
  }
  // Said only if nothing was received, no friend was helped and nothing waits.
  if (rest.empty() && !hasHelped_ && !list->visible()) rest = "没有可以领取的奖励";
  constexpr int kLine = 29, kEdge = 16;
  const int lines = int(hasHelped_) + int(!rest.empty());
  label_neirong->setText(hasHelped_ ? "成功帮助好友\n" + rest : rest);
  // With one row of rewards the label is at 194; two lines of text then give 194 + 2 * 29 + 16 =
  // 268.
  panel->setHeight(label_neirong->y() + lines * kLine + kEdge);
}

void GiftRecvTip::onCompCreated() {
  btn_close->setClickHandler([this] { close(); });
  list->on(scope, rt::Event::Change, [this] { showPage(); });
  listen(scope, EventDef::MOBILE_UPDATE_MSGCOUNT, [this] { tellRest(); });
}

namespace {
// Opens the window with a made-up answer that has goods, money, experience and help.
const GameScreen tip("GiftRecvTip", [] {
  InterfaceMgr::g_nuiDialog->getNUI<GiftRecvTip>()->showInfo(
      {.goods = {{.id = 10601, .num = 2}, {.id = 12013, .num = 1}}, .money = 100, .help = 1, .exp = 5});
});
}  // namespace

}  // namespace velora
