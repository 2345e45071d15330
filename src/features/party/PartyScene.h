#pragma once

// Who is in the party room, and where: a figure for each player, who walk, stand, sit and dance.
//
// The server decides, and everybody sees the same. build() shows a whole room anew from what the server sends
// on entering; from then on each of its events changes one thing. Only the player's own figure goes ahead: it
// sets off at once, tells where it goes, and at the end where it stands or sits. If somebody else got the
// seat or the tile, it gets up again, or goes aside.
//
// Two people cross each other's way, but nobody ends on a tile where somebody stands: they stop one before.
// Whoever stands on a dance floor dances there.

#include <map>

#include "actors/Actor.h"
#include "app/PartyRules.h"
#include "club/Furniture.h"
#include "features/party/dance.schema.h"
#include "features/party/room.schema.h"

namespace velora {

class PartyScene {
 public:
  static constexpr int kDanceTime = 1000 * PartyRules::kDanceLasts;  // ms

  PartyScene();

  /// Lays out furniture and people in the room that the map shows.
  void build(const rtppkg::CSRoomData& room);
  /// Nobody is there any more.
  void clear();

  const std::vector<rtppkg::CSPlayer>& players() const { return players_; }
  Ref<Actor> find(std::uint32_t uin) const;
  Ref<Actor> self() const;
  /// What the figure of somebody in this outfit is made of.
  static int lookOf(std::uint32_t uin, std::uint32_t outfit);
  void showName(const rtppkg::CSPlayer& player, int charmLevel);
  /// Moves the view, until somebody stands in the middle of what the bars leave free.
  static void lookAt(const Actor& who);

  // --- the own figure ---

  /// Goes there, or to the seat that stands there, and sits down. Nothing happens while it dances.
  void go(rt::Point stage);
  /// For the time of a dance with somebody the figure does nothing else.
  bool isDancing() const { return dancing_.active(); }
  /// Two free places on one dance floor, or none.
  std::vector<RoomTile> findTwoPersonDanceTile() const;

 private:
  struct Figure {
    Ref<Actor> actor;
    std::optional<RoomTile> stands = {};  // where nobody else can stand
  };

  void place(const rtppkg::CSPlayer& player, std::uint32_t now);
  /// Somebody else, who stands at the end until the server tells what they do there.
  static void walk(Actor& who, const Path& way);
  Figure& add(const rtppkg::CSPlayer& player, RoomTile tile);
  /// Others' names don't cover the player's own.
  static void standOut(const Figure& figure);
  void remove(std::uint32_t uin);
  Figure* figure(std::uint32_t uin);

  /// Gets up, leaves the dance floor and the tile.
  void setOff(Figure& figure);
  void stand(Figure& figure, RoomTile tile);
  bool sit(Figure& figure, std::uint32_t seat);
  void dance(std::uint32_t uin, const rtppkg::CSLocation& place);
  /// Dances if it stands on a free place of a dance floor.
  static bool findDanceTile(Actor& actor);
  static void leaveDanceTile(Actor& actor);

  void onSit(std::uint32_t uin, const rtppkg::CSStatusSit& seat);
  void onMember(const rtppkg::CSPlayer& player);
  void changeOutfit(std::uint32_t uin, std::uint32_t outfit);

  void walk(RoomTile target);
  void onSelfMoveOver();
  /// Goes aside where somebody else has arrived before, as the server has heard of it.
  void giveWay(RoomTile tile);
  void onDanceStop(bool goesOn);
  /// The nearest free tile, also of a dance floor if it may be one.
  static RoomTile findEmptyPos(RoomTile start, bool mayDance);

  std::vector<rtppkg::CSPlayer> players_;
  std::map<std::uint32_t, Figure> figures_;
  std::uint32_t theme_ = 0;
  std::optional<RoomTile> next_;  // where the own figure goes after the next tile
  Ref<Furniture> seat_;           // on which it sits down then
  Subscription dancing_;
  Scope scope_;
};

}  // namespace velora
