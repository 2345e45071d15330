// What the club costs a machine without a graphics card:
//
//   xvfb-run -a -s "-screen 0 2560x1440x24" build/release/bench/crowd_bench
//
// In a window, the game's share of a core is to stay under 4 % with ten people and under 10 % at a party of 60,
// on a machine that does nothing else. The memory of the whole game with its servers: under 150 MB in a new
// player's club, under 220 MB with 60 guests of 44 looks, and much as before when they have left. After an
// hour of guests it is no more than after ten minutes.

#include <benchmark/benchmark.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "actors/Actor.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "club/GameMap.h"
#include "runtime/Window.h"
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

/// What the thread that runs the game has taken.
double threadSeconds() {
  timespec used{};
  ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
  return static_cast<double>(used.tv_sec) + static_cast<double>(used.tv_nsec) / 1e9;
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

/// First, while nothing is left over from others.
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

/// So many people in a real window, every other one of whom dances. What the game's own thread takes is its
/// share of a core.
void PeopleInWindow(benchmark::State& state) {
  const int people = static_cast<int>(state.range(0)), width = static_cast<int>(state.range(1)),
            height = static_cast<int>(state.range(2));
  Club club(width, height);
  club.enter(people, 44);
  for (std::size_t i = 0; i < club.people.size(); i += 2) {
    club.people[i].as<Actor>()->gotoState(ActorStateID::STATE_NONE);
    club.people[i]->setAction("dance_a", 0);
  }
  rt::Runtime& runtime = *club.game.runtime;
  rt::Window window(runtime, "Velora", width, height);
  std::jthread time([&](const std::stop_token& ended) {  // goes by as on a wall
    for (const rt::SystemClock clock; !ended.stop_requested();) {
      const std::int64_t before = clock.now();
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      club.game.clock.advance(clock.now() - before);
    }
  });
  for (auto _ : state) {
    constexpr int kWarm = 5000, kMeasured = 20'000;  // ms
    double start = 0;
    Scope scope;
    runtime.timers().after(scope, kWarm, [&] { start = threadSeconds(); });
    runtime.timers().after(scope, kWarm + kMeasured, [&] { runtime.quit(); });
    window.run();
    state.counters["percent"] = 100'000 * (threadSeconds() - start) / kMeasured;
  }
}
BENCHMARK(PeopleInWindow)
    ->Args({0, 1280, 720})
    ->Args({10, 1280, 720})
    ->Args({10, 2340, 1080})
    ->Args({60, 1280, 720})
    ->Unit(benchmark::kSecond)
    ->Iterations(1);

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
