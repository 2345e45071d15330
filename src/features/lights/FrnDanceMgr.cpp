/*
 * Runs the dance floors' light patterns, one after another. Each tick measures the field that
 * spans the tiles of all living floors, asks the current pattern about every tile, then moves on a
 * step. When a pattern's steps are used up, the next one begins at step 0, and after the fourth
 * comes the first. Floors are held by weak references, so a floor that has gone is passed over.
 */
#include "features/lights/FrnDanceMgr.h"

#include <algorithm>

#include "app/JoinsGame.h"
#include "club/FrnResManager.h"
#include "core/FrameManager.h"

namespace velora {

namespace {

const JoinsGame<FrnDanceMgr> joins;

/// Tiles with the same number lie on a line from the upper left to the lower right.
int lineOf(RoomTile tile) {
  return tile.x - tile.y;
}
// The highest line number in the field, found at its upper right corner: a field from 5,2 to 9,4
// gives 9 - 2 = 7.
int firstLine(const DanceField& field) {
  return field.last.x - field.first.y;
}

constexpr int kBand = 5, kWaves = 8, kBetweenWaves = 3, kBlinks = 16;

}  // namespace

const std::array<DanStrategy, 4> DanStrategy::all = {{
    {[](const DanceField& field, RoomTile tile, int step) {
       // How far the band's front edge has passed this tile. With first.x 5 and step 6 the front
       // is at 11, so x from 7 to 11 shines, as far as the field reaches. The extra kBand steps
       // let the band leave, and the last step is dark.
       const int behind = field.first.x + step - tile.x;
       return behind >= 0 && behind < kBand;
     },
     [](const DanceField& field) { return field.last.x - field.first.x + 1 + kBand; }},
    {[](const DanceField& field, RoomTile tile, int step) {
       // Counts steps since the first wave reached this tile. At step 5 tiles 5 and 2 diagonals
       // from the corner shine, with 0 and 3 steps behind. The upper bound of 24 stops after the
       // eighth wave.
       const int behind = step - (tile.x - field.first.x) - (tile.y - field.first.y);
       return behind >= 0 && behind % kBetweenWaves == 0 && behind < kWaves * kBetweenWaves;
     },
     [](const DanceField& field) {
       const int diagonals = field.last.x - field.first.x + field.last.y - field.first.y + 1;
       return diagonals + 1 + (kWaves - 1) * kBetweenWaves;
     }},
    {[](const DanceField& field, RoomTile tile, int step) {
       const int line = firstLine(field) - lineOf(tile);
       return line % 2 == 0 && line <= 2 * step;
     },
     [](const DanceField& field) {
       return (firstLine(field) - lineOf({field.first.x, field.last.y})) / 2 + 1;
     }},
    {[](const DanceField&, RoomTile tile, int step) {
       // Odd lines shine in even steps and even lines in odd ones. Comparing with 0 also holds for
       // negative lines, where the remainder may be -1.
       return step < kBlinks && (lineOf(tile) % 2 == 0) == (step % 2 == 1);
     },
     [](const DanceField&) { return kBlinks + 1; }},
}};

FrnDanceMgr::FrnDanceMgr() {
  if (InterfaceMgr::g_map) InterfaceMgr::g_map->danceMgr = this;
  rt::the<FrameManager>().registTaskByFrame(scope_.guard([this] {
    // With effects closed no tick runs, so pattern and step are kept and go on from there later.
    if (!InterfaceMgr::g_frnResManager->isCloseEffect()) tick();
  }),
                                            1, 0, 10, "dance");
}

FrnDanceMgr::~FrnDanceMgr() {
  if (InterfaceMgr::g_map) InterfaceMgr::g_map->danceMgr = nullptr;
}

void FrnDanceMgr::addFrnDance(Furniture& floor) {
  // Removing first keeps a floor from being listed twice when it is added again.
  removeFrnDance(floor);
  floors_.emplace_back(Ref<Furniture>(&floor));
}

void FrnDanceMgr::removeFrnDance(Furniture& floor) {
  std::erase_if(floors_, [&](const auto& each) { return !each.get() || each.get() == &floor; });
}

template <class Call>
void FrnDanceMgr::eachTile(Call call) const {
  for (const auto& each : floors_) {
    const Ref<Furniture> floor = each.get();
    if (!floor) continue;
    const RoomTile front = floor->getPos();
    // getPos gives the front tile, number 3; the others lie one back in x, y or both. A floor at
    // 3,5 covers 2,4, then 2,5, then 3,4, then 3,5.
    for (const int tile : {0, 1, 2, 3})
      call(*floor, tile, RoomTile{front.x - 1 + tile / 2, front.y - 1 + tile % 2});
  }
}

void FrnDanceMgr::tick() {
  if (floors_.empty()) return;
  // Starts inside out, so that the first tile visited sets both corners. It is measured anew in
  // each tick, as floors may have moved.
  DanceField field{{GDef::MAX_ROOM_X * 2, GDef::MAX_ROOM_Y * 2}, {-1, -1}};
  eachTile([&](const Furniture&, int, RoomTile at) {
    field.first = {std::min(field.first.x, at.x), std::min(field.first.y, at.y)};
    field.last = {std::max(field.last.x, at.x), std::max(field.last.y, at.y)};
  });
  const DanStrategy& strategy = DanStrategy::all[strategy_];
  eachTile([&](Furniture& floor, int tile, RoomTile at) {
    floor.setDanceState(tile, strategy.isLit(field, at, step_));
  });
  if (++step_ < strategy.steps(field)) return;
  step_ = 0;
  strategy_ = (strategy_ + 1) % DanStrategy::all.size();
}

}  // namespace velora
