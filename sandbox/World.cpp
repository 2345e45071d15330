#include "sandbox/World.h"

#include <algorithm>
#include <ctime>

#include "sandbox/Answers.h"
#include "sandbox/Tables.h"

namespace velora::sandbox {

namespace {

constexpr std::uint32_t kFirstMoney = 5000, kFirstGold = 20;

}  // namespace

World::World(const std::filesystem::path& data)
    : tables_(loadTables(data / "tables")), newClub_(newClub(data / "NewClub.table")) {
  for (const MakeAnswers make : allAnswers()) answers_.push_back(make(*this));
}

World::~World() = default;

void World::begin(std::uint32_t now) {
  now_ = now;
  before_.clear();
}

void World::keep() {
  before_.clear();
}

void World::undo() {
  for (const auto& [uin, saved] : std::exchange(before_, {})) {
    players_.erase(uin);
    if (!saved.is_null()) players_.emplace(uin, Player::load(saved));
  }
}

Player& World::player(std::uint32_t uin) {
  const auto [found, isNew] = players_.try_emplace(uin, uin);
  Player& player = found->second;
  if (isNew) {
    player.money = kFirstMoney;
    player.gold = kFirstGold;
    player.stamina = level(1).maxSP;
    player.staminaSince = player.seen = now_;
    player.expansion = tables_->expansion.at(0).ExpansionID;
    player.decoration = newClub_;
    for (const auto& each : answers_) each->begin(player);
  }
  if (before_.contains(uin)) return player;
  if (player.seen < now_) {
    for (const auto& each : answers_) each->passTime(player, now_);
    if (day(player.seen) != day(now_)) {
      for (const auto& each : answers_) each->newDay(player);
    }
    player.seen = now_;
  }
  before_.emplace(uin, isNew ? nlohmann::json() : player.save());
  return player;
}

const cspkg::CSResUpgrade& World::level(std::uint32_t level) const {
  const auto& rows = tables_->upgrade;
  return rows.at(std::clamp<std::size_t>(level, 1, rows.size()) - 1);
}

void World::addExp(Player& player, std::uint32_t exp) const {
  player.exp = clampedSum(player.exp, exp);
  while (player.level < tables_->upgrade.size() && player.exp >= level(player.level + 1).Experience) {
    const auto& reached = level(++player.level);
    player.stamina = std::min<std::uint32_t>(player.stamina + reached.addSPbyLV, kMostStamina);
    for (const auto& reward : reached.rewards) {
      if (reward.type == 1) player.earn(reward.value);
    }
  }
}

std::uint32_t World::comfort(Player& player) const {
  GameUser::ComfortParts parts;
  for (const auto& each : answers_) each->comfort(player, parts);
  return static_cast<std::uint32_t>(std::max(GameUser::comfortOf(parts), 0));
}

std::int64_t World::day(std::uint32_t time) {
  const std::time_t seconds = time;
  std::tm local{};
  localtime_r(&seconds, &local);
  // Days of the calendar, counted without the changes of summer time.
  local.tm_hour = local.tm_min = local.tm_sec = 0;
  return timegm(&local) / 86400;
}

}  // namespace velora::sandbox
