// What the world keeps: nothing that was accepted is lost, nothing that was refused stays.

#include "sandbox/World.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>

#include <fstream>

#include "app/GameUser.h"
#include "runtime/TestRuntime.h"
#include "sandbox/Tables.h"

namespace velora::sandbox {
namespace {

constexpr std::uint32_t kNow = 1'700'000'000;

// Serves as a state of a player and as one of the world; in the file its name is "state diary".
struct Diary {
  static constexpr const char* kName = "diary";
  std::vector<std::string> days;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Diary, days)
};
// Holds a function, so it can live only as long as the World that has it.
struct Rumour {
  static constexpr const char* kName = "rumour";
  static constexpr bool kUnwritten = true;
  std::function<int()> told;  // nothing that could be written
};

class KeptWorld : public testing::Test {
 protected:
  KeptWorld() { start(); }
  void start() {
    // The old world has to close the file before the new one opens it, as in a real restart.
    world.reset();
    world = std::make_unique<World>(dataFolder(), file);
    world->begin(kNow);
  }
  /// All that the file holds, as one text.
  std::string kept() {
    // Closes the world so that the file can be read by itself. A test has to call start() before
    // it uses the world again.
    world.reset();
    std::string all;
    const Store store(file);
    for (const std::uint32_t owner : {0u, 10001u, 10002u}) {
      for (const auto& [name, text] : store.read(owner)) all += name + "=" + text + "\n";
    }
    return all;
  }
  std::vector<std::filesystem::path> damagedFiles() const {
    std::vector<std::filesystem::path> found;
    for (const auto& each : std::filesystem::directory_iterator(file.parent_path())) {
      if (each.path().filename().string().find("damaged") != std::string::npos) found.push_back(each.path());
    }
    return found;
  }

