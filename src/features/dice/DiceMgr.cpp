/*
 * Carries dice duels between the server's messages and the windows that show them. The constructor
 * subscribes to the messages: a challenge goes through onChallenge() to a question and on to
 * answer(), a begun duel through onDiceBegin() to the dice window, its outcome through
 * onDiceResult(). asking_ holds the one challenge that waits for the player, and isUnderWay_ lasts
 * from the beginning to the result or until the party is left. Duels broadcast to the room go to
 * onBoardDiceResult(), which touches neither.
 */
#include "features/dice/DiceMgr.h"

#include "actors/EmotionIcon.h"
#include "app/EventDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/PartyRules.h"
#include "app/TaskFinishEvent.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/dice/codes.schema.h"
#include "features/party/IPartyManager.h"
#include "features/party/IPartyTcp.h"
#include "features/party/events.schema.h"
#include "runtime/text/Markup.h"
#include "shell/GameUtil.h"
#include "shell/TreatTip.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/social.schema.h"

namespace velora {

using rtppkg::CSDiceCmd;
using rtppkg::CSTcpPkgBody;

namespace {

const JoinsGame<DiceMgr> joins(g_diceMgr);

/// Why there is no duel. Some reasons need no word.
const char* whyNot(std::uint32_t code) {
  switch (code) {
    case rtppkg::CS_DICE_CHALLENGE_NO_ENOUGH_MONEY:
      return "钞票不够\n无法开始骰子比赛";
    case rtppkg::CS_DICE_CHALLENGE_NO_ENOUGH_ZB:
      return "金币不够\n无法开始骰子比赛";
    case rtppkg::CS_DICE_CHALLENGE_NO_CHALLENGED_UIN_IN_PARTY:
      return "对方不在派对中\n无法开始骰子比赛";
    case rtppkg::CS_DICE_CHALLENGE_INVALID_WINE_TYPE:
      return "酒水类型不对\n无法开始骰子比赛";
    case rtppkg::CS_DICE_CHALLENGE_YOU_ARE_NOT_IN_PARTY:
      return "你不在派对中\n无法开始骰子比赛";
    case rtppkg::CS_DICE_CHALLENGE_CHALLENGED_UIN_ALREADY_IN_DICE_GAME:
      return "对方正在骰子比赛\n无法开始骰子比赛";
    case rtppkg::CS_DICE_CHALLENGE_DENY:
      return "对方拒绝了和你进行骰子比赛";
    case rtppkg::CS_DICE_CHALLENGE_OPPONENT_NO_ENOUGH_MONEY:
      return "对方钞票不够\n无法开始骰子比赛";
    case rtppkg::CS_DICE_CHALLENGE_OPPONENT_NO_ENOUGH_ZB:
      return "对方金币不够\n无法开始骰子比赛";
    case rtppkg::CS_DICE_CHALLENGE_CHALLENGER_HAS_LEFT_PARTY:
      return "对方已经离开派对\n无法开始骰子比赛";
    case rtppkg::CS_DICE_CHALLENGE_UNMATCHED_INFO_WHEN_ACCEPT:
      return "对方取消了比赛请求\n无法开始骰子比赛";
    case rtppkg::CS_DICE_CHALLENGE_NO_DICE_TABLE:
      return "没有骰子桌家具，无法进行骰子比赛";
    case rtppkg::CS_DICE_CHALLENGE_NOT_IN_SAME_ROOM:
      return "不在同一个房间里，无法进行骰子比赛";
    case rtppkg::CS_DICE_CHALLENGE_CHALLENGED_UIN_NOT_IN_PARTY:
    case rtppkg::CS_DICE_CHALLENGE_CHALLENGER_UIN_NOT_IN_PARTY:
    case rtppkg::CS_DICE_CHALLENGE_NO_CHALLENGER_UIN_IN_PARTY:
      return "对方不在派对里，无法进行骰子比赛";
    case rtppkg::CS_DICE_CHALLENGE_YOU_CAN_NOT_USE_FREE_ZB:
      return "您不能使用赠送的金币进行骰子比赛哦~!";
    case rtppkg::CS_DICE_CHALLENGE_OPPONENT_CAN_NOT_USE_FREE_ZB:
      return "对方不能使用赠送的金币进行骰子比赛哦~!";
    case rtppkg::CS_DICE_CHALLENGE_OPPONENT_IS_CHALLENGING_OTHER:
      return "对方正在挑战其他人\n无法开始骰子比赛哦~!";
    // A null text makes onRefused() clear the window and the waiting words without saying
    // anything.
    default:
      return nullptr;
  }
}

// Both amounts replace the old ones and are not added, so the same message told twice leaves the
// same balance.
void setBalance(const wire::UInt64& money, std::uint32_t gold) {
  user().setMoney(money);
  user().setGold(gold);
}

// Names one currency at most: a row with money above 0 shows that, even if it has ZB as well. No
// row or no price gives an empty string, and the question then simply lacks the price.
std::string priceOf(std::uint32_t wineType) {
  const auto* row = ResManager::row<cspkg::CSResInteractRewards>(static_cast<std::int32_t>(wineType));
  if (row && row->money > 0) return "(钞票:" + std::to_string(row->money) + ")";
  return row && row->ZB > 0 ? "(金币:" + std::to_string(row->ZB) + ")" : "";
}

}  // namespace

DiceMgr::DiceMgr() {
  const auto told = [this](auto member, auto call) {
    PartyTcp::on(scope_, &CSTcpPkgBody::dice, member, std::move(call));
  };
  told(&CSDiceCmd::challengeFromOtherRsp, [this](const auto& challenge) { onChallenge(challenge); });
  told(&CSDiceCmd::acceptChallengeErrorRsp, [this](const auto& refusal) { onRefused(refusal.result); });
  told(&CSDiceCmd::challengeErrorRsp, [this](const auto& refusal) { onRefused(refusal.result); });
  told(&CSDiceCmd::busyHandlingChallengeRsp,
       [](const auto&) { GameUtil::showUIOK("对方正在接受其他人的挑战请求\n请稍后重试"); });
  told(&CSDiceCmd::beginRsp, [this](const auto& duel) { onDiceBegin(duel); });
  told(&CSDiceCmd::resetRsp, [](const auto& thrown) { fire(EventDef::UI_UPDATE_DICE, thrown); });
  told(&CSDiceCmd::resultRsp, [this](const auto& result) { onDiceResult(result); });
  PartyTcp::on(scope_, &CSTcpPkgBody::broadcastEvent, &rtppkg::CSBroadcastEventUnion::diceWineEvent,
               onBoardDiceResult);
  // Leaving amid a duel counts as a loss at once. The exchange clears isUnderWay_, so a result
  // that still comes is dropped by onDiceResult() and can't be counted on top. Ending window_
  // keeps a dice window that is still loading from opening outside the party.
  rt::the<PartyVisit>().left.listen(scope_, [this] {
    question_.end();
    window_.end();
    asking_ = 0;
    if (std::exchange(isUnderWay_, false)) ++user().partyData.diceWineLoseCount;
  });
}

std::string DiceMgr::nameOf(std::uint32_t uin) const {
  const Ref<Actor> who = g_partyManager->findActor(uin);
  return who ? who->getActorName() : "";
}

// The flag alone would end too early: onDiceResult() clears it while the window still shows who
// won.
bool DiceMgr::isDuelling() const {
  return isUnderWay_ || InterfaceMgr::g_ui->getUI(UIDefines::UIID_DICE);
}

bool DiceMgr::hasTable() const {
  return std::ranges::any_of(InterfaceMgr::g_map->getDecoration().items, PartyRules::isDiceTable,
                             &cspkg::CSClubDecorationItem::id);
}

// --- challenges ---

void DiceMgr::sendDiceReq(int wineType, std::uint32_t opponent) {
  PartyTcp::send(&CSTcpPkgBody::dice, &CSDiceCmd::challengeReq,
                 {.beChallengedUin = opponent, .wineType = static_cast<std::uint32_t>(wineType)});
  const Ref<Actor> self = g_partyManager->getSelfActor();
  // The challenge is sent already; without a figure of one's own only the turning and the words
  // are left out.
  if (!self) return;
  g_partyManager->lookAt(*self);  // it went to the opponent
  // These words stay over the player's head until taken away, as onRefused() does.
  self->addChatInfo("等待对方应战...");
}

void DiceMgr::onChallenge(const rtppkg::CSDiceChallengeFromOtherRsp& challenge) {
  const std::uint32_t from = challenge.challengerUin;
  // A repeat from the one whose question is open is dropped before the busy check below; otherwise
  // that very challenger would be told that the player is busy.
  if (!g_partyManager->findActor(from) || asking_ == from) return;
  if (asking_ != 0) {
    return PartyTcp::send(&CSTcpPkgBody::dice, &CSDiceCmd::busyHandlingChallengeReq, {.opponentUin = from});
  }
  asking_ = from;
  // The name is another player's and goes into text with markup, hence the escaping. The callbacks
  // hold their own copy of the challenge, since the answer comes long after this call has ended.
  GameUtil::showUIYesNo(
      question_,
      rt::escapeMarkup(nameOf(from)) + "挑战您骰子斗酒游戏\n输的请喝[" +
          nameOfTreat(static_cast<int>(challenge.wineType)) + "]" + priceOf(challenge.wineType) +
          "\n是否应战?",
      [this, challenge] { answer(challenge, true); }, [this, challenge] { answer(challenge, false); });
}

void DiceMgr::answer(const rtppkg::CSDiceChallengeFromOtherRsp& challenge, bool yes) {
  // Frees the place first, so that the next challenger gets a question instead of the busy reply.
  asking_ = 0;
  PartyTcp::send(
      &CSTcpPkgBody::dice, &CSDiceCmd::acceptOrDenyChallengeReq,
      {.acceptOrDeny = yes, .challengerUin = challenge.challengerUin, .wineType = challenge.wineType});
}

// Serves both a refused challenge and a refused acceptance. Window and waiting words go before the
// text is looked up, so they also vanish for codes that have none.
void DiceMgr::onRefused(std::uint32_t why) {
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_DICE);
  if (const Ref<Actor> self = g_partyManager->getSelfActor()) self->removeChatInfo();
  // Just the player's own trouble with gold is marked as Gold. An opponent's lack, or a lack of
  // money, is told as plain text.
  const bool isGold = why == rtppkg::CS_DICE_CHALLENGE_NO_ENOUGH_ZB ||
                      why == rtppkg::CS_DICE_CHALLENGE_YOU_CAN_NOT_USE_FREE_ZB;
  if (const char* text = whyNot(why)) {
    Obstacle{.text = text, .lacks = isGold ? Obstacle::Gold : Obstacle::Nothing}.tell();
  }
}

