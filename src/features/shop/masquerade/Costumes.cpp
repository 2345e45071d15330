/*
 * Keeps the outfit seen in a party room in step with the room's theme and the wardrobe. Entering a
 * room, a change of the wardrobe and putOn() all end in send(), which only asks; shown_ changes
 * when the room broadcasts the new outfit. asked_ marks a request made by hand, so that just those
 * are confirmed or reported as unanswered.
 */
#include "features/shop/masquerade/Costumes.h"

#include <algorithm>

#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "features/party/IPartyManager.h"
#include "features/party/IPartyTcp.h"
#include "features/party/actions.schema.h"
#include "features/party/events.schema.h"
#include "features/shop/dressUp.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {

const JoinsGame<Costumes> joins;

const dressUp& wardrobe() {
  return rt::the<dressUp>();
}

// An outfit without a row suits no theme, not even 0.
bool suits(std::uint32_t outfit, std::uint32_t theme) {
  const auto* row = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(outfit));
  return row && row->themePartyType == theme;
}

}  // namespace

Costumes::Costumes() {
  rt::the<PartyVisit>().entered.listen(scope_, [this](const rtppkg::CSRoomData& room) { onRoom(room); });
  rt::the<PartyVisit>().left.listen(scope_, [this] {
    // A shown_ of 0 turns off putOn() and the sending in onWardrobe(). Ending the wait keeps the
    // message about a missing answer from coming up after the room is left.
    shown_ = asked_ = 0;
    patience_.end();
  });
  listen(scope_, EventDef::UI_DRESSUP_UPDATE, [this] { onWardrobe(); });
  PartyTcp::on(scope_, &rtppkg::CSTcpPkgBody::broadcastEvent,
               &rtppkg::CSBroadcastEventUnion::playerChangeAvatarEvent,
               [this](const rtppkg::CSPlayerChangeAvatarEvent& event) {
                 if (event.uin != InterfaceMgr::g_user->userid) return;
                 shown_ = event.avatarIdAfterChange;
                 // An outfit sent on entering or after a change of the wardrobe arrives here too,
                 // without a message. If 4 is asked for and 9 comes, shown_ becomes 9 and the wait
                 // for 4 goes on.
                 if (shown_ != asked_) return;
                 asked_ = 0;
                 patience_.end();
                 MsgBox::ShowMsgBox("化身成功！该时装能在假面舞会中穿着");
               });
}

// --- in a room ---

void Costumes::onRoom(const rtppkg::CSRoomData& room) {
  theme_ = room.roomInfo.themePartyID;
  worn_ = wardrobe().avatarId();
  const auto& players = room.memberList.player;
  const auto own = std::ranges::find_if(
      players, [](const auto& player) { return player.uin.low() == InterfaceMgr::g_user->userid; });
  // A player who is not in the member list yet is taken to wear what is worn in the club.
  shown_ = own == players.end() ? worn_ : own->avatarId;
  // outfitFor() falls back to the club's outfit when no owned costume fits, and then there is
  // nothing to send. With theme 1, outfit 1 worn and a fitting 4 owned, 4 is sent.
  if (theme_ != 0 && !suits(shown_, theme_) && outfitFor() != worn_) send(outfitFor());
}

void Costumes::onWardrobe() {
  const bool isNew = std::exchange(worn_, wardrobe().avatarId()) != worn_;
  const bool isLost = !wardrobe().getAvatarInfo(shown_);
  // Losing the shown outfit calls for another in any room; a change in the club alone sends
  // nothing where there is a theme.
  if (shown_ != 0 && (isLost || (isNew && theme_ == 0))) send(outfitFor());
}

std::uint32_t Costumes::outfitFor() const {
  const auto& owned = wardrobe().character().list;
  // The first fitting one in the order of the list wins.
  const auto costume = std::ranges::find_if(
      owned, [this](const cspkg::CSAvatar& each) { return suits(each.avatarId, theme_); });
  return theme_ == 0 || costume == owned.end() ? wardrobe().avatarId() : costume->avatarId;
}

void Costumes::putOn(std::uint32_t outfit) {
  // One request at a time, and none outside a room. After kPatience asked_ is 0 again and the
  // player can retry.
  if (shown_ == 0 || asked_ != 0) return;
  asked_ = outfit;
  patience_ = rt::Runtime::current().timers().after(scope_, kPatience, [this] {
    asked_ = 0;
    MsgBox::ShowMsgBox("没有换上这套时装，请再试一次。");
  });
  send(outfit);
}

void Costumes::send(std::uint32_t outfit) {
  PartyTcp::send(&rtppkg::CSTcpPkgBody::player, &rtppkg::CSPlayerUnion::changeAvatarReq,
                 {.avatarId = outfit});
}

}  // namespace velora
