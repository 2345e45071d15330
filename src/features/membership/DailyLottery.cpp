/*
 * Asks the server for a draw and keeps the win in win_ until somebody shows it. draw() leads to
 * onDrawn(), which finds the row for the reels, and drawn then hands it to the screen. From there
 * payOut() or collect() releases the money, whichever comes first.
 */
#include "features/membership/DailyLottery.h"

#include <algorithm>
#include <array>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/MemberRights.h"
#include "features/membership/IMemberGifts.h"
#include "features/membership/daily.schema.h"
#include "shell/GameUtil.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/gifts.schema.h"

namespace velora {

int DailyLottery::drawsLeft() {
  const int allowed = 1 + static_cast<int>(memberRights().dayGift);
  // Counted in signed numbers: with 3 allowed and 4 used, the difference of -1 becomes 0 instead
  // of a huge count.
  return std::max(allowed - static_cast<int>(rt::the<MemberGifts>().lottoTime), 0);
}

void DailyLottery::draw() {
  // A win still held from the draw before would be overwritten by the next one.
  collect();
  const auto before = rt::the<MemberGifts>().lottoTime;
  const bool sent = act(scope_, &cspkg::CSPkgBody::dayGift, &cspkg::CSDayGiftUnion::dayGiftReq, {},
                        &cspkg::CSDayGiftUnion::dayGiftRsp,
                        {.busy = &drawing_,
                         .take = [this](const cspkg::CSDayGiftRsp& reply) { onDrawn(reply); },
                         .isDone =
                             [before] {
                               // The answer was lost, but a count above the one before the request
                               // shows that the draw took place. Its row is unknown, so drawn
                               // brings none.
                               if (rt::the<MemberGifts>().lottoTime <= before) return false;
                               GameUtil::showUIOK("抽奖已完成，奖金已经到账");
                               return true;
                             },
                         .refused = [](wire::Said said) -> std::string {
                           constexpr std::array kTexts{"领取失败", "已经领取过", "不能领取", "服务器错误"};
                           // Code 2 gives the third text; a code beyond the list, such as 7, gets
                           // the general first one.
                           return said.code < kTexts.size() ? kTexts[said.code] : kTexts[0];
                         },
                         .over = [this](bool) { drawn.send(std::exchange(row_, nullptr)); }});
  // Nothing was sent, so the listener is told here that no row will come.
  if (!sent) drawn.send(nullptr);
}

void DailyLottery::onDrawn(const cspkg::CSDayGiftRsp& reply) {
  GameUser& user = *InterfaceMgr::g_user;
  ++rt::the<MemberGifts>().lottoTime;
  rt::the<MemberGifts>().loginDays = reply.onlineDays;
  win_ = reply.addMoney;
  // The total in the reply already includes the win, so that part is put on hold before the total
  // is set.
  user.holdMoney(win_);
  user.setMoney(std::int64_t{reply.totalMoney});
  row_ = ResManager::row<cspkg::CSResDayGift>(static_cast<int>(reply.rewardId));
  // The reels know symbols 0 to 3; a row with any other cannot be shown.
  if (row_ && std::max({row_->icon1, row_->icon2, row_->icon3}) >= kSymbols) row_ = nullptr;
  if (!row_ || !isShown_) collect();
  fire(EventDef::UI_UPDATE_VIP_GIFT_STATUS);
}

void DailyLottery::collect() {
  // The exchange empties win_ in the same step, so that collect() and payOut() cannot both release
  // it.
  if (const std::uint32_t money = std::exchange(win_, 0)) InterfaceMgr::g_user->collectMoney(money);
}

void DailyLottery::payOut(rt::Point from) {
  if (const std::uint32_t money = std::exchange(win_, 0)) InterfaceMgr::g_ui->flyMoney(money, from);
}

void DailyLottery::setShown(bool shown) {
  isShown_ = shown;
  if (!shown) collect();
}

}  // namespace velora
