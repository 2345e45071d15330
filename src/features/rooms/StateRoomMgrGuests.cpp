// The parties in the private rooms: who comes, how long they stay, their hearts and their dice.

#include <algorithm>
#include <sstream>

#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "club/GameMap.h"
#include "club/Pictures.h"
#include "features/friends/IFriendList.h"
#include "features/rooms/Refusals.h"
#include "features/rooms/RoomIcons.h"
#include "features/rooms/RoomRules.h"
#include "features/rooms/StateRoomMgr.h"
#include "features/rooms/codes.schema.h"
#include "runtime/text/TextField.h"
#include "shell/Drops.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "shell/legacy/ModuleLoader.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {

using cspkg::CSPkgBody;
using cspkg::CSRoomSystemUnion;

// The short pause follows each answer, even a missing one; the long one follows a refusal.
constexpr std::int64_t kAgain = 10, kAgainAfterRefusal = 600;  // seconds until something is asked for again

std::int64_t now() {
  return TimeUtil::getServerSeconds();
}

/// People come and go: the club is neither furnished nor left for a party.
bool clubRuns() {
  return GameMap::isOwnClub() && map().gameRunning() &&
         InterfaceMgr::g_controller->state() == IController::NORMAL;
}

}  // namespace

// --- once a second ---

void StateRoomMgr::onSecond() {
  // Without a room there is nobody to entertain, so no guests are asked for either.
  if (getStateRoomUnlockNum() == 0) return;
  // Both times must have passed. If the last refresh was at 10000, the next is due at 17200;
  // should no answer have come by 17205, the pause puts it off until 17215.
  if (!refresh_.out && now() >= std::max(refresh_.notBefore, info_.lastRefreshTime + RoomRules::kListTime))
    freshGuestTime();
  for (int room = 0; room < getStateRoomUnlockNum(); ++room) {
    cspkg::CSGuest& party = info_.roomList.roomList[room].curGuest;
    const auto* row = ResManager::row<cspkg::CSResRoomGuestAttr>(static_cast<std::int32_t>(party.id));
    // Without a row there is no length of stay to measure against.
    if (!row) continue;
    // stayTime is in minutes: 90 are over 5400 seconds after enterTime. This holds again each
    // second until the party is gone, and sendGuestFinish() sees to it that not every call becomes
    // a request.
    if (now() >= party.enterTime + std::int64_t{row->stayTime} * 60) sendGuestFinish(room);
    // Ends a game whose result never came; otherwise update() would hang up no more dice for this
    // party.
    if (now() >= party.beginDiceTime + RoomRules::kDiceTime) party.IsBeginDice = 0;
  }
  update();
}

void StateRoomMgr::freshGuestTime() {
  // Set before asking, since onSecond() and a change of membership both look at it.
  refresh_.out = true;
  ask(scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::refreshGuestReq,
      {.type = cspkg::CS_RFRESH_TYPE_ON_TIME}, &CSRoomSystemUnion::refreshGuestRsp,
      [this](const cspkg::CSRoomSystemRefreshGuestRsp* fresh) {
        // Replaces the whole query, which also sets out back to false.
        refresh_ = {.notBefore = now() + kAgain};
        // Being too early by the server's clock is no failure to tell the player about; it is
        // tried again after the short pause.
        if (!fresh || fresh->result == cspkg::CS_ROOM_SYS_ERROR_TIME_DOESNOT_ARRIVE) return;
        if (fresh->result != cspkg::CS_ROOM_SYS_ERROR_OK) {
          // The longer pause also keeps the message from popping up every ten seconds.
          refresh_.notBefore = now() + kAgainAfterRefusal;
          return whyNot(kRefreshRefusals, kRefreshFailed).of({.code = fresh->result}).tell();
        }
        user().setMoney(std::int64_t{fresh->curMoney});
        user().setGold(fresh->curZB);
        info_.lastRefreshTime = static_cast<std::uint32_t>(now());
        takeLists(&fresh->guestList, nullptr);
      });
}

