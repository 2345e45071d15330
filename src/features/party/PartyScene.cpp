/*
 * Shows the people of a party room on the map and moves the player's own figure. build() sets up
 * furniture and figures from the room data, and from then on broadcast events change them. The own
 * figure works the other way round: go() and walk() move it first and tell the server afterwards,
 * and giveWay() and onSit() correct it when a place turns out to be taken. Before a figure changes
 * its place, setOff() must release its seat, dance place and tile. The plans for the own figure
 * are in next_ and seat_, which onSelfMoveOver() uses up on arrival.
 */
#include "features/party/PartyScene.h"
#include "features/party/codes.schema.h"

#include <algorithm>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "club/GameMap.h"
#include "core/Containers.h"
#include "features/party/IPartyTcp.h"
#include "features/party/PartyRest.h"
#include "features/party/actions.schema.h"
#include "features/party/events.schema.h"
#include "features/rooms/IPrivateRooms.h"
#include "runtime/Runtime.h"
#include "shell/legacy/CharmTitle.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"
#include "tables/social.schema.h"

namespace velora {

using rtppkg::CSBroadcastEventUnion;
using rtppkg::CSPlayer;
using rtppkg::CSPlayerUnion;
using rtppkg::CSTcpPkgBody;

namespace {

constexpr std::uint32_t kOwnName = 0x00FF24;

std::uint32_t ownUin() {
  return InterfaceMgr::g_user->userid;
}

RoomTile tileOf(const rtppkg::CSLocation& place) {
  return {static_cast<int>(place.xpos), static_cast<int>(place.ypos)};
}
rtppkg::CSLocation placeOf(RoomTile tile) {
  return {.xpos = static_cast<std::uint32_t>(tile.x), .ypos = static_cast<std::uint32_t>(tile.y)};
}
Path pathOf(const rtppkg::CSPath& path) {
  Path tiles;
  for (const auto& place : path.items) tiles.push_back(tileOf(place));
  return tiles;
}

std::vector<Ref<Furniture>> danceFloors() {
  std::vector<Ref<Furniture>> floors;
  for (const auto& piece : map().getFurnitureList()) {
    if (Furniture::isDanceFloor(piece->row())) floors.push_back(piece);
  }
  return floors;
}
/// Whether one of the floor's four places is there.
bool covers(const Furniture& floor, RoomTile tile) {
  // getPos() is the corner with the highest coordinates. A floor at (5, 7) covers x 4 to 5 and y 6
  // to 7, so (4, 6) belongs to it and (6, 7) does not.
  const RoomTile front = floor.getPos();
  return tile.x <= front.x && tile.x >= front.x - 1 && tile.y <= front.y && tile.y >= front.y - 1;
}

cspkg::CSClubDecorationList layoutOf(const rtppkg::CSTCPClubDecorationList& furniture) {
  cspkg::CSClubDecorationList list;
  for (const auto& item : furniture.items) {
    list.items.push_back(
        {.id = item.id, .xpos = item.xpos, .ypos = item.ypos, .direction = item.direction, .uid = item.uid});
  }
  return list;
}

}  // namespace

PartyScene::PartyScene() {
  // Has to be registered before the first figure sits down, since sit() reaches the state by its
  // number alone.
  ActorStateID::regist<ActorState_PartyRest>(ActorStateID::STATE_PARTY_REST);

  // What all see. Where the own figure goes was known here first.
  const auto seen = [this](auto event, auto call) {
    PartyTcp::on(scope_, &CSTcpPkgBody::broadcastEvent, event, std::move(call));
  };
  seen(&CSBroadcastEventUnion::enterEvent, [this](const auto& event) { onMember(event.player); });
  seen(&CSBroadcastEventUnion::leaveEvent, [this](const auto& event) {
    if (event.uin.low() == ownUin()) return;
    remove(event.uin.low());
    fire(EventDef::UI_UPDATE_PARTY_ACTOR_NUM);
  });
  seen(&CSBroadcastEventUnion::moveEvent, [this](const auto& event) {
    Figure* const who = event.uin.low() == ownUin() ? nullptr : figure(event.uin.low());
    // An empty path is ignored before setOff, so the figure keeps its seat or tile.
    if (!who || event.movePath.items.empty()) return;
    setOff(*who);
    walk(*who->actor, pathOf(event.movePath));
  });
  seen(&CSBroadcastEventUnion::standEvent, [this](const auto& event) {
    // The own figure already stands there; what matters is only whether somebody else has claimed
    // the same tile.
    if (event.uin.low() == ownUin()) return giveWay(tileOf(event.curLocation));
    Figure* const who = figure(event.uin.low());
    if (!who) return;
    setOff(*who);
    stand(*who, tileOf(event.curLocation));
  });
  seen(&CSBroadcastEventUnion::sitEvent,
       [this](const auto& event) { onSit(event.uin.low(), event.sitStatus); });
  seen(&CSBroadcastEventUnion::danceEvent, [this](const auto& event) {
    dance(event.fromUin.low(), event.fromDanceStatus.curLocation);
    dance(event.toUin.low(), event.toDanceStatus.curLocation);
  });
  seen(&CSBroadcastEventUnion::playerChangeAvatarEvent,
       [this](const auto& event) { changeOutfit(event.uin, event.avatarIdAfterChange); });
  PartyTcp::on(scope_, &CSTcpPkgBody::player, &CSPlayerUnion::danceStopRsp,
               [this](const auto& answer) { onDanceStop(answer.value == 1); });

  // The figure under the pointer glows.
  for (const auto change : {EventDef::ACTOR_ROLL_OVER, EventDef::ACTOR_ROLL_OUT}) {
    listen(scope_, change, [this, change](const Ref<Actor>& who) {
      // Without figures there is no party on the map, and the glow of other actors is left alone.
      if (!figures_.empty()) who->setHighLight(change == EventDef::ACTOR_ROLL_OVER);
    });
  }
}

// --- the room ---

void PartyScene::build(const rtppkg::CSRoomData& room) {
  clear();
  theme_ = room.roomInfo.themePartyID;
  map().setSpWidth(room.roomDecoration.list.empty() ? 0 : GDef::SP_ROOM_LENGTH);
  map().onDecoration(layoutOf(room.decorationList));
  g_privateRooms->enterParty(room.roomDecoration);
  players_ = room.memberList.player;
  // Figures come after the furniture, because sitting and dancing people are matched with pieces
  // that must already be on the map. The room's own time is passed along, so that walks under way
  // are measured by the server's clock.
  for (const CSPlayer& player : players_) place(player, room.roomInfo.currentTime);
}

void PartyScene::clear() {
  dancing_.end();
  next_.reset();
  seat_ = nullptr;
  players_.clear();
  // With no figures of a party the map is not cleared, so actors that did not come from here stay.
  if (std::exchange(figures_, {}).empty()) return;
  map().removeAllActor();
}

Ref<Actor> PartyScene::find(std::uint32_t uin) const {
  const auto found = figures_.find(uin);
  return found == figures_.end() ? nullptr : found->second.actor;
}

Ref<Actor> PartyScene::self() const {
  return find(ownUin());
}

// Null for somebody who has no figure. The pointer leads into figures_, so it must not be used
// after remove() or clear().
PartyScene::Figure* PartyScene::figure(std::uint32_t uin) {
  const auto found = figures_.find(uin);
  return found == figures_.end() ? nullptr : &found->second;
}

// --- who is there ---

int PartyScene::lookOf(std::uint32_t uin, std::uint32_t outfit) {
  constexpr int kOfficial = 95, kPlain = 20;
  if (uin == GDef::TECHER_MIREL) return kOfficial;
  // No outfit, an unknown one and one without an actionId all end in the plain look.
  const auto* row = outfit ? ResManager::row<cspkg::CSResAvatar>(static_cast<int>(outfit)) : nullptr;
  return row && row->actionId ? static_cast<int>(row->actionId) : kPlain;
}

void PartyScene::showName(const CSPlayer& player, int charmLevel) {
  const Ref<Actor> who = find(player.uin.low());
  if (!who) return;
  // Titles are shown only in a party without a theme.
  const auto* charm = theme_ == 0 ? charmTitle(static_cast<std::uint32_t>(charmLevel)) : nullptr;
  const ActorTitle title =
      charm ? ActorTitle{charm->nickName, charm->fontClr, charm->outlineClr} : ActorTitle{};
  who->setActorName(player.partyNickName.empty() ? player.name : player.partyNickName,
                    player.uin.low() == ownUin() ? kOwnName : 0, title);
}

void PartyScene::lookAt(const Actor& who) {
  constexpr double kBar = 102, kFeet = 336, kDown = 100;
  const auto talk = InterfaceMgr::g_ui->getUI(UIDefines::UIID_CHAT);
  // The chat counts as open only when it reaches more than 100 above the lower edge of the stage.
  const bool talks = talk && rt::Stage::kHeight - talk->getRes()->y() > kDown;
  // The middle of what is free between the left side and the right bar. On a stage 1000 wide that
  // is 500 with the chat closed, and (400 + 1000 - 102) / 2 = 649 beside a chat 400 wide.
  const double middle =
      ((talks ? talk->getRect().width : kBar) + rt::Runtime::current().stage().stageWidth() - kBar) / 2;
  // By the tile: a figure whose pictures are still coming has no place yet.
  const rt::Point feet = map().tileToStage(who.getPos());
  map().moveView(middle - feet.x, kFeet - feet.y);
}

PartyScene::Figure& PartyScene::add(const CSPlayer& player, RoomTile tile) {
  const std::uint32_t uin = player.uin.low();
  const auto actor = map().addActor(lookOf(uin, player.avatarId), tile, 0, uin).as<Actor>();
  actor->gotoState(ActorStateID::STATE_NONE);
  actor->regRollEvent({-13, -100, 26, 100}, false);
  // Entered before showName, which looks the figure up by its uin and would find nobody.
  Figure& added = figures_[uin] = {actor};
  showName(player, static_cast<int>(player.charmLevel));
  standOut(added);
  return added;
}

void PartyScene::standOut(const Figure& figure) {
  if (figure.actor->getUinKX() == ownUin()) figure.actor->switchWrapperTopmost();
}

void PartyScene::place(const CSPlayer& player, std::uint32_t now) {
  const auto& status = player.status.value;
  switch (player.status.type) {
    case rtppkg::CS_PLAYER_STATUS_MOVE: {
      Path way = pathOf(status.moveStatus->movePath);
      // A walk without a path becomes one tile, so that front() below is valid.
      if (way.empty()) way.push_back(tileOf(status.moveStatus->curLocation));
      constexpr std::int64_t kTilesASecond = 1000 / Actor::kTileTime;
      // Tiles walked since the start, never below 0 even if the start lies after now. At four
      // tiles a second, a walk begun 3 seconds ago has covered 12.
      const std::int64_t gone =
          std::max<std::int64_t>(std::int64_t{now} - status.moveStatus->startMoveTime, 0) * kTilesASecond;
      // At least the last tile remains: of a way of 10 tiles, 9 are dropped after those 12, and
      // the figure appears at its goal without walking.
      way.erase(way.begin(), way.begin() + std::min<std::int64_t>(gone, std::ssize(way) - 1));
      Figure& walker = add(player, way.front());
      if (way.size() > 1) walk(*walker.actor, way);
      break;
    }
    case rtppkg::CS_PLAYER_STATUS_STAND:
      return stand(add(player, tileOf(status.standStatus->curLocation)),
                   tileOf(status.standStatus->curLocation));
    case rtppkg::CS_PLAYER_STATUS_DANCE:
      findDanceTile(*add(player, tileOf(status.danceStatus->curLocation)).actor);
      break;
    case rtppkg::CS_PLAYER_STATUS_SIT:
      sit(add(player, tileOf(status.sitStatus->curLocation)), status.sitStatus->furnitureUid);
      break;
    default:
      // An unknown status still gets a figure, on the same tile as somebody who has just come in.
      add(player, {0, 0});
  }
}

void PartyScene::walk(Actor& who, const Path& way) {
  // The end of this walk claims no tile. That happens in stand(), when the server's standEvent
  // arrives.
  who.walkByPath(way, [](Actor& walker) { walker.setAction("stand", walker.getDir()); });
}

void PartyScene::onMember(const CSPlayer& player) {
  // Before build() there are no figures, and its member list is what fills the room. A second
  // entry for a uin is refused too, since add() would replace the figure and leave the first actor
  // on the map.
  if (figures_.empty() || find(player.uin.low())) return;
  players_.push_back(player);
  add(player, {0, 0});
  fire(EventDef::UI_UPDATE_PARTY_ACTOR_NUM);
}

void PartyScene::remove(std::uint32_t uin) {
  std::erase_if(players_, [uin](const CSPlayer& player) { return player.uin.low() == uin; });
  Figure* const who = figure(uin);
  if (!who) return;
  // Seat, dance place and tile are released while the figure is still listed, because setOff looks
  // through figures_.
  setOff(*who);
  map().removeActorReal(who->actor);
  figures_.erase(uin);
}

void PartyScene::changeOutfit(std::uint32_t uin, std::uint32_t outfit) {
  const Ref<Actor> who = find(uin);
  const auto* row = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(outfit));
  // An unknown outfit changes nothing, and neither does one that looks the same, so the running
  // action is not reset needlessly.
  if (!who || !row || who->getResID() == static_cast<int>(row->actionId)) return;
  who->changeView(static_cast<int>(row->actionId));
  who->resetAction();
}

