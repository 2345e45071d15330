#pragma once

// The world behind the game server: its tables, its time, its players, and the features' answers that rule
// it.
//
// Everything happens in steps, one for each request: begin() sets the time, the answers work on the players,
// and keep() or undo() ends it. One thread at a time uses it: lock first.

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "sandbox/Player.h"
#include "tables/tables.schema.h"

namespace velora::sandbox {

class Answers;

class World {
 public:
  static constexpr std::uint32_t kMostStamina = 500;

  /// `data` holds the tables and the club of a new player, see Tables.h.
  explicit World(const std::filesystem::path& data);
  ~World();

  std::mutex mutex;
  const cspkg::CSResourceRsp& tables() const { return *tables_; }
  const std::vector<std::unique_ptr<Answers>>& answers() const { return answers_; }

  // --- steps ---

  /// Begins a step at a time in seconds.
  void begin(std::uint32_t now);
  std::uint32_t now() const { return now_; }
  /// Keeps what has changed in this step.
  void keep();
  /// Sets all players back to how they were before this step.
  void undo();

  // --- players ---

  /// The player as of now. Who has never been here gets a small furnished club, and no character yet.
  Player& player(std::uint32_t uin);
  /// Whether somebody with this number lives here.
  bool knows(std::uint32_t uin) const { return players_.contains(uin); }

  // --- rules that all features share ---

  const cspkg::CSResUpgrade& level(std::uint32_t level) const;
  /// Adds experience, with the levels and their gifts that come of it.
  void addExp(Player& player, std::uint32_t exp) const;
  /// What the club is worth to its guests, from the parts of all features.
  std::uint32_t comfort(Player& player) const;
  /// The day that a time in seconds belongs to. Days begin at local midnight.
  static std::int64_t day(std::uint32_t time);

  /// The feature that offers this interface; without one, an Interface whose own functions do nothing.
  template <class Interface>
  Interface& the() {
    for (const auto& each : answers_) {
      if (auto* found = dynamic_cast<Interface*>(each.get())) return *found;
    }
    static Interface nothingYet;
    return nothingYet;
  }

 private:
  const std::shared_ptr<const cspkg::CSResourceRsp> tables_;
  const cspkg::CSClubDecorationList newClub_;
  std::uint32_t now_ = 0;
  std::map<std::uint32_t, Player> players_;
  std::map<std::uint32_t, nlohmann::json>
      before_;  // the players of this step, as it found them; null for new ones
  std::vector<std::unique_ptr<Answers>> answers_;
};

}  // namespace velora::sandbox
