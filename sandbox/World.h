#pragma once

// What the game server knows of its players, for as long as it runs.

#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>

#include "app/club.schema.h"
#include "tables/tables.schema.h"

namespace velora::sandbox {

struct Player {
  std::uint32_t uin = 0;
  std::uint32_t money = 0, gold = 0;
  std::uint32_t level = 1, exp = 0;
  std::uint32_t stamina = 0;
  std::uint32_t staminaSince = 0;  // when it last grew, in seconds
  std::uint32_t expansion = 0, scene = 1;
  std::uint32_t score = 0;  // the day's rating
  cspkg::CSClubDecorationList decoration;
  cspkg::CSStorageDecorationList storage;
  cspkg::CSClubPackageList bag;
  cspkg::CSCharacter character;
};

/// Rules that need the tables and the time. One thread at a time uses it: lock first.
class World {
 public:
  static constexpr std::uint32_t kStaminaTime = 300;  // seconds for one point
  static constexpr std::uint32_t kMostStamina = 500;

  /// `data` holds the tables and the club of a new player, see Tables.h.
  explicit World(const std::filesystem::path& data);

  std::mutex mutex;
  const cspkg::CSResourceRsp& tables() const { return *tables_; }

  /// The player as of now; a new one has a small furnished club and no character yet.
  Player& player(std::uint32_t uin, std::uint32_t now);

  const cspkg::CSResUpgrade& level(std::uint32_t level) const;
  /// Adds experience, with the levels and their gifts that come of it.
  void addExp(Player& player, std::uint32_t exp) const;

  cspkg::CSClubRsp club(const Player& player, std::uint32_t now) const;

 private:
  const std::shared_ptr<const cspkg::CSResourceRsp> tables_;
  const cspkg::CSClubDecorationList newClub_;
  std::map<std::uint32_t, Player> players_;
};

}  // namespace velora::sandbox