// --- standing, sitting, dancing ---

void PartyScene::setOff(Figure& figure) {
  // Ending the rest state puts the figure back on the tile from which it sat down. Callers with a
  // new position must therefore set it after setOff.
  if (ActorState_PartyRest::seatOf(*figure.actor)) figure.actor->gotoState(ActorStateID::STATE_NONE);
  standOut(figure);
  leaveDanceTile(*figure.actor);
  // The own claim is cleared first, so the search finds only others. If two figures claim (3, 4),
  // the first to go leaves it blocked for the second, and the second frees it.
  const auto left = std::exchange(figure.stands, std::nullopt);
  const auto standsThere = [&](const auto& each) { return each.second.stands == left; };
  if (left && std::ranges::none_of(figures_, standsThere)) map().take(toMap(*left), Node::BLOCK_NONE);
}

void PartyScene::stand(Figure& figure, RoomTile tile) {
  figure.actor->setPos(tile, true);
  figure.actor->setAction("stand", figure.actor->getDir());
  findDanceTile(*figure.actor);
  // The claim and the block on the map belong together, as setOff undoes both. An older claim must
  // have been released before, or its tile would stay blocked.
  figure.stands = tile;
  map().take(toMap(tile), Node::BLOCK_PARTY_WALK);
}

bool PartyScene::sit(Figure& figure, std::uint32_t seat) {
  const auto& pieces = map().getFurnitureList();
  // A seat of 0 matches no piece, not even one whose own uid is 0.
  const auto piece =
      std::ranges::find_if(pieces, [seat](const auto& each) { return seat != 0 && each->getUID() == seat; });
  if (piece == pieces.end() || !(*piece)->serviceActor(figure.actor)) return false;
  // The state takes the seat as a Ref<Furniture>; with any other type in the std::any it would
  // find no seat and end at once.
  figure.actor->gotoState(ActorStateID::STATE_PARTY_REST, Ref<Furniture>(*piece));
  standOut(figure);
  return true;
}

