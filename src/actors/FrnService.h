#pragma once

// How guests use furniture: counters, dance floors, seats and pieces that earn money. See IFrnService for
// what a piece is asked.
//
// A guest gets the way to a free place, books it, and is served once it is there:
//
//   const Path way = piece->service().getServicePath(&guest);
//   if (way.empty() || !bookPlace(*piece, guest, way.back())) ...
//   guest.walkByPath(way, [piece](Actor& actor) { piece->service().doService(Ref<MapActor>(&actor)); });
//
// At counters and on dance floors a place is the tile on which the guest stands, and nobody else can walk
// there meanwhile. In seats people sit down in turn, from whichever side they came.

#include "club/Furniture.h"

namespace velora {

/// None for a piece that serves nobody.
std::unique_ptr<IFrnService> makeFrnService(Furniture& piece);

/// Books the place to which a way leads. False when somebody was faster.
inline bool bookPlace(const Furniture& piece, const Ref<MapActor>& guest, RoomTile wayEnd) {
  return piece.service().serviceActor(guest, wayEnd.x - piece.getPos().x, wayEnd.y - piece.getPos().y);
}

/// Whether guests stand on a tile while some piece serves them: to drink, or to dance.
bool isPlaceToStand(RoomTile tile);

class FrnService : public IFrnService {
 public:
  explicit FrnService(Furniture& piece) : piece_(piece) {}

  bool canServiceActor(int guests) override { return getFreeServiceNum() >= guests; }
  void endServiceActor(const Ref<MapActor>& guest) override;
  std::vector<Ref<MapActor>> getServiceActor() override;
  std::vector<MapTile> getServiceEnterPoint() override;
  void doService(const Ref<MapActor>& guest) override;
  void doAllService() override;
  void stopService() override;

 protected:
  struct Place {
    Ref<MapActor> guest;  // none while it is free
    bool served = false;  // the guest has arrived
  };

  /// The tiles from which the piece is used.
  virtual std::vector<RoomTile> enterTiles() const = 0;
  virtual void show(int place) = 0;
  virtual void leave(int place) { places_[place] = {}; }
  /// -1 for none.
  int placeOf(const Ref<MapActor>& guest) const;

  Furniture& piece_;
  std::vector<Place> places_;
};

/// Places on which guests stand: each has a tile of its own.
class FrnService_Standing : public FrnService {
 public:
  using FrnService::FrnService;
  int getFreeServiceNum() override;
  std::vector<MapTile> getFreeEnterPoint() override;
  Path getServicePath(const MapActor* guest) override;
  bool serviceActor(const Ref<MapActor>& guest, int xOffset, int yOffset) override;

 protected:
  void leave(int place) override;

 private:
  std::vector<int> usable() const;
};

/// A counter, or a piece that earns money: guests stand in a row before it.
class FrnService_Drink : public FrnService_Standing {
 public:
  explicit FrnService_Drink(Furniture& piece);
  void updatePos() override;

 protected:
  std::vector<RoomTile> enterTiles() const override;
  void show(int place) override;
};

/// A dance floor: one guest on each of its tiles.
class FrnService_Dance : public FrnService_Standing {
 public:
  explicit FrnService_Dance(Furniture& piece) : FrnService_Standing(piece) { places_.resize(4); }
  /// Another movement.
  void updateService(const Ref<MapActor>& guest) override;

 protected:
  std::vector<RoomTile> enterTiles() const override;
  void show(int place) override;
};

}  // namespace velora
