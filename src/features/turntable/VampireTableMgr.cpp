/*
 * Follows the turntable of a party room through the server's messages. A turn begins at startTime_
 * and takes bets for 150 s; after the draw waitForResult() has the result shown at 13 s and the
 * table cleared at 30 s, which moves startTime_ on to the next turn. onOneBet() and onDraw()
 * change the state as things happen, while onTurn() rebuilds it for somebody who comes in midway.
 * The window reads its data from here and is told of changes by events or direct calls.
 */
#include "features/turntable/VampireTableMgr.h"

#include <algorithm>
#include <ranges>

#include "app/EventDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/TaskFinishEvent.h"
#include "app/TimeUtil.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/dice/IDiceMgr.h"
#include "features/party/IPartyManager.h"
#include "features/party/IPartyTcp.h"
#include "features/turntable/UILuckyLight.h"
#include "features/turntable/codes.schema.h"
#include "runtime/Runtime.h"
#include "runtime/text/Markup.h"
#include "shell/GameUtil.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIManager.h"

namespace velora {

using rtppkg::CSTcpPkgBody;
using rtppkg::CSVampireTurntableCmd;

namespace {

const JoinsGame<VampireTableMgr> joins(g_turntable);

constexpr std::uint32_t kTurn = TurntableRules::kTurn, kTakesBets = TurntableRules::kTakesBets;
// 13 s leave room for the 12.5 s that the light moves in UILuckyLight. 30 s are what remains of a
// turn of 180 s after 150 s of betting.
constexpr int kShown = 13, kCleared = 30;  // s after a draw
constexpr std::size_t kHistory = rtppkg::CS_VAMPIRE_TURNTABLE_MAX_HISTORY_RESULT;

// None while the window is not open, so callers have to check.
Ref<UILuckyLight> window() {
  return InterfaceMgr::g_ui->getUI(UIDefines::UIID_LUCKY_LIGHT).as<UILuckyLight>();
}

// None for every other code, in which case the answer to a bet is passed over in silence.
const char* whyNoBet(std::uint32_t code) {
  switch (code) {
    case rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_MONEY_NOT_ENOUGH:
      return "钞票不足，无法下注！";
    case rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_TIME_INCORRECT:
      return "不在下注时间内！";
    case rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_MAX_BET_MONEY_REACHED:
      return "达到下注上限！";
    case rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_MAX_BET_PEOPLE_REACHED:
      return "本轮下注人满，请下一轮继续！";
    default:
      return nullptr;
  }
}

/// One of the table's, whatever the server names.
std::uint32_t known(std::uint32_t vampire) {
  // A number that is too high becomes the last vampire, so it can be used as an index into rates
  // and pictures. onOneBet() drops such a number instead.
  return std::min<std::uint32_t>(vampire, VampireTableMgr::kVampires - 1);
}

std::string nameOf(int vampire) {
  return VampireTableMgr::rateOf(vampire) + "倍吸血鬼";
}

}  // namespace

VampireTableMgr::VampireTableMgr() {
  const auto told = [this](auto member, auto call) {
    PartyTcp::on(scope_, &CSTcpPkgBody::vampireTurntable, member, std::move(call));
  };
  told(&CSVampireTurntableCmd::betRsp, [](const auto& answer) {
    if (const char* why = whyNoBet(answer.betResultCode)) GameUtil::showUIOK(why);
  });
  told(&CSVampireTurntableCmd::getBetInfoRsp, [this](const auto& turn) { onTurn(turn); });
  // Turned round so that the latest draw is at the back, where onTurn() looks for it and
  // showResultInfo() adds the next.
  told(&CSVampireTurntableCmd::getBetHistoryInfoRsp, [this](const auto& history) {
    history_.clear();
    for (const std::uint32_t vampire : std::views::reverse(history.lotteryNumer))
      history_.push_back(known(vampire));
    fire(EventDef::UI_UPDATE_BET_RESULT);
  });
  told(&CSVampireTurntableCmd::betResultRsp, [this](const auto& draw) { onDraw(draw); });
  told(&CSVampireTurntableCmd::oneBetInfoRsp, [this](const auto& bet) { onOneBet(bet); });
  // The history is asked for first, because onTurn() takes the vampire of a draw that is already
  // over from it.
  rt::the<PartyVisit>().entered.listen(scope_, [this](const auto&) {
    if (!isInRoom()) return;
    PartyTcp::send(&CSTcpPkgBody::vampireTurntable, &CSVampireTurntableCmd::getBetHistoryInfoReq, {});
    PartyTcp::send(&CSTcpPkgBody::vampireTurntable, &CSVampireTurntableCmd::getBetInfoReq, {});
  });
  // Results held back during a duel get another try each second.
  listen(scope_, EventDef::CLIENT_SECOND_TIMER, [this] { tellOwnResults(); });
  rt::the<PartyVisit>().left.listen(scope_, [this] { leave(); });
}

bool VampireTableMgr::isInRoom() const {
  return TurntableRules::isAmong(InterfaceMgr::g_map->getDecoration().items);
}

std::string VampireTableMgr::countdown() const {
  if (startTime_ == 0) return "";
  return isClosed() ? "圣光降临" : TimeUtil::UintToTime(static_cast<std::uint32_t>(secondsLeft()));
}

// Signed, because it falls below zero once betting is over. For a start at 1000 it is 50 at 1100
// and 0 at 1150, when isClosed() becomes true.
std::int64_t VampireTableMgr::secondsLeft() const {
  return std::int64_t{startTime_} + kTakesBets - TimeUtil::getServerSeconds();
}

bool VampireTableMgr::isClosed() const {
  // A draw closes the table even if the clock still shows time left.
  return startTime_ != 0 && (isDrawn_ || secondsLeft() <= 0);
}

bool VampireTableMgr::hasBet() const {
  return std::ranges::any_of(own_, [](std::uint32_t money) { return money > 0; });
}

// Rates are for a stake of 10, so 16 gives "1.6" and 40 gives "4".
std::string VampireTableMgr::rateOf(int vampire) {
  const std::uint32_t rate = TurntableRules::kRates[vampire];
  return std::to_string(rate / 10) + (rate % 10 ? "." + std::to_string(rate % 10) : "");
}

// --- bets ---

void VampireTableMgr::sendVampireTurntableBet(std::uint32_t money, int vampire) {
  // Changes nothing here yet: the bet is counted and paid for when the server reports it to
  // onOneBet().
  PartyTcp::send(&CSTcpPkgBody::vampireTurntable, &CSVampireTurntableCmd::betReq,
                 {.betNumber = static_cast<std::uint32_t>(vampire), .betMoney = money});
}

void VampireTableMgr::onOneBet(const rtppkg::CSVampireTurntableOneBetInfoRsp& bet) {
  if (bet.betNumber >= kVampires) return;
  // Comes before the events, as it adds the line that lines_.back() hands to the log and the
  // totals that the window reads.
  count(bet.uin, static_cast<int>(bet.betNumber), bet.betMoney);
  fire(bet.uin == user().userid ? EventDef::UI_UPADTE_SELF_BET : EventDef::UPDATE_BET_INFO, lines_.back());
  fire(EventDef::UI_UPDATE_BET_INFO);
  if (bet.uin != user().userid) return;
  today_ += bet.betMoney;
  user().addMoney(-std::int64_t{bet.betMoney});
  InterfaceMgr::g_client->sendTimerReq();  // a total that was on its way may know of it already
}

// The caller has to see to it that the vampire is in range. Names are escaped because the line is
// shown as markup; somebody who is not found in the room appears by number.
void VampireTableMgr::count(std::uint32_t uin, int vampire, std::uint32_t money) {
  totals_[vampire].totalMoney += money;
  ++totals_[vampire].totalPlayer;
  std::string who = "你";
  if (uin == user().userid) {
    own_[vampire] = money;
  } else {
    const Ref<Actor> better = g_partyManager->findActor(uin);
    who = better ? rt::escapeMarkup(better->getActorName()) : std::to_string(uin);
  }
  lines_.push_back("<font color='#a99bff'> " + who + "选择" + nameOf(vampire) + std::to_string(money) +
                   "钞票</font>");
}

// --- turns ---

void VampireTableMgr::onTurn(const rtppkg::CSVampireTurntableGetBetInfoRsp& turn) {
  // Has to come first: it may set startTime_ and today_ itself, and bets counted before would be
  // added twice.
  clearTableState();
  startTime_ = turn.startTime;
  today_ = turn.currentPlayerBetAmountToday;
  best_ = {};
  std::uint32_t won = 0;
  for (const auto& player : turn.betInfo) {
    for (int vampire = 0; vampire < std::min<int>(kVampires, std::ssize(player.betInfo)); ++vampire) {
      const auto& bet = player.betInfo[vampire];
      // The place in the list is the vampire's number, so empty bets are sent as well and are
      // skipped here.
      if (bet.betMoney == 0) continue;
      count(player.uin.low(), vampire, bet.betMoney);
      if (bet.winMoney > best_.money) best_ = {player.uin.low(), bet.winMoney};
      if (player.uin.low() == user().userid) won += bet.winMoney;
    }
  }
  fire(EventDef::UI_UPDATE_BET_INFO);

  // After the draw nobody tells of it again, and what was won is in the balance already.
  const std::int64_t since = TimeUtil::getServerSeconds() - startTime_ - kTakesBets;
  // For a start at 1000 and a time of 1160, since is 10: the result follows in 3 s and the
  // clearing in 20. A win in the message proves the draw even if the clock says that bets are
  // still taken. isTurning_ stays false, so the draw is not added to the history a second time.
  if (since < 0 && best_.money == 0) return;
  isDrawn_ = true;
  if (!history_.empty()) drawn_ = history_.back();
  won_ = won;
  nextTime_ = startTime_ + kTurn;
  waitForResult(since);
}

void VampireTableMgr::onDraw(const rtppkg::CSVampireTurntableResultRsp& draw) {
  // Must run before the fields below are overwritten, since it reads the vampire, the win and the
  // start of the previous turn from them.
  if (isTurning_) showResultInfo();  // of the last one
  isTurning_ = isDrawn_ = true;
  startTime_ = draw.currentTurnStartTime;
  nextTime_ = draw.nextTurnStartTime;
  drawn_ = known(draw.lotteryNumer);
  best_ = {};
  won_ = 0;
  for (const auto& win : draw.resultInfo) {
    // Only a larger win replaces the best, so of two equal ones the first in the list is named.
    if (win.winMoney > best_.money) best_ = {win.uin.low(), win.winMoney};
    if (win.uin.low() == user().userid) won_ += win.winMoney;
  }
  // The win is put on hold and released by collect() after the result has been told. held_ adds
  // up, as a long duel can span more than one draw.
  if (won_ > 0) {
    held_ += won_;
    user().holdMoney(won_);
    InterfaceMgr::g_client->sendTimerReq();
  }
  // Has to precede the loading below, which hangs on turn_ too and would be ended with it.
  waitForResult(0);
  if (const auto shown = window()) {
    shown->biginLight(static_cast<int>(drawn_));
  } else if (hasBet() && !g_diceMgr->isDuelling()) {
    InterfaceMgr::g_mdLoader->loadFor(turn_, UIDefines::UIID_LUCKY_LIGHT, [this] {
      InterfaceMgr::g_ui->showUI(UIDefines::UIID_LUCKY_LIGHT);
      // Looked up again, because the window exists only after loading, and drawn_ is read at that
      // moment.
      if (const auto opened = window()) opened->biginLight(static_cast<int>(drawn_));
    });
  }
}

// Times are counted from the draw, and what is overdue comes at once: 20 s after it the result is
// shown immediately and the table cleared in 10 s. Ending turn_ first drops the timers of an
// earlier turn.
void VampireTableMgr::waitForResult(std::int64_t sinceDraw) {
  turn_.end();
  const auto later = [&](int after, auto call) {
    rt::Runtime::current().timers().after(turn_, std::max<std::int64_t>(after - sinceDraw, 0) * 1000, call);
  };
  later(kShown, [this] { showResultInfo(); });
  later(kCleared, [this] { clearTableState(); });
}

void VampireTableMgr::showResultInfo() {
  // shownTurn_ keeps the same turn from being told twice, for instance when onTurn() sets the
  // timers for it again. It is set without a bet too, since outcome() compares it.
  if (hasBet() && shownTurn_ != startTime_) untold_.push_back({drawn_, won_});
  shownTurn_ = startTime_;
  tellOwnResults();
  showMaxWinner();
  // Only a draw that was seen live goes into the history and stops the window's pictures; after
  // onTurn() the flag is false and this ends here.
  if (!std::exchange(isTurning_, false)) return;
  if (history_.size() >= kHistory) history_.erase(history_.begin());
  history_.push_back(drawn_);
  fire(EventDef::UI_UPDATE_BET_RESULT);
  if (const auto shown = window()) shown->setTurnOverState();
}

void VampireTableMgr::tellOwnResults() {
  if (untold_.empty() || g_diceMgr->isDuelling()) return;
  // The list is emptied before anything is shown, so a call from within the loop finds nothing to
  // tell again. No box appears if the window is open with the draw still standing, as its title
  // gives the result.
  for (const Result& each : std::exchange(untold_, {})) {
    if (!isDrawn_ || !window()) GameUtil::showUIOK(textOf(each, true));
    enum { Won = 1, Lost };
    fireTaskEvent(TaskFinishEvent::LOTTERY, each.won > 0 ? Won : Lost);
  }
  collect();
}

std::string VampireTableMgr::textOf(const Result& result, bool hasBet) {
  const std::string vampire = nameOf(static_cast<int>(result.vampire));
  if (result.won > 0) return "中奖啦！" + vampire + "给你" + std::to_string(result.won) + "钞票";
  return "圣光选中" + vampire + (hasBet ? "，祝你下次好运" : "");
}

// Empty until the 13 s are over, and as long as an own result waits for the end of a duel, so the
// title gives nothing away early.
std::string VampireTableMgr::outcome() const {
  const bool isShown = isDrawn_ && shownTurn_ == startTime_ && untold_.empty();
  return isShown ? textOf({drawn_, won_}, hasBet()) : "";
}

void VampireTableMgr::collect() {
  if (held_ > 0) user().collectMoney(std::exchange(held_, 0));
}

void VampireTableMgr::showMaxWinner() {
  const Ref<Actor> winner = best_.money > 0 ? g_partyManager->findActor(best_.uin) : nullptr;
  // The best player may have left the room; then there is no line in the chat.
  if (!winner) return;
  fire(EventDef::UI_UPDATE_CHAT,
       "<font color='#ff00cc'>【系统】 " + rt::escapeMarkup(winner->getActorName()) +
           " 手气不错，参加幸运圣光游戏赚到了" + std::to_string(best_.money) + "钞票</font>");
}

void VampireTableMgr::clearTableState() {
  turn_.end();
  // Only a drawn turn moves on to the next one, whose countdown then starts without a message. If
  // the turn began at 23:58 and the next begins at 00:01, the sum bet today starts again from 0.
  if (std::exchange(isDrawn_, false)) {
    if (!TimeUtil::isSameDaye(std::int64_t{startTime_} * 1000, std::int64_t{nextTime_} * 1000)) today_ = 0;
    startTime_ = nextTime_;
  }
  isTurning_ = false;
  own_ = {};
  totals_ = {};
  lines_.clear();
  fire(EventDef::UI_UPDATE_BET_INFO);
  if (const auto shown = window()) shown->clearState();
}

void VampireTableMgr::leave() {
  // Results not told yet are dropped, but the money held for them is still collected.
  untold_.clear();
  collect();
  clearTableState();
  // Comes last, because clearing may have set the start of the next turn; 0 makes countdown()
  // empty again.
  startTime_ = 0;
}

}  // namespace velora