// --- the duel ---

void DiceMgr::onDiceBegin(const rtppkg::CSDiceBeginRsp& duel) {
  setBalance(duel.money, duel.gold);
  isUnderWay_ = true;
  // The duel itself answers the opponent's question. One from a third player stays open, as its
  // number differs.
  if (asking_ == duel.opponentUin) {  // both had challenged each other
    question_.end();
    asking_ = 0;
  }
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_DICE);
  // The module may have to be loaded first, so the duel is copied into the callback. The event
  // follows showUI() because the window must be there to take it.
  InterfaceMgr::g_mdLoader->loadFor(window_, UIDefines::UIID_DICE, [duel] {
    InterfaceMgr::g_ui->showUI(UIDefines::UIID_DICE);
    fire(EventDef::UI_UPDATE_DICE, duel);
  });
}

void DiceMgr::sendDiceReset(const std::vector<std::uint32_t>& again) {
  // The count is that of the flags, not of the dice to throw: {1, 0, 0, 1, 0} sends 5, though two
  // dice are thrown again.
  PartyTcp::send(&CSTcpPkgBody::dice, &CSDiceCmd::resetReq,
                 {.count = static_cast<std::uint32_t>(again.size()), .diceNum = again});
  sendResultReq();
}

void DiceMgr::sendResultReq() {
  PartyTcp::send(&CSTcpPkgBody::dice, &CSDiceCmd::resultReq, {});
}

