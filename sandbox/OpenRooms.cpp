/*
 * Keeps the party rooms in memory and turns what happens in them into changed state plus messages
 * to their members. open() builds a room from its info, its host and the furniture. enter() and
 * leave() keep two records in step, the room's member list and the map from account to room, which
 * the other methods rely on. Movement is stored as a path and a start time, and where a walker has
 * got to is worked out from the clock when somebody asks. Heat, charm and spending also change
 * players' lasting accounts, so the figure in the room and the account behind it are updated
 * together.
 */
#include "sandbox/OpenRooms.h"
#include "sandbox/Members.h"

#include <algorithm>

#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/PartyRules.h"
#include "club/FurnitureRow.h"
#include "club/Placement.h"
#include "features/party/actions.schema.h"
#include "features/party/chat.schema.h"
#include "features/party/drinks.schema.h"
#include "features/shop/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Charm.h"
#include "sandbox/Costumes.h"
#include "sandbox/People.h"
#include "sandbox/Treats.h"

namespace velora::sandbox {

using rtppkg::CSBroadcastEventUnion;
using rtppkg::CSPlayer;
using rtppkg::CSPlayerStatusUnion;
using rtppkg::CSTcpPkgBody;

namespace {

// Walking speed, by which walked() turns time into tiles. No timer moves anybody, so snapshots and
// arrivals all hang on this number.
constexpr std::int64_t kTilesASecond = 2;
// An addHotDegree of 1,000 therefore means a tenth more heat: (10,000 + 1,000) / 10,000.
constexpr std::uint32_t kWhole = 10'000;  // of the parts in which themes add

wire::UInt64 idOf(std::uint32_t uin) {
  return wire::UInt64(0, uin);
}

/// Whether one who stands at one of these tiles hides who stands at the other.
bool hides(RoomTile one, RoomTile other) {
  // On one diagonal x + y changes by 2 a tile, so 5 covers two tiles: (3,3) and (5,5) differ by 4
  // and hide each other, (3,3) and (6,6) differ by 6 and don't.
  constexpr int kTall = 5;  // rows of tiles that a figure is, with what it wears on its head
  return one.x - one.y == other.x - other.y && std::abs(one.x + one.y - other.x - other.y) <= kTall;
}

/// Where a newcomer stands: at the door, or as near as others leave room. A tile between them keeps their names
/// apart, and as long as there is room, nobody is hidden.
rtppkg::CSLocation placeAtDoor(const Room& room) {
  // Searches in growing distance from the door, in steps of 2 both ways, which leaves the free
  // tile between newcomers. The first tile that is free, reachable and not hidden wins. The first
  // that is only hidden is kept as second choice, and the entrance itself is the last resort, even
  // if somebody stands there.
  const int farthest = room.tiles->sizeX() + room.tiles->sizeY();
  std::optional<RoomTile> nearest;
  for (int distance = 0; distance < farthest; distance += 2) {
    for (int x = 0; x <= distance; x += 2) {
      for (const int y : {distance - x, x - distance}) {
        const RoomTile tile{kEntrance.x + x, kEntrance.y + y};
        const bool isHidden = std::ranges::any_of(
            room.members(), [&](const CSPlayer& each) { return hides(tile, Room::tileOf(each)); });
        // The order saves work: once a second choice is known, further hidden tiles are dropped at
        // once, and the path search in canBeReached() runs only for tiles that nobody has taken.
        if ((isHidden && nearest) || room.isTaken(tile) || !room.canBeReached(tile)) continue;
        if (!isHidden) return {static_cast<std::uint32_t>(tile.x), static_cast<std::uint32_t>(tile.y)};
        nearest = tile;
      }
    }
  }
  const RoomTile tile = nearest.value_or(kEntrance);
  return {static_cast<std::uint32_t>(tile.x), static_cast<std::uint32_t>(tile.y)};
}

// Switches a figure to another kind of status. References into the old status, such as to the path
// of a walk, are dead afterwards, so copy what is still needed first.
template <class Arm>
Arm& choose(CSPlayer& who, Arm CSPlayerStatusUnion::*arm) {
  who.status = {};  // an earlier arm would stay
  return wire::choose(who.status, arm);
}

/// Room for so many on a piece of furniture.
std::size_t placesOf(const FurnitureRow::Row* row) {
  // A piece without a row in the tables has no places, just like one that is no seat, so
  // hasPlace() refuses both.
  return row && row->TypeID == FurnitureRow::FRN_TYPE_SEAT ? FurnitureRow::seatsOf(*row) : 0;
}

/// Behind the mask: a name that nobody else in the room has.
std::string nicknameIn(const Room& room, std::uint32_t uin) {
  // Both lists must stay equally long, since kKinds is taken from this one and is the bound for
  // both.
  constexpr const char* kHow[] = {"神秘的", "迷路的", "爱笑的", "失眠的", "优雅的", "害羞的",
                                  "贪吃的", "闪亮的", "慵懒的", "勇敢的", "唱歌的", "发呆的",
                                  "调皮的", "温柔的", "会飞的", "午夜的"};
  constexpr const char* kWho[] = {"狐狸", "黑猫", "孔雀", "骑士",   "女巫",   "月亮", "海盗", "天鹅",
                                  "小丑", "公爵", "蝴蝶", "猫头鹰", "魔术师", "玫瑰", "船长", "幽灵"};
  constexpr std::uint32_t kKinds = std::size(kHow);
  // The start depends only on account and room, so the same player tends to get the same name
  // there. Account 10 in room 1 gives 371: 371 / 16 % 16 = 7 picks the first half, 371 % 16 = 3
  // the second. Each taken name moves on by one. The search ends as long as one of the 256 pairs
  // is free.
  for (std::uint32_t number = uin * 37 + room.id();; ++number) {
    const std::string name = std::string(kHow[number / kKinds % kKinds]) + kWho[number % kKinds];
    if (std::ranges::find(room.members(), name, &CSPlayer::name) == room.members().end()) return name;
  }
}

}  // namespace

// The pointer goes into the member list, so it holds only until somebody enters or leaves. Null
// for one who isn't there.
CSPlayer* Room::member(std::uint32_t uin) {
  const auto found =
      std::ranges::find_if(members(), [uin](const CSPlayer& each) { return each.uin.low() == uin; });
  return found == members().end() ? nullptr : &*found;
}

// Somebody on a walk counts at the last tile of the path from the moment of setting off, so two
// walkers aren't sent to one tile. A status not handled here, or a path without tiles, gives the
// location's default values.
RoomTile Room::tileOf(const CSPlayer& who) {
  const auto& status = who.status.value;
  rtppkg::CSLocation at;
  switch (who.status.type) {
    case rtppkg::CS_PLAYER_STATUS_MOVE:
      if (!status.moveStatus->movePath.items.empty()) at = status.moveStatus->movePath.items.back();
      break;
    case rtppkg::CS_PLAYER_STATUS_STAND:
      at = status.standStatus->curLocation;
      break;
    case rtppkg::CS_PLAYER_STATUS_SIT:
      at = status.sitStatus->curLocation;
      break;
    case rtppkg::CS_PLAYER_STATUS_DANCE:
      at = status.danceStatus->curLocation;
      break;
    default:
      break;
  }
  return {static_cast<int>(at.xpos), static_cast<int>(at.ypos)};
}

// Those who sit don't take a tile, as seats are counted by piece in hasPlace(). Accounts in `but`
// are passed over, for instance the one who wants to move.
bool Room::isTaken(RoomTile tile, std::initializer_list<std::uint32_t> but) const {
  return std::ranges::any_of(members(), [&](const CSPlayer& each) {
    return std::ranges::find(but, each.uin.low()) == but.end() &&
           each.status.type != rtppkg::CS_PLAYER_STATUS_SIT && tileOf(each) == tile;
  });
}

// Looks at furniture only. Whether people are in the way is the question of isTaken().
bool Room::canBeReached(RoomTile tile) const {
  const Node* node = tiles->getNode(tile);
  return node && node->value() == Node::BLOCK_NONE && !tiles->findPath(kEntrance, tile).empty();
}

// --- who is where ---

OpenRooms::Rooms& OpenRooms::rooms() {
  Rooms& rooms = world_->of<Rooms>();
  // The flag is set before openFirst() runs, because open() comes back here for the map. Set
  // afterwards, the first call would go round without end.
  if (!std::exchange(rooms.begun, true)) openFirst();
  return rooms;
}

// The numbers are copied, so a caller can open or close rooms while going through them.
std::vector<std::uint32_t> OpenRooms::all() {
  std::vector<std::uint32_t> ids;
  for (const auto& [id, room] : rooms().all) ids.push_back(id);
  return ids;
}

bool OpenRooms::isPlayed(const Room& room) {
  return std::ranges::any_of(room.members(),
                             [this](const CSPlayer& each) { return lines().has(each.uin.low()); });
}

// Copies a room on the first change if somebody else still holds it, and hands out the same object
// while nobody does. Ask for the room before taking pointers to its members, since those from an
// earlier look may belong to the old copy. The tile grid is shared between copies, which its const
// allows.
Room* OpenRooms::room(std::uint32_t id) {
  auto& all = rooms().all;
  const auto found = all.find(id);
  if (found == all.end()) return nullptr;
  // The step before this one keeps the room as it was.
  if (found->second.use_count() > 1) found->second = std::make_shared<Room>(*found->second);
  return found->second.get();
}

// Makes no copy, so the pointer may show the older state once room() has detached the room for a
// change.
const Room* OpenRooms::see(std::uint32_t id) {
  const auto& all = rooms().all;
  const auto found = all.find(id);
  return found == all.end() ? nullptr : found->second.get();
}

// Since 0 stands for nowhere, no room may have that number: roomOf() looks it up like another and
// has to find nothing.
std::uint32_t OpenRooms::whereIs(std::uint32_t uin) {
  const auto& where = rooms().where;
  const auto found = where.find(uin);
  return found == where.end() ? 0 : found->second;
}

// Goes through the rooms by number, so the lowest one counts if a player should own several
// private rooms.
std::uint32_t OpenRooms::partyOf(std::uint32_t uin) {
  for (const auto& [id, room] : rooms().all) {
    if (room->owner() == uin && room->info().roomType == rtppkg::ROOM_TYPE_PRIVATE) return id;
  }
  return 0;
}

Room& OpenRooms::open(const rtppkg::CSRoomInfo& info, Player& host,
                      const cspkg::CSClubDecorationList& furniture) {
  auto room = std::make_shared<Room>();
  room->second = world_->now();
  // The whole info is copied first and the host's fields are set over it, so what the caller put
  // into those fields doesn't matter.
  room->info() = info;
  room->info().creatorUin = idOf(host.uin);
  room->info().expansionId = host.expansion;
  room->info().ownerAvatarId = host.character.avatarId;
  room->info().masterHeadUrl = headOf(host);
  room->info().vipLevel = world_->the<Members>().levelOf(host);
  room->data.sceneId = host.scene;

  const auto size =
      std::ranges::find(world_->tables().expansion, host.expansion, &cspkg::CSResExpansion::ExpansionID);
  auto tiles = std::make_shared<TileGrid>();
  if (size != world_->tables().expansion.end()) {
    tiles->clearGrid({static_cast<int>(size->XPos), static_cast<int>(size->YPos)});
  }
  // Numbers begin at 1 and follow the order of the furniture. sit() finds a piece by this number,
  // which is valid in this room only.
  std::uint32_t uid = 0;
  for (const auto& piece : furniture.items) {
    // Most pieces of clubs have no number, and seats go by it.
    room->data.decorationList.items.push_back(
        {.uid = ++uid, .id = piece.id, .xpos = piece.xpos, .ypos = piece.ypos, .direction = piece.direction});
    const auto* row = world_->row<cspkg::CSResDecoration>(piece.id);
    // Such pieces still go to the games with a number, but block no tiles.
    if (!row || FurnitureRow::isPartOfRoom(*row)) continue;
    const RoomTile tile{static_cast<int>(piece.xpos), static_cast<int>(piece.ypos)};
    // The direction decides the size, as a piece that is turned covers other tiles.
    blockTiles(
        *tiles, *row, tile,
        FurnitureRow::sizeOf(*row, FurnitureRow::directionAt(*row, tile, static_cast<int>(piece.direction))));
  }
  room->tiles = std::move(tiles);
  // A room already under this number would be replaced without its members being told. Features
  // hear of the new one only after it is in the map, so they can look it up by its number.
  auto& opened = rooms().all[info.id] = std::move(room);
  for (const auto& each : world_->answers()) each->roomOpened(*opened);
  return *opened;
}

void OpenRooms::close(std::uint32_t id) {
  Room* closing = room(id);
  if (closing) {
    closing->info().maxMemberCount = 0;  // nobody else comes
    // Duels end while both the room and its members are still there to be told.
    world_->the<Duels>().endAll(*closing);
  }
  // Takes the first member each time instead of looping over the list, because leave() removes
  // entries from it. leave() finds the room through the map of accounts, so the loop ends only if
  // that map and the member list agree.
  while (closing && !closing->members().empty()) {
    leave(closing->members().front().uin.low(), rtppkg::LEAVE_TYPE_ROOM_DESTROY);
  }
  rooms().all.erase(id);
}

// --- coming and going ---

CSPlayer OpenRooms::figureOf(Player& player, std::uint32_t outfit) {
  const auto standing = world_->the<Charm>().standing(player);
  CSPlayer figure{.uin = idOf(player.uin),
                  .name = player.name.empty() ? std::to_string(player.uin) : player.name,
                  .headUrl = headOf(player),
                  .popularity = standing.popularity,
                  .charmLevel = standing.charmLevel,
                  .charm = standing.totalCharm,
                  .credit = player.credit,
                  .avatarId = player.ownsOutfit(outfit) ? outfit : player.character.avatarId,
                  .sex = player.character.sex == cspkg::CS_CHARACTER_SEX_FEMALE ? 1u : 0u,
                  .clublevel = player.level};
  figure.vipLevel = world_->the<Members>().levelOf(player);
  if (const Person* person = findPerson(player.uin)) figure.ishavePic = person->photos > 0;
  return figure;
}

// Counts steps since the walk began, rounded down: 1,700 ms make 1,700 * 2 / 1000 = 3. Without a
// start time the result is huge, so the walk counts as over. A clock that went back gives 0
// instead of a negative number. The result may exceed the length of the path.
std::size_t OpenRooms::walked(const Room& room, const CSPlayer& who) const {
  const auto since = room.walksSince.find(who.uin.low());
  const std::int64_t time = since == room.walksSince.end() ? 0 : since->second;
  return static_cast<std::size_t>(
      std::max<std::int64_t>((world_->nowInMilliseconds() - time) * kTilesASecond / 1000, 0));
}

// The path includes the tile where the walk began, hence the + 1: four tiles are three steps, done
// after 1,500 ms.
bool OpenRooms::hasArrived(const Room& room, const CSPlayer& who) const {
  return who.status.type != rtppkg::CS_PLAYER_STATUS_MOVE ||
         walked(room, who) + 1 >= who.status.value.moveStatus->movePath.items.size();
}

// Changes a copy only; in the room itself a walker keeps the full path. Games that come later thus
// get a shorter walk that starts now: of ten tiles, 1,700 ms after the start, the last seven are
// left.
rtppkg::CSRoomData OpenRooms::snapshot(const Room& room) {
  rtppkg::CSRoomData data = room.data;
  data.roomInfo.currentTime = world_->now();
  for (CSPlayer& who : data.memberList.player) {
    if (who.status.type != rtppkg::CS_PLAYER_STATUS_MOVE) continue;
    auto& walk = *who.status.value.moveStatus;
    auto& path = walk.movePath.items;
    if (hasArrived(room, who)) {
      // Copied, not referenced, since choose() clears the status that holds the path.
      const auto end = path.back();
      choose(who, &CSPlayerStatusUnion::standStatus).emplace().curLocation = end;
    } else {
      path.erase(path.begin(), path.begin() + static_cast<std::ptrdiff_t>(walked(room, who)));
      walk.curLocation = path.front();
      walk.startMoveTime = world_->now();
    }
  }
  return data;
}

void OpenRooms::enter(Room& room, CSPlayer who, const std::function<void()>& answer) {
  const std::uint32_t uin = who.uin.low();
  const bool isFirst = !isPlayed(room);
  if (isFirst) room.second = world_->now();  // those without players were not counted
  // Before the name and the place are chosen, so that both take account of whoever this adds to
  // the room.
  if (isFirst && lines().has(uin) && uin != room.owner()) world_->the<Company>().gather(room, true);
  if (room.info().themePartyID == PartyRules::kMasquerade) who.name = nicknameIn(room, uin);
  const rtppkg::CSLocation place = placeAtDoor(room);
  choose(who, &CSPlayerStatusUnion::standStatus).emplace().curLocation = place;
  // Sent before the newcomer joins the list, so only the others get it. The newcomer learns of
  // everybody, themselves included, from the room's data below.
  tellAll(room, [&] {
    rtppkg::CSTcpPkg package;
    wire::choose(wire::choose(package, &CSTcpPkgBody::broadcastEvent).emplace(),
                 &CSBroadcastEventUnion::enterEvent)
        .emplace()
        .player = who;
    return package;
  }());
  // Games put a newcomer into the corner until they hear of a place.
  tellAll(room, &CSBroadcastEventUnion::standEvent, {.uin = who.uin, .curLocation = place});
  // `who` is moved away here, which is why the account was kept in `uin`. List and map change
  // together, and before the answer, so that the snapshot contains the newcomer.
  room.members().push_back(std::move(who));
  rooms().where[uin] = room.id();
  if (answer) {
    answer();
  } else if (lines().has(uin)) {
    tell(uin, &CSTcpPkgBody::room, &rtppkg::CSRoomUnion::enterRoomRsp, {.roomData = snapshot(room)});
  }
  tellMostCharming(room, uin);
  // Goes by the entry in the list, not by the figure passed in, because showCharm() tells members
  // apart by address.
  showCharm(room, room.members().back());
  for (const auto& each : world_->answers()) each->roomEntered(room, *room.member(uin));  // others may follow
}

void OpenRooms::leave(std::uint32_t uin, std::uint32_t type) {
  Room* room = roomOf(uin);
  if (!room) return;
  // Worked out while the leaver still counts, to see below whether the others need to hear of a
  // new first.
  const auto before = mostCharming(*room);
  // The leaver is still in the list here and so gets the event as well.
  tellAll(*room, &CSBroadcastEventUnion::leaveEvent, {.uin = idOf(uin), .type = type});
  std::erase_if(room->members(), [uin](const CSPlayer& each) { return each.uin.low() == uin; });
  room->walksSince.erase(uin);
  rooms().where.erase(uin);
  const bool wasMost = before.ulUinMale.low() == uin || before.ulUinFemale.low() == uin;
  // When the room is being closed, everybody goes in turn, and news of each next in line would be
  // noise.
  if (wasMost && type != rtppkg::LEAVE_TYPE_ROOM_DESTROY) tellMostCharming(*room);
  for (const auto& each : world_->answers()) each->roomLeft(*room, uin);
}

// For coming in from nowhere. Someone who is still in another room gets the reasons from whyNot()
// alone.
std::uint32_t OpenRooms::obstacle(Player& player, const Room& to, const std::string& password) {
  return whereIs(player.uin) != 0 ? rtppkg::ERROR_ROOM_PLAYER_IS_INROOM : whyNot(player, to, password);
}

std::uint32_t OpenRooms::whyNot(Player& player, const Room& to, const std::string& password) {
  // Before all other checks: hosts get into their own party whatever its limits, costume or
  // password.
  if (to.owner() == player.uin) return 0;
  const bool isMember = world_->the<Members>().levelOf(player) > 0;  // for them there is always room
  // A place in the list of who is there stays free for the host.
  const std::size_t most = rtppkg::MAX_MEMBER_COUNT - (whereIs(to.owner()) == to.id() ? 0 : 1);
  if (to.members().size() >= (isMember ? most : std::min<std::size_t>(most, to.info().maxMemberCount))) {
    return rtppkg::ERROR_ROOM_ROOM_IS_FULL;
  }
  if (std::ranges::find(to.banned, player.uin) != to.banned.end()) {
    return rtppkg::ERROR_ROOM_PLAYER_IS_FORBIDDEN;
  }
  const rtppkg::CSRoomInfo& info = to.info();
  if (player.level < info.requireClubLv) return rtppkg::ERROR_ROOM_LOW_CLUB_LEVEL;
  if (world_->the<Charm>().standing(player).charmLevel < info.requireCharmLv) {
    return rtppkg::ERROR_ROOM_LOW_CHARM_LEVEL;
  }
  if (!world_->the<Costumes>().has(player, info.themePartyID)) {
    return rtppkg::ERROR_ROOM_NON_THEME_PARTY_AVATAR_DRESSED;
  }
  return info.password.empty() || info.password == password ? 0 : rtppkg::ERROR_ROOM_INCORRECT_PASSWORD;
}

// --- what everybody sees ---

void OpenRooms::tellAll(const Room& room, rtppkg::CSTcpPkg package) {
  std::vector<std::uint32_t> uins;
  for (const CSPlayer& each : room.members()) uins.push_back(each.uin.low());
  lines().tell(uins, std::move(package));
}

bool OpenRooms::walk(Room& room, CSPlayer& who, rtppkg::CSPath path) {
  const auto& tiles = path.items;
  // A way needs its start and at least one step, which lets snapshot() rely on a path that isn't
  // empty.
  if (tiles.size() < 2) return false;
  for (std::size_t i = 0; i < tiles.size(); ++i) {
    if (!room.tiles->inRoom({static_cast<int>(tiles[i].xpos), static_cast<int>(tiles[i].ypos)})) return false;
    // Exactly one step along one axis: (3,3) to (4,3) passes, while (4,4) and staying at (3,3)
    // make 2 and 0 and are refused. The casts to int matter, since differences of unsigned numbers
    // can't be negative.
    if (i > 0 && std::abs(static_cast<int>(tiles[i].xpos) - static_cast<int>(tiles[i - 1].xpos)) +
                         std::abs(static_cast<int>(tiles[i].ypos) - static_cast<int>(tiles[i - 1].ypos)) !=
                     1) {
      return false;
    }
  }
  // Set from the real number of tiles, whatever the request claimed.
  path.count = static_cast<std::uint32_t>(tiles.size());
  // `tiles` refers into `path`, so the first tile must be read before the path is moved.
  // Initializers run in the order written, which guarantees it.
  const rtppkg::CSStatusMove walk{
      .curLocation = tiles.front(), .movePath = std::move(path), .startMoveTime = world_->now()};
  // Milliseconds for the sums in walked(), while games get the coarser startMoveTime.
  room.walksSince[who.uin.low()] = world_->nowInMilliseconds();
  choose(who, &CSPlayerStatusUnion::moveStatus) = walk;
  tellAll(room, &CSBroadcastEventUnion::moveEvent,
          {.uin = who.uin,
           .curLocation = walk.curLocation,
           .movePath = walk.movePath,
           .startMoveTime = walk.startMoveTime});
  return true;
}

// Takes the tile as given; callers ask isTaken() and canBeReached() first if it matters. The start
// time goes with the walk that ends here.
void OpenRooms::stand(Room& room, CSPlayer& who, rtppkg::CSLocation tile) {
  room.walksSince.erase(who.uin.low());
  choose(who, &CSPlayerStatusUnion::standStatus).emplace().curLocation = tile;
  tellAll(room, &CSBroadcastEventUnion::standEvent, {.uin = who.uin, .curLocation = tile});
}

bool OpenRooms::hasPlace(const Room& room, const rtppkg::CSTcpClubDecorationItem& seat,
                         const CSPlayer& who) const {
  // The one who asks isn't counted, so changing places on the same piece works even when it is
  // full.
  const auto taken = std::ranges::count_if(room.members(), [&](const CSPlayer& each) {
    return each.status.type == rtppkg::CS_PLAYER_STATUS_SIT && each.uin.low() != who.uin.low() &&
           each.status.value.sitStatus->furnitureUid == seat.uid;
  });
  return static_cast<std::size_t>(taken) < placesOf(world_->row<cspkg::CSResDecoration>(seat.id));
}

bool OpenRooms::sit(Room& room, CSPlayer& who, rtppkg::CSStatusSit seat) {
  const auto& pieces = room.data.decorationList.items;
  const auto piece = std::ranges::find(pieces, seat.furnitureUid, &rtppkg::CSTcpClubDecorationItem::uid);
  if (piece == pieces.end() || !hasPlace(room, *piece, who)) return false;
  // The kind of piece comes from the room's own list, not from the request, so everybody sees the
  // seat that is really there.
  seat.furnitureId = piece->id;
  room.walksSince.erase(who.uin.low());
  choose(who, &CSPlayerStatusUnion::sitStatus) = seat;
  tellAll(room, &CSBroadcastEventUnion::sitEvent, {.uin = who.uin, .sitStatus = seat});
  return true;
}

void OpenRooms::say(Room& room, const CSPlayer& who, const std::string& line, std::uint32_t colour) {
  tellAll(room, &CSBroadcastEventUnion::publicChatEvent, {.uin = who.uin, .content = line, .color = colour});
}

rtppkg::CSEventCharmChangedRsp OpenRooms::mostCharming(const Room& room) {
  // The index is the figure's sex, 0 or 1. On equal charm the one earlier in the list stays first,
  // and a sex that nobody there has gives an empty number.
  const CSPlayer* most[2] = {};
  for (const CSPlayer& each : room.members()) {
    const CSPlayer*& first = most[each.sex == 0 ? 0 : 1];
    if (!first || each.charm > first->charm) first = &each;
  }
  return {.ulUinMale = most[0] ? most[0]->uin : wire::UInt64(),
          .ulUinFemale = most[1] ? most[1]->uin : wire::UInt64()};
}

void OpenRooms::tellMostCharming(const Room& room, std::optional<std::uint32_t> only) {
  const auto told = mostCharming(room);
  for (const CSPlayer& each : room.members()) {
    if (only && *only != each.uin.low()) continue;
    tell(each.uin.low(), &CSTcpPkgBody::responseEvent, &rtppkg::CSResponseEventUnion::charmChangedEvent,
         told);
  }
}

// `who` must be the entry in the room's list: the comparison below is by address, and a copy would
// find itself as a rival. Level, charm and credit are brought up to date from the account, but
// only a rise in level is announced.
void OpenRooms::showCharm(Room& room, CSPlayer& who) {
  const auto standing = world_->the<Charm>().standing(world_->player(who.uin.low()));
  const std::uint32_t before = std::exchange(who.charmLevel, standing.charmLevel);
  who.charm = standing.totalCharm;
  who.credit = standing.credit;
  if (who.charmLevel > before) {
    tellAll(room, &CSBroadcastEventUnion::charmEvent, {.uin = who.uin, .charmLV = who.charmLevel});
  }
  const bool isMost = std::ranges::none_of(room.members(), [&](const CSPlayer& each) {
    return &each != &who && each.sex == who.sex && each.charm >= who.charm;
  });
  if (isMost) tellMostCharming(room);
}

// Both factors round down, one after the other: 30 degrees at 150 percent make 45, and a theme
// that adds 1,000 makes 49 of them. A member factor of 0 means none. The products are 64 bits wide
// so that they don't overflow before the division.
void OpenRooms::heat(Room& room, std::uint32_t degree, std::uint32_t payer) {
  const std::uint32_t factor = world_->the<Members>().rightsOf(world_->player(payer)).doubleHotDegree;
  if (factor != 0) degree = static_cast<std::uint32_t>(std::uint64_t{degree} * factor / 100);
  if (const auto* theme = world_->row<cspkg::CSResThemeParty>(room.info().themePartyID)) {
    degree = static_cast<std::uint32_t>(std::uint64_t{degree} * (kWhole + theme->addHotDegree) / kWhole);
  }
  rtppkg::CSRoomInfo& info = room.info();
  info.totalHotDegree = clampedSum(info.totalHotDegree, degree);
  std::uint32_t& brought = room.brought[payer];
  brought = clampedSum(brought, degree);
  const auto* size = world_->row<cspkg::CSResExpansion>(info.expansionId);
  const std::uint32_t most = size ? size->MaxHotDegree : 0, now = clampedSum(info.hotDegree, degree);
  // Without a size the bar is never full: it climbs to 0xFFFF and stays there, and nothing is
  // paid.
  if (most == 0 || now < most) {
    info.hotDegree = std::min<std::uint32_t>(now, 0xFFFF);
    return;
  }
  // With a bar of 100 at 90, another 35 make 125: 25 stay for the next bar. They are taken from
  // the payer's share now and opened as a new account after the payout, so they aren't paid twice.
  // Heat for several bars at once still pays only once.
  info.hotDegree = now % most;
  brought -= std::min(brought, info.hotDegree);
  // After hotDegree is set, which the message carries, and before `brought` is replaced, from
  // which the shares come.
  payOut(room);
  room.brought = {{payer, info.hotDegree}};
}

// Pays those who are there now; heat() then drops the shares of those who have left. A tenth is
// rounded down, so 100 brings 10 and 9 brings nothing, but everybody gets the message.
void OpenRooms::payOut(Room& room) {
  constexpr std::uint32_t kPart = 10;
  for (CSPlayer& each : room.members()) {
    Player& player = world_->player(each.uin.low());
    const auto brought = room.brought.find(player.uin);
    const std::uint32_t credit = brought == room.brought.end() ? 0 : brought->second / kPart;
    // Account and figure get the same value, or the room would show old credit until the next
    // showCharm().
    player.credit = each.credit = clampedSum(player.credit, credit);
    tell(player.uin, &CSTcpPkgBody::responseEvent, &rtppkg::CSResponseEventUnion::hotDegreeIsFullEvent,
         {.partyData = world_->the<Charm>().standing(player),
          .addCredit = credit,
          .totalHotDegree = room.info().totalHotDegree,
          .curHotDegree = room.info().hotDegree});
  }
}

void OpenRooms::spent(Room& room, std::uint32_t payer, std::uint64_t money,
                      std::uint32_t Room::Takings::*on) {
  constexpr std::uint64_t kPart = 10;
  // Of 259 the host gets 25, and below 10 nothing, without a message. The limit is applied before
  // the cast, which would otherwise cut off high bits.
  const auto share = static_cast<std::uint32_t>(std::min<std::uint64_t>(money / kPart, GDef::MAX_UINT));
  // Only private rooms have a host who earns, and hosts get nothing back from their own spending.
  if (room.info().roomType != rtppkg::ROOM_TYPE_PRIVATE || payer == room.owner() || share == 0) return;
  Player& host = world_->player(room.owner());
  host.earn(share);
  // `on` picks the sum, treats or games, that this share is added to. It keeps count only; the
  // money itself went to the host's account above.
  room.takings.*on = clampedSum(room.takings.*on, share);
  tell(host.uin, &CSTcpPkgBody::player, &rtppkg::CSPlayerUnion::buyWineSellerRsp,
       {.addMoney = share, .totalMoney = host.money});
}

}  // namespace velora::sandbox
