// How long a player waits, in real time and with the servers that the game brings along: from the start to
// the sign-in, which is to stay under 1.5 seconds, and from the accepted sign-in to the first picture of the
// club, under a second.

#include <benchmark/benchmark.h>

#include <thread>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "club/GameMap.h"
#include "tests/Playing.h"

namespace velora {
namespace {

using Clock = std::chrono::steady_clock;

void frame(Playing& game, Clock::time_point& next) {
  next += std::chrono::milliseconds(game.runtime->frameLength());
  std::this_thread::sleep_until(next);
  game.pass(game.runtime->frameLength());
}

void StartToSignIn(benchmark::State& state) {
  for (auto _ : state) {
    const auto started = Clock::now();
    Playing game;
    auto next = Clock::now();
    while (!game.control("btn_login")) frame(game, next);
    state.SetIterationTime(std::chrono::duration<double>(Clock::now() - started).count());
  }
}
BENCHMARK(StartToSignIn)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(5);

void SignInToClub(benchmark::State& state) {
  const auto canvas = rt::Canvas::inMemory(1280, 720);
  for (auto _ : state) {
    Playing game;
    game.runtime->stage().fit(1280, 720);
    game.servers->game.change([&](sandbox::World& world) {
      world.player(10001).character.avatarId = 1;  // has played before
    });
    game.signIn("10001");
    auto next = Clock::now();
    while (InterfaceMgr::g_user->skey.empty()) frame(game, next);
    const auto accepted = Clock::now();
    while (!InterfaceMgr::g_map->gameRunning()) frame(game, next);
    game.runtime->stage().draw(*canvas);
    canvas->present();
    state.SetIterationTime(std::chrono::duration<double>(Clock::now() - accepted).count());
  }
}
BENCHMARK(SignInToClub)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
}  // namespace velora

BENCHMARK_MAIN();
