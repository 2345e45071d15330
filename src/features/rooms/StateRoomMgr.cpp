/*
 * Keeps the server's record of the private rooms and brings the map into line with it. onGetInfo()
 * replaces the record, then either rebuilds the rooms or just sends away parties that have
 * changed. Own rooms, a friend's and a party host's are each shown after clear(), and own_ tells
 * which kind it was; showsOwn() is asked before an answer or a new record touches the map.
 * Unlocking and saving send requests, and their answers are written into the same record.
 */
#include "features/rooms/StateRoomMgr.h"

#include <algorithm>

#include "app/ClubReplies.h"
#include "app/EventDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/MemberRights.h"
#include "app/TimeUtil.h"
#include "app/club.schema.h"
#include "club/GameFloor.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/friends/IVisitedClub.h"
#include "features/party/room.schema.h"
#include "features/rooms/Refusals.h"
#include "features/rooms/RoomRules.h"
#include "features/rooms/codes.schema.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "shell/Needs.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

using cspkg::CSPkgBody;
using cspkg::CSRoomSystemUnion;

const JoinsGame<StateRoomMgr> joins(InterfaceMgr::g_stateRoomMgr, g_privateRooms);
const Hears told(&cspkg::CSClubRsp::room, &StateRoomMgr::onGetInfo);
const Hears entered(&StateRoomMgr::createStateRoomDec, Phase::Entered);

}  // namespace

StateRoomMgr::StateRoomMgr() {
  listen(scope_, EventDef::CLIENT_SECOND_TIMER, [this] { onSecond(); });
  rt::the<VisitedClub>().entered.listen(scope_, [this](const auto& club) { endBuddyHome(club.room); });
  listen(scope_, EventDef::GENERATOR_GUEST_START, [this] { update(); });  // after furnishing, too
  listen(scope_, EventDef::VIP_INFO_UPDATE, [this] {
    // A high membership opens a third place among the guests on offer.
    const std::size_t offered = info_.guestList.guestList.size();
    // With two on offer and a membership of level 3, offered() gives 3, so a new list is asked for
    // at once instead of when the two hours are over. A request that is already out will do.
    if (offered == 2 && RoomRules::offered(memberLevel()) > offered && !refresh_.out) freshGuestTime();
  });
}

// --- the record ---

void StateRoomMgr::onGetInfo(const cspkg::CSRoomInfomation& info) {
  // The old rooms are kept for the comparison below, while everything called from here on sees the
  // new record.
  const auto before = std::exchange(info_, info).roomList.roomList;
  auto& rooms = info_.roomList.roomList;
  // The scene and the requests have room for kMost; a longer list would run past their arrays.
  rooms.resize(std::min<std::size_t>(rooms.size(), PrivateRoom::kMost));
  fire(EventDef::UPDATE_SROOM_CALLACTOR);
  if (!showsOwn()) return;
  // Compares the furniture alone, so a new level or guest doesn't rebuild the rooms. Lists of
  // different length are unequal too, which is why before[room] is in range further down.
  if (!std::ranges::equal(before, rooms, {}, &cspkg::CSRoom::list, &cspkg::CSRoom::list))
    return createStateRoomDec();
  for (std::size_t room = 0; room < rooms.size(); ++room) {
    const cspkg::CSGuest &left = before[room].curGuest, &here = rooms[room].curGuest;
    // The same id with another enterTime is a new party of the same kind. Its places are emptied
    // here and filled by update().
    if (left.id != here.id || left.enterTime != here.enterTime) scene_.sendAway(static_cast<int>(room));
  }
  update();
}

// Also null for a negative number, which roomOf() relies on.
const cspkg::CSRoom* StateRoomMgr::getRoomInfo(int room) const {
  return room >= 0 && room < getStateRoomUnlockNum() ? &info_.roomList.roomList[room] : nullptr;
}

cspkg::CSRoom* StateRoomMgr::roomOf(std::uint32_t roomId) {
  // The server counts rooms from 1: roomId 1 is index 0, and roomId 0 becomes -1 and gives null.
  // The cast is allowed because info_ itself isn't const here.
  return const_cast<cspkg::CSRoom*>(getRoomInfo(static_cast<int>(roomId) - 1));
}

// --- on the map ---

bool StateRoomMgr::showsOwn() const {
  // own_ tells what was shown last, the map which club is there now. Neither is enough by itself.
  return own_ && InterfaceMgr::g_map && GameMap::isOwnClub();
}

void StateRoomMgr::clear() {
  question_.end();  // about rooms that are no longer shown
  scene_.clear();
  map().gameFloor().removeUnlockSRoomBtn();
  own_ = false;
}

