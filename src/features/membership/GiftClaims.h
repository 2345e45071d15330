#pragma once

// Collects the free gifts: a new player's gold, the day's bonus for the scene, and packages. What comes
// counts also when the gift centre has been closed meanwhile.
//
// Gold, bonus, the daily draw and the KX members' gift come back with the server's day. Whoever shows them
// hears UI_UPDATE_VIP_GIFT_STATUS.

#include <cstdint>

#include "shell/Act.h"

namespace cspkg {
struct CSChangeSceneGetSceneIncomeRsp;
}

namespace velora {

class GiftClaims {
 public:
  GiftClaims();

  // A new player's gold: the portion of the day MemberGifts::salaryType.
  void claimGold();
  const Busy& claiming() const { return claiming_; }
  Signal<std::uint32_t> goldCame;

  // The bonus: asked for by askBonus(), it waits until the player takes it. With nobody there to take it, it
  // is taken at once. As long as the drinks have brought nothing there is none yet, and it can be asked for
  // again.
  static bool hasBonus();
  void askBonus();
  Signal<> noBonusYet, bonusUnknown;  // the latter when no answer came
  void setTaker(bool there);
  std::uint32_t bonus() const { return bonus_; }
  void takeBonus();

  /// Fetches a package. It lies under the message button then.
  void fetchPackage(std::uint32_t id);
  const Busy& fetching() const { return fetching_; }
  Signal<> packageCame;

 private:
  void onBonus(const cspkg::CSChangeSceneGetSceneIncomeRsp& income);
  void checkDay();

  Busy claiming_, asking_, fetching_;
  std::uint32_t bonus_ = 0;
  bool takerThere_ = false;
  std::int64_t lastSeen_ = 0;  // the server's time
  Scope scope_;
};

}  // namespace velora