void PartyScene::onSit(std::uint32_t uin, const rtppkg::CSStatusSit& status) {
  Figure* const who = uin == ownUin() ? nullptr : figure(uin);
  if (!who) return;
  setOff(*who);
  // The tile beside the seat is set before sitting, because the rest state remembers it as the
  // place for getting up.
  who->actor->setPos(tileOf(status.curLocation), true);
  who->actor->setAction("stand", who->actor->getDir());
  if (sit(*who, status.furnitureUid)) return;
  // The server gave the place to somebody else than the player, who sat down here too early.
  Figure* const own = figure(ownUin());
  const Ref<Furniture> seat = own ? ActorState_PartyRest::seatOf(*own->actor) : nullptr;
  // Only a conflict over this very seat is settled here. If the seat is missing or refuses for
  // another reason, the other figure stays standing beside it.
  if (!seat || seat->getUID() != status.furnitureUid) return;
  // Frees the seat, so that the second attempt can succeed; the own figure is left standing where
  // it was before.
  setOff(*own);
  sit(*who, status.furnitureUid);
}

bool PartyScene::findDanceTile(Actor& actor) {
  const RoomTile tile = actor.getPos();
  for (const auto& floor : danceFloors()) {
    const RoomTile front = floor->getPos();
    // The place is named relative to the front corner: on a floor at (5, 7), tile (4, 7) is passed
    // as (-1, 0). If a floor refuses, the search goes on with the others.
    if (!covers(*floor, tile) ||
        !floor->service().serviceActor(Ref<MapActor>(&actor), tile.x - front.x, tile.y - front.y)) {
      continue;
    }
    floor->service().doService(Ref<MapActor>(&actor));
    return true;
  }
  return false;
}