void StateRoomMgr::createStateRoomDec() {
  clear();
  // Has to follow clear(), which resets it, and come before update(), which does nothing without
  // it.
  own_ = true;
  for (int room = 0; room < getStateRoomUnlockNum(); ++room)
    scene_.build(room, getRoomInfo(room)->list.items);
  if (!InterfaceMgr::g_controller->isBuilding()) map().gameFloor().addUnlockSRoomBtn();
  update();
}

// own_ stays false after clear(), so update() puts no guests, hearts or dice into a friend's
// rooms.
void StateRoomMgr::endBuddyHome(const cspkg::CSRoomInfomation& info) {
  clear();
  const auto& rooms = info.roomList.roomList;
  for (int room = 0; room < PrivateRoom::kMost && room < static_cast<int>(rooms.size()); ++room) {
    scene_.build(room, rooms[room].list.items);
  }
}

// Places the furniture on the map directly, not through scene_, so scene_.pieces() stays empty for
// a party's rooms.
void StateRoomMgr::enterParty(const rtppkg::CSTCPRoomDecoration& decoration) {
  clear();
  const TileSize hall = map().getCurSize();
  const int rooms = std::min(static_cast<int>(decoration.list.size()), PrivateRoom::kMost);
  for (int room = 0; room < rooms; ++room) {
    const RoomTile corner = PrivateRoom::corner(room, hall);
    for (const auto& item : decoration.list[room].items) {
      const auto* row = ResManager::row<cspkg::CSResDecoration>(static_cast<std::int32_t>(item.id));
      if (!row) continue;
      if (row->TypeID == Furniture::FRN_TYPE_FLOOR)
        map().changeStateRoomFloor(room, static_cast<int>(item.id));
      if (Furniture::isPartOfRoom(*row)) continue;
      const auto piece = make<Furniture>();
      piece->createNoPos(*row, static_cast<int>(item.direction));
      piece->setUID(item.uid);
      map().addFurnitureExisted(
          piece, {corner.x + static_cast<int>(item.xpos), corner.y + static_cast<int>(item.ypos)},
          static_cast<int>(item.direction));
    }
  }
  for (int x = hall.width; x < hall.width + GDef::SP_ROOM_LENGTH; ++x) {
    // Blocks the part of the strip that has no rooms. If a room were 10 long and the hall 30 high,
    // two rooms would leave y from 0 to 9 blocked; with three the loop wouldn't run.
    for (int y = 0; y < hall.height - GDef::SP_ROOM_LENGTH * rooms; ++y) {
      map().setBlock(toMap({x, y}), Node::BLOCK_ALL);
    }
  }
}

void StateRoomMgr::updatePos(int dx, int dy) {
  if (!showsOwn()) return;
  scene_.moveBy(dx, dy);
  update();
}

void StateRoomMgr::eachSRoomFrn(int room, const std::function<void(Furniture&)>& call) {
  // Runs over a copy of the list, so the call may add or remove pieces.
  for (const auto all = scene_.pieces(room); const auto& piece : all) call(*piece);
}

// --- one more room ---

Obstacle StateRoomMgr::mayUnlock() const {
  const int next = getStateRoomUnlockNum();
  // Comes first, so that the price is looked up just for a room that can still be had.
  if (next >= PrivateRoom::kMost) return {.text = "包房已经全部解锁"};
  return needsMoney(PrivateRoom::at(next).price);
}

void StateRoomMgr::sendUnlockSRoom() {
  static constexpr Refusal kRefusals[] = {
      {cspkg::CS_ROOM_SYS_ERROR_NOT_ENOUGH_MONEY, "钞票不够，解锁失败"},
      {cspkg::CS_ROOM_SYS_ERROR_LOW_CLUB_LEVEL, "夜店等级不够，解锁失败"},
      {cspkg::CS_ROOM_SYS_ERROR_LOW_EXPANSION_LV, "扩建等级不够，解锁失败"},
      {cspkg::CS_ROOM_SYS_ERROR_HAS_BEEN_UNLOCKED, "这个包房已经被解锁了"},
      {cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID, "解锁ID错误，解锁失败"}};
  if (const Obstacle obstacle = mayUnlock()) return obstacle.tell();
  const int next = getStateRoomUnlockNum();
  const std::string price = std::to_string(PrivateRoom::at(next).price);
  question_.end();
  // The number of the room is fixed now: what the player agrees to is this room at this price,
  // even if the record changes while the question is open.
  GameUtil::showUIYesNo(question_, "解锁包房需要消耗钞票:\n" + price + "\n是否解锁?", [this, next] {
    act(scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::unlockRoomReq,
        {.roomId = static_cast<std::uint32_t>(next + 1)}, &CSRoomSystemUnion::unlockRoomRsp,
        {.busy = &unlocking_,
         .take =
             [this, next](const cspkg::CSRoomSystemUnlockRsp& unlocked) {
               user().setMoney(std::int64_t{unlocked.curMoney});
               // A new record may have brought the room before this answer. With next = 1 and two
               // rooms in the record by now, nothing is added; otherwise it would be there twice.
               if (next == getStateRoomUnlockNum()) addDefaultRoom();
               InterfaceMgr::g_client->askOwned(scope_);  // who has sat down there already
             },
         .isDone = [this, next] { return getStateRoomUnlockNum() > next; },
         .refused = whyNot(kRefusals, "解锁失败"),
         .over =
             [](bool done) {
               // Done after a failure as well, and before the message.
               user().setCalComfort();
               if (done) MsgBox::ShowMsgBox("解锁成功");
             }});
  });
}

