/*
 * Runs the world in steps and remembers how each one found it. player() and newPlayer() note a
 * player's earlier state in playersBefore_ at the first touch; keep() writes the differences from
 * it in one go, and undo() puts it back. The features' answers are asked in turn when time passes,
 * a day begins, a player is new or comfort is summed up. A step has to start with begin(), since
 * player() brings people up to now().
 */
#include "sandbox/World.h"

#include <algorithm>
#include <ctime>

#include "app/GDef.h"
#include "base/Attempt.h"
#include "base/Day.h"
#include "sandbox/Answers.h"
#include "sandbox/People.h"
#include "sandbox/Tables.h"

namespace velora::sandbox {

namespace {

constexpr std::uint32_t kFirstMoney = 5000, kFirstGold = 20;
constexpr std::uint32_t kNobody = 0;  // owns in the file what belongs to no player
constexpr const char* kTime = "time";

}  // namespace

World::World(const std::filesystem::path& data, const std::filesystem::path& file)
    : tables_(loadTables(data / "tables")),
      newClub_(newClub(data / "NewClub.table")),
      folder_(file.parent_path()),
      store_(file) {
  const Store::Texts kept = store_.read(kNobody);
  readKept(kept, kTime, time_, setsAside(kNobody));
  // Both start equal, so that keep() finds only what has changed since.
  states_ = statesBefore_ = States(kept, setsAside(kNobody));
  Claims requests("request");
  for (const MakeAnswers make : allAnswers()) {
    answers_.push_back(make(*this));
    answers_.back()->claim(requests);
  }
}

World::~World() = default;

Unreadable World::setsAside(std::uint32_t owner) {
  return [this, owner](const std::string& name) { store_.setAside(owner, name); };
}

void World::begin(std::uint32_t clock, std::uint32_t milliseconds) {
  undo();
  milliseconds_ = milliseconds;
  // With now and clock at 1000, a clock set back to 400 leaves now at 1000; when it shows 460, the
  // 60 seconds since are added, which makes 1060.
  if (clock >= time_.now) {
    time_.now = clock;
  } else if (clock > time_.clock) {
    // A clock that stood at 1970 leaps by decades when it is set.
    time_.now += std::min(clock - time_.clock, kDay);
  }
  time_.clock = clock;
}

void World::keep() {
  std::vector<Store::Change> changes;
  const auto from = [&changes](std::uint32_t owner) {
    return [&changes, owner](const std::string& name, std::string text) {
      changes.push_back({owner, name, std::move(text)});
    };
  };
  // A new player is compared with an empty Player, so what was set up for a newcomer counts as
  // changed.
  for (const auto& [uin, before] : playersBefore_) {
    players_.at(uin).changes(before ? *before : Player(uin), from(uin));
  }
  states_.changes(statesBefore_, from(kNobody));
  // Time alone is no reason to write: it goes into the file only along with another change.
  if (!changes.empty()) {
    changes.push_back({kNobody, kTime, writeKept(time_)});
    store_.write(changes);
  }
  // Reached only after the write. If that throws, the earlier states are still here for undo().
  playersBefore_.clear();
  statesBefore_ = states_;
  for (const auto& call : std::exchange(whenKept_, {})) attempt("what a step says", call);
}

// References that player() gave out for these players are invalid afterwards, as their entries are
// erased.
void World::undo() {
  whenKept_.clear();
  for (auto& [uin, before] : std::exchange(playersBefore_, {})) {
    players_.erase(uin);
    if (before) players_.emplace(uin, std::move(*before));
  }
  states_ = statesBefore_;
}

Player& World::player(std::uint32_t uin) {
  // Time passes for a player once in a step. This also ends the recursion if an answer asks for
  // the same player while time is passing.
  if (playersBefore_.contains(uin)) return players_.at(uin);
  auto found = players_.find(uin);
  if (found == players_.end()) {
    const Store::Texts kept = store_.read(uin);
    if (kept.empty()) return newPlayer(uin);
    found = players_.emplace(uin, Player::load(uin, kept, setsAside(uin))).first;
  }
  Player& player = found->second;
  player.advance = &the<Advance>();
  // Copied before time passes, so that what time does to the player is kept or undone with the
  // step.
  playersBefore_.emplace(uin, player);
  if (player.seen < now()) {
    for (const auto& each : answers_) each->passTime(player, now());
    // However many days have gone by, newDay() is called once, after all answers have let the time
    // pass.
    if (day(player.seen) != day(now())) {
      for (const auto& each : answers_) each->newDay(player);
    }
    player.seen = now();
  }
  return player;
}

bool World::knows(std::uint32_t uin) const {
  return players_.contains(uin) || store_.has(uin) || findPerson(uin);
}

Player& World::newPlayer(std::uint32_t uin) {
  playersBefore_.emplace(uin, std::nullopt);
  Player& player = players_.emplace(uin, uin).first->second;
  player.advance = &the<Advance>();
  player.money = kFirstMoney;
  player.gold = kFirstGold;
  player.stamina = level(1).maxSP;
  player.staminaSince = player.seen = now();
  player.expansion = tables_->expansion.at(0).ExpansionID;
  player.decoration = newClub_;
  settle(player, *tables_);
  for (const auto& each : answers_) each->begin(player);
  return player;
}

// Level 0 gives the first row, and a level beyond the table the last.
const cspkg::CSResUpgrade& World::level(std::uint32_t level) const {
  const auto& rows = tables_->upgrade;
  return rows.at(std::clamp<std::size_t>(level, 1, rows.size()) - 1);
}

std::uint32_t World::flow(const Player& player) const {
  const auto size =
      std::ranges::find(tables_->expansion, player.expansion, &cspkg::CSResExpansion::ExpansionID);
  return size == tables_->expansion.end() ? 0 : size->FlowOfPeoplePerMin;
}

void World::addExp(Player& player, std::uint32_t exp) const {
  player.exp = clampedSum(player.exp, exp);
  // Experience is a total that no level uses up. If levels 2 and 3 need 100 and 300, going from 50
  // to 320 reaches both, with the gifts of both.
  while (player.level < tables_->upgrade.size() && player.exp >= level(player.level + 1).Experience) {
    const auto& reached = level(++player.level);
    player.stamina = std::min<std::uint32_t>(player.stamina + reached.addSPbyLV, GDef::MAX_HP);
    for (const auto& reward : reached.rewards) {
      if (reward.type == 1) player.earn(reward.value);
    }
  }
}

std::uint32_t World::comfort(Player& player) const {
  GameUser::ComfortParts parts;
  for (const auto& each : answers_) each->comfort(player, parts);
  // A negative sum would turn into a huge number without the lower bound.
  return static_cast<std::uint32_t>(std::max(GameUser::comfortOf(parts), 0));
}

std::int64_t World::day(std::uint32_t time) {
  const std::time_t seconds = time;
  std::tm local{};
  localtime_r(&seconds, &local);
  // Days of the calendar, counted without the changes of summer time.
  local.tm_hour = local.tm_min = local.tm_sec = 0;
  // Reading the local date as if it were UTC makes every day equally long: 2 January 1970 is day 1
  // in any time zone.
  return timegm(&local) / kDay;
}

}  // namespace velora::sandbox
