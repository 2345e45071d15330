/*
 * Runs the quiz between server and window: a question comes in, is kept in the public fields and
 * shown, the answer goes out, and the result is turned into gains. isOpen_ means that a question
 * still waits for its answer. A timer event calls show() again and again while it is set, so the
 * window comes back after a game or when it was closed unanswered. An answer, an error or leaving
 * the party clears it.
 */
#include "features/quiz/RandQuestionMgr.h"

#include "app/EventDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "core/EventCenter.h"
#include "features/dice/IDiceMgr.h"
#include "features/masquerade/IPumpkinSpy.h"
#include "features/party/IPartyManager.h"
#include "features/party/IPartyTcp.h"
#include "features/quiz/codes.schema.h"
#include "shell/EzDialogController.h"
#include "shell/GameUtil.h"
#include "shell/legacy/GiftTip.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIManager.h"

namespace velora {

using rtppkg::CSActTmpCmd;
using rtppkg::CSTcpPkgBody;

namespace {

const JoinsGame<RandQuestionMgr> joins;

// Codes without a text give null, and the caller then closes the window without a message.
const char* textOf(std::uint32_t error) {
  switch (error) {
    case rtppkg::CS_ACT_TMP_QUESTION_NO_IN_ROOM:
      return "房间ID不对";
    case rtppkg::CS_ACT_TMP_QUESTION_NO_IN_TIME:
      return "不在活动时间内";
    case rtppkg::CS_ACT_TMP_QUESTION_FINISH:
      return "房间内题都完了";
    case rtppkg::CS_ACT_TMP_QUESTION_FULL_TODAY:
      return "当天20次已经答满";
    case rtppkg::CS_ACT_TMP_QUESTION_ID_ERROR:
      return "回答的题目ID不对";
    case rtppkg::CS_ACT_TMP_TIME_PASS_DAY:
      return "已经跨天，之前数据已清空";
    default:
      return nullptr;
  }
}

}  // namespace

RandQuestionMgr::RandQuestionMgr() {
  // Binds a handler to one member of the tmpAct message, for as long as scope_ lasts.
  const auto told = [this](auto member, auto call) {
    PartyTcp::on(scope_, &CSTcpPkgBody::tmpAct, member, std::move(call));
  };
  told(&CSActTmpCmd::getOneQuestionRsp, [this](const auto& question) {
    GameUser& user = *InterfaceMgr::g_user;
    // A question costs one point, taken off here at once; at 0 nothing is taken.
    if (user.actorHP > 0) user.setHP(user.actorHP - 1);
    ask(question);
  });
  told(&CSActTmpCmd::postAnswerRsp, [this](const auto& result) { onAnswer(result); });
  told(&CSActTmpCmd::errorCodeRsp, [this](const auto& error) {
    // Cleared before the window is hidden, or the next timer event would open it again.
    isOpen_ = false;
    InterfaceMgr::g_ui->hideUI(UIDefines::UIID_POEM);
    if (const char* text = textOf(error)) GameUtil::showUIOK(text);
  });
  listen(scope_, EventDef::CLIENT_SECOND_TIMER, [this] { show(); });
  rt::the<PartyVisit>().left.listen(scope_, [this] {
    isOpen_ = false;
    // Also drops a load under way, so that the window can't open after the party has been left.
    window_.end();
  });
}

void RandQuestionMgr::ask(const rtppkg::CSOneQuestionRsp& question) {
  maxQuestionCanAnswer = question.totoalSelf;
  questionAnswered = question.alreadyAnwser;
  questionRight = question.alreadyRight;
  // Counts and question are stored before show(), so the window finds them ready when it opens.
  curQuestion = {question.questionID, question.question, {question.option.begin(), question.option.end()}};
  isOpen_ = true;
  show();
}

void RandQuestionMgr::show() {
  if (!isOpen_) return;
  const bool plays = g_diceMgr->isDuelling() || g_pumpkinSpy->isThemeGaming();
  // Only the window goes: isOpen_ stays set, so the question returns with the first timer event
  // after the game.
  if (plays) return InterfaceMgr::g_ui->hideUI(UIDefines::UIID_POEM);
  InterfaceMgr::g_mdLoader->loadFor(window_, UIDefines::UIID_POEM, [this] {
    // Both are asked again after the load, as the question may have been answered meanwhile, or an
    // earlier call may have opened the window.
    if (isOpen_ && !InterfaceMgr::g_ui->getUI(UIDefines::UIID_POEM))
      InterfaceMgr::g_ui->showUI(UIDefines::UIID_POEM);
  });
}

void RandQuestionMgr::answer(std::uint32_t question, int option) {
  // Cleared with the sending and not with the result, so the timer doesn't bring the question back
  // in between.
  isOpen_ = false;
  PartyTcp::send(&CSTcpPkgBody::tmpAct, &CSActTmpCmd::postAnswerReq,
                 {.questionID = question, .index = static_cast<std::uint32_t>(option)});
}

void RandQuestionMgr::onAnswer(const rtppkg::CSAnswerRsp& result) {
  // Read before the event, whose listeners may close the window. A wrong answer is only spoken of
  // if the window was still there.
  const bool isAwaited = bool(InterfaceMgr::g_ui->getUI(UIDefines::UIID_POEM));
  fire(EventDef::UI_POEM_ANSWER_UPDATE);
  if (result.result != 0) {
    if (isAwaited) GameUtil::showUIOK("很遗憾，回答错误，再接再厉吧！");
    return;
  }
  maxQuestionCanAnswer = result.totoalSelf;
  questionAnswered = result.alreadyAnwser;
  questionRight = result.alreadyRight;
  GameUser& user = *InterfaceMgr::g_user;
  // Each gain is booked on the player here and listed for the tip: money 50 with gift 7 and no
  // furniture makes two entries.
  std::vector<GiftEntry> gains;
  if (result.money > 0) {
    user.holdMoney(result.money);
    InterfaceMgr::g_client->sendTimerReq();
    gains.push_back({GiftEntry::MONEY, 0, result.money});
  }
  if (result.furnitureID > 0) {
    user.addToStorage(result.furnitureID, 1, 0);
    gains.push_back({GiftEntry::DECORATION, result.furnitureID, 1});
  }
  if (result.giftId > 0) {
    user.addToBag(result.giftId, 1);
    gains.push_back({GiftEntry::ITEM, result.giftId, 1});
  }
  InterfaceMgr::g_nuiDialog->showNUI<GiftTip>()->setContext(gains);
  // Equality ties the message to the tenth right answer itself; 9 or 11 shows nothing. The same
  // goes for 15 below.
  if (questionRight == 10) GameUtil::showUIOK("恭喜你获得【满月中秋圆凳】,已放置至仓库");
  if (questionRight == 15) GameUtil::showUIOK("恭喜你获得【满月中秋灯饰】,已放置至仓库");
}

}  // namespace velora
