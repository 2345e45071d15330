#pragma once

// Buying things for the bag.

#include <cstdint>
#include <functional>
#include <vector>

#include "base/Scope.h"

namespace velora {

struct ItemToBuy {
  std::uint32_t id = 0;
  int count = 0;
};
enum class BuyWith { PaperMoney = 0, Gold = 1 };

/// Buys them all in one deal. What was bought lies in the bag and the balance is right when `done` is called,
/// also after a lost answer; it hears whether the server has taken the deal.
void sendBuyItemsVec(Scope& scope, const std::vector<ItemToBuy>& items, BuyWith method,
                     std::function<void(bool bought)> done = {});

}  // namespace velora