  // Declared before the world and so destroyed after it: the file is closed before its folder
  // goes.
  rt::TemporaryFolder folder;
  const std::filesystem::path file = folder.path() / "velora" / "world.db";
  std::unique_ptr<World> world;
};

TEST_F(KeptWorld, IsTheSameAfterARestart) {
  Player& player = world->player(10001);
  player.money = 77;
  player.name = "夜\"猫\xff";  // not all of it is a letter
  player.addToBag(301, 5);
  player.decoration.items.at(0).direction = 3;
  player.of<Diary>().days = {"one", "two"};
  world->of<Diary>().days = {"party at nine"};
  // A copy, because start() destroys the world and the player with it.
  const auto decoration = player.decoration;
  world->keep();

  start();
  EXPECT_TRUE(world->knows(10001));
  EXPECT_FALSE(world->knows(10002));
  Player& again = world->player(10001);
  EXPECT_EQ(again.money, 77u);
  // The byte that is no valid UTF-8 comes back as the replacement character; the quotation mark
  // and the rest survive.
  EXPECT_EQ(again.name, "夜\"猫\uFFFD");
  EXPECT_EQ(again.inBag(301), 5u);
  EXPECT_EQ(again.decoration, decoration);
  EXPECT_EQ(again.of<Diary>().days, (std::vector<std::string>{"one", "two"}));
  EXPECT_EQ(world->of<Diary>().days, std::vector<std::string>{"party at nine"});
}

TEST_F(KeptWorld, ForgetsWhatIsUndone) {
  world->player(10001).of<Diary>().days = {"one"};
  world->of<Diary>().days = {"one"};
  world->keep();
  const std::string before = kept();
  start();
  // More than a day later (86,400 seconds), so asking for the player also lets time pass and a new
  // day begin. That has to be undone too.
  world->begin(kNow + 100'000);
  Player& player = world->player(10001);
  player.money = 1;
  player.of<Diary>().days.push_back("two");
  world->of<Diary>().days.push_back("two");
  world->player(10002);
  world->undo();
  EXPECT_FALSE(world->knows(10002));
  EXPECT_EQ(world->player(10001).of<Diary>().days.size(), 1u);
  EXPECT_EQ(world->of<Diary>().days.size(), 1u);
  // The look at player 10001 above has opened changes again; begin() drops them, and the file must
  // still hold the same text.
  world->begin(kNow + 100'000);  // the step before it has not ended
  EXPECT_EQ(kept(), before);
}

TEST_F(KeptWorld, KeepsUnwrittenStatesFromStepToStepOnly) {
  const auto step = [this](int value, bool keeps) {
    world->begin(kNow);
    world->of<Rumour>().told = [value] { return value; };
    keeps ? world->keep() : world->undo();
  };
  step(1, true);
  step(2, false);
  // The undone step falls back to the function of the step before it, which was kept in memory.
  ASSERT_TRUE(world->of<Rumour>().told);
  EXPECT_EQ(world->of<Rumour>().told(), 1);
  EXPECT_EQ(kept().find(Rumour::kName), std::string::npos);
  start();
  EXPECT_FALSE(world->of<Rumour>().told);
}

TEST_F(KeptWorld, SetsADamagedFileAside) {
  world->player(10001).money = 77;
  world->keep();
  world.reset();
  const auto size = std::filesystem::file_size(file);
  const auto damage = [&](std::size_t from, std::size_t count) {
    std::fstream out(file, std::ios::in | std::ios::out | std::ios::binary);
    out.seekp(static_cast<std::streamoff>(from));
    out << std::string(count, 'x');
  };
  // Spoils the beginning of the file, so that nothing in it can be found any more.
  damage(0, 100);
  start();
  EXPECT_TRUE(std::filesystem::exists(world->damaged()));
  EXPECT_FALSE(world->knows(10001));
  world->player(10001);
  world->keep();
  world.reset();
  // This time the first 4096 bytes stay whole, and the damage behind them has to be noticed.
  damage(4096, size - 4096);
  start();
  EXPECT_FALSE(world->damaged().empty());
  // The second damaged file has not replaced the first.
  EXPECT_EQ(damagedFiles().size(), 2u);
  world.reset();
  std::filesystem::resize_file(file, 0);
  start();
  EXPECT_FALSE(world->damaged().empty()) << "it was never empty";
  // damaged() speaks of this start only: the file made anew is in order, though the older ones
  // still lie beside it.
  start();
  EXPECT_TRUE(world->damaged().empty());
}

TEST_F(KeptWorld, ReadsRecordsThatHaveLostAField) {
  world.reset();
  // Written past the World, as its own records would not look like this: "lost" is a field that
  // nobody knows, and most others are missing.
  Store(file).write({{10001, "money", "77"},
                     {10001, "character", R"({"lost":[1],"avatarId":2,"list":[{"avatarId":2,"lost":5}]})"}});
  start();
  const Player& player = world->player(10001);
  EXPECT_EQ(player.character.avatarId, 2u);
  ASSERT_EQ(player.character.list.size(), 1u);
  EXPECT_EQ(player.character.list.front().avatarId, 2u);
}

TEST_F(KeptWorld, SetsAsideAStateThatItCannotReadAnyMore) {
  world->player(10001).money = 77;
  world->keep();
  world.reset();
  // A number where a list belongs, so the state can't be read.
  Store(file).write({{10001, "state diary", R"({"days":5})"}});  // what another version could have made of it
  start();
  EXPECT_TRUE(world->player(10001).of<Diary>().days.empty());
  // Takes the name "state diary" again, which must not overwrite the text that was set aside.
  world->player(10001).of<Diary>().days = {"one"};
  world->keep();
  start();
  EXPECT_EQ(world->player(10001).of<Diary>().days, std::vector<std::string>{"one"});
  EXPECT_EQ(world->player(10001).money, 77u);
  // The unreadable text is still in the file, under another name.
  EXPECT_NE(kept().find(R"({"days":5})"), std::string::npos);
}

TEST_F(KeptWorld, TimePassesWhileItRests) {
  world->player(10001).stamina = 0;
  world->keep();
  start();
  // No step touches the player in between, so three recoveries are made up for at once when the
  // player is asked for.
  world->begin(kNow + 3 * GameUser::kRecoverTime);
  EXPECT_EQ(world->player(10001).stamina, 3u);
}

TEST_F(KeptWorld, TimeNeverGoesBack) {
  const auto nowAt = [&](std::uint32_t clock) {
    world->begin(clock);
    // Without some change keep() would write nothing, and the time would be lost at the restart
    // below.
    world->player(10001).money += 1;
    world->keep();
    return world->now();
  };
  EXPECT_EQ(nowAt(kNow + 1000), kNow + 1000);
  EXPECT_EQ(nowAt(kNow), kNow + 1000);  // set back
  // The clock has moved on by 60 seconds since it was set back, and so does the time: 1000 + 60.
  EXPECT_EQ(nowAt(kNow + 60), kNow + 1060);
  start();  // begins a step at kNow
  // The step in start() has put the clock back from kNow + 60 to kNow without moving the time, so
  // 90 seconds are added to 1060.
  EXPECT_EQ(nowAt(kNow + 90), kNow + 1060 + 90);
  EXPECT_EQ(nowAt(kNow + 5000), kNow + 5000);  // the clock has caught up
  EXPECT_EQ(nowAt(60), kNow + 5000);           // it stands at 1970
  // The clock leaps by decades from 60 to kNow, but a step adds a day at most.
  EXPECT_EQ(nowAt(kNow), kNow + 5000 + 24 * 60 * 60) << "set, and still a little behind";
}

/// Two players give each other money until somebody kills the process. One number is told for each gift that
/// was kept.
[[noreturn]] void giveUntilKilled(const std::filesystem::path& file, int tell) {
  World world(dataFolder(), file);
  for (std::uint32_t gifts = 1;; ++gifts) {
    world.begin(kNow + gifts);
    // Two players and the shared state change in one step, so a step kept by halves would show as
    // numbers that don't fit together.
    world.player(10001).pay(1);
    world.player(10002).earn(1);
    world.of<Diary>().days.assign(1, std::to_string(gifts));
    world.keep();
    // Told only after keep(), so the number told is never ahead of the file. _exit() leaves
    // without the cleanup that belongs to the parent process.
    if (write(tell, &gifts, sizeof gifts) != sizeof gifts) _exit(1);
  }
}

TEST_F(KeptWorld, OutlivesAKilledProgram) {
  for (int round = 0; round < 8; ++round) {
    // Closed before the fork, so that the child doesn't inherit an open world.
    world.reset();
    std::filesystem::remove_all(file.parent_path());
    int pipe[2];
    ASSERT_EQ(::pipe(pipe), 0);
    const pid_t giver = fork();
    ASSERT_GE(giver, 0);
    if (giver == 0) giveUntilKilled(file, pipe[1]);
    // With this end still open here, the last reading loop would wait forever after the giver's
    // death.
    close(pipe[1]);
    std::uint32_t kept = 0, next = 0;
    // Waits for 20 gifts in the first round, 57 in the second and 279 in the last, so that the
    // kill strikes at different moments.
    while (kept < 20u + 37u * static_cast<std::uint32_t>(round)) {
      ASSERT_EQ(read(pipe[0], &kept, sizeof kept), static_cast<ssize_t>(sizeof kept));
    }
    kill(giver, SIGKILL);
    waitpid(giver, nullptr, 0);
    while (read(pipe[0], &next, sizeof next) == static_cast<ssize_t>(sizeof next)) kept = next;
    close(pipe[0]);

    start();
    // Everybody starts with 5000, so what player 10002 has beyond that is the number of gifts in
    // the file.
    const std::uint32_t gifts = world->player(10002).money - 5000;
    // One more than was told if the kill came between keep() and the telling.
    EXPECT_TRUE(gifts == kept || gifts == kept + 1) << gifts << " of " << kept;
    EXPECT_EQ(world->player(10001).money, 5000 - gifts);
    EXPECT_EQ(world->of<Diary>().days, std::vector<std::string>{std::to_string(gifts)});
    EXPECT_TRUE(world->damaged().empty());
  }
}

TEST_F(KeptWorld, BeginsAnewWithoutItsFileEvenIfItWasKilled) {
  world->player(10001).money = 77;
  world->keep();
  // Copied while the world is open, since closing it may clear this log away.
  std::filesystem::copy(file.string() + "-wal", folder.path() / "left");
  world.reset();
  std::filesystem::remove(file);
  // Now the log of the old world lies beside a file that is gone. It must neither bring the player
  // back nor count as damage.
  std::filesystem::rename(folder.path() / "left", file.string() + "-wal");
  start();
  EXPECT_FALSE(world->knows(10001));
  EXPECT_TRUE(world->damaged().empty());
}

}  // namespace
}  // namespace velora::sandbox
