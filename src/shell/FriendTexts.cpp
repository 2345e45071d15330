/*
 * Turns the result numbers of friend requests into messages for the player. Most go through
 * GameUtil::showUIOK(), so they are dropped while furniture is being moved; showPassedOn() uses
 * MsgBox instead.
 */
#include "shell/FriendTexts.h"

#include "features/party/codes.schema.h"
#include "runtime/text/Markup.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"

namespace velora {

std::string FriendTexts::nameOf(std::uint32_t uin, const std::string& name) {
  // Only the name is escaped, as it goes into marked-up text; an account number is just digits.
  return "<font color='#a16f11'>" + (name.empty() ? std::to_string(uin) : rt::escapeMarkup(name)) + "</font>";
}

void FriendTexts::showFailed(std::uint32_t reason) {
  switch (reason) {
    case rtppkg::RELATION_ADD_FAILED_REASON_HAS_BEEN_FRIENDS:
      return GameUtil::showUIOK(kKnown);
    case rtppkg::RELATION_ADD_FAILED_REASON_INVITE_TWICE:
      return GameUtil::showUIOK("不要重复添加哦，请等待朋友回复");
    case rtppkg::RELATION_ADD_FAILED_REASON_OFFLINE:
      return GameUtil::showUIOK("对方不在线");
    case rtppkg::RELATION_ADD_FAILED_REASON_INVITED_TOO_MUCH:
      return GameUtil::showUIOK("添加对方的人数太多了,请稍后");
    // A reason not listed here shows nothing, while showAnswer() has a text for whatever number
    // comes.
    default:
      return;
  }
}

void FriendTexts::showPassedOn() {
  MsgBox::ShowMsgBox("请求发送成功！");
}

void FriendTexts::showAnswer(std::uint32_t uin, const std::string& name, std::uint32_t result) {
  switch (result) {
    case rtppkg::RELATION_RESULT_ACCEPT:
      return GameUtil::showUIOK(nameOf(uin, name) + "和你成为好友");
    case rtppkg::RELATION_RESULT_REJECT:
      return GameUtil::showUIOK(nameOf(uin, name) + "拒绝和你成为好友");
    case rtppkg::RELATION_RESULT_OVER_MAX_COUNT_MYSELF:
      return GameUtil::showUIOK("您的好友人数已经到上限，不能添加哦");
    // Every result not named above is told as the other player's list being full.
    default:
      return GameUtil::showUIOK("对方的好友人数已经到上限，不能添加哦");
  }
}

}  // namespace velora
