/*
 * Sends the steps of a marriage to the server and changes the player's state only when the answer
 * has come. The requests about marriage go through send(), which shares one Busy and one Scope
 * among them and has refusals put into words by whyRefused(). takeState() sets the state from what
 * the server keeps, and the answers change it from there. Friends to invite are picked first and
 * sent together by sendInvite().
 */
#include "features/friends/close/MarryMgr.h"

#include <algorithm>

#include "app/GameUser.h"
#include "base/Text.h"
#include "core/EventCenter.h"
#include "features/friends/close/CloseFriendsMgr.h"
#include "features/friends/close/CloseRules.h"
#include "features/messages/IMsgGift.h"
#include "runtime/Runtime.h"
#include "shell/MsgBox.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIDefines.h"
#include "wire/codes.schema.h"

namespace velora {

using cspkg::CSPkgBody;
using Union = cspkg::CSFrdMarryUnion;

namespace {

void say(const std::string& text) {
  InterfaceMgr::g_boxes->showUIOK(text);
}

// Only the error member of the marriage answers carries a code that can be explained. A failure of
// another kind gets the general text, and an unknown code the default one.
Obstacle whyRefused(wire::Said said) {
  if (said.member != cspkg::CS_MARRY_ERROR_CODE_RSP) return {.text = "操作失败"};
  switch (said.code) {
    case cspkg::CS_MARRY_ERROR_SELF_MARRIED:
      return {.text = "你已经订过婚啦"};
    case cspkg::CS_MARRY_ERROR_FRD_MARRIED:
      return {.text = "你的好友已经订婚啦"};
    case cspkg::CS_MARRY_ERROR_SELF_PROPOSAL:
      return {.text = "你已经订过婚啦，请准备结婚派对吧"};
    case cspkg::CS_MARRY_ERROR_FRD_PROPOSAL:
      return {.text = "你的好友已经和别人订婚啦"};
    case cspkg::CS_MARRY_ERROR_NO_PROPOSAL:
      return {.text = "没有进行过求婚哦"};
    case cspkg::CS_MARRY_ERROR_SEX:
      return {.text = "性别不合适哦"};
    case cspkg::CS_MARRY_ERROR_LOW_LEVEL_SELF:
      return {.text = "你的夜店等级低于" + std::to_string(CloseRules::kMarriage) + "级哦"};
    case cspkg::CS_MARRY_ERROR_LOW_LEVEL_FRD:
      return {.text = "好友的夜店等级低于" + std::to_string(CloseRules::kMarriage) + "级哦"};
    case cspkg::CS_MARRY_ERROR_LOW_CLOSE:
      return {.text = "你们的亲密度不够哦"};
    case cspkg::CS_MARRY_ERROR_ALREADY_SEND:
      return {.text = "已经发送过啦"};
    case cspkg::CS_MARRY_ERROR_NO_SELF_MARRIED:
      return {.text = "你已经离过婚啦"};
    default:
      return {.text = "出错啦"};
  }
}

/// Says so when a text for the mate or the guests is too long to be sent.
bool fits(const std::string& text) {
  // A text of exactly this length still fits. It is counted in UTF-16 units, so a common Chinese
  // character counts as one and an emoji outside the basic plane as two.
  constexpr std::size_t kMost = cspkg::CS_MAX_INVITE_STRING_SIZE - 1;
  if (utf16Length(text) <= kMost) return true;
  say("最多只能写" + std::to_string(kMost) + "个字哦");
  return false;
}

}  // namespace

// Replaces the state but leaves the picks, the friends invited in this run and the invitation text
// as they are.
void MarryMgr::takeState(const cspkg::CSDearFriendGetDearFriendRsp& state) {
  marryStatus = state.marryStatus;
  marryUin = state.marryUin;
  marryStartTime = state.proposalTime;
  isMarryActive = state.proposalActive == 1;
  hidden = state.hidden == 1;
  invited = state.hasInvite == 1;
}

// The types follow from the two member pointers alone, so callers can pass the value in braces and
// the handler as a lambda.
template <class Request, class Answer>
void MarryMgr::send(Request Union::*request, typename Request::Value value, Answer Union::*answer,
                    std::function<void(const typename Answer::Value&)> take) {
  constexpr std::uint32_t kAny = ~0u;  // failures come as another member
  // An answer of 0 has to reach the handler too: a refused proposal comes back as 0, and its
  // message must still be deleted.
  act(scope_, &CSPkgBody::marry, request, std::move(value), answer,
      {.busy = &busy_, .take = std::move(take), .refused = whyRefused, .fine = kAny});
}

void MarryMgr::sendProposal(std::uint32_t uin, const std::string& text) {
  if (!fits(text)) return;
  send(&Union::proposalReq, {.context = text, .uin = uin}, &Union::proposalRsp,
       [](int) { MsgBox::ShowMsgBox("发送成功"); });
}

void MarryMgr::sendAgreeProposal(std::uint32_t uin, bool agree, const cspkg::CSMessageID& proposal) {
  // The message id is copied into the handler, as the caller's reference may be gone when the
  // answer comes.
  send(&Union::agreeReq, {.agree = agree, .messageId = proposal, .frdUin = uin}, &Union::agreeRsp,
       [this, proposal](int result) { onAgreed(result == 1, proposal); });
}

void MarryMgr::onAgreed(bool engaged, const cspkg::CSMessageID& proposal) {
  // A refusal skips this and leaves the status alone, but goes on to the deletion below.
  if (engaged) {
    say("您的伴侣将在一周内准备好婚礼\n快去挑选心仪的婚纱时装吧");
    marryStatus = cspkg::CS_MARRY_PROPOSAL;
  }
  // The window that shows the messages has to be there before one is taken out.
  InterfaceMgr::g_mdLoader->loadFor(scope_, UIDefines::UIID_MSG_GIFT, [this, proposal] {
    using Cmd = cspkg::CSMessageCmd;
    // The messages are fetched again whatever the deletion brought, so the list shows what the
    // server has.
    ask(scope_, &CSPkgBody::message, &Cmd::delMsgReq, proposal, &Cmd::delMsgRsp,
        [](const auto*) { g_msgGift->sendGetAllMsg(); });
  });
}

void MarryMgr::sendDivorce(std::uint32_t uin) {
  send(&Union::divorceReq, uin, &Union::divorceRsp, [this, uin](int) { onDivorced(uin); });
}

void MarryMgr::onDivorced(std::uint32_t uin) {
  // The client takes the item out of its own bag, one piece and only if there is one.
  if (InterfaceMgr::g_user->getBagItem(ITEM_DIVORCE_ID)) {
    InterfaceMgr::g_user->removeFromBag(ITEM_DIVORCE_ID, 1);
  }
  // Comes after the removal, so that listeners find the bag already changed.
  fire(EventDef::UI_UPDATE_BAG);
  marryStatus = cspkg::CS_MARRY_SINGLE;
  rt::the<CloseFriendsMgr>().resetCloseness(uin);
}

void MarryMgr::sendHideMate(bool hide) {
  send(&Union::hiddenReq, hide, &Union::hiddenRsp, [this](int) {
    hidden = !hidden;
    MsgBox::ShowMsgBox(hidden ? "成功隐藏伴侣信息展示" : "成功恢复伴侣信息展示");
    fire(EventDef::HIDE_MATE_INFO);
  });
}

void MarryMgr::addIntoApplyList(std::uint32_t uin) {
  // A friend picked twice, or one beyond the limit, is left out without a word.
  if (toInvite_.size() < cspkg::CS_MAX_INVITE_COUNT && std::ranges::find(toInvite_, uin) == toInvite_.end()) {
    toInvite_.push_back(uin);
  }
}

bool MarryMgr::hasInvited(std::uint32_t uin) const {
  return std::ranges::find(invitedFriends_, uin) != invitedFriends_.end();
}

void MarryMgr::sendGetInviteList() {
  send(&Union::inviteListReq, 0, &Union::inviteListRsp, [](const cspkg::CSInviteList&) {});
}

bool MarryMgr::isNeedStyle(std::uint32_t type, std::uint32_t subType) {
  // Type and subtype have to match as a pair: {2, 2} is needed, {2, 1} is not.
  static constexpr std::pair<std::uint32_t, std::uint32_t> kNeeded[] = {{1, 1}, {2, 2}, {3, 1},
                                                                        {5, 1}, {6, 1}, {7, 1}};
  return std::ranges::find(kNeeded, std::pair(type, subType)) != std::end(kNeeded);
}

void MarryMgr::sendInvite() {
  if (toInvite_.empty()) return say("当前没有选中任何好友哦");
  if (!fits(invitationContent)) return;
  // The handler keeps a copy of the picks that were sent, since the player may change the list
  // before the answer comes.
  send(&Union::inviteReq, {.context = invitationContent, .uin = toInvite_}, &Union::inviteRsp,
       [this, sent = toInvite_](int) {
         MsgBox::ShowMsgBox("发送成功");
         invitedFriends_.insert(invitedFriends_.end(), sent.begin(), sent.end());
         // Removes only those that were sent: with 7 and 8 on their way and 9 picked meanwhile, 9
         // stays for the next invitation.
         std::erase_if(toInvite_,
                       [&](std::uint32_t uin) { return std::ranges::find(sent, uin) != sent.end(); });
         invited = true;
         fire(EventDef::MARRY_INVITIVATION_OK);
       });
}

}  // namespace velora