void PartyScene::leaveDanceTile(Actor& actor) {
  // Which floor holds the figure is not remembered, so each one is told.
  for (const auto& floor : danceFloors()) floor->service().endServiceActor(Ref<MapActor>(&actor));
}

std::vector<RoomTile> PartyScene::findTwoPersonDanceTile() const {
  auto floors = danceFloors();
  while (!floors.empty()) {
    // Drawn at random without repetition: a floor with fewer than two free places leaves this
    // local list, and the draw is repeated. The result is empty when no floor has room for a pair.
    const auto drawn = floors.begin() + Random::getIntRandom(0, static_cast<int>(floors.size()) - 1);
    if (const auto free = (*drawn)->service().getFreeEnterPoint(); free.size() >= 2)
      return {toRoom(free[0]), toRoom(free[1])};
    floors.erase(drawn);
  }
  return {};
}

void PartyScene::dance(std::uint32_t uin, const rtppkg::CSLocation& place) {
  Figure* const who = figure(uin);
  if (!who) return;
  setOff(*who);
  who->actor->setPos(tileOf(place), true);
  who->actor->setAction("stand", who->actor->getDir());
  findDanceTile(*who->actor);
  if (uin != ownUin()) return;
  lookAt(*who->actor);
  // Forgets where the figure was heading, so that no earlier plan leads it off the floor, and
  // starts the time of the dance.
  next_.reset();
  seat_ = nullptr;
  onDanceStop(true);
}

