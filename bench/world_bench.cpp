// What a request costs in a world of 25 players, each with 300 pieces of furniture. It is to stay under 5 ms.

#include <benchmark/benchmark.h>

#include "app/GameServer.h"
#include "app/poll.schema.h"
#include "runtime/TestRuntime.h"
#include "sandbox/GameServer.h"
#include "wire/JVTUtil.h"
#include "wire/codes.schema.h"

namespace velora::sandbox {
namespace {

const std::filesystem::path kData = VELORA_APP "/sandbox";
constexpr std::uint32_t kFirst = 10001, kPlayers = 25;

struct BusyWorld {
  BusyWorld() {
    server.change([](World& world) {
      for (std::uint32_t uin = kFirst; uin < kFirst + kPlayers; ++uin) {
        auto& pieces = world.player(uin).decoration.items;
        while (pieces.size() < 300) pieces.push_back(pieces.at(pieces.size() % 20));
      }
    });
  }

  rt::TemporaryFolder folder;
  rt::SystemClock clock;
  Accounts accounts;
  GameServer server{accounts, clock, kData, folder.path() / "world.db"};
};

/// One player's minute, from the request over the socket to its answer. An earned coin is written each time.
void Poll(benchmark::State& state) {
  BusyWorld busy;
  JVTUtil::instance().setUserInfo(kFirst, busy.accounts.signIn(kFirst));
  auto package = packageOf(&cspkg::CSPkgBody::onTimerEvent, &cspkg::CSOmTimerCmd::padOnTimerReq, 0);
  package.head.cmd = cspkg::CS_CMD_ON_TIMER_EVENT;
  const auto bytes = JVTUtil::instance().encode(&package)->bytes();
  const std::string body(bytes.begin(), bytes.end()), address = busy.server.address();
  const std::size_t path = address.find("/data");
  httplib::Client client(address.substr(0, path));
  for (auto _ : state) {
    busy.server.change([](World& world) { world.player(kFirst).earn(1); });
    const auto answer = client.Post(address.substr(path), body, "application/octet-stream");
    if (!answer || answer->status != 200) state.SkipWithError("no answer");
  }
}
BENCHMARK(Poll)->Unit(benchmark::kMillisecond);

/// One player moves a piece.
void Move(benchmark::State& state) {
  BusyWorld busy;
  for (auto _ : state) {
    busy.server.change([](World& world) { ++world.player(kFirst).decoration.items.back().xpos; });
  }
  state.counters["bytes"] = static_cast<double>(file_size(busy.folder.path() / "world.db"));
}
BENCHMARK(Move)->Unit(benchmark::kMillisecond);

/// One player earns money and looks at everybody, for whom time passes too.
void LookAtAll(benchmark::State& state) {
  BusyWorld busy;
  for (auto _ : state) {
    busy.server.change([](World& world) {
      world.player(kFirst).earn(1);
      for (std::uint32_t uin = kFirst; uin < kFirst + kPlayers; ++uin) world.comfort(world.player(uin));
    });
  }
}
BENCHMARK(LookAtAll)->Unit(benchmark::kMillisecond);

/// A world begins with what was kept.
void Start(benchmark::State& state) {
  const BusyWorld busy;
  copy_file(busy.folder.path() / "world.db", busy.folder.path() / "other.db");
  for (auto _ : state) World(kData, busy.folder.path() / "other.db");
}
BENCHMARK(Start)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace velora::sandbox

BENCHMARK_MAIN();
