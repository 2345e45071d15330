#pragma once

// Collects the free gifts: a new player's gold, the day's bonus for the scene, and packages. One request of a
// kind is under way at a time. What it brings counts also when the gift centre has been closed meanwhile;
// after a lost answer the player's belongings are asked for.
//
// Gold and bonus come back with the server's day. Whoever shows them hears UI_UPDATE_VIP_GIFT_STATUS.

#include <cstdint>
#include <functional>

#include "base/Signal.h"

namespace cspkg {
struct CSChangeScenePkg;
}

namespace velora {

class GiftClaims {
 public:
  GiftClaims();

  // A new player's gold: the portion of the day GameUser::salaryType.
  static constexpr int kPortions = 6;
  void claimGold();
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
  Signal<> packageCame;

 private:
  void onBonus(const cspkg::CSChangeScenePkg& reply);
  /// True when the request may go out; it has to be set to false when it has ended.
  bool begin(bool& underWay);
  void checkDay();
  /// Nobody knows what became of a request: it ends when the player's belongings are known.
  void askAnew(bool& underWay, std::function<void()> then = {});

  bool claiming_ = false, asking_ = false, fetching_ = false;
  std::uint32_t bonus_ = 0;
  bool takerThere_ = false;
  std::int64_t lastSeen_ = 0;  // the server's time
  Scope scope_;
};

}  // namespace velora
