#include "features/rooms/StateRoomMgr.h"

#include <algorithm>
#include <sstream>

#include "app/EventDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/TimeUtil.h"
#include "club/GameFloor.h"
#include "club/GameMap.h"
#include "club/Pictures.h"
#include "core/EventCenter.h"
#include "features/friends/IFriendList.h"
#include "features/friends/IVisitedClub.h"
#include "features/party/room.schema.h"
#include "features/rooms/Refusals.h"
#include "features/rooms/RoomIcons.h"
#include "runtime/text/TextField.h"
#include "shell/Drops.h"
#include "shell/GameUtil.h"
#include "shell/legacy/ModuleLoader.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {

using cspkg::CSPkgBody;
using cspkg::CSRoomSystemUnion;

const JoinsGame<StateRoomMgr> joins(InterfaceMgr::g_stateRoomMgr, privateRooms);

constexpr std::int64_t kListTime = 7200, kDiceTime = 3600;     // seconds
constexpr std::int64_t kAgain = 10, kAgainAfterRefusal = 600;  // seconds until something is asked for again

GameUser& user() {
  return *InterfaceMgr::g_user;
}
GameMap& map() {
  return *InterfaceMgr::g_map;
}
std::int64_t now() {
  return TimeUtil::getServerSeconds();
}
std::string number(std::int64_t value) {
  return std::to_string(value);
}
/// People come and go: the club is neither furnished nor left for a party.
bool clubRuns() {
  return GameMap::isOwnClub() && map().gameRunning() &&
         InterfaceMgr::g_controller->state() == IController::NORMAL;
}

constexpr const char* kNotConnected = "没有连上服务器，请再试一次。";

}  // namespace

StateRoomMgr::StateRoomMgr() {
  listen(scope_, EventDef::CLIENT_SECOND_TIMER, [this] { onSecond(); });
  rt::the<VisitedClub>().entered.listen(scope_, [this](const auto& club) { endBuddyHome(club.room); });
  listen(scope_, EventDef::GENERATOR_GUEST_START, [this] { update(); });  // after furnishing, too
}

// --- the record ---

void StateRoomMgr::onGetInfo(const cspkg::CSRoomInfomation& info) {
  const auto before = std::exchange(info_, info).roomList.roomList;
  auto& rooms = info_.roomList.roomList;
  rooms.resize(std::min<std::size_t>(rooms.size(), PrivateRoom::kMost));
  if (!showsOwn()) return;
  if (!std::ranges::equal(before, rooms, {}, &cspkg::CSRoom::list, &cspkg::CSRoom::list))
    return createStateRoomDec();
  for (std::size_t room = 0; room < rooms.size(); ++room) {
    const cspkg::CSGuest &left = before[room].curGuest, &here = rooms[room].curGuest;
    if (left.id != here.id || left.enterTime != here.enterTime) scene_.sendAway(static_cast<int>(room));
  }
  update();
}

const cspkg::CSRoom* StateRoomMgr::getRoomInfo(int room) const {
  return room >= 0 && room < getStateRoomUnlockNum() ? &info_.roomList.roomList[room] : nullptr;
}

cspkg::CSRoom* StateRoomMgr::roomOf(std::uint32_t roomId) {
  return const_cast<cspkg::CSRoom*>(getRoomInfo(static_cast<int>(roomId) - 1));
}

void StateRoomMgr::askAnew(std::function<void()> then) {
  InterfaceMgr::g_client->askOwned(scope_, [then = std::move(then)](const cspkg::CSClubRsp*) { then(); });
}

template <class Answer>
void StateRoomMgr::release(bool& asked, const Answer* answer, End end) {
  const bool unsure = answer ? answer->result != cspkg::CS_ROOM_SYS_ERROR_OK : mayBeDone(end);
  if (unsure) return askAnew([&asked] { asked = false; });
  asked = false;
}

// --- on the map ---

