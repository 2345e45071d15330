#include "features/party/PartyFriends.h"
#include "features/party/codes.schema.h"

#include "app/EventDef.h"
#include "app/JoinsGame.h"
#include "core/EventCenter.h"
#include "features/friends/IFriendList.h"
#include "features/party/IPartyModule.h"
#include "features/party/IPartyTcp.h"
#include "runtime/text/Markup.h"
#include "shell/GameUtil.h"

namespace velora {

using rtppkg::CSPlayerRelationUnion;
using rtppkg::CSTcpPkgBody;

namespace {

const JoinsGame<PartyFriends> joins;

constexpr const char* kKnown = "已经是你好友了哦！";

const char* whyNot(std::uint32_t result) {
  switch (result) {
    case rtppkg::RELATION_ADD_FAILED_REASON_HAS_BEEN_FRIENDS:
      return kKnown;
    case rtppkg::RELATION_ADD_FAILED_REASON_INVITE_TWICE:
      return "不要重复添加哦，请等待朋友回复";
    case rtppkg::RELATION_ADD_FAILED_REASON_OFFLINE:
      return "对方不在线";
    case rtppkg::RELATION_ADD_FAILED_REASON_INVITED_TOO_MUCH:
      return "添加对方的人数太多了,请稍后";
    default:
      return nullptr;
  }
}

}  // namespace

PartyFriends::PartyFriends() {
  const auto told = [this](auto member, auto call) {
    PartyTcp::on(scope_, &CSTcpPkgBody::relation, member, std::move(call));
  };
  told(&CSPlayerRelationUnion::failToAddRsp, [](const auto& refusal) {
    if (const char* why = whyNot(refusal.result)) GameUtil::showUIOK(why);
  });
  told(&CSPlayerRelationUnion::succToAddRsp, [](const auto&) { GameUtil::showUIOK("请求发送成功！"); });
  told(&CSPlayerRelationUnion::forwardAddReq,
       [this](const auto& request) { onAddFrienReq(request.fromUin.low()); });
  told(&CSPlayerRelationUnion::addRsp, [this](const auto& answer) { onAnswered(answer); });
  rt::the<PartyVisit>().left.listen(scope_, [this] {
    asked_.clear();
    count();
  });
  listen(scope_, EventDef::GENERATOR_GUEST_START, [this] {
    if (std::exchange(hasNewFriends_, false)) fire(EventDef::UI_REFRESH_FRIENDS);
  });
}

void PartyFriends::sendAddFriend(std::uint32_t uin) {
  if (friendList->getBuddyInfo(uin)) return GameUtil::showUIOK(kKnown);
  PartyTcp::send(&CSTcpPkgBody::relation, &CSPlayerRelationUnion::addReqToInvitee,
                 {.toUin = wire::UInt64(uin)});
}

void PartyFriends::onAddFrienReq(std::uint32_t from) {
  const auto who = g_partyManager->findActor(from);
  if (!who) return;
  asked_.push_back({from, who->getActorName()});
  count();
  fire(EventDef::RECIEVE_ADD_FRIEND);
}

AddFriendMsg PartyFriends::getOneAddFrindMsg() {
  if (asked_.empty()) return {};
  const AddFriendMsg newest = asked_.back();
  asked_.pop_back();
  count();
  return newest;
}

void PartyFriends::count() const {
  rt::the<PartyCounts>().set("group_xiaoxi", waiting());
}

void PartyFriends::sendAcceptFriend(std::uint32_t uin, bool accepted) {
  hasNewFriends_ |= accepted;
  PartyTcp::send(&CSTcpPkgBody::relation, &CSPlayerRelationUnion::addReqToInivtor,
                 {.fromUin = wire::UInt64(uin),
                  .result = static_cast<std::uint32_t>(accepted ? rtppkg::RELATION_RESULT_ACCEPT
                                                                : rtppkg::RELATION_RESULT_REJECT)});
}

void PartyFriends::onAnswered(const rtppkg::CSPlayerRelationAddRsp& answer) {
  const std::uint32_t uin = answer.fromUin.low();
  const auto who = g_partyManager->findActor(uin);
  hasNewFriends_ |= answer.result == rtppkg::RELATION_RESULT_ACCEPT;
  if (!who) return;
  const std::string name =
      "<font color='#a16f11'>" +
      (who->getActorName().empty() ? std::to_string(uin) : rt::escapeMarkup(who->getActorName())) + "</font>";
  switch (answer.result) {
    case rtppkg::RELATION_RESULT_ACCEPT:
      return GameUtil::showUIOK(name + "和你成为好友");
    case rtppkg::RELATION_RESULT_REJECT:
      return GameUtil::showUIOK(name + "拒绝和你成为好友");
    case rtppkg::RELATION_RESULT_OVER_MAX_COUNT_MYSELF:
      return GameUtil::showUIOK("您的好友人数已经到上限，不能添加哦");
    default:
      return GameUtil::showUIOK("对方的好友人数已经到上限，不能添加哦");
  }
}

}  // namespace velora
