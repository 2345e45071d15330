// What the club costs a machine without a graphics card: the share of a core while the player's figure walks
// about, which is to stay under 5 %, and the memory of the whole game with its servers: under 250 MB in a new
// player's club, under 400 MB with 60 guests of 44 looks, and much as before when they have left. After an
// hour of guests it is no more than after ten minutes.

#include <benchmark/benchmark.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "actors/Actor.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "club/GameMap.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"
#include "tests/Playing.h"

namespace velora {
namespace {

double residentMegabytes() {
  std::ifstream file("/proc/self/statm");
  double all = 0, resident = 0;
  file >> all >> resident;
  return resident * static_cast<double>(::sysconf(_SC_PAGESIZE)) / 1e6;
}

struct Club {
  Playing game;
  std::unique_ptr<rt::Canvas> canvas;
  std::vector<Ref<MapActor>> people;
  int drawn = 0;

  Club(int width, int height, const std::string& account = "10001")
      : canvas(rt::Canvas::inMemory(width, height)) {
    game.runtime->stage().fit(width, height);
    game.servers->game.change([&](sandbox::World& world) { world.player(10001).character.avatarId = 1; });
    game.enterClub(account);
    enter(1, 1);
    settle();
  }

  /// People who walk about, in as many looks.
  void enter(int count, std::size_t looks) {
    std::vector<int> numbers;
    for (int id = 20; id < 1000 && numbers.size() < looks; ++id) {
      const auto* row = ResManager::row<cspkg::CSResNPCAction>(id);
      if (row && row->walk && row->Profession != Actor::NPCTYPE_E_VAMPIRE) numbers.push_back(id);
    }
    for (int i = 0; i < count; ++i) {
      const auto person =
          InterfaceMgr::g_map->addActor(numbers[i % numbers.size()], {i % 12 + 1, i / 12 + 1}, 0);
      person.as<Actor>()->gotoState(ActorStateID::STATE_WALK_AROUND);
      people.push_back(person);
    }
  }

  /// Everybody shows all that they can do, then walks on.
  void showAll() {
    for (const char* action : {"dance_a", "dance_b", "dance_c", "sit_a", "sit_b", "talk"}) {
      for (const int direction : {0, 2}) {
        for (const auto& person : people) person->setAction(action, direction);
        second();
      }
    }
  }

  void leave() {
    for (const auto& person : std::exchange(people, {})) InterfaceMgr::g_map->removeActorReal(person);
  }

  void second() {
    for (int i = 0; i < game.runtime->frameRate(); ++i) {
      game.pass(game.runtime->frameLength());
      if (!game.runtime->stage().needsDrawing()) continue;
      ++drawn;
      game.runtime->stage().draw(*canvas);
      canvas->present();
    }
  }

  /// Files are read in real time.
  void settle() {
    for (int i = 0; i < 15; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
      second();
    }
  }
};

/// A second of a walking figure. Its share of 1000 ms is that of one core.
void WalkingFigure(benchmark::State& state) {
  Club club(static_cast<int>(state.range(0)), static_cast<int>(state.range(1)));
  club.drawn = 0;
  const std::clock_t start = std::clock();
  for (auto _ : state) club.second();
  const double seconds = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
  state.counters["drawn"] = club.drawn / static_cast<double>(state.iterations());
  state.counters["percent"] = 100 * seconds / static_cast<double>(state.iterations());
}
BENCHMARK(WalkingFigure)
    ->Args({1280, 720})
    ->Args({2340, 1080})
    ->Unit(benchmark::kMillisecond)
    ->Iterations(60);

void Memory(benchmark::State& state) {
  Club club(1280, 720);
  for (auto _ : state) {
    state.counters["new_MB"] = residentMegabytes();
    club.enter(60, 44);
    club.settle();
    club.showAll();
    state.counters["crowd_MB"] = residentMegabytes();
    club.leave();
    for (int i = 0; i < 60; ++i) club.second();
    state.counters["after_MB"] = residentMegabytes();
  }
}
BENCHMARK(Memory)->Unit(benchmark::kMillisecond)->Iterations(1);

/// Guests come, drink, leave stars and go. Each minute all stars are collected.
void AnHourOfGuests(benchmark::State& state) {
  Club club(1280, 720, "55555");
  const auto minutes = [&](int count) {
    for (int second = 0; second < 60 * count; ++second) {
      club.second();
      if (second % 60 == 0) InterfaceMgr::g_headIcons->collectAll(InterfaceMgr::g_user->actorHP);
      club.game.settle(1);  // answers and files take real time
    }
    club.settle();
    return residentMegabytes();
  };
  for (auto _ : state) {
    state.counters["start_MB"] = residentMegabytes();
    state.counters["ten_minutes_MB"] = minutes(10);
    state.counters["hour_MB"] = minutes(50);
  }
}
BENCHMARK(AnHourOfGuests)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
}  // namespace velora

BENCHMARK_MAIN();