bool StateRoomMgr::showsOwn() const {
  return own_ && InterfaceMgr::g_map && GameMap::isOwnClub();
}

void StateRoomMgr::clear() {
  scene_.clear();
  map().gameFloor().removeUnlockSRoomBtn();
  own_ = false;
}

void StateRoomMgr::createStateRoomDec() {
  clear();
  own_ = true;
  for (int room = 0; room < getStateRoomUnlockNum(); ++room)
    scene_.build(room, getRoomInfo(room)->list.items);
  if (!InterfaceMgr::g_controller->isBuilding()) map().gameFloor().addUnlockSRoomBtn();
  update();
}

void StateRoomMgr::endBuddyHome(const cspkg::CSRoomInfomation& info) {
  clear();
  const auto& rooms = info.roomList.roomList;
  for (int room = 0; room < PrivateRoom::kMost && room < static_cast<int>(rooms.size()); ++room) {
    scene_.build(room, rooms[room].list.items);
  }
}

void StateRoomMgr::enterParty(const rtppkg::CSTCPRoomDecoration& decoration) {
  clear();
  const TileSize hall = map().getCurSize();
  const int rooms = std::min(static_cast<int>(decoration.list.size()), PrivateRoom::kMost);
  for (int room = 0; room < rooms; ++room) {
    const RoomTile corner = PrivateRoom::corner(room, hall);
    for (const auto& item : decoration.list[room].items) {
      const auto* row = ResManager::findResDecoration(static_cast<std::int32_t>(item.id));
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
  for (const auto all = scene_.pieces(room); const auto& piece : all) call(*piece);
}

// --- one more room ---

void StateRoomMgr::sendUnlockSRoom() {
  const int next = getStateRoomUnlockNum();
  if (unlocking_ || next >= PrivateRoom::kMost) return;
  const std::uint32_t price = PrivateRoom::at(next).price;
  if (user().clubMoney < price) return GameUtil::showUIOK("解锁包房失败，需要钞票" + number(price));
  question_.end();
  GameUtil::showUIYesNo(question_, "解锁包房需要消耗钞票:\n" + number(price) + "\n是否解锁?", [this, next] {
    if (unlocking_ || next != getStateRoomUnlockNum()) return;
    unlocking_ = true;
    ask(
        scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::unlockRoomReq,
        {.roomId = static_cast<std::uint32_t>(next + 1)}, &CSRoomSystemUnion::unlockRoomRsp,
        [this, next](const cspkg::CSRoomSystemUnlockRsp* unlocked, End end) {
          onUnlocked(next, unlocked, end);
        },
        "GameFloor:onUnlockSRoom");
  });
}

void StateRoomMgr::onUnlocked(int room, const cspkg::CSRoomSystemUnlockRsp* unlocked, End end) {
  static constexpr Refusal kRefusals[] = {
      {cspkg::CS_ROOM_SYS_ERROR_NOT_ENOUGH_MONEY, "钞票不够，解锁失败"},
      {cspkg::CS_ROOM_SYS_ERROR_LOW_CLUB_LEVEL, "夜店等级不够，解锁失败"},
      {cspkg::CS_ROOM_SYS_ERROR_LOW_EXPANSION_LV, "扩建等级不够，解锁失败"},
      {cspkg::CS_ROOM_SYS_ERROR_HAS_BEEN_UNLOCKED, "这个包房已经被解锁了"},
      {cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID, "解锁ID错误，解锁失败"}};
  const auto over = [this, room] {
    unlocking_ = false;
    user().setCalComfort();
    GameUtil::showUIOK(getStateRoomUnlockNum() > room ? "解锁成功" : "解锁失败");
  };
  if (mayBeDone(end)) return askAnew(over);
  if (unlocked && unlocked->result != cspkg::CS_ROOM_SYS_ERROR_OK) {
    tell(unlocked->result, kRefusals, "解锁失败");
    return release(unlocking_, unlocked, end);
  }
  if (unlocked) {
    user().setMoney(std::int64_t{unlocked->curMoney});
    if (room == getStateRoomUnlockNum()) addDefaultRoom();
  }
  over();
}

void StateRoomMgr::addDefaultRoom() {
  const int room = getStateRoomUnlockNum();
  if (room == 0) {
    info_.skinList.skinIdList = {PrivateRoom::kFirstStyle};
    info_.lastRefreshTime = static_cast<std::uint32_t>(now());
  }
  cspkg::CSRoom& added = info_.roomList.roomList.emplace_back();
  added.id = static_cast<std::uint32_t>(room + 1);
  added.level = 1;
  added.curSkinId = PrivateRoom::kFirstStyle;
  if (const auto* style = ResManager::findResSRoomStyle(PrivateRoom::kFirstStyle)) {
    for (const auto& piece : style->decorations) {
      if (piece.id == 0) continue;
      added.list.items.push_back(
          {.id = piece.id, .xpos = piece.xPos, .ypos = piece.ypos, .direction = piece.direction});
    }
  }
  if (!showsOwn()) return;
  scene_.build(room, added.list.items);
  if (!InterfaceMgr::g_controller->isBuilding()) map().gameFloor().addUnlockSRoomBtn();
  fire(EventDef::GENERATOR_WORKER);
}

// --- saving the club ---

void StateRoomMgr::sendEditSRoom() {
  cspkg::CSRoomList list;
  for (const cspkg::CSRoom& room : info_.roomList.roomList) {
    cspkg::CSRoom& sent = list.roomList.emplace_back();
    sent.id = room.id;
    sent.curSkinId = room.curSkinId;
    for (const auto& item : room.list.items) {
      sent.list.items.push_back(
          {.id = item.id, .xpos = item.xpos, .ypos = item.ypos, .direction = item.direction});
    }
    std::ranges::stable_partition(sent.list.items, [](const auto& item) {
      const auto* row = ResManager::findResDecoration(static_cast<std::int32_t>(item.id));
      return !row || row->TypeID != Furniture::FRN_TYPE_FLOOR;
    });
  }
  ask(
      scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::decorateReq, {.list = std::move(list)},
      &CSRoomSystemUnion::decorateRsp,
      [this](const cspkg::CSRoomSystemDecorateRsp* saved) {
        if (!saved || saved->result != cspkg::CS_ROOM_SYS_ERROR_OK) return;
        user().setMoney(std::int64_t{saved->curMoney});
        user().setGold(saved->curZB);
        info_.skinList = saved->skinList;
      },
      "StateRoomMgr:sendEditSRoom");
}

// --- comfort ---

int StateRoomMgr::getComfortAdd() const {
  int comfort = 0;
  for (const std::uint32_t id : info_.skinList.skinIdList) {
    const auto* style = ResManager::findResSRoomStyle(static_cast<std::int32_t>(id));
    if (style) comfort += static_cast<int>(style->addComfort);
  }
  return comfort;
}

double StateRoomMgr::getComfortPerAdd() const {
  std::uint32_t added = 0;
  for (const cspkg::CSRoom& room : info_.roomList.roomList) {
    const auto* level = ResManager::findResSRoomProp(static_cast<std::int32_t>(room.level));
    if (level) added += level->addComfort;
  }
  return 1 + added / 10000.0;
}

// --- once a second ---

void StateRoomMgr::onSecond() {
  if (getStateRoomUnlockNum() == 0) return;
  if (!refresh_.out && now() >= std::max(refresh_.notBefore, info_.lastRefreshTime + kListTime))
    freshGuestTime();
  for (int room = 0; room < getStateRoomUnlockNum(); ++room) {
    cspkg::CSGuest& party = info_.roomList.roomList[room].curGuest;
    const auto* row = ResManager::findResSRoomGuest(static_cast<std::int32_t>(party.id));
    if (!row) continue;
    if (now() >= party.enterTime + std::int64_t{row->stayTime} * 60) sendGuestFinish(room);
    if (now() >= party.beginDiceTime + kDiceTime) party.IsBeginDice = 0;
  }
  update();
}

void StateRoomMgr::freshGuestTime() {
  refresh_.out = true;
  ask(
      scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::refreshGuestReq,
      {.type = cspkg::CS_RFRESH_TYPE_ON_TIME}, &CSRoomSystemUnion::refreshGuestRsp,
      [this](const cspkg::CSRoomSystemRefreshGuestRsp* fresh) {
        refresh_ = {.notBefore = now() + kAgain};
        if (!fresh || fresh->result == cspkg::CS_ROOM_SYS_ERROR_TIME_DOESNOT_ARRIVE) return;
        if (fresh->result != cspkg::CS_ROOM_SYS_ERROR_OK) {
          refresh_.notBefore = now() + kAgainAfterRefusal;
          return tell(fresh->result, kRefreshRefusals, kRefreshFailed);
        }
        user().setMoney(std::int64_t{fresh->curMoney});
        user().setGold(fresh->curZB);
        info_.guestList = fresh->guestList;
        info_.lastRefreshTime = static_cast<std::uint32_t>(now());
      },
      "StateRoomMgr:freshGuestTime");
}

void StateRoomMgr::sendGuestFinish(int room) {
  Query& query = finish_[room];
  if (query.out || now() < query.notBefore) return;
  query.out = true;
  const auto roomId = static_cast<std::uint32_t>(room + 1);
  ask(
      scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::updateCurGuestReq, {.roomId = roomId},
      &CSRoomSystemUnion::updateCurGuestRsp,
      [this, &query, room, roomId](const cspkg::CSRoomSystemUpdateCurGuestRsp* done) {
        query = {.notBefore = now() + kAgain};
        if (!done) return;
        if (done->result != cspkg::CS_ROOM_SYS_ERROR_OK) {
          query.notBefore = now() + kAgainAfterRefusal;
          if (done->result != cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID)
            GameUtil::showUIOK(kRefreshFailed + number(done->result));
          return;
        }
        if (done->roomId != roomId) return;
        query.notBefore = now() + done->leftStayTime;
        if (done->leftStayTime > 0) return;
        roomOf(roomId)->curGuest = {};
        if (showsOwn()) scene_.sendAway(room);
        GameUtil::showUIOK("包房客人接待完成");
      },
      "StateRoomMgr:sendGuestFinish");
}

// --- guests ---

void StateRoomMgr::createGuestFriend(bool privateList) {
  friends_[privateList] = true;
  update();
}

void StateRoomMgr::update() {
  if (!showsOwn() || !clubRuns()) return;
  for (int room = 0; room < getStateRoomUnlockNum(); ++room) {
    const cspkg::CSGuest& party = getRoomInfo(room)->curGuest;
    for (int slot = 0; slot < RoomScene::kGuests; ++slot) {
      if (scene_.guest(room, slot)) continue;
      if (const auto look = lookOf(party, slot)) scene_.seat(room, slot, *look);
    }
    const auto hang = [&](int slot, bool due, auto makeIcon) {
      const auto guest = due ? scene_.guest(room, slot) : nullptr;
      if (guest && !guest->getHeadIcon()) guest->addHeadIcon(makeIcon());
    };
    hang(0, !party.isClickRedHeart && !hearts_[room], [room] { return make<SRoomHeartIcon>(room); });
    hang(1, !party.IsBeginDice && !dice_[room] && now() >= party.beginDiceTime + kDiceTime,
         [room] { return make<DiceIcon>(room); });
  }
}

std::optional<int> StateRoomMgr::lookOf(const cspkg::CSGuest& party, int slot) const {
  enum Stars { Friends = 3, BestFriends, Famous };
  constexpr int kAnybody = 29;
  const auto* row = ResManager::findResSRoomGuest(static_cast<std::int32_t>(party.id));
  if (!row) return {};
  std::uint32_t outfit = party.avatarId[slot];
  if ((row->level == Friends || row->level == BestFriends) && party.uin[slot] != 0) {
    const auto known = friendList->getBuddyInfo(party.uin[slot]);
    if (!known && !(friends_[0] && friends_[1])) return {};
    if (known) outfit = known->avatarID;
  }
  if (row->level == Famous) {
    const auto* star = ResManager::findResSRoomStarGuest(static_cast<std::int32_t>(party.famousId[slot]));
    if (!star) return {};
    outfit = star->npcID;
  }
  const auto* worn = ResManager::findResAvatar(static_cast<std::int32_t>(outfit));
  return worn ? static_cast<int>(worn->actionId) : kAnybody;
}

std::string StateRoomMgr::pictureOf(int room, int slot) const {
  const cspkg::CSRoom* held = getRoomInfo(room);
  const auto look = held ? lookOf(held->curGuest, slot) : std::nullopt;
  if (!look) return "";
  if (const auto known = friendList->getBuddyInfo(held->curGuest.uin[slot])) return known->urlPortrait;
  const auto* figure = ResManager::findResNPCAction(*look);
  return figure ? velora::pictureOf(*figure) : "";
}

// --- the heart ---

void StateRoomMgr::sendClickRed(int room) {
  if (!getRoomInfo(room) || std::exchange(hearts_[room], true)) return;
  const auto guest = scene_.guest(room, 0);
  const rt::Point feet = guest ? guest->getWrapper()->toStage({}) : rt::Point();
  ask(
      scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::clickRedHeartReq,
      {.roomId = static_cast<std::uint32_t>(room + 1)}, &CSRoomSystemUnion::clickRedHeartRsp,
      [this, room, tile = toRoom(map().screenToTile(feet))](const cspkg::CSRoomSystemClickRedHeartRsp* heart,
                                                            End end) {
        release(hearts_[room], heart, end);
        if (heart) onHeart(*heart, tile);
      },
      "StateRoomMgr:sendClickRed");
}

void StateRoomMgr::onHeart(const cspkg::CSRoomSystemClickRedHeartRsp& heart, RoomTile tile) {
  static constexpr Refusal kRefusals[] = {
      {cspkg::CS_ROOM_SYS_ERROR_NO_GUEST, "点红心失败，没有客人在房间里"},
      {cspkg::CS_ROOM_SYS_ERROR_GUEST_IS_CLICKED, "点红心失败，已经点过红心了"}};
  if (heart.result != cspkg::CS_ROOM_SYS_ERROR_OK) return tell(heart.result, kRefusals, kRefreshFailed);
  if (cspkg::CSRoom* room = roomOf(heart.roomId)) {
    room->curGuest.isClickRedHeart = 1;
    takeLevel(*room, heart.curExp, heart.level);
  }
  // An answer that comes late tells of money that may have been counted since: the balance is what holds.
  const std::int64_t balance = heart.curMoney;
  if (!showsOwn() || !clubRuns()) return user().setMoney(balance);
  constexpr std::uint32_t kLarge = 10'000;
  Drop money = dropMoney(heart.addMoney, {-80, 0});
  money.picture = rt::Clip::create(heart.addMoney >= kLarge ? "pic_1wan" : "pic_1qian");
  user().holdMoney(heart.addMoney);
  user().setMoney(balance);
  rt::the<Drops>().add(tile, std::move(money));
  const Ref<rt::Clip> plate = rt::Clip::create("pic_baofangexp");
  auto* text = plate ? plate->child<rt::TextField>("label_pingjia") : nullptr;
  if (text) text->setText("包房经验+" + number(heart.addExp));
  rt::the<Drops>().add(
      tile, {.picture = plate, .collected = [] {}, .flight = UIManager::FLYTYPE_TIP, .fallsTo = {40, 0}});
}

void StateRoomMgr::takeLevel(cspkg::CSRoom& room, std::uint32_t exp, std::uint32_t level) {
  room.exp = exp;
  if (std::exchange(room.level, level) >= level) return;
  user().setCalComfort();
  const auto* row = ResManager::findResSRoomProp(static_cast<std::int32_t>(level));
  std::ostringstream percent;
  percent << (row ? row->addComfort / 100.0 : 0);
  GameUtil::showUIOK(number(room.id) + "号包房升级至" + number(level) + "级\n当前等级可提高奢华度" +
                     percent.str() + "%");
}

// --- dice ---

void StateRoomMgr::sendDiceBegin(int room) {
  const bool another = std::ranges::find(dice_, true) != dice_.end();  // there is one window for all
  if (!getRoomInfo(room) || another) return;
  dice_[room] = true;
  ask(
      scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::beginDiceReq,
      {.roomId = static_cast<std::uint32_t>(room + 1)}, &CSRoomSystemUnion::beginDiceRsp,
      [this, room](const cspkg::CSRoomSystemBeginDiceRsp* begun, End end) {
        release(dice_[room], begun, end);
        if (begun) onDiceBegun(*begun);
      },
      "StateRoomMgr:sendDiceBegin");
}

void StateRoomMgr::onDiceBegun(const cspkg::CSRoomSystemBeginDiceRsp& begun) {
  static constexpr Refusal kRefusals[] = {
      {cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID, "无法开始骰子比赛\n错误的房间id"},
      {cspkg::CS_ROOM_SYS_ERROR_IN_DICE, "当前正在进行骰子比赛"},
      {cspkg::CS_ROOM_SYS_ERROR_GUEST_ID_NOT_EXIST, "无法开始骰子比赛\n错误的客人id"},
      {cspkg::CS_ROOM_SYS_ERROR_NO_GUEST, "无法开始骰子比赛\n包房里没有客人"},
      {cspkg::CS_ROOM_SYS_ERROR_NOT_ENOUGH_MONEY, "钞票不够\n无法开始骰子比赛"}};
  if (begun.result != cspkg::CS_ROOM_SYS_ERROR_OK) return tell(begun.result, kRefusals, "无法开始骰子比赛");
  cspkg::CSRoom* room = roomOf(begun.roomId);
  if (!room) return;
  room->curGuest.beginDiceTime = static_cast<std::uint32_t>(now());
  room->curGuest.IsBeginDice = 1;
  InterfaceMgr::g_mdLoader->loadFor(scope_, UIDefines::UIID_DICE, [begun] {
    UIManager& ui = *InterfaceMgr::g_ui;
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
  ask(
      scope_, &CSPkgBody::roomSys, &CSRoomSystemUnion::diceResultReq,
      {.roomId = static_cast<std::uint32_t>(room + 1), .type = cspkg::CS_DICE_TYPE_RESET, .diceNum = again},
      &CSRoomSystemUnion::diceResultRsp,
      [this, room](const cspkg::CSRoomSystemDiceResultRsp* result, End end) {
        const bool decided = result && result->result == cspkg::CS_ROOM_SYS_ERROR_OK;
        if (decided) {
          if (cspkg::CSRoom* played = roomOf(result->roomId)) played->curGuest.IsBeginDice = 0;
          user().setMoney(std::int64_t{result->curMoney});
          return fire(EventDef::UI_UPDATE_SROOM_DICE, *result);
        }
        fire(EventDef::UI_UPDATE_SROOM_DICE, room);  // there will be no result
        if (result) return tell(result->result, kRefusals, "骰子比赛失败");
        GameUtil::showUIOK(kNotConnected);
        if (mayBeDone(end)) askAnew([] {});
      },
      "StateRoomMgr:sendDiceResultReq");
}

}  // namespace velora
