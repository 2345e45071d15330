/*
 * Fetches room lists in batches through one RoomLink and brings the player into a party. Typed
 * numbers and quick joins first ask for rooms on a way from beginJoin and close it with endJoin
 * before they go on; a chosen room ends in enter(), which hands it to the party manager. The
 * scopes keep things apart: listing_ ends when another list is chosen, while opening_ carries the
 * windows. Party servers are asked for until one answer has come, and then kept.
 */
#include "features/hall/RoomManager.h"

#include <algorithm>
#include <charconv>

#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/MemberRights.h"
#include "app/PartyRules.h"
#include "core/EventCenter.h"
#include "features/friends/IFriendList.h"
#include "features/hall/Cities.h"
#include "features/hall/RankMgr.h"
#include "features/hall/UIPartyPassword.h"
#include "features/party/IPartyManager.h"
#include "features/shop/IWardrobe.h"
#include "runtime/Runtime.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/Needs.h"
#include "shell/Obstacle.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/social.schema.h"

namespace velora {

using rmpkg::CSRoomPkgBody;
using rmpkg::RoomListUnion;

namespace {

const JoinsGame<RoomManager> joins(g_party);
const HudButton rooms("club_yinyuekaiguan/btn_paiduiliebiao", [] { rt::the<RoomManager>().openRooms(); });
const HudButton quick("club_yinyuekaiguan/btn_kuaishuchanjia",
                      [] { g_party->quickJoin(rtppkg::ROOM_ENTER_TYPE_QUICK_ACTIVE); });

constexpr const char* kFailed = "连接派对失败";
constexpr const char* kNotFound = "找不到派对";
constexpr const char* kNoneOpen = "现在没有能直接去的派对\n不是人满、上了锁，就是还差等级或时装";

/// Shows an older screen, unless it is there.
void open(Scope& scope, std::string_view id) {
  // Whether the screen is there is asked only after loading, as it may have been opened meanwhile.
  InterfaceMgr::g_mdLoader->loadFor(scope, id, [id] {
    if (!InterfaceMgr::g_ui->getUI(id)) InterfaceMgr::g_ui->showUI(id);
  });
}

// The list must not be empty, since a remainder by 0 is undefined. With 3 entries the index is 0,
// 1 or 2.
template <class List>
const auto& oneOf(const List& list) {
  return list[rt::Runtime::current().random()() % list.size()];
}

/// Every party server is told the session key, so a list alone can't name one.
bool isTrusted(const std::string& host) {
  const Servers& servers = Servers::current();
  return host == servers.party.host || Servers::belongs(host, servers.partyDomain);
}

}  // namespace

RoomManager::RoomManager() {
  // This event sets the outfit chosen for parties back to 0, so that what the player wears counts
  // again.
  listen(scope_, EventDef::UI_DRESSUP_UPDATE, [this] { outfit_ = 0; });
}

// --- lists ---

void RoomManager::show(Kind kind, PartyCity city) {
  // Ends the questions of the old list first, or their batch would be added to the new one.
  listing_.end();
  // Only OfCity keeps its city; Hottest and Newest therefore send the key 0.
  list_ = {.kind = kind, .city = kind == OfCity ? city : PartyCity()};
  more();
}

void RoomManager::clear() {
  listing_.end();
  // A fresh list is of the kind Found, for which more() does nothing, so no batch is asked for
  // until show().
  list_ = {};
  link_.release();
  fire(EventDef::GET_ROOM_LIST);
}

void RoomManager::more() {
  // A list without rooms never counts as whole, or the first batch would not be asked for. After a
  // failure it isn't whole either, so the same batch can be asked for again.
  const bool isWhole = list_.state == List::Here && !list_.rooms.empty() && list_.rooms.size() >= list_.total;
  if (list_.kind == Found || list_.state == List::Asked || isWhole) return;
  // Set before the event, so that a listener that calls more() at once does not ask twice.
  list_.state = List::Asked;
  fire(EventDef::GET_ROOM_LIST);
  // The rooms held so far give the start: 0 for a new list, 20 after a first batch of 20.
  const auto start = static_cast<std::uint32_t>(list_.rooms.size());
  const auto take = [this](const rmpkg::RoomList* batch) { this->take(batch); };
  const auto takeInner = [this](const auto* answer) { this->take(answer ? &answer->roomList : nullptr); };
  switch (list_.kind) {
    case OfFriends: {
      std::vector<std::uint32_t> friends;
      for (const auto& each : g_friendList->getBuddiesInfo()) friends.push_back(each->uinKX);
      // Friends beyond this limit are left out of the question.
      if (friends.size() > rmpkg::MAX_FRIEND_ROOMS_NUMBER) friends.resize(rmpkg::MAX_FRIEND_ROOMS_NUMBER);
      return link_.ask(listing_, &CSRoomPkgBody::roomList, &RoomListUnion::friendRoomListReq,
                       {.friendUin = friends, .StartSeqNo = start}, &RoomListUnion::friendRoomListRsp,
                       takeInner);
    }
    case Official:
      return link_.ask(listing_, &CSRoomPkgBody::roomList, &RoomListUnion::officialRoomListReq,
                       {.StartSeqNo = start}, &RoomListUnion::officialRoomListRsp, takeInner);
    // Hottest, Newest and OfCity go out as their own numbers, so these values of Kind must stay
    // equal to the order types of the server.
    default:
      return link_.ask(listing_, &CSRoomPkgBody::roomList, &RoomListUnion::roomListReq,
                       {.orderType = static_cast<std::uint32_t>(list_.kind),
                        .StartSeqNo = start,
                        .CityId = list_.city.key()},
                       &RoomListUnion::roomListRep, take);
  }
}

void RoomManager::take(const rmpkg::RoomList* batch) {
  list_.state = batch ? List::Here : List::Failed;
  // An empty batch ends the list: with 40 rooms here and 45 announced, the total becomes 40 and
  // more() stops asking. A failure leaves rooms and total as they were.
  if (batch) {
    list_.rooms.insert(list_.rooms.end(), batch->roomList.begin(), batch->roomList.end());
    // A list may have become shorter meanwhile.
    list_.total = batch->roomList.empty() ? list_.rooms.size() : batch->allRoomsTotal;
  }
  fire(EventDef::GET_ROOM_LIST);
  // Asked within listing_, because a yes must not load more of another list.
  if (!batch) GameUtil::showUIYesNo(listing_, std::string(kFailed) + "\n要再试一次吗？", [this] { more(); });
}

// --- joining ---

void RoomManager::join(const Room& room) {
  const bool isThere = g_partyManager->room().id == room.roomId;
  const bool isOwn = room.uinCreator == user().userid;
  // For the party the player is already in, every check is skipped. The creator of a room skips
  // the obstacles and the password, but not the costume.
  if (const Obstacle obstacle = isThere ? Obstacle::none() : obstacleTo(room)) return obstacle.tell();
  if (!isThere && !suits(room)) {
    const auto* theme = ResManager::row<cspkg::CSResThemeParty>(room.themePartyID);
    return GameUtil::showUIYesNo(
        opening_, "您还没有群魔乱舞时装，不能加入" + (theme ? theme->name : "") + "派对\n赶紧去换装吧",
        [] { HudButton::press("club_fangzhudiban/btn_qunmoluanwu"); });
  }
  if (!isThere && !isOwn && room.isSetPasswd != 0) {
    // The window opens only after loading, so the lambda keeps its own copy of the room; the list
    // may have changed by then.
    return InterfaceMgr::g_mdLoader->loadFor(opening_, UIDefines::UIID_PARTY_PASSWORD,
                                             [room] { UIPartyPassword::open(room); });
  }
  enter(room, "");
}

void RoomManager::enter(const Room& room, const std::string& password, int enterType) {
  // Another server has other parties under the same numbers.
  if (!isTrusted(room.hostName)) return GameUtil::showUIOK(kFailed);
  g_partyManager->enterParty({.room = room.roomId,
                              .password = password,
                              .server = {room.hostName, static_cast<std::uint16_t>(room.Port)},
                              .enterType = enterType});
}

// Tells the first reason it finds: places, then club level, then charm. A charm level equal to the
// required one is enough.
Obstacle RoomManager::obstacleTo(const Room& room) {
  if (room.uinCreator == user().userid) return Obstacle::none();
  // For members there is always room.
  const std::uint32_t places = memberLevel() > 0 ? rtppkg::MAX_MEMBER_COUNT : room.totalMemberCount;
  if (room.curMemberCount >= places) return {.text = "派对已经人满，请尝试其他派对哦"};
  if (const Obstacle level = needsLevel(static_cast<int>(room.requireClubLv))) return level;
  if (room.requireCharmLv <= user().partyData.charmLevel) return Obstacle::none();
  return {.text = "需要魅力等级" + std::to_string(room.requireCharmLv)};
}

bool RoomManager::suits(const Room& room) {
  return room.themePartyID == 0 || g_wardrobe->haveThemeDress(static_cast<int>(room.themePartyID));
}

void RoomManager::search(const std::string& number) {
  listing_.end();
  list_ = {};
  fire(EventDef::GET_ROOM_LIST);
  std::uint32_t id = 0;  // stays so for a number that is too large
  // Reads digits from the front and ignores what follows: "12ab" looks for 12, while "ab" or an
  // empty text leaves 0.
  std::from_chars(number.data(), number.data() + number.size(), id);
  id == 0 ? GameUtil::showUIOK(kNotFound) : find(id, true);
}

void RoomManager::find(std::uint32_t number, bool isShown) {
  if (const Obstacle obstacle = needsLevel(GDef::PARTY_JOIN_LEVEL)) return obstacle.tell();
  Scope* way = g_partyManager->beginJoin();
  if (!way) return;
  // The way is the scope of the question, so an answer counts only while the way lasts.
  link_.ask(*way, &CSRoomPkgBody::roomQuery, &rmpkg::RoomQueryUnion::roomQueryReq, {.roomId = number},
            &rmpkg::RoomQueryUnion::roomQueryRep, [this, isShown](const rmpkg::RoomQueryRep* found) {
              if (!found || found->result != 1) {
                return g_partyManager->endJoin(found ? kNotFound : kFailed);
              }
              // The search is over before join() starts, which has its own checks and may still
              // ask for a password.
              g_partyManager->endJoin("");
              // The player may have gone to another list while waiting, and that one must not be
              // overwritten.
              if (isShown && list_.kind == Found) {
                list_ = {.rooms = {found->mainRoomInfo}, .total = 1};
                fire(EventDef::GET_ROOM_LIST);
              }
              join(found->mainRoomInfo);
            });
}

void RoomManager::quickJoin(int enterType, std::optional<std::uint32_t> theme) {
  if (const Obstacle obstacle = needsLevel(GDef::PARTY_JOIN_LEVEL)) return obstacle.tell();
  Scope* way = g_partyManager->beginJoin();
  if (!way) return;
  // Only one batch of the newest rooms is looked through; no second one is asked for.
  link_.ask(*way, &CSRoomPkgBody::roomList, &RoomListUnion::roomListReq,
            {.orderType = rmpkg::ROOM_LIST_ORDER_BY_TIME}, &RoomListUnion::roomListRep,
            [this, enterType, theme](const rmpkg::RoomList* newest) {
              g_partyManager->endJoin(newest ? "" : kFailed);
              if (!newest) return;
              InterfaceMgr::g_ui->hideUI(UIDefines::UIID_QUICK_PARTY);
              std::vector<Room> open;
              // Takes rooms that can be entered without another question: no password, no
              // obstacle, no missing costume. Rooms with nobody in them and the one the player is
              // in are left out too.
              std::ranges::copy_if(newest->roomList, std::back_inserter(open), [theme](const Room& room) {
                return isTrusted(room.hostName) && (!theme || room.themePartyID == *theme) &&
                       room.curMemberCount > 0 && room.isSetPasswd == 0 &&
                       room.roomId != g_partyManager->room().id && !obstacleTo(room) && suits(room);
              });
              if (!open.empty()) return enter(oneOf(open), "", enterType);
              openRooms();
              GameUtil::showUIOK(newest->roomList.empty() ? "现在还没有派对" : kNoneOpen);
            });
}

// --- party servers ---

void RoomManager::connectAndGetTZoneList(Next next) {
  if (!servers_) {
    Scope* way = g_partyManager->beginJoin();
    if (!way) return;
    return link_.askServers(*way, [this, next](const rmpkg::ServerList* list) {
      g_partyManager->endJoin(list ? "" : kFailed);
      if (!list) return;
      // An answer sets servers_ even if no address is kept, so the call below goes straight to the
      // switch and can't ask in a loop. After a failure it stays unset, and the next call asks
      // again.
      servers_.emplace();
      for (const auto& each : list->addrList) {
        if (isTrusted(each.hostName)) {
          servers_->push_back({each.hostName, static_cast<std::uint16_t>(each.port)});
        }
      }
      connectAndGetTZoneList(next);
    });
  }
  switch (next) {
    case Hall:
      rt::the<RankMgr>().ask();
      return open(opening_, UIDefines::UIID_PARTY);
    case Create:
      return createParty();
    case Rooms:
      return openRooms();
  }
}

// The list can be known and yet be empty. Then the usual server is taken too, and oneOf() is not
// called with an empty list.
Servers::Address RoomManager::getRandomTZone() const {
  return servers_ && !servers_->empty() ? oneOf(*servers_) : Servers::current().party;
}

void RoomManager::selectCity(bool wholeProvinces) {
  // Set before the window opens, so that isShowAllCity() already tells the right thing when it is
  // read there.
  isShowAllCity_ = wholeProvinces;
  open(opening_, UIDefines::UIID_SELECT_CITY);
}

std::string RoomManager::nameOf(const PartyCity& city) const {
  return Cities::nameOf(city);
}

void RoomManager::openRooms() {
  open(opening_, UIDefines::UIID_PARTY_JOIN);
}

void RoomManager::createParty() {
  if (const Obstacle obstacle = needsLevel(PartyRules::kHostLevel)) return obstacle.tell();
  g_partyManager->tryCreateParty();
}

}  // namespace velora
