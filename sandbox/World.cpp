#include "sandbox/World.h"

#include <algorithm>

#include "sandbox/FillLists.h"
#include "sandbox/Tables.h"

namespace velora::sandbox {

namespace {

constexpr std::uint32_t kFirstMoney = 5000, kFirstGold = 20;

}  // namespace

World::World(const std::filesystem::path& data)
    : tables_(loadTables(data / "tables")), newClub_(newClub(data / "NewClub.table")) {}

const cspkg::CSResUpgrade& World::level(std::uint32_t level) const {
  const auto& rows = tables_->upgrade;
  return rows.at(std::clamp<std::size_t>(level, 1, rows.size()) - 1);
}

Player& World::player(std::uint32_t uin, std::uint32_t now) {
  auto [found, isNew] = players_.try_emplace(uin);
  Player& player = found->second;
  if (isNew) {
    player.uin = uin;
    player.money = kFirstMoney;
    player.gold = kFirstGold;
    player.stamina = level(1).maxSP;
    player.staminaSince = now;
    player.expansion = tables_->expansion.at(0).ExpansionID;
    player.decoration = newClub_;
  }
  const std::uint32_t most = level(player.level).maxSP;
  if (player.stamina >= most) {
    player.staminaSince = now;
  } else {
    const std::uint32_t grown = std::min((now - player.staminaSince) / kStaminaTime, most - player.stamina);
    player.stamina += grown;
    player.staminaSince += grown * kStaminaTime;
  }
  return player;
}

void World::addExp(Player& player, std::uint32_t exp) const {
  player.exp += exp;
  while (player.level < tables_->upgrade.size() && player.exp >= level(player.level + 1).Experience) {
    const auto& reached = level(++player.level);
    player.stamina = std::min<std::uint32_t>(player.stamina + reached.addSPbyLV, kMostStamina);
    for (const auto& reward : reached.rewards) {
      if (reward.type == 1) player.money += reward.value;
    }
  }
}

cspkg::CSClubRsp World::club(const Player& player, std::uint32_t now) const {
  cspkg::CSClubRsp club;
  const auto status = [&](std::uint32_t type, auto set) {
    cspkg::CSClubStatus entry;
    entry.type = type;
    set(entry.value);
    club.status.Status.push_back(entry);
    club.status.total = static_cast<std::uint32_t>(club.status.Status.size());
  };
  status(cspkg::CS_ID_CLUB_NAME, [](auto& v) { v.clubName = std::string("Velora夜店"); });
  status(cspkg::CS_ID_PLAYER_MONEY, [&](auto& v) { v.money = player.money; });
  status(cspkg::CS_ID_PLAYER_ZB, [&](auto& v) { v.ZB = player.gold; });
  status(cspkg::CS_ID_CLUB_LEVEL, [&](auto& v) { v.clubLevel = player.level; });
  status(cspkg::CS_ID_CLUB_EXP, [&](auto& v) { v.clubExp = player.exp; });
  status(cspkg::CS_ID_PLAYER_SP, [&](auto& v) { v.sp = player.stamina; });
  status(cspkg::CS_ID_PLAYER_MAX_SP, [&](auto& v) { v.maxsp = level(player.level).maxSP; });
  status(cspkg::CS_ID_PLAYER_LEVEL, [&](auto& v) { v.playerLevel = player.level; });
  status(cspkg::CS_ID_EXPANSION_ID, [&](auto& v) { v.expansionId = player.expansion; });
  status(cspkg::CS_ID_CLUB_SCORE, [&](auto& v) { v.clubScore = player.score; });

  club.clubDecoration = player.decoration;
  club.storageDecoration = player.storage;
  club.clubPackage = player.bag;
  club.vampireList.items.resize(5);  // one of each kind, none invited yet
  club.vampireList.count = 5;
  club.ServerTime = wire::UInt64(std::uint64_t{now});
  club.leftUpdateSPTime = now - player.staminaSince;
  club.charater = player.character;
  club.sceneId = player.scene;
  return fillLists(club);
}

}  // namespace velora::sandbox
