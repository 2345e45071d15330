#pragma once

// The player's own club: who they are, money and gold, level, stamina, what lies in the bag and in storage.
//
// The club reply fills it at sign-in (onGetRes); replies and gains change it through its functions, each of
// which stores the new value and fires the event that the screens listen to. Screens read the fields.
//
// Money has two parts. The server's total holds everything at once; what the player has still to pick up from
// the floor or out of a box is pending, and not shown yet. Who grants such money calls holdMoney(), who hands
// it over collectMoney(). Experience has the same two parts.

#include <algorithm>
#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "features/activities/festivals.schema.h"
#include "features/building/decoration.schema.h"
#include "features/membership/rights.schema.h"
#include "features/party/own-party.schema.h"
#include "features/profile/profile.schema.h"
#include "features/shop/deals.schema.h"
#include "features/vampires/guests.schema.h"
#include "wire/UInt64.h"

namespace cspkg {
struct CSClubRsp;
struct CSClubStatusValue;
struct CSResDecoration;
}  // namespace cspkg

namespace velora {

class GameUser : public IActionListener {
 public:
  GameUser();

  // --- who the player is ---

  std::uint32_t userid = 0;  // the account number, from the login
  std::string skey;          // the session key; no request goes out without one
  std::string dnaKey;        // of the last recharge, for the next one
  std::string clubName;

  // --- money and gold ---

  std::uint32_t clubMoney = 0;      // as shown: the server's total without what is pending
  std::uint32_t clubTempMoney = 0;  // pending
  std::uint32_t clubGold = 0;
  std::uint32_t currAddMoneyByConsumeWine = 0;  // brought by the vampire that has just come

  /// Takes a total. `refTempMoney` says that it is the server's: it still holds what is pending, and what the
  /// player has spent on furniture that is not saved yet. One of gold always is.
  void setMoney(std::int64_t moneyNow, bool refTempMoney = true);
  void setMoney(const wire::UInt64& total) { setMoney(signedTotal(total)); }
  /// A gain or a cost. The balance stays between 0 and GDef::MAX_UINT; so does gold.
  void addMoney(std::int64_t moneyAdd);
  void setGold(std::int64_t goldNow);
  void setGold(const wire::UInt64& total) { setGold(signedTotal(total)); }
  void addGold(std::int64_t goldAdd);

  /// The server has granted money that the player has still to collect.
  void holdMoney(std::uint32_t money);
  /// The player has collected some of it: it is shown now.
  void collectMoney(std::uint32_t money);

  // --- level and stamina ---

  int clubLevel = 0, clubExp = 0;
  int clubExpMax = 0;   // what the next level takes
  int clubTempExp = 0;  // experience that the player has still to pick up
  int clubAssets = 0, actorLevel = 0, clubPopularity = 0, actorHPMax = 0, makeDrinkLevel = 0;
  int actorHP = 0;            // stamina, 0 to 500
  int leftHPRecoverTime = 0;  // seconds until it grows, 0 to 300
  int nHolyLeftTime = 0;      // seconds of holy water left

  static constexpr int kRecoverTime = 300;

  /// The club's experience. A level comes from the server, with its total, which holds what is pending;
  /// without one, reaching the next level asks the server.
  /// A higher level adds its money and stamina: a reply's totals, which hold them already, are taken after
  /// it.
  void setExp(int expNow, int levelNow = -1);
  void addExp(std::int64_t exp);
  /// As with money. What was still to be picked up when a level is reached counts as collected.
  void holdExp(int exp);
  void collectExp(int exp);
  void setHP(std::int64_t curHP);
  void setLeftHPRecoverTime(std::int64_t seconds);
  /// The most that stamina grows back to.
  int maxSP() const;

  void onAction(const IEvent& event) override;

  // --- the club ---

  int clubExpandLevel = 0;
  int roomSizeX = 0, roomSizeY = 0;  // tiles
  int sceneID = 0;
  int bkID = 0;  // a background of its own, 0 for the scene's
  std::uint64_t serverTime = 0;

  /// Takes the reply that opens the club, and lays out the room.
  void onGetRes(const cspkg::CSClubRsp& info);
  /// Takes of such a reply what the player owns, and leaves the club as it stands.
  void onGetOwned(const cspkg::CSClubRsp& info);
  /// One of the club's numbers (CS_ID_), as items change them.
  void setStatusValue(int type, const cspkg::CSClubStatusValue& value);
  /// Whether a membership gift (GDef's numbers) was fetched. The highest bit of a byte is the lowest gift.
  static bool checkVipGet(int vipType, const std::vector<std::uint32_t>& data);

