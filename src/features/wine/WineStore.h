#pragma once

// The drinks of the club: what is in stock, how fast guests drink it, and what that brings.
//
// Stock is counted in portions. A batch, as one mixing makes it, is numberPerUnitWine of them, and a unit of
// stock has room for one batch. The server counts what guests buy; its records set the stock.

#include <cstdint>
#include <string>
#include <vector>

#include "features/wine/mixing.schema.h"
#include "tables/items.schema.h"

namespace velora {

/// A drink, unlocked or not.
struct WineStoreInfo {
  int id = 0, level = 1;
  std::uint32_t curStoreNum = 0;
  int stockCount = 0;                // units of stock
  std::uint32_t addStoreNum = 0;     // portions that are being mixed or wait for it at the server
  std::uint32_t preAddStoreNum = 0;  // portions that the player has just picked
  int timeForSale = 0;               // minutes until it is sold out; 0 when it is, or nearly
  int timePerUnit = 0;               // minutes in which guests drink a batch
  bool isStockUp = false;            // room for one more batch is being made
  int growsTo = 0;                   // units of stock, once that is there
  bool isLocked = false;
  bool canUnlock = false;  // the next one to be unlocked

  /// Its row of the wine table; an empty one when the table lacks it.
  const cspkg::CSResWine& row() const;
  std::uint32_t maxStoreNum() const { return stockCount * row().numberPerUnitWine; }
  /// What all portions come to at most, once everything is mixed.
  std::uint32_t coming() const { return curStoreNum + addStoreNum + preAddStoreNum; }
  /// What room for one more batch takes.
  cspkg::CSResWineUpgradeStockNeed stockNeed() const;
  /// Seconds until there is more room.
  double stockUpTime() const;
  /// More room will be there in so many seconds.
  void grow(std::uint32_t seconds);
};

/// The unlocked drinks, by their ids.
class WineStore {
 public:
  std::vector<WineStoreInfo> drinks;

  /// Takes a record that replaces all.
  void onGetWineStoreInfo(const cspkg::CSWineCabinet& cabinet);
  /// Takes one that may be older than what an answer has just told: it changes only the stock.
  void onGetServerTimerInfo(const cspkg::CSWineCabinet& cabinet);

  WineStoreInfo* find(int wineID);
  /// The one that is getting more room, or none. The server makes room for one at a time.
  WineStoreInfo* growing();

  /// Reckons anew how long everything lasts: with the stock, with new drinks and levels, and when the club
  /// has grown.
  void calcTimeForSale();

  /// What a portion brings on average.
  double getAvrSellMoney() const;
  /// What an hour's guests pay for what is in stock.
  std::uint32_t calculateWineIncom() const;
  /// The share of what guests ask for that is in stock, 0 to 1.
  double served() const;
  /// The drink that is sold out first. None when one is already, or nothing is there.
  const WineStoreInfo* getSellMinTime() const;
  /// What a guest asks for, in stock or not. The first drinks of the card are asked for more often.
  const WineStoreInfo* getRandomWine() const;

 private:
  std::uint32_t totalWeight() const;
};

}  // namespace velora
