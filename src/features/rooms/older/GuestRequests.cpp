// Choosing the guests of the private rooms, as the guest board asks for it.

#include <algorithm>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "core/EventCenter.h"
#include "features/rooms/Refusals.h"
#include "features/rooms/StateRoomMgr.h"
#include "features/rooms/codes.schema.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "shell/Needs.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

using cspkg::CSPkgBody;
using cspkg::CSRoomSystemUnion;

}  // namespace

// A null list leaves the stored one as it is. The event is fired in either case, so two nulls
// merely announce a change made elsewhere in info_.
void StateRoomMgr::takeLists(const cspkg::CSGuestList* offered, const cspkg::CSGuestInOrderList* kept) {
  if (offered) info_.guestList = *offered;
  if (kept) info_.orderList = *kept;
  fire(EventDef::UPDATE_SROOM_CALLACTOR);
}

// Asks for new guests on offer, paid with gold or with money. The requests here share board_ as
// their busy mark.
void StateRoomMgr::freshGuest(bool gold) {
  const auto type =
      static_cast<std::uint32_t>(gold ? cspkg::CS_RFRESH_TYPE_BY_GOLD : cspkg::CS_RFRESH_TYPE_BY_MONEY);
  act(scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::refreshGuestReq, {.type = type},
      &CSRoomSystemUnion::refreshGuestRsp,
      {.busy = &board_,
       .take =
           [this](const cspkg::CSRoomSystemRefreshGuestRsp& fresh) {
             // Balances are taken over from the answer and not reckoned here.
             user().setMoney(std::int64_t{fresh.curMoney});
             user().setGold(fresh.curZB);
             // Judged by the type in the answer. A refresh by gold leaves the free count alone,
             // and the check keeps it from falling below 0.
             if (fresh.type == cspkg::CS_RFRESH_TYPE_BY_MONEY && info_.freeCountLeft > 0)
               --info_.freeCountLeft;
             takeLists(&fresh.guestList, nullptr);
           },
       .isDone = changes(&cspkg::CSRoomInfomation::guestList),
       .refused = whyNot(kRefreshRefusals, kRefreshFailed)});
}

// Moves a guest from the offer to the waiting list; the answer brings both lists anew. The index
// counts from 0 and must not be negative; one past the end is ignored.
void StateRoomMgr::addGuestToList(int index) {
  // Used for the check made here and for the server's refusal, so the player reads the same words
  // either way.
  constexpr const char* kFull = "客人名单已满，请先接待";
  static constexpr Refusal kRefusals[] = {
      {cspkg::CS_ROOM_SYS_ERROR_GUEST_ID_NOT_EXIST, "加入列表失败，错误的客人ID"},
      {cspkg::CS_ROOM_SYS_ERROR_NO_POS_TO_ADD, kFull}};
  const auto& offered = info_.guestList.guestList;
  if (index >= static_cast<int>(offered.size())) return;
  // Saves a request bound to fail: with unlockCount 3 and three entries kept, the player is told
  // at once.
  if (info_.orderList.guestList.size() >= info_.orderList.unlockCount) return GameUtil::showUIOK(kFull);
  // The guest is named by id, so the request does not depend on the place in the list.
  act(scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::addGuestToListReq, {.guestId = offered[index].id},
      &CSRoomSystemUnion::addGuestToListRsp,
      {.busy = &board_,
       .take = [this](const auto& added) { takeLists(&added.guestList, &added.inOrderList); },
       .isDone = changes(&cspkg::CSRoomInfomation::orderList),
       .refused = whyNot(kRefusals, "加入列表失败")});
}

void StateRoomMgr::removeListGuest(int index) {
  const auto& kept = info_.orderList.guestList;
  // An entry with id 0 holds no guest, so there is nothing to remove.
  if (index >= static_cast<int>(kept.size()) || kept[index].id == 0) return;
  act(scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::delGuestFromListReq, {.guestId = kept[index].id},
      &CSRoomSystemUnion::delGuestFromListRsp,
      {.busy = &board_,
       .take = [this](const auto& removed) { takeLists(nullptr, &removed.inOrderList); },
       .isDone = changes(&cspkg::CSRoomInfomation::orderList)});
}

