#pragma once

// The older box for how many of a thing to buy or to sell. Only the masquerade still opens it; elsewhere
// BuyItemWindow has taken its place.

#include "shell/ItemDeals.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/PictureAt.h"

namespace cspkg {
struct CSResPackage;
}

namespace velora {

class UIOnBuy : public IUIModule {
 public:
  static constexpr int kMostInADeal = 100;

  /// Opens it for a thing to buy.
  static void buy(std::uint32_t item);

  void show(Ref<rt::DisplayObject> skin) override;
  void setBuyItemID(std::uint32_t item);
  void setSellItemID(std::uint32_t item);

 private:
  void set(std::uint32_t item, bool selling);
  void count(int count);
  int most() const;
  int held() const;
  std::uint32_t purse() const;
  void onOK();

  const cspkg::CSResPackage* item_ = nullptr;
  bool selling_ = false;
  BuyWith with_ = BuyWith::PaperMoney;
  std::uint32_t price_ = 0;
  int count_ = 1;
  PictureAt picture_;
};

}  // namespace velora
