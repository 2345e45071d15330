#pragma once

// Buying and selling: things for the bag, and single pieces of furniture for the storage.
//
// A deal goes on when the screen that asked for it has closed. Once it is over, balance, bag and storage are
// right, also after a lost answer, and the player has been told what did not come of it. `done` hears whether
// all of it was done; it is not called when its scope has ended.

#include <cstdint>
#include <functional>
#include <vector>

#include "base/Scope.h"
#include "shell/Obstacle.h"
#include "wire/Said.h"

namespace velora {

struct ItemToBuy {
  std::uint32_t id = 0;
  int count = 0;
};
enum class BuyWith { PaperMoney = 0, Gold = 1 };
using DealDone = std::function<void(bool all)>;

/// The money or gold that a refused deal was short of; none when it was refused for something else.
Obstacle missingFor(wire::Said refusal);

/// Buys them all in one deal.
void sendBuyItemsVec(Scope& scope, const std::vector<ItemToBuy>& items, BuyWith method, DealDone done = {});
/// Sells things of the bag for their recycle price.
void sendSellItem(Scope& scope, ItemToBuy item, DealDone done = {});
/// Buys pieces into the storage, and leaves the club as it is.
void sendBuyFrn(Scope& scope, ItemToBuy piece, BuyWith method, DealDone done = {});

}  // namespace velora