void StateRoomMgr::addDefaultRoom() {
  // Taken before the room is added: it is the index of the new one, and its id is one more.
  const int room = getStateRoomUnlockNum();
  if (room == 0) {
    info_.skinList.skinIdList = {PrivateRoom::kFirstStyle};
    // Starts the two hours until onSecond() asks for other guests.
    info_.lastRefreshTime = static_cast<std::uint32_t>(TimeUtil::getServerSeconds());
  }
  cspkg::CSRoom& added = info_.roomList.roomList.emplace_back();
  added.id = static_cast<std::uint32_t>(room + 1);
  added.level = 1;
  added.curSkinId = PrivateRoom::kFirstStyle;
  if (const auto* style = ResManager::row<cspkg::CSResRoomStyle>(PrivateRoom::kFirstStyle)) {
    for (const auto& piece : style->decorations) {
      // An entry with id 0 is an unused place in the style's list.
      if (piece.id == 0) continue;
      added.list.items.push_back(
          {.id = piece.id, .xpos = piece.xPos, .ypos = piece.ypos, .direction = piece.direction});
    }
  }
  // Away from home the record alone grows; createStateRoomDec() builds the room from it later.
  if (!showsOwn()) return;
  scene_.build(room, added.list.items);
  if (!InterfaceMgr::g_controller->isBuilding()) map().gameFloor().addUnlockSRoomBtn();
  fire(EventDef::GENERATOR_WORKER);
}

// --- saving the club ---

void StateRoomMgr::sendEditSRoom() {
  // Sends the number, style and furniture of each room. Levels, guests and the pieces' uid and
  // endUseTime are left out, so a save can't overwrite them with something stale.
  cspkg::CSRoomList list;
  for (const cspkg::CSRoom& room : info_.roomList.roomList) {
    cspkg::CSRoom& sent = list.roomList.emplace_back();
    sent.id = room.id;
    sent.curSkinId = room.curSkinId;
    for (const auto& item : room.list.items) {
      sent.list.items.push_back(
          {.id = item.id, .xpos = item.xpos, .ypos = item.ypos, .direction = item.direction});
    }
    // Moves the floors to the end and keeps the order otherwise: floor, table, sofa becomes table,
    // sofa, floor. Ids that the tables don't know count as furniture.
    std::ranges::stable_partition(sent.list.items, [](const auto& item) {
      const auto* row = ResManager::row<cspkg::CSResDecoration>(static_cast<std::int32_t>(item.id));
      return !row || row->TypeID != Furniture::FRN_TYPE_FLOOR;
    });
  }
  ask(scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::decorateReq, {.list = std::move(list)},
      &CSRoomSystemUnion::decorateRsp, [this](const cspkg::CSRoomSystemDecorateRsp* saved) {
        // Without an answer, or after a refusal, money and styles stay as they were.
        if (!saved || saved->result != cspkg::CS_ROOM_SYS_ERROR_OK) return;
        user().setMoney(std::int64_t{saved->curMoney});
        user().setGold(saved->curZB);
        info_.skinList = saved->skinList;
      });
}

// --- comfort ---

int StateRoomMgr::getComfortAdd() const {
  int comfort = 0;
  // Counts each style in the list once, however many rooms use it.
  for (const std::uint32_t id : info_.skinList.skinIdList) {
    const auto* style = ResManager::row<cspkg::CSResRoomStyle>(static_cast<std::int32_t>(id));
    if (style) comfort += static_cast<int>(style->addComfort);
  }
  return comfort;
}

double StateRoomMgr::getComfortPerAdd() const {
  std::uint32_t added = 0;
  for (const cspkg::CSRoom& room : info_.roomList.roomList) {
    const auto* level = ResManager::row<cspkg::CSResRoomAttr>(static_cast<std::int32_t>(room.level));
    if (level) added += level->addComfort;
  }
  // A factor, with the levels' shares in ten-thousandths: rooms with 500 and 250 give 1.075, and
  // no rooms give 1.
  return 1 + added / 10000.0;
}

}  // namespace velora