void StateRoomMgr::unlockList() {
  static constexpr Refusal kRefusals[] = {{cspkg::CS_ROOM_SYS_ERROR_NOT_ENOUGH_MONEY, "解锁失败，钞票不够"},
                                          {cspkg::CS_ROOM_SYS_ERROR_LOW_CLUB_LEVEL, "等级不够，解锁失败"}};
  act(scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::unlockGuestReq, {}, &CSRoomSystemUnion::unlockGuestRsp,
      {.busy = &board_,
       .take =
           [this](const cspkg::CSRoomSystemUnlockGuestListRsp& unlocked) {
             user().setMoney(std::int64_t{unlocked.curMoney});
             // The count goes up by one here, not from a number in the answer. It must happen
             // before takeLists(), whose event tells listeners to look again.
             ++info_.orderList.unlockCount;
             takeLists(nullptr, nullptr);
           },
       .isDone = changes(&cspkg::CSRoomInfomation::orderList),
       .refused = whyNot(kRefusals, kRefreshFailed),
       .over =
           [](bool done) {
             if (done) MsgBox::ShowMsgBox("解锁成功");
           }});
}

// First half of receiving a guest: keeps the chosen one in called_ and opens the window where the
// room is picked. serve() then works on called_.
void StateRoomMgr::call(bool kept, int index) {
  UIManager& ui = *InterfaceMgr::g_ui;
  const auto& guests = kept ? info_.orderList.guestList : info_.guestList.guestList;
  // While that window is open a second call is ignored, so called_ can't change beneath it.
  if (index >= static_cast<int>(guests.size()) || ui.getUI(UIDefines::UIID_SROOM_CHOOSE)) return;
  called_ = guests[index];
  ui.showUI(UIDefines::UIID_SROOM_CHOOSE);
  // Fired after showUI(), so that the window is there to learn which list the guest came from.
  fire(EventDef::UPDATE_SROOM_CHOOSE_FROM, kept);
}

// Needs a call() before it, since the guest is taken from called_. room counts from 0.
void StateRoomMgr::serve(bool kept, int room) {
  static constexpr Refusal kRefusals[] = {
      {cspkg::CS_ROOM_SYS_ERROR_GUEST_ID_NOT_EXIST, "接待失败，错误的客人ID"},
      {cspkg::CS_ROOM_SYS_ERROR_GUEST_IN_ROOM, "客人已经在房间，接待失败"},
      {cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID, "无效的房间，接待失败"},
      {cspkg::CS_ROOM_SYS_ERROR_INVALID_SERVE_TYPE, "无效的接待方式，接待失败"}};
  const auto type =
      static_cast<std::uint32_t>(kept ? cspkg::CS_SERVE_TYPE_IN_ORDER : cspkg::CS_SERVE_TYPE_DIRECTLY);
  // Friends are served if there are uins and none of them is 0: {7, 9} goes as friends, while {7,
  // 0} and an empty list go as a plain guest.
  const bool friends = !called_.uin.empty() && std::ranges::count(called_.uin, 0u) == 0;
  cspkg::CSRoomSystemServeGuestReq request{
      .type = type, .roomId = static_cast<std::uint32_t>(room + 1), .guestId = called_.id};
  if (friends) request.uin = called_.uin;
  // Both ways use the same request and answer types, so just the members of the union differ and
  // one handler does for both.
  act(scope_, &CSPkgBody::roomSys,
      friends ? &CSRoomSystemUnion::serveFriendReq : &CSRoomSystemUnion::serveGuestReq, request,
      friends ? &CSRoomSystemUnion::serveFriendRsp : &CSRoomSystemUnion::serveGuestRsp,
      {.busy = &board_,
       .take =
           [this](const cspkg::CSRoomSystemServeGuestRsp& served) {
             // roomOf() takes the server's number, counted from 1, while getRoomInfo() below takes
             // the index from 0. The lists are stored even if the room is not found.
             if (cspkg::CSRoom* room = roomOf(served.roomId)) room->curGuest = served.curGuest;
             takeLists(&served.guestList, &served.inOrderList);
             update();
           },
       .isDone =
           [this, room] {
             // A guest standing in the room is the sign that the request has taken effect.
             const cspkg::CSRoom* held = getRoomInfo(room);
             return held && held->curGuest.id != 0;
           },
       .refused = whyNot(kRefusals, "接待失败"),
       .over =
           [](bool done) {
             if (done) MsgBox::ShowMsgBox("接待成功");
           }});
}