void DiceMgr::onDiceResult(const rtppkg::CSDiceResultRsp& result) {
  // Lets one result through for each duel. A second one, or one that comes after the party was
  // left, would otherwise hand out the drink and the task event again.
  if (!std::exchange(isUnderWay_, false)) return;
  enum { Won = 1, Lost };
  // A winUin of 0 names no winner: no drink and no task event follow, yet counts, balance and
  // window are still updated.
  if (result.winUin == user().userid) {
    fireTaskEvent(TaskFinishEvent::DICE, Won);
    g_partyManager->onDrinkPassive(result.drinkPassiveRsp);
  } else if (result.winUin != 0) {
    fireTaskEvent(TaskFinishEvent::DICE, Lost);
    g_partyManager->onDrinkActive(result.drinkActiveRsp);
  }
  // These are totals from the server, so they also replace the loss that was counted locally on
  // leaving a party.
  user().partyData.diceWineWinCount = result.winCount;
  user().partyData.diceWineLoseCount = result.loseCount;
  setBalance(result.money, result.gold);
  fire(EventDef::UI_UPDATE_DICE, result);
}

void DiceMgr::onBoardDiceResult(const rtppkg::CSWineDiceEvent& duel) {
  if (duel.winUin.low() == 0) return;
  // Set before the duellists are looked up, so the heat is right even when one of them can't be
  // found.
  g_partyManager->setHotValue(duel.hotDegree, duel.totalHotDegree);
  std::uint32_t winner = duel.challengerUin.low(), loser = duel.BeChallengedUin.low();
  // Starts from the guess that the challenger won. With challenger 7, challenged 9 and winUin 9,
  // the swap makes 9 the winner and 7 the loser.
  if (duel.winUin.low() != winner) std::swap(winner, loser);
  const Ref<Actor> won = g_partyManager->findActor(winner), lost = g_partyManager->findActor(loser);
  const int kind = static_cast<int>(duel.wineType);
  if (!won || !lost || wineOfTreat(kind) == 0) return;
  for (const auto& who : {won, lost})
    who->addHeadIcon(make<EmotionIcon>(Actor::BuyWine{wineOfTreat(kind), 1}, EmotionIcon::Ordered));
  // Both names are escaped because the line itself carries font markup.
  fire(EventDef::UI_UPDATE_CHAT, "<font color='#ff0000'>【游戏】" + rt::escapeMarkup(won->getActorName()) +
                                     "在骰子斗酒中战胜了" + rt::escapeMarkup(lost->getActorName()) +
                                     ",获得了一杯" + nameOfTreat(kind) + "</font>");
}

}  // namespace velora
