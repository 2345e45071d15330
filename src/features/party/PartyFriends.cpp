/*
 * Passes friend requests and answers between the party server and the player. Requests from others
 * wait in asked_ until getOneAddFrindMsg takes them from the back, and the player's decision goes
 * out through sendAcceptFriend. Whatever changes asked_ calls count() afterwards, so that the
 * number handed to PartyCounts stays true. Leaving the party drops the waiting requests, while
 * hasNewFriends_ outlives it and is used up at GENERATOR_GUEST_START.
 */
#include "features/party/PartyFriends.h"
#include "features/party/codes.schema.h"

#include "app/EventDef.h"
#include "app/JoinsGame.h"
#include "core/EventCenter.h"
#include "features/friends/IFriendList.h"
#include "features/party/IPartyManager.h"
#include "features/party/IPartyTcp.h"
#include "shell/FriendTexts.h"
#include "shell/GameUtil.h"

namespace velora {

using rtppkg::CSPlayerRelationUnion;
using rtppkg::CSTcpPkgBody;

namespace {

const JoinsGame<PartyFriends> joins;

}  // namespace

PartyFriends::PartyFriends() {
  const auto told = [this](auto member, auto call) {
    PartyTcp::on(scope_, &CSTcpPkgBody::relation, member, std::move(call));
  };
  told(&CSPlayerRelationUnion::failToAddRsp,
       [](const auto& refusal) { FriendTexts::showFailed(refusal.result); });
  told(&CSPlayerRelationUnion::succToAddRsp, [](const auto&) { FriendTexts::showPassedOn(); });
  told(&CSPlayerRelationUnion::forwardAddReq,
       [this](const auto& request) { onAddFrienReq(request.fromUin.low()); });
  told(&CSPlayerRelationUnion::addRsp, [this](const auto& answer) { onAnswered(answer); });
  // However the friendship came about, requests from that player are pointless now. They are all
  // erased, since onAddFrienReq lets the same uin in twice.
  rt::the<NewFriends>().made.listen(scope_, [this](std::uint32_t uin) {
    std::erase_if(asked_, [uin](const AddFriendMsg& each) { return each.uid == uin; });
    count();
  });
  rt::the<PartyVisit>().left.listen(scope_, [this] {
    asked_.clear();
    count();
  });
  listen(scope_, EventDef::GENERATOR_GUEST_START, [this] {
    // The exchange clears the flag, so several new friends cause one refresh, and a start without
    // new ones causes none.
    if (std::exchange(hasNewFriends_, false)) fire(EventDef::UI_REFRESH_FRIENDS);
  });
}

void PartyFriends::sendAddFriend(std::uint32_t uin) {
  if (g_friendList->getBuddyInfo(uin)) return GameUtil::showUIOK(FriendTexts::kKnown);
  PartyTcp::send(&CSTcpPkgBody::relation, &CSPlayerRelationUnion::addReqToInvitee,
                 {.toUin = wire::UInt64(uin)});
}

void PartyFriends::onAddFrienReq(std::uint32_t from) {
  const auto who = g_partyManager->findActor(from);
  if (!who) return;
  // The name is stored with the request, because the asker may have left by the time it is read.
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
  if (accepted) haveFriend(uin);
  PartyTcp::send(&CSTcpPkgBody::relation, &CSPlayerRelationUnion::addReqToInivtor,
                 {.fromUin = wire::UInt64(uin),
                  .result = static_cast<std::uint32_t>(accepted ? rtppkg::RELATION_RESULT_ACCEPT
                                                                : rtppkg::RELATION_RESULT_REJECT)});
}

void PartyFriends::haveFriend(std::uint32_t uin) {
  hasNewFriends_ = true;
  rt::the<NewFriends>().made.send(uin);
}

void PartyFriends::onAnswered(const rtppkg::CSPlayerRelationAddRsp& answer) {
  const std::uint32_t uin = answer.fromUin.low();
  // A missing figure costs only the message, which needs a name; an accepted friendship is
  // recorded all the same.
  const auto who = g_partyManager->findActor(uin);
  if (answer.result == rtppkg::RELATION_RESULT_ACCEPT) haveFriend(uin);
  if (who) FriendTexts::showAnswer(uin, who->getActorName(), answer.result);
}

}  // namespace velora
