#pragma once

// What plans cost and pay back, as the game shows it and the built-in server does it.

#include <array>
#include <cstdint>

#include "base/Day.h"
#include "features/membership/charge.schema.h"

namespace velora {

struct PlanRules {
  static constexpr std::uint32_t kReturns = 8, kPause = 15 * kDay;  // s

  const char* name;
  std::uint32_t price;  // in Z币
  std::uint32_t gold;   // of each return
  // What comes with the purchase:
  std::uint32_t furniture;
  std::uint32_t mensOutfit = 0, womensOutfit = 0;

  /// From when on the next return can be collected, in seconds of the server's time.
  static std::uint32_t dueTime(const cspkg::CSFinancialPlanItem& plan) {
    return plan.lastReturnTime + kPause;
  }
};

/// By their type, CS_FINANCIAL_PLAN_TYPE_.
inline constexpr std::array<PlanRules, 4> kPlans{{{"初级理财计划", 10, 25, 30020},
                                                  {"中级理财计划", 50, 125, 30021},
                                                  {"高级理财计划", 300, 750, 30022},
                                                  {"钻石理财计划", 1000, 2500, 30023, 97, 98}}};

}  // namespace velora
