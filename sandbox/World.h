#pragma once

// The world behind the game server: its tables, its time, its players, and the features' answers that rule
// it.
//
// Everything happens in steps, one for each request: begin() sets the time, the answers work on the players,
// and keep() or undo() ends it. What a step has changed, of one player or of many, is kept in the world's
// file together or not at all, and only that is written. What a step says to players who are connected leaves
// when it is kept (whenKept). One thread at a time uses it: lock first.

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

#include "sandbox/Player.h"
#include "tables/Rows.h"
#include "tables/tables.schema.h"

namespace velora::sandbox {

class Answers;

class World {
 public:
  /// `data` holds the tables and the club of a new player, see Tables.h. `file` is where the world is kept;
  /// an empty one: nowhere.
  explicit World(const std::filesystem::path& data, const std::filesystem::path& file = {});
  ~World();

  std::mutex mutex;
  const cspkg::CSResourceRsp& tables() const { return *tables_; }
  /// A row of the tables by its key, and a whole table, as ResManager gives them to the game.
  template <class Row>
  const Row* row(std::uint32_t key) const {
    return findRow(rows<Row>(), key);
  }
  template <class Row>
  std::span<const Row> rows() const {
    return rowsOf<Row>(*tables_);
  }
  const std::vector<std::unique_ptr<Answers>>& answers() const { return answers_; }
  /// Where features keep what is too large for a state, such as pictures. Empty: nowhere.
  const std::filesystem::path& folder() const { return folder_; }

  // --- steps ---

  /// Begins a step, at a time in seconds by the machine's clock, and the milliseconds behind them. A step
  /// before it that has not ended is undone.
  void begin(std::uint32_t clock, std::uint32_t milliseconds = 0);
  /// The machine's time. Never goes back: after somebody has set the clock back, time goes on from where it
  /// was until the clock has caught up, by a day at most from step to step.
  std::uint32_t now() const { return time_.now; }
  std::int64_t nowInMilliseconds() const { return std::int64_t{time_.now} * 1000 + milliseconds_; }
  /// Keeps what has changed in this step. Throws when it can't be written; the step is still to be undone
  /// then.
  void keep();
  /// Sets the world back to how it was before this step.
  void undo();
  /// Calls once this step is kept, in the order of these calls; never, if it is undone.
  void whenKept(std::function<void()> call) { whenKept_.push_back(std::move(call)); }

  // --- players ---

  /// The player as of now. Who has never been here gets a small furnished club, and no character yet.
  Player& player(std::uint32_t uin);
  /// Whether somebody with this number lives here.
  bool knows(std::uint32_t uin) const;

  // --- what belongs to no player ---

  /// The state of a feature that all players share, such as what was said to everybody. It is declared like
  /// those of players, see Player.h.
  template <class State>
  State& of() {
    return states_.of<State>();
  }
  /// Where the file lies now that was found damaged when the world began; empty when all was well.
  const std::filesystem::path& damaged() const { return store_.damaged(); }

  // --- rules that all features share ---

  const cspkg::CSResUpgrade& level(std::uint32_t level) const;
  /// How many guests come to a player's club each minute, as its size has it.
  std::uint32_t flow(const Player& player) const;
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
  /// The world's time, and what the clock said then.
  struct Time {
    std::uint32_t now = 0, clock = 0;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Time, now, clock)
  };
  Player& newPlayer(std::uint32_t uin);
  Unreadable setsAside(std::uint32_t owner);

  const std::shared_ptr<const cspkg::CSResourceRsp> tables_;
  const cspkg::CSClubDecorationList newClub_;
  const std::filesystem::path folder_;
  Store store_;
  Time time_;
  std::uint32_t milliseconds_ = 0;
  std::vector<std::function<void()>> whenKept_;
  std::map<std::uint32_t, Player> players_;  // those who were asked for since the start
  States states_;                            // those that all players share
  // As this step found them: its players, none for new ones, and the shared states.
  std::map<std::uint32_t, std::optional<Player>> playersBefore_;
  States statesBefore_;
  std::vector<std::unique_ptr<Answers>> answers_;
};

}  // namespace velora::sandbox
