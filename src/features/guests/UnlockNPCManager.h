#pragma once

// The special guests whom the club has won by its comfort: from then on they come in like others, and each is
// announced once.

#include <vector>

#include "features/guests/IWonGuests.h"

namespace cspkg {
struct CSResSpecialGuest;
}

namespace velora {

class UnlockNPCManager : public IUnlockNPCManager, public IWonGuests {
 public:
  using Row = cspkg::CSResSpecialGuest;

  /// Those whom the server names at sign-in, and all others who are earned by then: it can name only ten.
  void onGetUnlockNPC(const std::vector<std::uint32_t>& ids);
  /// Adds and announces those who are newly earned.
  void checkNewUnlockNPC() override;

  /// In the order in which they were won.
  std::vector<const Row*> getUnlockNPC() const;
  /// Those of them for whom the club is good enough now.
  std::vector<const Row*> whoComes() const;
  bool isInUnlockNPCList(std::uint32_t id) const override;
  bool isSceneAllUnlock(std::uint32_t sceneID) const override;

 private:
  std::vector<std::uint32_t> unlocked_;
};

}  // namespace velora
