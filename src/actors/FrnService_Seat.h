#pragma once

// Guests who sit: on a stool, in one of two chairs that face each other, in a booth or on a sofa.
//
// Who sits belongs to the seat: the figure is drawn in it, and the seat's front lies before it. The map
// doesn't list the guest meanwhile.

#include "actors/FrnService.h"
#include "club/Placement.h"
#include "runtime/display/Geometry.h"

namespace velora {

class FrnService_Seat : public FrnService {
 public:
  using enum Seats::Kind;

  explicit FrnService_Seat(Furniture& piece);
  int getFreeServiceNum() override;
  bool canServiceActor(int guests) override;
  Path getServicePath(const MapActor* guest) override;
  bool serviceActor(const Ref<MapActor>& guest, int xOffset, int yOffset) override;
  void updatePos() override;

  /// How somebody sits: where the figure looks to, and where its feet are from the seat's front corner.
  struct Sitting {
    int facing;
    rt::Point at;
  };
  static Sitting sitting(int kind, int place, int direction);

 protected:
  std::vector<RoomTile> enterTiles() const override;
  void show(int place) override;
  void leave(int place) override;

 private:
  void sit(int place, const std::string& action, const Sitting& how);

  Subscription talking_;
  Scope scope_;
};

}  // namespace velora