// --- the own figure ---

void PartyScene::go(rt::Point stage) {
  Figure* const own = figure(ownUin());
  if (!own || isDancing()) return;
  Actor& actor = *own->actor;
  RoomTile target = toRoom(map().screenToTile(stage));
  // Each accepted tap replaces the earlier plan, including a seat that was chosen but not reached.
  seat_ = nullptr;
  const Ref<Furniture> hit = map().getHitFurniture(stage);
  if (hit && hit->getTypeID() == Furniture::FRN_TYPE_SEAT && hit->service().getFreeServiceNum() > 0 &&
      hit != ActorState_PartyRest::seatOf(actor)) {
    for (const MapTile side : hit->service().getServiceEnterPoint()) {
      // A side must be free, unless the figure is already on it and needs no way there. If no side
      // will do, the tapped tile itself remains the target and no seat is planned.
      if (map().getBlockValue(side) != Node::BLOCK_NONE && toRoom(side) != actor.getPos()) continue;
      target = toRoom(side);
      seat_ = hit;
      break;
    }
  }
  if (target.x < 0 || target.y < 0 || target.x >= map().sizeX() + map().getSpWidth() ||
      target.y >= map().sizeY()) {
    return;
  }
  if (actor.isWalking()) {
    // With next_ set, the present path does not end at the final goal, so its last tile proves
    // nothing. A target that cannot be reached leaves the walk as it is.
    const bool isOnTheWay = actor.getWalkPath().back() == target && !next_;
    if (isOnTheWay || map().findPath(actor.getPos(), target).empty()) return;
    // Set before the walk is stopped, so that onSelfMoveOver finds the new target.
    next_ = target;
    return actor.stopWalk(false);
  }
  if (target == actor.getPos()) {
    // Already beside the seat: the arrival is carried out without a walk.
    if (seat_) onSelfMoveOver();
    return;
  }
  walk(target);
}

void PartyScene::walk(RoomTile target) {
  // The own figure must exist; callers have checked that.
  Figure& own = *figure(ownUin());
  Path way = map().findPath(own.actor->getPos(), target);
  // The path begins with the tile the figure stands on, so fewer than two tiles mean that there is
  // nowhere to go.
  if (way.size() < 2) return;
  if (way.size() > rtppkg::CS_MAX_MOVE_PATH_LEN) {
    way.resize(rtppkg::CS_MAX_MOVE_PATH_LEN);
    // The server takes a limited number of tiles, and the rest is walked in further legs. Were the
    // limit 30, a straight way of 70 tiles would go in legs of 30, 30 and 12, each beginning on
    // the last tile of the one before.
    next_ = target;
  }
  setOff(own);
  // Nothing is sent if the walk does not begin, so the server never hears of a move that is not
  // shown.
  if (!own.actor->walkByPath(way, [this](Actor&) { onSelfMoveOver(); })) return;
  rtppkg::CSPlayerMoveReq walk{.curLocation = placeOf(way.front())};
  for (const RoomTile tile : way) walk.movePath.items.push_back(placeOf(tile));
  PartyTcp::send(&CSTcpPkgBody::player, &CSPlayerUnion::MoveReq, walk);
}

