// The people of the club, and what floats above it.

#include <algorithm>

#include "club/GameFloor.h"
#include "club/GameMap.h"
#include "runtime/display/Seen.h"

namespace velora {

// Null if no maker is set or the maker gives none; the map is then unchanged.
Ref<MapActor> GameMap::addActor(int npcID, RoomTile tile, int direction, std::uint64_t uin) {
  Ref<MapActor> actor = makers.actor ? makers.actor(npcID, uin) : nullptr;
  if (actor) addActorExisted(actor, tile, direction);
  return actor;
}

// Also brings back an actor that removeActor took off. The figure goes into objects_, the wrapper
// into its own layer, and the list takes an actor only once however often this is called.
void GameMap::addActorExisted(const Ref<MapActor>& actor, RoomTile tile, int direction) {
  actor->setPosDir(tile, direction, objects_.get());
  actor->setAction("stand", direction);
  addWrapper(Ref<rt::DisplayObject>(actor->getWrapper()));
  if (!isOnMap(actor)) actors_.push_back(actor);
}

bool GameMap::isOnMap(const Ref<MapActor>& actor) const {
  return std::find(actors_.begin(), actors_.end(), actor) != actors_.end();
}

// Takes the figure and the wrapper from their layers, then releases the actor. The list is left
// alone, so callers erase the actor themselves and hold a reference meanwhile.
void GameMap::takeOff(MapActor& actor) {
  objects_->removeChild(actor.getCurrAction());
  removeWrapper(actor.getWrapper());
  actor.release();
}

// For a while only: icon, name, data and state are kept, so addActorExisted can put the actor
// back. Does nothing for one that isn't listed.
void GameMap::removeActor(const Ref<MapActor>& actor) {
  if (!isOnMap(actor)) return;
  const Ref<MapActor> held = actor;  // the caller's may be the list's own
  std::erase(actors_, held);
  takeOff(*held);
}

// For good, state included. It doesn't ask for the list first, since guests served by a piece are
// passed in too and needn't be in it; erasing one that is missing changes nothing.
void GameMap::removeActorReal(const Ref<MapActor>& actor) {
  const Ref<MapActor> held = actor;
  held->removeHeadIcon();
  held->removeActorName();
  held->removeActorData();
  std::erase(actors_, held);
  takeOff(*held);
  held->killState();
  held->release();
}

void GameMap::removeActorByUin(std::uint32_t uin) {
  const auto found = std::find_if(actors_.begin(), actors_.end(),
                                  [&](const auto& actor) { return actor->getUinKX() == uin; });
  // Takes only the first match, even if several actors carry the same number.
  if (found != actors_.end()) removeActorReal(*found);
}

void GameMap::removeAllActor() {
  // The list is emptied first, so nothing that happens on the way can disturb the loop.
  for (const auto all = std::exchange(actors_, {}); const auto& actor : all) {
    if (actor->getUinKX()) InterfaceMgr::g_npcGenerator->setFriendInScene(actor->getUinKX(), false);
    actor->removeHeadIcon();
    actor->removeActorName();
    actor->removeActorData();
    takeOff(*actor);
    actor->killState();
  }
  // Workers and served guests are held by the pieces, not only by actors_, so each piece has to
  // let go of them, in the state rooms as well.
  const auto clear = [](Furniture& piece) {
    piece.work().removeWorker();
    piece.service().stopService();
  };
  for (const auto& piece : furniture_) clear(*piece);
  for (int room = 0; room < GameFloor::kRooms; ++room)
    InterfaceMgr::g_stateRoomMgr->eachSRoomFrn(room, clear);
  if (makers.removeAllActorData) makers.removeAllActorData();
  InterfaceMgr::g_hire->removeAllHireActor();
}

// --- What floats above

void GameMap::addWrapper(const Ref<rt::DisplayObject>& wrapper) {
  // One that is already in the layer keeps its place; a new one goes beneath all others.
  if (wrapper && wrapper->parent() != wrappers_.get()) wrappers_->addAt(wrapper, 0);
}

void GameMap::removeWrapper(rt::DisplayObject* wrapper) {
  wrappers_->removeChild(wrapper);
}

void GameMap::switchWrapperTopmost(rt::DisplayObject* wrapper) {
  // The wrapper is counted itself, so the last index is one less than the count.
  wrappers_->setIndex(wrapper, wrappers_->count() - 1);
}

void GameMap::addDropObject(const Ref<rt::DisplayObject>& drop) {
  wrappers_->add(drop);
}

// --- What lies under a finger

Ref<MapActor> GameMap::getHitActor(rt::Point stage, bool onlyVampires) {
  rt::SeenAt<Ref<MapActor>> seen(stage);
  // Each candidate is offered and SeenAt picks among them, so the order of the loops needn't
  // follow the depth.
  const auto offer = [&](const Ref<MapActor>& actor) {
    if (actor && (!onlyVampires || actor->isVampire())) seen.offer(actor->getLooks(), actor);
  };
  for (const auto& actor : actors_) offer(actor);
  for (const auto& piece : furniture_) {
    // Guests at a piece must be offered separately, as they may be missing from actors_.
    for (const auto& actor : piece->service().getServiceActor()) offer(actor);
  }
  return seen.found();
}

Ref<Furniture> GameMap::getHitFurniture(rt::Point stage) {
  rt::SeenAt<Ref<Furniture>> seen(stage);
  for (const auto& piece : furniture_) seen.offer(piece.get(), piece);
  return seen.found();
}

}  // namespace velora