// Ends a guest's stay early for gold, after asking the player. Nothing happens if the room is
// unknown or its guest has no row in the table.
void StateRoomMgr::speedUpService(int room) {
  static constexpr Refusal kRefusals[] = {
      {cspkg::CS_ROOM_SYS_ERROR_NO_GUEST, "加速失败，没有客人在房间里"},
      {cspkg::CS_ROOM_SYS_ERROR_NOT_ENOUGH_GOLD, "加速失败，金币不够", Obstacle::Gold}};
  const cspkg::CSRoom* held = getRoomInfo(room);
  const auto* row =
      held ? ResManager::row<cspkg::CSResRoomGuestAttr>(static_cast<std::int32_t>(held->curGuest.id))
           : nullptr;
  if (!row) return;
  // stayTime is in minutes, the other times in seconds. Widening before the multiplication keeps a
  // long stay from overflowing.
  const std::int64_t left =
      held->curGuest.enterTime + std::int64_t{row->stayTime} * 60 - TimeUtil::getServerSeconds();
  // One gold for each full minute left, and at least 1. Entered at 1000 with a stay of 30, the
  // guest leaves at 2800; at 2000 there are 800 seconds left, which cost 13. With 59 seconds left,
  // or none, the price is 1.
  const std::int64_t price = std::max<std::int64_t>(1, left / 60);
  if (const Obstacle obstacle = needsGold(price)) return obstacle.tell();
  // Drops a question still open from before, which would show an older price or another room.
  question_.end();
  GameUtil::showUIYesNo(question_, "花耗" + std::to_string(price) + "金币直接完成此次接待", [this, room] {
    act(scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::finishServeGuestReq,
        {.roomId = static_cast<std::uint32_t>(room + 1)}, &CSRoomSystemUnion::finishServeGuestRsp,
        {.busy = &board_,
         .take =
             [this, room](const cspkg::CSRoomSystemFinishServeGuestRsp& done) {
               user().setMoney(std::int64_t{done.curMoney});
               user().setGold(done.curZB);
               if (cspkg::CSRoom* served = roomOf(done.roomId)) {
                 // Emptying the guest sets the id to 0, which is what isDone looks for.
                 served->curGuest = {};
                 takeLevel(*served, done.curExp, done.level);
                 // The scene has this guest to send away just while the player's own rooms are on
                 // show.
                 if (showsOwn()) scene_.sendAway(room);
               }
               std::string earned = "加速成功";
               // Without money earned, neither the money nor the experience is mentioned.
               if (done.addMoney != 0) {
                 earned += "\n增加钞票" + std::to_string(done.addMoney) + "\n增加包房经验" +
                           std::to_string(done.addExp);
               }
               MsgBox::ShowMsgBox(earned);
             },
         .isDone =
             [this, room] {
               const cspkg::CSRoom* held = getRoomInfo(room);
               return held && held->curGuest.id == 0;
             },
         .refused = whyNot(kRefusals, kRefreshFailed)});
  });
}

}  // namespace velora
