#pragma once

// How many of one thing to buy or to sell. The count goes by tap, and ever faster while a button is held; it
// stops at what the purse pays, what the bag or the club takes and 99.

#include "features/shop/BuyItemWindowUI.h"
#include "shell/ItemDeals.h"
#include "shell/Obstacle.h"

namespace velora {

/// Counting up and down.
struct DealCount {
  static constexpr int kMostInADeal = 99;
  static constexpr int kHoldStep = 100,
                       kFaster = 500;  // ms: between two steps, and until each gets larger by one

  /// The most that can be bought: never less than are chosen already.
  static int mostToBuy(int chosen, std::uint32_t purse, std::uint32_t price, int held);
  /// So many for a total price, by who holds some already.
  static Obstacle mayBuy(std::int64_t total, BuyWith with, int held);
  /// By how much a step changes the count after a button was held for so long.
  static int step(std::int64_t heldFor) { return static_cast<int>(heldFor / kFaster); }
};

class BuyItemWindow : public BuyItemWindowUI {
 public:
  /// Shows the box for a thing of the bag. Nothing shows for one that the table does not have.
  static void buy(std::uint32_t item);
  static void sell(std::uint32_t item);
  /// The same for a piece of furniture, which is put into the storage. Who has no room for it is told before.
  static void buyFurniture(std::uint32_t piece);

 private:
  enum class Deal { BuyItem, BuyFurniture, SellItem };
  struct Ware {
    Deal deal = Deal::BuyItem;
    std::uint32_t id = 0, price = 0;
    BuyWith with = BuyWith::PaperMoney;
    std::string name, description, picture;
  };

  static void open(Ware ware);
  void onCompCreated() override;
  void setWare(Ware ware);
  void showCount();
  void setCount(int count);
  int most() const;
  int held() const;
  std::uint32_t purse() const;
  /// One way or the other, for as long as the button is held.
  void hold(trelis::Button& button, int way);
  void onOK();

  Ware ware_;
  int count_ = 1;
  std::int64_t since_ = 0;  // when the button went down
  Scope holding_;
};

}  // namespace velora
