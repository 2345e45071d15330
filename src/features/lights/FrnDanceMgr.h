#pragma once

// The light show of the dance floors: four patterns in turn, one step a frame, over all floors together as if
// they were one field. Floors in the private rooms belong to it. With effects switched off it stands still.

#include <array>
#include <vector>

#include "club/GameMap.h"

namespace velora {

/// The tiles from the first to the last floor, both included.
struct DanceField {
  RoomTile first, last;
};

/// One pattern.
struct DanStrategy {
  /// Whether a tile shines in a step, from 0 on.
  bool (*isLit)(const DanceField&, RoomTile, int step);
  int (*steps)(const DanceField&);

  /// A to D: a band that wanders across, waves from the back corner, stripes that stay, a chequered blinking.
  static const std::array<DanStrategy, 4> all;
};

class FrnDanceMgr : public IFrnDanceMgr {
 public:
  FrnDanceMgr();
  ~FrnDanceMgr() override;
  void addFrnDance(Furniture& floor) override;
  void removeFrnDance(Furniture& floor) override;
  /// The next step.
  void tick();

 private:
  template <class Call>
  void eachTile(Call call) const;

  std::vector<WeakRef<Furniture>> floors_;
  std::size_t strategy_ = 0;
  int step_ = 0;
  Scope scope_;
};

}  // namespace velora