void StateRoomMgr::sendGuestFinish(int room) {
  // Refers into an array of fixed size, so the reference still holds when the answer comes.
  Query& query = finish_[room];
  if (query.out || now() < query.notBefore) return;
  query.out = true;
  const auto roomId = static_cast<std::uint32_t>(room + 1);
  ask(scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::updateCurGuestReq, {.roomId = roomId},
      &CSRoomSystemUnion::updateCurGuestRsp,
      [this, &query, room, roomId](const cspkg::CSRoomSystemUpdateCurGuestRsp* done) {
        query = {.notBefore = now() + kAgain};
        if (!done) return;
        if (done->result != cspkg::CS_ROOM_SYS_ERROR_OK) {
          query.notBefore = now() + kAgainAfterRefusal;
          // A wrong room number is passed over in silence, but it waits for the long pause as
          // well.
          if (done->result != cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID)
            GameUtil::showUIOK(kRefreshFailed + std::to_string(done->result));
          return;
        }
        if (done->roomId != roomId) return;
        // The server's remaining time overrides the one reckoned here: with 120 left, the next
        // request goes out two minutes from now.
        query.notBefore = now() + done->leftStayTime;
        if (done->leftStayTime > 0) return;
        // The record is emptied wherever the player is, the map just when it shows the own rooms.
        roomOf(roomId)->curGuest = {};
        if (showsOwn()) scene_.sendAway(room);
        MsgBox::ShowMsgBox("包房客人接待完成");
      });
}

// --- guests ---

void StateRoomMgr::createGuestFriend(bool privateList) {
  // The flag serves as the index: 0 for false, 1 for true.
  friends_[privateList] = true;
  update();
}

void StateRoomMgr::update() {
  // May be called at any time and as often as one likes: it does nothing unless the own club is
  // running, and then it adds just what is missing.
  if (!showsOwn() || !clubRuns()) return;
  for (int room = 0; room < getStateRoomUnlockNum(); ++room) {
    const cspkg::CSGuest& party = getRoomInfo(room)->curGuest;
    for (int slot = 0; slot < RoomScene::kGuests; ++slot) {
      if (scene_.guest(room, slot)) continue;
      // Somebody without a look yet is left out and tried again at the next call.
      if (const auto look = lookOf(party, slot)) scene_.seat(room, slot, *look);
    }
    const auto hang = [&](int slot, bool due, auto makeIcon) {
      const auto guest = due ? scene_.guest(room, slot) : nullptr;
      // One icon to a head: while one hangs there, no other is added, so calling this every second
      // doesn't pile them up.
      if (guest && !guest->getHeadIcon()) guest->addHeadIcon(makeIcon());
    };
    // While the answer to a tap is awaited, the record still lacks the heart; without the check
    // for the request another one would appear.
    hang(0, !party.isClickRedHeart && !hearts_[room], [room] { return make<SRoomHeartIcon>(room); });
    // A request for dice in one room holds them back in all. After a game begun at 5000 the next
    // dice hang from 8600 on.
    hang(1, !party.IsBeginDice && !dice_ && now() >= party.beginDiceTime + RoomRules::kDiceTime,
         [room] { return make<DiceIcon>(room); });
  }
}

// The level of the party decides: 3 and 4 dress the guests like the player's friends, 5 like a
// star, and others wear the avatar that came with the party.
std::optional<int> StateRoomMgr::lookOf(const cspkg::CSGuest& party, int slot) const {
  enum Stars { Friends = 3, BestFriends, Famous };
  constexpr int kAnybody = 29;
  const auto* row = ResManager::row<cspkg::CSResRoomGuestAttr>(static_cast<std::int32_t>(party.id));
  if (!row) return {};
  std::uint32_t outfit = party.avatarId[slot];
  if ((row->level == Friends || row->level == BestFriends) && party.uin[slot] != 0) {
    const auto known = g_friendList->getBuddyInfo(party.uin[slot]);
    // A friend who isn't found may be in a list that is still to come, so the answer is none for
    // now. Once both lists are there, the party's own avatar is used.
    if (!known && !(friends_[0] && friends_[1])) return {};
    if (known) outfit = known->avatarID;
  }
  if (row->level == Famous) {
    const auto* star =
        ResManager::row<cspkg::CSResStarGuestAttr>(static_cast<std::int32_t>(party.famousId[slot]));
    if (!star) return {};
    outfit = star->npcID;
  }
  const auto* worn = ResManager::row<cspkg::CSResAvatar>(static_cast<std::int32_t>(outfit));
  // An outfit that the tables don't know still gives a guest, with the default look.
  return worn ? static_cast<int>(worn->actionId) : kAnybody;
}