void PartyScene::onSelfMoveOver() {
  Figure* const own = figure(ownUin());
  if (!own) return;
  const Ref<Actor> actor = own->actor;
  // Taken out before walking on, because walk() may set next_ again for another leg.
  const auto next = std::exchange(next_, std::nullopt);
  if (next && *next != actor->getPos()) {
    walk(*next);
    // If no further way was found, the figure settles where it is, and the server is told below.
    if (actor->isWalking()) return;
  }
  const Ref<Furniture> seat = std::exchange(seat_, nullptr);
  setOff(*own);  // of another seat, beside which this one stands
  actor->setAction("stand", actor->getDir());
  // A seat that was taken in the meantime refuses, and the arrival is then reported as simply
  // standing.
  if (seat && sit(*own, seat->getUID())) {
    PartyTcp::send(&CSTcpPkgBody::player, &CSPlayerUnion::sitReq,
                   {.sitStatus = {.furnitureUid = seat->getUID(),
                                  .furnitureId = static_cast<std::uint32_t>(seat->getID()),
                                  .position = 1,
                                  .curLocation = placeOf(actor->getPos())}});
    return;
  }
  PartyTcp::send(&CSTcpPkgBody::player, &CSPlayerUnion::standReq, {.curLocation = placeOf(actor->getPos())});
  findDanceTile(*actor);
}

void PartyScene::giveWay(RoomTile tile) {
  Figure* const own = figure(ownUin());
  // The event may come late: a figure that has gone on, sits or dances has nothing to give up.
  if (!own || own->actor->getPos() != tile || own->actor->isWalking() || isDancing() ||
      ActorState_PartyRest::seatOf(*own->actor)) {
    return;
  }
  const auto first =
      std::ranges::find_if(figures_, [tile](const auto& each) { return each.second.stands == tile; });
  if (first == figures_.end()) return;
  // The own figure goes first, since setting off releases its dance place, which the other one can
  // then take.
  walk(findEmptyPos(tile, true));
  findDanceTile(*first->second.actor);  // on the place that was taken twice
}

/// The server is asked at the end of the time whether the dance is over.
void PartyScene::onDanceStop(bool goesOn) {
  // Ends the earlier timer, so that only one question is pending. An answer of 1 leads back here
  // and starts the time anew.
  dancing_.end();
  if (goesOn) {
    dancing_ = rt::Runtime::current().timers().after(
        scope_, kDanceTime, [] { PartyTcp::send(&CSTcpPkgBody::player, &CSPlayerUnion::danceStopReq, {}); });
    return;
  }
  // Dance tiles are excluded, or the figure could end up on a floor again.
  if (const Ref<Actor> actor = self()) walk(findEmptyPos(actor->getPos(), false));
}

RoomTile PartyScene::findEmptyPos(RoomTile start, bool mayDance) {
  const auto isFree = [mayDance](RoomTile tile) {
    const int block = map().getBlockValue(toMap(tile));
    return map().inRoom(tile) && (block == Node::BLOCK_NONE || (mayDance && block == Node::BLOCK_DANCETILE));
  };
  // Searches square rings outwards, leaving out the start itself. From (5, 5) the first ring tries
  // (4, 4), then (4, 6), and its corners come up twice without effect. If nothing is free, the
  // result is (0, 0).
  for (int distance = 1; distance < std::max(map().sizeX(), map().sizeY()); ++distance) {
    std::vector<RoomTile> around;
    for (int x = start.x - distance; x <= start.x + distance; ++x) {
      around.push_back({x, start.y - distance});
      around.push_back({x, start.y + distance});
    }
    for (int y = start.y - distance; y <= start.y + distance; ++y) {
      around.push_back({start.x - distance, y});
      around.push_back({start.x + distance, y});
    }
    if (const auto free = std::ranges::find_if(around, isFree); free != around.end()) return *free;
  }
  return {0, 0};
}

}  // namespace velora
