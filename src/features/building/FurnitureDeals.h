#pragma once

// Buying and selling while the club is being furnished.
//
// Nothing is dealt with the server piece by piece. Purchases and sales are noted here, and the shown balance
// goes down by what is bought; saving the club sends them all at once. A sale is paid by the server. Paper
// money comes before gold, in buying, taking back and selling alike.

#include <cstdint>
#include <string>
#include <vector>

#include "shell/Obstacle.h"

namespace velora {

class FurnitureDeals {
 public:
  struct Sale {
    std::uint32_t id, endUseTime;
  };
  static constexpr int kMostSales = 128, kMostPurchases = 128;
  std::vector<std::uint32_t> buyListMoney, buyListGold;
  std::vector<Sale> sellListMoney, sellListGold;
  /// The comfort of the piece that was bought or sold last.
  int selectComfort = 0;

  /// False, and nothing changed, when it cannot be bought, for whatever reason.
  bool buyFrn(std::uint32_t frnID);
  /// One that was sold in this visit comes back for nothing.
  Obstacle mayPay(std::uint32_t frnID) const;
  /// For who can't pay a price in money now, but could with what the sales of this visit bring: to do it, they
  /// have to save first.
  Obstacle needsSaving(std::int64_t price, const std::string& deed) const;
  /// Whether one more would be more than the server takes at once.
  bool isBuyListFull() const { return buyListMoney.size() + buyListGold.size() >= kMostPurchases; }
  /// Sells a piece, or takes its purchase back if one was bought in this visit. False, and nothing changed,
  /// when no more can be sold.
  bool sellFrn(std::uint32_t frnID, std::uint32_t endUseTime);
  bool isInBuyList(std::uint32_t frnID, bool bMoney) const;
  bool isInSellList(std::uint32_t frnID, bool bMoney) const;

  /// What the purchases and sales of this visit come to. Costs are below 0.
  std::int64_t dealsInMoney() const;
  static std::int64_t dealsInGold();
  /// The balance before the purchases, which may be less than they cost.
  static std::int64_t savedMoney();
  static std::int64_t savedGold();
  bool hasDeals() const {
    return !buyListMoney.empty() || !buyListGold.empty() || !sellListMoney.empty() || !sellListGold.empty();
  }
  /// What has gone back since it was sold brings nothing; the player is told.
  void dropOver();
  /// Forgets them: the server has done them. The next total says what is left.
  void clearDeals();
  /// Takes all of them back.
  void undoDeals();
};

}  // namespace velora