std::string StateRoomMgr::pictureOf(int room, int slot) const {
  const cspkg::CSRoom* held = getRoomInfo(room);
  const auto look = held ? lookOf(held->curGuest, slot) : std::nullopt;
  if (!look) return "";
  // Someone on the friends' list is shown with their portrait, whatever the level of the party.
  if (const auto known = g_friendList->getBuddyInfo(held->curGuest.uin[slot])) return known->urlPortrait;
  const auto* figure = ResManager::row<cspkg::CSResNPCAction>(*look);
  // The name needs its namespace, because the method of the same name hides the free function.
  return figure ? velora::pictureOf(*figure) : "";
}

// --- the heart ---

void StateRoomMgr::sendClickRed(int room) {
  static constexpr Refusal kRefusals[] = {
      {cspkg::CS_ROOM_SYS_ERROR_NO_GUEST, "点红心失败，没有客人在房间里"},
      {cspkg::CS_ROOM_SYS_ERROR_GUEST_IS_CLICKED, "点红心失败，已经点过红心了"}};
  if (!getRoomInfo(room)) return;
  const auto guest = scene_.guest(room, 0);
  // Taken now, since the guest may have left by the time the answer comes. The drops then still
  // fall where the guest was when tapped.
  const rt::Point feet = guest ? guest->getWrapper()->toStage({}) : rt::Point();
  act(scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::clickRedHeartReq,
      {.roomId = static_cast<std::uint32_t>(room + 1)}, &CSRoomSystemUnion::clickRedHeartRsp,
      {.busy = &hearts_[room],
       .take = [this, tile = toRoom(map().screenToTile(feet))](const auto& heart) { onHeart(heart, tile); },
       .isDone =
           [this, room] {
             // Looked up anew each time: a pointer kept from before would dangle once onGetInfo()
             // has replaced the record.
             const cspkg::CSRoom* held = getRoomInfo(room);
             return held && held->curGuest.isClickRedHeart;
           },
       .refused = whyNot(kRefusals, kRefreshFailed)});
}

void StateRoomMgr::onHeart(const cspkg::CSRoomSystemClickRedHeartRsp& heart, RoomTile tile) {
  // The record comes first, as it holds even if nothing can be shown on the map.
  if (cspkg::CSRoom* room = roomOf(heart.roomId)) {
    room->curGuest.isClickRedHeart = 1;
    takeLevel(*room, heart.curExp, heart.level);
  }
  // An answer that comes late tells of money that may have been counted since: the balance is what holds.
  const std::int64_t balance = heart.curMoney;
  // Away from the running club there is no place for drops, so the new balance is simply set.
  if (!showsOwn() || !clubRuns()) return user().setMoney(balance);
  constexpr std::uint32_t kLarge = 10'000;
  Drop money = dropMoney(heart.addMoney, {-80, 0});
  // From 10000 on the larger picture is used: 9999 still shows pic_1qian.
  money.picture = rt::Clip::create(heart.addMoney >= kLarge ? "pic_1wan" : "pic_1qian");
  user().holdMoney(heart.addMoney);
  user().setMoney(balance);
  rt::the<Drops>().add(tile, std::move(money));
  const Ref<rt::Clip> plate = rt::Clip::create("pic_baofangexp");
  auto* text = plate ? plate->child<rt::TextField>("label_pingjia") : nullptr;
  if (text) text->setText("包房经验+" + std::to_string(heart.addExp));
  // Collecting the plate does nothing, as takeLevel() has already stored the experience. It falls
  // to the other side than the money, so that the two don't cover each other.
  rt::the<Drops>().add(
      tile, {.picture = plate, .collected = [] {}, .flight = UIManager::FLYTYPE_TIP, .fallsTo = {40, 0}});
}

void StateRoomMgr::takeLevel(cspkg::CSRoom& room, std::uint32_t exp, std::uint32_t level) {
  room.exp = exp;
  // The new level is stored in any case, but announced just when it is higher: from 2 to 3 goes
  // on, from 3 to 3 ends here.
  if (std::exchange(room.level, level) >= level) return;
  user().setCalComfort();
  const auto* row = ResManager::row<cspkg::CSResRoomAttr>(static_cast<std::int32_t>(level));
  std::ostringstream percent;
  // addComfort is in hundredths of a percent: 250 reads as 2.5. The stream leaves out the trailing
  // zeros that std::to_string would add.
  percent << (row ? row->addComfort / 100.0 : 0);
  GameUtil::showUIOK(std::to_string(room.id) + "号包房升级至" + std::to_string(level) +
                     "级\n当前等级可提高奢华度" + percent.str() + "%");
}

