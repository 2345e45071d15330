/*
 * Keeps the open invitations and gives each inviter one answer. A refusal is sent at once, while
 * an acceptance starts the way to the room and stays open until the player enters a room, gives up
 * or runs out of time. Whichever comes first removes the invitation from the open ones, and what
 * comes after it finds nothing to answer.
 */
#include "features/chat/PartyInvitations.h"

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "features/hall/IPartyHall.h"
#include "features/party/IPartyManager.h"
#include "runtime/Runtime.h"
#include "shell/FriendTexts.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"

namespace velora {

using Way = ChatSvrMgr::Way;

PartyInvitations::PartyInvitations() {
  listen(scope_, EventDef::UI_ENTER_PARTY, [this] {
    const std::uint32_t entered = g_partyManager->room().id;
    // Walks a copy, because answer erases from open_. With invitations to rooms 7 and 9 open,
    // entering 7 answers Entered to the first and Failed to the second.
    for (const auto& each : std::vector(open_))
      answer(each, each->room == entered ? Way::Entered : Way::Failed);
  });
}

void PartyInvitations::ask(const ShakeUsrInfo& inviter, std::uint32_t room) {
  const auto invitation = std::make_shared<Invitation>(inviter.uin, room);
  open_.push_back(invitation);
  GameUtil::showUIYesNo(
      invitation->scope, FriendTexts::nameOf(inviter.uin, inviter.name) + "邀请您进入派对",
      [this, invitation] { accept(invitation); }, [this, invitation] { answer(invitation, Way::Refused); });
}

bool PartyInvitations::follow(std::uint32_t room) {
  const bool isThere = g_partyManager->room().id == room;
  isThere ? MsgBox::ShowMsgBox("您已经在这个派对里了") : g_party->searchAndJoinParty(room);
  return !isThere;
}

void PartyInvitations::accept(const std::shared_ptr<Invitation>& invitation) {
  // Already there, so no entering would follow to answer it.
  if (!follow(invitation->room)) return answer(invitation, Way::Entered);
  const auto fail = [this, invitation] { answer(invitation, Way::Failed); };
  rt::Runtime::current().timers().after(invitation->scope, INVITE_DELAY, fail);
  rt::the<PartyVisit>().givenUp.listen(invitation->scope, fail);
}

void PartyInvitations::answer(const std::shared_ptr<Invitation>& invitation, Way way) {
  if (std::erase(open_, invitation) == 0) return;
  invitation->scope.end();
  rt::the<ChatSvrMgr>().forwardInvite(invitation->inviter, way, invitation->room);
}

}  // namespace velora
