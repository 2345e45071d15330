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
#include "wire/UInt64.h"

namespace cspkg {
struct CSClubRsp;
struct CSClubStatusValue;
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
  // What pieces have cost that are bought and not saved yet: the server's totals still hold it.
  std::int64_t unsavedMoney = 0, unsavedGold = 0;

  /// Takes a total. `refTempMoney` says that it is the server's: it still holds what is pending, and what is
  /// not saved yet. One of gold always is.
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
  int clubAssets = 0, actorLevel = 0, clubPopularity = 0, actorHPMax = 0;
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

  // --- comfort, rating and charm ---

  int clubComfort = 0;
  int evaluation = 0;  // the day's rating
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

  // --- memberships, and what festivals have brought ---

  cspkg::CSVIPRights vipRights;
  int nVermoVip = 0, nCalixVip = 0, nDunmarVip = 0, nVipKX = 0;
  bool bCalixVipYear = false, bCalixLuxury = false, bLoadVIP = false;
  std::uint32_t actType = 0, actCalixType = 0, actKXVip = 0;
  std::uint32_t hasGetHallowmasVipGift = 0;  // 1 the furniture, 2 the outfit, 3 both
  std::uint32_t halloweenGift = 0;           // bits, see hasGetHalloweenGift()
  cspkg::CSCandyData candyData;
  std::vector<std::uint32_t> leftFreeMixerLucky;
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