  // --- comfort, rating and charm ---

  int clubComfort = 0;
  int evaluation = 0;                                     // the day's rating
  std::array<int, 5> evalution_list{5, 10, 15, 20, 25};   // at which each kind of vampire comes
  std::array<int, 5> evalution_id{};                      // the vampire shown for each kind
  std::array<cspkg::CSNeutralVampire, 5> neutralVampire;  // by kind; id 0 for one not won yet
  int tmpVampireID = 0;                                   // the one that has just come
  cspkg::CSPartyData partyData;

  /// The server's value.
  void setComfort(int comfort, bool bCheckUnlockNPC = true);
  /// Adds it up anew from what stands in the club, the staff and so on.
  void setCalComfort();
  struct ComfortParts {
    int furniture = 0, rooms = 0, exchange = 0;  // flat
    double roomFactor = 1;
    int hired = 0;               // hundredths of a percent
    int sylex = 0, flowers = 0;  // flat, after the others
  };
  static int comfortOf(const ComfortParts& parts);

  void generateVampireLevel();
  /// From 1; 6 once every kind of vampire has been called.
  int getEvaluationLevel() const;
  int getEvaluationMax() const;
  int getCurrEvaluationMax() const;
  int getCurrEvaluationMin() const;
  const std::array<int, 5>& getEvaluationList() const { return evalution_list; }

  /// -1 leaves a value as it is, but for the popularity.
  void setPartyData(int currCharm, int maxCharm, int totalCharm, int charmLevel, int credit, int popularity);
  void addPartyCharm(int addCharm);
  void updateTotalCharmLevel();

  // --- bag and storage ---

  std::vector<cspkg::CSPackageItem> bagItems;
  std::vector<cspkg::CSStorageDecorationItem> buildItems;  // told apart by id and end of use

  /// Neither fires an event; the callers fire UI_UPDATE_BAG.
  void addToBag(std::uint32_t itemID, int num, bool bCheckExchangeTip = true);
  void removeFromBag(std::uint32_t itemID, int num);
  const cspkg::CSPackageItem* getBagItem(std::uint32_t id) const;

  void addToStorage(std::uint32_t frnID, int number, std::uint32_t endUseTime, bool updateUI = false);
  /// Takes pieces out. False, and nothing taken, when there are not so many of that end of use.
  bool useStorageFrn(std::uint32_t frnID, std::uint32_t endUseTime = 0, int num = 1);
  /// Rented pieces whose time has run out are gone.
  void dropOverStorage(std::int64_t now);
  bool isInStorage(std::uint32_t frnID) const;
  int getFrnNum(std::uint32_t frnID) const;
  void resetStorage(std::vector<cspkg::CSStorageDecorationItem> data) { buildItems = std::move(data); }
  void clearStorage() { buildItems.clear(); }

  // --- buying and selling while the club is being furnished ---
  //
  // Nothing is dealt with the server piece by piece. Purchases and sales are noted here, and the shown
  // balance goes down by what is bought; saving the club sends them all at once. A sale is paid by the
  // server. Paper money comes before gold, in buying, taking back and selling alike.

  struct Sale {
    std::uint32_t id, endUseTime;
  };
  static constexpr int kMostSales = 128, kMostPurchases = 128;
  std::vector<std::uint32_t> buyListMoney, buyListGold;
  std::vector<Sale> sellListMoney, sellListGold;
  /// What the last purchase or sale changed, for the totals on the screen. Costs are below 0.
  int selectPriceMoney = 0, selectPriceGold = 0, selectComfort = 0;

