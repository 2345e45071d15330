#pragma once

// Plans that pay gold back. One is bought once, with Z币, and brings eight returns, one every 15 days, which
// the player collects by hand. Furniture comes with the purchase, and an outfit with the dearest plan.
//
// All plans come with the sign-in and with each answer. Whether a return is due goes by the server's clock.

#include <cstdint>
#include <string>
#include <vector>

#include "features/membership/PlanRules.h"
#include "shell/Act.h"

namespace velora {

class FinancialMgr {
 public:
  using Held = cspkg::CSFinancialPlanItem;

  void onGetFinancialInfo(const cspkg::CSFinancialPlan& plans);

  const std::vector<Held>& vceFinancialPlan() const { return plans_; }
  std::size_t count() const { return plans_.size(); }
  /// What all of them bring, from their first return to the last.
  std::uint32_t totalGold() const;
  /// The one of this type that still has returns, else a finished one, else none.
  const Held* getThePlan(std::size_t type) const;
  /// A finished plan can be bought again.
  Obstacle mayBuy(std::size_t type) const;

  static bool isDue(const Held& plan);
  /// Whether there is one to collect.
  bool canGetReturn() const;

  void sendBuyFinnacial(std::size_t type);
  void sendGetReturn(std::size_t type);
  /// Asks for the list alone.
  void sendGetFinancialInfo();
  /// One purchase or return at a time.
  Busy busy;

 private:
  std::string whyNotBought(wire::Said said);
  std::string whyNotReturned(std::uint32_t code);
  static std::uint32_t outfitOf(const PlanRules& plan);

  std::vector<Held> plans_;
  Scope scope_;
};

}  // namespace velora
