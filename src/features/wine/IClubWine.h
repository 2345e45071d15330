#pragma once

// Drinks, the mixing queue and the stock, for other features.

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "app/InterfaceMgr.h"

namespace cspkg {
struct CSMixingGlass;
struct CSWineCabinet;
}  // namespace cspkg

namespace velora {

struct IClubWine {
  virtual ~IClubWine() = default;
  virtual void onGetWineStoreInfo(const cspkg::CSWineCabinet&) {}
  virtual void onGetWineMixedInfo(const cspkg::CSMixingGlass&) {}

  /// An unlocked drink.
  struct Drink {
    int id = 0, level = 0;
    std::uint32_t curStoreNum = 0;  // portions in stock
  };
  /// By their ids, which begin with 1 and leave none out.
  virtual std::vector<Drink> drinks() const { return {}; }
  /// What a guest orders, in stock or not; none from an empty cabinet. What guests buy leaves the stock by
  /// the server's count.
  virtual std::optional<Drink> getRandomWine() const { return {}; }
  /// What guests pay for a portion on average.
  virtual double getAvrSellMoney() const { return 0; }
  /// Portions of a drink that there is room for; 0 for a locked one.
  virtual int getMaxWineStockByID(int /*wineID*/) const { return 0; }
  /// Places of the mixing queue.
  virtual int getMixGlassNum() const { return 0; }
  /// What it costs to finish all mixing now; 0 when nothing is being mixed.
  virtual int getAllWineMixFshGold() const { return 0; }
  /// Where the last drink stands in the queue, -1 for an empty one.
  virtual int lastPlace() const { return -1; }
  /// Takes a drink out of its place in the queue.
  virtual void cancelMixing(int /*place*/) {}
  /// Begins to make room for one more batch of a drink.
  virtual void upWineStock(int /*wineID*/) {}
  /// More or fewer guests come than before.
  virtual void calcTimeForSale() {}

  /// The drink that is sold out next and in how many minutes, 0 for one that is already.
  virtual void tellNextSoldOut(std::string& /*name*/, int& /*minutes*/) {}
  /// How the cellar stands, for what the HUD says of it.
  struct Cellar {
    bool onSale = true;     // at least one drink has time left for sale
    bool allOnSale = true;  // every drink has
    bool soldOut = false;   // a drink's stock is 0
    bool hasRoom = false;   // for more than one batch of a drink
    bool mixing = false;
    double served = 0;  // how much of what guests ask for is in stock, 0 to 1
    std::uint32_t hourlyIncome = 0;
  };
  virtual Cellar cellar() const { return {}; }
};

inline Slot<IClubWine> g_clubWine;

}  // namespace velora
