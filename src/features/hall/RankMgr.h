#pragma once

// Who is most famous for the parties they gave: the server's list, and the player's own place in it.
//
// Both stay until the next answer. GET_RANK_INFO tells that there is a new list or place, or none.

#include <cstdint>
#include <optional>
#include <vector>

#include "base/Scope.h"

namespace velora {

class RankMgr {
 public:
  struct RankInfo {
    std::uint32_t rank = 0;  // from 1
    std::uint32_t uin = 0, hot = 0;
    bool operator==(const RankInfo&) const = default;
  };

  /// Asks for both; for the own place at most every ten seconds.
  void ask();
  /// None before the first answer.
  const std::optional<std::vector<RankInfo>>& getRankInfo() const { return ranks_; }
  /// The last question for it was in vain.
  bool hasFailed() const { return hasFailed_; }
  /// 0 for none.
  std::uint32_t myRank() const { return myRank_; }

 private:
  std::optional<std::vector<RankInfo>> ranks_;
  bool hasFailed_ = false;
  std::uint32_t myRank_ = 0;
  Subscription pause_;
  Scope asking_, scope_;
};

}  // namespace velora
