/*
 * Gives furniture its places for guests: where they stand, how they get there and what they do.
 * makeFrnService() picks the service for a piece. A guest asks for a way with getServicePath(), is
 * given a place by serviceActor(), which also marks the tile as taken, and begins to act with
 * doService(). Leaving frees the tile again. Places and enter tiles share their index, so places_
 * must have as many entries as enterTiles() gives.
 */
#include "actors/FrnService.h"

#include <algorithm>

#include "actors/Actor.h"
#include "actors/FrnService_Seat.h"
#include "club/GameMap.h"
#include "core/Containers.h"

namespace velora {

namespace {

/// Whether furniture stands there, or no floor is.
bool isBuiltUp(RoomTile tile) {
  const Node* node = map().getNode(tile);
  // Asks a fresh node that has only the walkable value copied, so nothing else the real node
  // holds, such as the mark of a guest standing there, counts as furniture.
  return !node || Node{.walkable = node->walkable}.isBlock(Node::BLOCK_WALK);
}

/// The way to a tile, even if furniture stands on it.
Path wayTo(RoomTile tile, RoomTile from, bool pastPeople) {
  const auto find = [&](RoomTile start, RoomTile end) {
    return pastPeople ? map().findPathPastPeople(start, end) : map().findPath(start, end);
  };
  if (!isBuiltUp(tile)) return find(from, tile);
  // Searches from the built-up tile outwards and turns the result round, so that this tile is the
  // start of the search and not its goal. An empty way stays empty.
  Path way = find(tile, from);
  std::reverse(way.begin(), way.end());
  return way;
}

}  // namespace

std::unique_ptr<IFrnService> makeFrnService(Furniture& piece) {
  switch (piece.getTypeID()) {
    case Furniture::FRN_TYPE_DANCE:
      if (!Furniture::isDanceFloor(piece.row())) return nullptr;
      return std::make_unique<FrnService_Dance>(piece);
    case Furniture::FRN_TYPE_COUNTER:
    case Furniture::FRN_TYPE_BUSINESS:
      return std::make_unique<FrnService_Drink>(piece);
    case Furniture::FRN_TYPE_SEAT:
      return std::make_unique<FrnService_Seat>(piece);
    default:
      return nullptr;
  }
}

bool isPlaceToStand(RoomTile tile) {
  return std::ranges::any_of(map().getFurnitureList(), [tile](const Ref<Furniture>& piece) {
    return piece->getTypeID() != Furniture::FRN_TYPE_SEAT &&
           std::ranges::count(piece->service().getServiceEnterPoint(), toMap(tile)) > 0;
  });
}

// --- any piece ---

std::vector<Ref<MapActor>> FrnService::getServiceActor() {
  std::vector<Ref<MapActor>> guests;
  // Free places give a null entry, so the position in the list is the number of the place.
  for (const Place& place : places_) guests.push_back(place.guest);
  return guests;
}

std::vector<MapTile> FrnService::getServiceEnterPoint() {
  std::vector<MapTile> tiles;
  for (const RoomTile tile : enterTiles()) tiles.push_back(toMap(tile));
  return tiles;
}

// A null guest would match the first free place, which is why doService() and endServiceActor()
// check for null before they ask.
int FrnService::placeOf(const Ref<MapActor>& guest) const {
  const auto found =
      std::find_if(places_.begin(), places_.end(), [&](const Place& place) { return place.guest == guest; });
  return found == places_.end() ? -1 : static_cast<int>(found - places_.begin());
}

void FrnService::doService(const Ref<MapActor>& guest) {
  const int place = guest ? placeOf(guest) : -1;
  if (place < 0) return;
  places_[place].served = true;
  show(place);
}

void FrnService::doAllService() {
  for (std::size_t i = 0; i < places_.size(); ++i) {
    // Only a place that has been served is shown, because show() uses its guest without a check.
    if (places_[i].served) show(static_cast<int>(i));
  }
}

void FrnService::endServiceActor(const Ref<MapActor>& guest) {
  if (const int place = guest ? placeOf(guest) : -1; place >= 0) leave(place);
}

void FrnService::stopService() {
  for (std::size_t i = 0; i < places_.size(); ++i) {
    // A copy, so that the guest can still be taken off the map after leave() has dealt with the
    // place.
    const Ref<MapActor> guest = places_[i].guest;
    if (!guest) continue;
    leave(static_cast<int>(i));
    map().removeActorReal(guest);
  }
}

// --- places on which guests stand ---

/// The places that nothing is built on. When that is none, guests crowd in at the first: a club with a
/// counter is never without them.
std::vector<int> FrnService_Standing::usable() const {
  const std::vector<RoomTile> tiles = enterTiles();
  std::vector<int> places;
  for (std::size_t i = 0; i < tiles.size(); ++i) {
    if (!isBuiltUp(tiles[i])) places.push_back(static_cast<int>(i));
  }
  // Runs only when every tile is built up, and stops at the first one that can be reached from the
  // entrance, since places is then no longer empty.
  for (std::size_t i = 0; i < tiles.size() && places.empty(); ++i) {
    if (!wayTo(tiles[i], kEntrance, true).empty()) places.push_back(static_cast<int>(i));
  }
  return places;
}

int FrnService_Standing::getFreeServiceNum() {
  const std::vector<int> places = usable();
  return static_cast<int>(
      std::count_if(places.begin(), places.end(), [this](int place) { return !places_[place].guest; }));
}

std::vector<MapTile> FrnService_Standing::getFreeEnterPoint() {
  std::vector<MapTile> free;
  for (const int place : usable()) {
    if (!places_[place].guest) free.push_back(toMap(enterTiles()[place]));
  }
  return free;
}

Path FrnService_Standing::getServicePath(const MapActor* guest) {
  for (const int place : usable()) {
    // With a guest, only free places count, and the way starts where the guest is and does not
    // lead past people. Without one, the question is whether any place can be reached from the
    // entrance, taken or not.
    if (guest && places_[place].guest) continue;
    Path way = wayTo(enterTiles()[place], guest ? guest->getPos() : kEntrance, !guest);
    if (!way.empty()) return way;
  }
  return {};
}

bool FrnService_Standing::serviceActor(const Ref<MapActor>& guest, int xOffset, int yOffset) {
  const bool anywhere =
      xOffset == Furniture::SERVICE_XOFFSET_NONE && yOffset == Furniture::SERVICE_YOFFSET_NONE;
  // The offsets count from the piece: at 5, 5 with offsets -1 and 0, only the place on 4, 5 will
  // do. If both have their NONE value, the first free place is used.
  const RoomTile wanted{piece_.getPos().x + xOffset, piece_.getPos().y + yOffset};
  for (const int place : usable()) {
    const RoomTile tile = enterTiles()[place];
    if (places_[place].guest || (!anywhere && tile != wanted)) continue;
    places_[place].guest = guest;
    const bool passable =
        InterfaceMgr::g_partyState->isInParty() && piece_.getTypeID() == Furniture::FRN_TYPE_DANCE;
    map().take(toMap(tile), passable ? Node::BLOCK_PARTY_WALK : Node::BLOCK_WALK);
    return true;
  }
  return false;
}

void FrnService_Standing::leave(int place) {
  // Lifts the mark that serviceActor() set; otherwise the tile would stay blocked after the guest
  // has gone.
  map().take(toMap(enterTiles()[place]), Node::BLOCK_NONE);
  FrnService::leave(place);
}

// --- counters ---

FrnService_Drink::FrnService_Drink(Furniture& piece) : FrnService_Standing(piece) {
  updatePos();
}

void FrnService_Drink::updatePos() {
  // Starts again with one empty place for each tile, so guests held until now are forgotten.
  places_.assign(enterTiles().size(), {});
}

std::vector<RoomTile> FrnService_Drink::enterTiles() const {
  std::vector<RoomTile> tiles;
  const RoomTile at = piece_.getPos();
  if (piece_.getDir() == 0) {
    // The row runs along the side of the counter towards smaller coordinates. At 5, 5 with
    // direction 0 and height 3 it is 6, 5, then 6, 4 and 6, 3. Directions other than 0 and 1 have
    // no places.
    for (int i = 0; i < piece_.getHeight(); ++i) tiles.push_back({at.x + 1, at.y - i});
  } else if (piece_.getDir() == 1) {
    for (int i = 0; i < piece_.getWidth(); ++i) tiles.push_back({at.x - i, at.y + 1});
  }
  return tiles;
}

void FrnService_Drink::show(int place) {
  places_[place].guest->setAction("stand", piece_.getDir() == 0 ? 2 : 3);
}

// --- dance floors ---

std::vector<RoomTile> FrnService_Dance::enterTiles() const {
  // Four tiles, with the piece's own position as the corner with the largest x and y.
  const auto [x, y] = piece_.getPos();
  return {{x, y}, {x - 1, y}, {x - 1, y - 1}, {x, y - 1}};
}

void FrnService_Dance::show(int place) {
  const auto dancer = places_[place].guest.as<Actor>();
  const bool other = Random::getIntRandom(1, 4) == 1;
  const int direction = Random::getIntRandom(0, 3);
  if (other && dancer->haveActionName("dance_b")) {
    dancer->setAction("dance_b", direction);
  } else if (!other || dancer->getAction() != "dance_a") {
    dancer->setAction("dance_a", direction);
  }
}

void FrnService_Dance::updateService(const Ref<MapActor>& guest) {
  if (const int place = placeOf(guest); place >= 0) show(place);
}

}  // namespace velora