// --- dice ---

void StateRoomMgr::sendDiceBegin(int room) {
  static constexpr Refusal kRefusals[] = {
      {cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID, "无法开始骰子比赛\n错误的房间id"},
      {cspkg::CS_ROOM_SYS_ERROR_IN_DICE, "当前正在进行骰子比赛"},
      {cspkg::CS_ROOM_SYS_ERROR_GUEST_ID_NOT_EXIST, "无法开始骰子比赛\n错误的客人id"},
      {cspkg::CS_ROOM_SYS_ERROR_NO_GUEST, "无法开始骰子比赛\n包房里没有客人"},
      {cspkg::CS_ROOM_SYS_ERROR_NOT_ENOUGH_MONEY, "钞票不够\n无法开始骰子比赛"}};
  if (!getRoomInfo(room) || !InterfaceMgr::g_buddy->isAtHome()) return;  // or on the way to a friend
  act(scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::beginDiceReq,
      {.roomId = static_cast<std::uint32_t>(room + 1)}, &CSRoomSystemUnion::beginDiceRsp,
      {.busy = &dice_,
       .take = [this](const cspkg::CSRoomSystemBeginDiceRsp& begun) { onDiceBegun(begun); },
       .refused = whyNot(kRefusals, "无法开始骰子比赛")});
}

void StateRoomMgr::onDiceBegun(const cspkg::CSRoomSystemBeginDiceRsp& begun) {
  cspkg::CSRoom* room = roomOf(begun.roomId);
  if (!room) return;
  // Time and flag together keep update() from offering dice again: the flag while the game runs,
  // the time for the rest of the hour.
  room->curGuest.beginDiceTime = static_cast<std::uint32_t>(now());
  room->curGuest.IsBeginDice = 1;
  // The answer is copied into the callback, since loading may take longer than the reference is
  // valid.
  InterfaceMgr::g_mdLoader->loadFor(scope_, UIDefines::UIID_DICE, [begun] {
    UIManager& ui = *InterfaceMgr::g_ui;
    // The window has to be up before the event is fired, or it would miss how the game begins.
    if (!ui.getUI(UIDefines::UIID_DICE)) ui.showUI(UIDefines::UIID_DICE);
    fire(EventDef::UI_UPDATE_SROOM_DICE, begun);
  });
}

void StateRoomMgr::sendDiceResultReq(int room, const std::vector<std::uint32_t>& again) {
  static constexpr Refusal kRefusals[] = {
      {cspkg::CS_ROOM_SYS_ERROR_NO_GUEST, "骰子比赛失败\n包房里没有客人"},
      {cspkg::CS_ROOM_SYS_ERROR_GUEST_ID_NOT_EXIST, "骰子比赛失败\n错误的客人id"},
      {cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID, "骰子比赛失败\n错误的房间id"},
      {cspkg::CS_ROOM_SYS_ERROR_NOT_IN_DICE, "骰子比赛失败\n还没有开始骰子"}};
  act(scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::diceResultReq,
      {.roomId = static_cast<std::uint32_t>(room + 1), .type = cspkg::CS_DICE_TYPE_RESET, .diceNum = again},
      &CSRoomSystemUnion::diceResultRsp,
      {.take =
           [this](const cspkg::CSRoomSystemDiceResultRsp& result) {
             // Only the flag is cleared. beginDiceTime stays, so that a finished game doesn't
             // bring new dice before the hour is over.
             if (cspkg::CSRoom* played = roomOf(result.roomId)) played->curGuest.IsBeginDice = 0;
             user().setMoney(std::int64_t{result.curMoney});
             fire(EventDef::UI_UPDATE_SROOM_DICE, result);
           },
       .refused = whyNot(kRefusals, "骰子比赛失败"),
       .over =
           [room](bool done) {
             // The same event carries the bare index of the room instead of a result, so a
             // listener can tell the failure by the type.
             if (!done) fire(EventDef::UI_UPDATE_SROOM_DICE, room);  // there will be no result
           }});
}

}  // namespace velora
