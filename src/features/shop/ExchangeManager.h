#pragma once

// Materials for prizes: what the trader takes and gives.
//
// The server counts how often each exchange was done; often enough wins cups (Cups.h), whose comfort counts
// for the club. A material is a thing of the bag, or party credit.

#include <vector>

#include "app/GameServer.h"
#include "features/shop/ITrader.h"
#include "features/shop/exchange.schema.h"
#include "shell/Act.h"

namespace cspkg {
struct CSResExchange;
}

namespace velora {

class ExchangeManager : public IExchangeManager, public ITrader {
 public:
  using Row = cspkg::CSResExchange;
  static constexpr int kLock = 1000;  // ms from one exchange to the next

  void onGetExchangeData(const cspkg::CSPropExchangeInfo& info);
  /// How often an exchange was done.
  int getExchangeCount(std::uint32_t id) const;
  int getExchangeComfort() const override;

  /// What an exchange takes, slot by slot; those that take nothing have no name.
  struct Material {
    std::string name, picture;
    std::uint32_t held = 0, needed = 0;
    bool enough() const { return held >= needed; }
  };
  static std::vector<Material> materialsOf(const Row& row);
  /// How often it can still be done; none for always.
  std::optional<int> stockOf(const Row& row) const;
  Obstacle mayExchange(const Row& row) const;

  /// What it gives, as a list shows it.
  struct Gives {
    std::string name, picture;
  };
  static Gives prizeOf(const Row& row);

  void sendExchange(std::uint32_t id);
  const Busy& busy() const { return busy_; }

  /// The player got something: offers the exchange that lacks the least of all that take it.
  void checkExchangeTips(int itemID) override;
  void showSign(Actor& guest) override;

 private:
  const Row* tipFor(std::uint32_t item) const;
  void take(const Row& row, const cspkg::CSExchangePrizeRsp& given);
  static void tellGiven(const cspkg::CSExchangePrize& prize);

  std::vector<cspkg::CSPropExchangeInfoItem> done_;
  Busy busy_;
  Subscription lock_;
  Scope scope_;
};

}  // namespace velora
