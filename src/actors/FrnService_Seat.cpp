/*
 * Seats guests in the pieces where people sit. A guest books whatever place is free, no matter
 * from which side it comes; show() then draws its figure among the piece's own children, and
 * leave() takes it out again. At seats other than stools one timer, started by a guest named
 * kRoomGuest, lets everybody who has arrived talk or sit still by turns.
 */
#include "actors/FrnService_Seat.h"

#include <algorithm>

#include "actors/Actor.h"
#include "club/GameMap.h"
#include "core/Containers.h"
#include "runtime/Runtime.h"

namespace velora {

namespace {

using Sitting = FrnService_Seat::Sitting;

// Indexed by place, then by direction % 2: place 1 in direction 3 looks to 1 and has its feet at
// (67, -32).
constexpr Sitting kPair[2][2] = {{{2, {8, 3}}, {3, {-10, 5}}}, {{0, {-68, -42}}, {1, {67, -32}}}};
// Booths; sofas have the first two places.
constexpr Sitting kBooth[3][4] = {
    {{0, {-25, -20}}, {1, {34, -18}}, {2, {22, 3}}, {3, {-22, 3}}},
    {{0, {5, -35}}, {1, {0, -33}}, {2, {52, -12}}, {3, {-52, -12}}},
    {{1, {64, -30}}, {0, {-60, -30}}, {1, {40, -44}}, {0, {-40, -44}}},
};

/// Guests of the private rooms have this name, and talk.
constexpr const char* kRoomGuest = "包房客人";

}  // namespace

FrnService_Seat::FrnService_Seat(Furniture& piece) : FrnService(piece) {
  updatePos();
}

void FrnService_Seat::updatePos() {
  places_.assign(FurnitureRow::seatsOf(piece_.row()), {});
}

Sitting FrnService_Seat::sitting(int kind, int place, int direction) {
  if (kind == Stool) return {Random::getIntRandom(0, 1), {}};
  return kind == Pair ? kPair[place][direction % 2] : kBooth[place][direction];
}

std::vector<RoomTile> FrnService_Seat::enterTiles() const {
  return Seats::sidesOf(piece_.row(), piece_.getPos(), piece_.getDir());
}

int FrnService_Seat::getFreeServiceNum() {
  return static_cast<int>(
      std::count_if(places_.begin(), places_.end(), [](const Place& place) { return !place.guest; }));
}

// No way is searched here, only a side that isn't blocked, so getServicePath() can still come back
// empty.
bool FrnService_Seat::canServiceActor(int guests) {
  const std::vector<RoomTile> tiles = enterTiles();
  return getFreeServiceNum() >= guests && std::any_of(tiles.begin(), tiles.end(), [](RoomTile tile) {
           return !InterfaceMgr::g_map->isBlock(toMap(tile), Node::BLOCK_WALK);
         });
}

// The first side that can be reached wins, even if another is nearer. Without a guest the way
// starts at the entrance.
Path FrnService_Seat::getServicePath(const MapActor* guest) {
  for (const RoomTile tile : enterTiles()) {
    if (Path way = InterfaceMgr::g_map->findPath(guest ? guest->getPos() : kEntrance, tile); !way.empty())
      return way;
  }
  return {};
}

bool FrnService_Seat::serviceActor(const Ref<MapActor>& guest, int, int) {
  // Free places hold no guest, so looking for none finds one of them, or -1 when the seat is full.
  const int place = placeOf(nullptr);
  if (place >= 0) places_[place].guest = guest;
  return place >= 0;
}

void FrnService_Seat::show(int place) {
  const int kind = Seats::kindOf(piece_.row());
  sit(place, kind == Stool ? "sit_b" : "sit_a", sitting(kind, place, piece_.getDir()));
  const auto guest = places_[place].guest.as<Actor>();
  if (talking_ || kind == Stool || guest->getActorName() != kRoomGuest) return;
  constexpr int kTime = 2000;
  talking_ = rt::Runtime::current().timers().every(scope_, kTime, [this, kind] {
    for (std::size_t i = 0; i < places_.size(); ++i) {
      // Booked, but still on the way.
      if (!places_[i].served) continue;
      const bool talks =
          Random::getIntRandom(0, 1) == 1 && places_[i].guest.as<Actor>()->haveActionName("talk");
      const int place = static_cast<int>(i);
      sit(place, talks ? "talk" : "sit_a", sitting(kind, place, piece_.getDir()));
    }
  });
}

void FrnService_Seat::sit(int place, const std::string& action, const Sitting& how) {
  const auto guest = places_[place].guest.as<Actor>();
  guest->setHost(guest->getPos(), how.facing, &piece_);
  guest->setAction(action, how.facing);
  auto* figure = static_cast<ActorAction*>(guest->getCurrAction());
  if (!figure) return;
  figure->setPosition(how.at.x, how.at.y);

  // Those who sit further back are behind the others, and all are in front of the seat's own pictures.
  int index = piece_.count();
  // In a booth of direction 0 with figures at y -35 and -20, one at -30 steps over -20, stops at
  // -35 and lands between them. A picture that is no figure stops it too.
  while (index > 0) {
    const rt::DisplayObject* before = piece_.childAt(index - 1);
    if (before != figure && (!dynamic_cast<const ActorAction*>(before) || before->y() <= how.at.y)) break;
    --index;
  }
  piece_.addAt(Ref<rt::DisplayObject>(figure), index);

  if (const auto mask = piece_.getMask(piece_.getDir()); mask && Seats::kindOf(piece_.row()) != Stool) {
    // The front of the seat hides what of the figure is behind it.
    const int mirrored = guest->isFlip() ? -1 : 1;
    mask->setScaleX(mask->scaleX() * mirrored);
    // The mask is placed relative to the figure, hence minus how.at. For a flipped guest scale and
    // x change sign, y doesn't.
    mask->setPosition(mirrored * (-mask->x() - how.at.x), -mask->y() - how.at.y);
    figure->setMaskBitmap(mask);
  }
  const Ref<rt::DisplayObject> wrapper(guest->getWrapper());
  wrapper->setPosition(piece_.x() + how.at.x, piece_.y() + how.at.y);
  InterfaceMgr::g_map->addWrapper(wrapper);
}

void FrnService_Seat::leave(int place) {
  // The guest may show another figure by now, which isn't in this piece and has to stay.
  if (rt::DisplayObject* figure = places_[place].guest->getCurrAction();
      figure && figure->parent() == &piece_)
    figure->remove();
  FrnService::leave(place);
  // Counted after the place is freed, or the last guest would keep the timer going.
  if (getFreeServiceNum() == static_cast<int>(places_.size())) talking_.end();
}

}  // namespace velora