  /// False, and nothing changed, when it cannot be bought, for whatever reason.
  bool buyFrn(std::uint32_t frnID);
  /// Whether the balance is enough. One that was sold in this visit comes back for nothing.
  bool canPayFrn(std::uint32_t frnID) const;
  /// Whether one more would be more than the server takes at once.
  bool isBuyListFull() const { return buyListMoney.size() + buyListGold.size() >= kMostPurchases; }
  /// Sells a piece, or takes its purchase back if one was bought in this visit. False, and nothing changed,
  /// when no more can be sold.
  bool sellFrn(std::uint32_t frnID, std::uint32_t endUseTime);
  /// What is shown less than the server has, until the purchases are saved or taken back.
  std::int64_t spentMoney() const { return priceOf(buyListMoney, true); }
  /// What the purchases and sales of this visit come to. Costs are below 0.
  std::int64_t dealsInMoney() const;
  std::int64_t dealsInGold() const { return -priceOf(buyListGold, false); }
  bool hasDeals() const {
    return !buyListMoney.empty() || !buyListGold.empty() || !sellListMoney.empty() || !sellListGold.empty();
  }
  /// Forgets them: the server has done them. The next total says what is left.
  void clearDeals();
  /// Takes all of them back.
  void undoDeals();
  bool isInBuyList(std::uint32_t frnID, bool bMoney) const;
  bool isInSellList(std::uint32_t frnID, bool bMoney) const;
  /// False when this would be more than kMostSales.
  bool sellFrnMoney(std::uint32_t frnID, int num, std::uint32_t endUseTime) {
    return sell(sellListMoney, frnID, num, endUseTime);
  }
  bool sellFrnGold(std::uint32_t frnID, int num, std::uint32_t endUseTime) {
    return sell(sellListGold, frnID, num, endUseTime);
  }
  /// Takes back a purchase, with its price.
  void removeInBuyListMoney(std::uint32_t frnID) { takeBack(buyListMoney, frnID, true); }
  void removeInBuyListGold(std::uint32_t frnID) { takeBack(buyListGold, frnID, false); }
  void removeInSellListMoney(std::uint32_t frnID) { forgetSale(sellListMoney, frnID); }
  void removeInSellListGold(std::uint32_t frnID) { forgetSale(sellListGold, frnID); }

  // --- membership, gifts and the day ---

  cspkg::CSVIPRights vipRights;
  int nVermoVip = 0, nCalixVip = 0, nDunmarVip = 0, nVipKX = 0;
  bool bCalixVipYear = false, bCalixLuxury = false, bLoadVIP = false;
  std::uint32_t actType = 0, actCalixType = 0, actKXVip = 0;
  bool bHaveGetVermoGift = false, bHaveGetVermoGiftNew = false, bHaveGetCalixGift = false,
       bHaveGetCalixNewGift = false, bHaveGetLudexaGift = false, bHaveGetZPlusGift = false,
       bHaveGetZPlusNewGift = false, bHaveGetKXVipGift = false, bHaveGetKXVipGiftNew = false,
       bHaveGetTicketGift = false;
  std::uint32_t hasGetHallowmasVipGift = 0;  // 1 the furniture, 2 the outfit, 3 both
  std::uint32_t halloweenGift = 0;           // bits, see hasGetHalloweenGift()
  bool canGetSalary = false;
  std::uint32_t salaryType = 0;  // the day of the free gold, from 1
  std::uint32_t loginDays = 0, lottoTime = 0;
  bool canGetMoveIcrease = false, canGetFirstChargeGift = false, hasActivity = true;
  cspkg::CSCandyData candyData;
  std::vector<std::uint32_t> leftFreeMixerLucky;
  int diceWinCount = 0, diceLoseCount = 0;
  cspkg::CSPersonalInfo personInfo;

  /// The levels by which a paid membership lets furniture for gold come earlier.
  int getVipBuildLvRef() const;
  bool hasGetHalloweenGift(int index, bool isFarm) const {
    return halloweenGift >> (2 * index + 1 + (isFarm ? 1 : 0)) & 1;
  }
  void addCandy(std::uint32_t num);

 private:
  static std::int64_t signedTotal(const wire::UInt64& total) {
    return static_cast<std::int64_t>(std::min<std::uint64_t>(total.value(), INT64_MAX));
  }
  void takeOwned(const cspkg::CSClubRsp& info);
  void onLevelUp(int levelNow);
  int expMaxOf(int level) const;

  void showGold(std::int64_t gold);
  int memberPrice(const cspkg::CSResDecoration& row, bool bMoney) const;
  std::int64_t priceOf(const std::vector<std::uint32_t>& bought, bool bMoney) const;
  void tellDeal(const cspkg::CSResDecoration& row, std::int64_t money, std::int64_t gold, EventDef::Id event);
  bool sell(std::vector<Sale>& list, std::uint32_t frnID, int num, std::uint32_t endUseTime);
  void takeBack(std::vector<std::uint32_t>& list, std::uint32_t frnID, bool bMoney);
  static void forgetSale(std::vector<Sale>& list, std::uint32_t frnID);
};

/// A change of something that is counted in 32 bits: it stops at 0 and at the most that fits.
constexpr std::uint32_t clampedSum(std::uint32_t value, std::int64_t change) {
  const std::int64_t most = 0xFFFFFFFF;
  if (change > most) change = most;
  if (change < -most) change = -most;
  const std::int64_t sum = static_cast<std::int64_t>(value) + change;
  return static_cast<std::uint32_t>(sum < 0 ? 0 : sum > most ? most : sum);
}

}  // namespace velora
