#pragma once

// The vampire turntable of a party room: the turn under way, who has bet on which vampire, and what came of
// it.
//
// The server owns turns, draws and money. A turn takes bets for 150 seconds; then the light turns, 13 seconds
// later everybody learns who has won, and half a minute after the draw the table is cleared. What the player
// has won is there already, but counts only when it is shown, which waits for the end of a duel with dice, or
// when the player leaves.
//
// UI_UPDATE_BET_INFO tells that bets have changed, UI_UPADTE_SELF_BET and UPDATE_BET_INFO bring a line for
// each new one, UI_UPDATE_BET_RESULT tells of a new result.

#include <array>
#include <string>
#include <vector>

#include "base/Scope.h"
#include "features/turntable/ITurntable.h"
#include "features/turntable/TurntableRules.h"
#include "features/turntable/turntable.schema.h"

namespace velora {

class VampireTableMgr : public ITurntable {
 public:
  struct TotalBetInfo {
    std::uint64_t totalMoney = 0;
    std::uint32_t totalPlayer = 0;  // bets
  };
  static constexpr int kVampires = TurntableRules::kVampires;

  VampireTableMgr();

  void sendVampireTurntableBet(std::uint32_t money, int vampire);

  bool isInRoom() const override;
  std::string countdown() const override;
  /// The light turns, and nobody knows yet who has won.
  bool isTurning() const { return isTurning_; }
  /// The time for bets is over, until the next turn.
  bool isClosed() const;
  std::uint32_t startTime() const { return startTime_; }
  std::uint32_t ownBet(int vampire) const { return own_[vampire]; }
  bool hasBet() const;
  /// What the light has chosen, and what the player gets; empty until it shows, and from the next turn on.
  std::string outcome() const;
  /// The vampire of that outcome.
  int drawn() const { return static_cast<int>(drawn_); }
  const TotalBetInfo& total(int vampire) const { return totals_[vampire]; }
  /// The lines of this turn's bets, oldest first.
  const std::vector<std::string>& lines() const { return lines_; }
  /// The last ten vampires, oldest first.
  const std::vector<std::uint32_t>& getVampireTurntableHistoryResult() const { return history_; }
  std::uint32_t getBetAmountToday() const { return today_; }
  /// "1.6"
  static std::string rateOf(int vampire);

 private:
  /// To bet in this turn.
  std::int64_t secondsLeft() const;
  void onOneBet(const rtppkg::CSVampireTurntableOneBetInfoRsp& bet);
  /// Counts a bet without taking money.
  void count(std::uint32_t uin, int vampire, std::uint32_t money);
  void onTurn(const rtppkg::CSVampireTurntableGetBetInfoRsp& turn);
  void onDraw(const rtppkg::CSVampireTurntableResultRsp& draw);
  /// The result shows and the table is cleared so long after the draw.
  void waitForResult(std::int64_t sinceDraw);
  void showResultInfo();
  /// What came of the player's bets.
  void tellOwnResults();
  void showMaxWinner();
  void clearTableState();
  void leave();
  /// Money that was won and not shown yet is the player's now.
  void collect();

  std::uint32_t startTime_ = 0,
                nextTime_ = 0;   // of this turn and the next, in s of the server; 0 for unknown
  std::uint32_t shownTurn_ = 0;  // the last whose result the player has seen
  bool isTurning_ = false, isDrawn_ = false;
  std::array<std::uint32_t, kVampires> own_{};
  std::array<TotalBetInfo, kVampires> totals_{};
  std::vector<std::string> lines_;
  std::vector<std::uint32_t> history_;
  std::uint32_t today_ = 0;
  std::uint32_t drawn_ = 0, won_ = 0;
  std::uint32_t held_ = 0;  // of what was won, until it is shown
  struct Result {
    std::uint32_t vampire = 0, won = 0;
  };
  static std::string textOf(const Result& result, bool hasBet);
  std::vector<Result> untold_;
  struct Winner {
    std::uint32_t uin = 0, money = 0;
  } best_;
  Scope turn_, scope_;
};

}  // namespace velora
