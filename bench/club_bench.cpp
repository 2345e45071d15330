// One frame of the largest club, with 300 pieces of furniture and 60 people who walk, drawn off screen: the
// whole work of the scene, depth order included, beside the bare drawing of the same pictures at the same
// places. The scene may cost at most 1.5 times as much. While nothing moves it does next to nothing.

#include <benchmark/benchmark.h>

#include "base/Log.h"
#include "club/FrnResManager.h"
#include "club/GameMap.h"
#include "club/TestActor.h"
#include "runtime/TestRuntime.h"
#include "tables/ResManager.h"
#include "tables/tables.schema.h"

namespace {

using namespace velora;

constexpr int kPieces = 300, kPeople = 60, kRoom = 22;

/// Walks along x and back, and shows one picture.
class Walker : public TestActor {
 public:
  void updateFrame(int elapsedMs) override {
    time += elapsedMs;
    // Sixty units a second, folded into a run there and back: way counts from 0 to 1259, while x
    // climbs to 630 and falls again. At time 14000 way is 840, so x is 1260 - 840 = 420, on the
    // way back.
    const int way = time * 60 / 1000 % (2 * 30 * (kRoom - 1)), x = std::min(way, 2 * 30 * (kRoom - 1) - way);
    const MapPoint start = tileToPoint(toMap({0, tile.y}));
    feet->setPosition(start.x + x, start.y + x / 2);
  }
};

struct Club : rt::TestRuntime {
  std::unique_ptr<rt::Canvas> canvas = rt::Canvas::inMemory(1280, 720);
  FrnResManager pictures;
  Ref<GameMap> map = make<GameMap>();

  explicit Club(bool walking) {
    traceTo() = [](const std::string&) {};
    auto res = std::make_shared<FrnRes>();
    res->images[1].bd = picture();
    res->directions[0] = {{.fileID = 1, .xpos = -20, .ypos = -60}};
    pictures.addRes(1, res);
    InterfaceMgr::g_map = map.get();
    InterfaceMgr::g_frnResManager = &pictures;
    runtime.stage().fit(1280, 720);
    runtime.stage().add(map);
    map->createMap(0, kRoom, kRoom);
    // ID and ResID are both 1, to match the addFurniture calls below and the number given to
    // pictures.addRes above.
    const Furniture::Row row{
        .ID = 1, .TypeID = 9, .Direction = 1, .ResID = 1, .Width = 1, .Height = 1, .IsBlock = 1};
    auto set = std::make_shared<cspkg::CSResourceRsp>();
    set->decoration = {row};
    set->decorationCount = 1;
    ResManager::onCSResource(set);
    // Fills the room tile by tile, row after row. The loop asks how many pieces the map really
    // holds, so a refused one is made up for on a later tile. If none is refused, the last piece
    // (i = 299) lands in column 13 of row 13.
    for (int i = 0; i < kRoom * kRoom && static_cast<int>(map->getFurnitureList().size()) < kPieces; ++i) {
      map->addFurniture(1, {i % kRoom, i / kRoom}, 0);
    }
    for (int i = 0; i < kPeople; ++i) {
      const Ref<TestActor> person = walking ? make<Walker>() : make<TestActor>();
      person->figure->setData(res->images[1].bd);
      map->addActorExisted(person, {i % kRoom, i % kRoom}, 0);
      // Sets each walker off at a different time: person 1 is already 42 units along, and person
      // 20 has way 840 and is walking back.
      person->updateFrame(i * 700);
    }
    map->setMapScale();
    frame();
  }
  // Runs before the members and the base are destroyed, so the map is emptied and taken down while
  // the runtime still exists.
  ~Club() {
    map->removeAllActor();
    map->removeAllFurniture();
    map->remove();
  }

  static Ref<rt::PictureData> picture() {
    auto picture = rt::PictureData::create(40, 60, 0, 2);
    for (int y = 0; y < 60; ++y) picture->fill({0, y * 1.0, 40, 1}, 0xC0204080 | y * 3);
    return picture;
  }
  void frame() {
    clock.advance(runtime.frameLength());
    runtime.frame();
    // Without a change there is no drawing, so a still scene pays only for runtime.frame().
    if (!runtime.stage().needsDrawing()) return;
    runtime.stage().draw(*canvas);
    canvas->present();
  }
};

void WalkingClub(benchmark::State& state) {
  Club club(true);
  for (auto _ : state) club.frame();
}
BENCHMARK(WalkingClub)->Unit(benchmark::kMicrosecond)->Repetitions(5)->ReportAggregatesOnly();

/// The part of it that isn't drawing.
void WalkingClubUnseen(benchmark::State& state) {
  Club club(true);
  for (auto _ : state) {
    club.clock.advance(club.runtime.frameLength());
    club.runtime.frame();
  }
}
BENCHMARK(WalkingClubUnseen)->Unit(benchmark::kMicrosecond);

// The yardstick for WalkingClub: 240 frames of the same scene are recorded first, outside the
// timing, then replayed in a circle straight to the canvas, without the map or the stage.
void SamePicturesBare(benchmark::State& state) {
  struct Shown {
    Ref<rt::PictureData> data;
    rt::Matrix place;
  };
  Club club(true);
  std::vector<std::vector<Shown>> frames(240);
  for (auto& frame : frames) {
    club.frame();
    for (const auto& thing : club.map->layerObj().children()) {
      // The casts are unchecked, so each child of the layer must be a container whose first child
      // is a picture.
      const auto& shown =
          static_cast<const rt::Picture&>(*static_cast<const rt::Container&>(*thing).childAt(0));
      frame.push_back({shown.data(), rt::Matrix::scale(1.5, 1.5) * shown.rootMatrix()});
    }
  }
  std::size_t next = 0;
  for (auto _ : state) {
    club.canvas->clear(0xFF1B0F2E);
    for (const auto& [data, place] : frames[next++ % frames.size()]) {
      club.canvas->picture(*data, data->rect(), place, 1);
    }
    club.canvas->present();
  }
  state.counters["pictures"] = static_cast<double>(frames[0].size());
}
BENCHMARK(SamePicturesBare)->Unit(benchmark::kMicrosecond)->Repetitions(5)->ReportAggregatesOnly();

void StandingClub(benchmark::State& state) {
  Club club(false);
  // Draws whatever is still waiting after the set-up, so that the timed frames start from a scene
  // at rest.
  club.frame();
  for (auto _ : state) club.frame();
}
BENCHMARK(StandingClub)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
