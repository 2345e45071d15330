// What the player makes of the cellar: new drinks and better ones, more places to mix, room for stock, and
// the materials that these take.

#include <algorithm>

#include "app/GameUser.h"
#include "app/TaskFinishEvent.h"
#include "features/wine/ClubWine.h"
#include "features/wine/WineNotices.h"
#include "features/wine/codes.schema.h"
#include "shell/ItemDeals.h"
#include "shell/Needs.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

// Spends the player's money, gold and materials on the cellar. A deed goes into the line through
// add(), and its prepare step checks whether it is allowed when its turn has come, not when the
// player tapped. The answer sets the purse to the server's totals and brings bag, store_ and
// mixed_ up to date. Starting, hurrying and cancelling more room share the kind Stock, so one of
// them at a time can wait, while queryAddStockResult() asks whether the time is up.
int WineMixGlassInfo::held() const {
  const auto* item = InterfaceMgr::g_user->getBagItem(unlockMaterialID);
  return item ? static_cast<int>(item->number) : 0;
}

// Not negative: with 5 needed and 2 in the bag it is 3, with 7 in the bag it is 0. An id of 0
// stands for no material, whatever the count says.
int WineMixGlassInfo::missing() const {
  return unlockMaterialID == 0 ? 0 : std::max(unlockMaterialCount - held(), 0);
}

namespace {

/// What an upgrade needs from purse and bag.
Obstacle mayPay(const std::vector<WineMixGlassInfo>& materials, std::uint32_t price) {
  // Materials come before money, so a player who lacks both is told of the materials.
  if (std::ranges::any_of(materials, [](const auto& each) { return each.missing() > 0; })) {
    return {.text = "材料不足哦！"};
  }
  return needsMoney(price);
}

/// Whether nothing is in the way. The player reads what is: what was asked for before may have taken the
/// money.
bool isFree(const Obstacle& obstacle) {
  obstacle.tell();
  return !obstacle;
}

void takeFromBag(const std::vector<WineMixGlassInfo>& materials) {
  for (const auto& each : materials) {
    InterfaceMgr::g_user->removeFromBag(each.unlockMaterialID, each.unlockMaterialCount);
  }
  fire(EventDef::UI_UPDATE_BAG);
}

}  // namespace

// --- drinks ---

Obstacle ClubWine::mayUnlock(int wineID) {
  const auto* row = ResManager::row<cspkg::CSResWine>(wineID, 1);
  // Drinks are unlocked in the order of their ids: with 3 in the store the next is 4. Asking for 6
  // then names the club level if that is too low, and otherwise the earlier drinks. Asking for 2,
  // which is there already, gets the second text whatever the level.
  const int next = static_cast<int>(store_.drinks.size()) + 1;
  if (row && wineID >= next &&
      InterfaceMgr::g_user->clubLevel < static_cast<int>(row->unlockRequireClubLevel)) {
    return {.text = "<font color='#ff0033' size='20'>解锁需要夜店等级" +
                    std::to_string(row->unlockRequireClubLevel) + "<br/>您等级不足</font>"};
  }
  if (!row || wineID != next) return {.text = "请先解锁前面的酒水"};
  return needsMoney(row->unlockRequirePaperMoney);
}

void ClubWine::unlockWine(int wineID) {
  add(Unlock, &Cmd::unlockWineReq,
      [this, wineID](auto& request) {
        request.wineId = static_cast<std::uint32_t>(wineID);
        return isFree(mayUnlock(wineID));
      },
      &Cmd::unlockWineRsp,
      {.take =
           [this](const cspkg::CSWineMakingUnlockWineRsp& unlocked) {
             InterfaceMgr::g_user->setMoney(unlocked.totalMoney);
             if (unlocked.materialDeleted != 0) takeFromBag({{unlocked.materialDeleted, 1}});
             // The answer brings a whole cabinet, which may lack the drink asked for, so the
             // notice below looks it up again.
             store_.onGetWineStoreInfo(unlocked.wineCabinet);
             fireTaskEvent(TaskFinishEvent::UNLOCK_WINE);
           },
       .isDone = [this, wineID] { return store_.find(wineID) != nullptr; },
       .over =
           [this, wineID](bool done) {
             const auto* drink = store_.find(wineID);
             if (done && drink) WineNotices::unlocked(*drink);
           }});
}

std::vector<WineMixGlassInfo> ClubWine::materialsOf(const cspkg::CSResWine& row) {
  std::vector<WineMixGlassInfo> materials;
  for (const auto& each : row.upgradeMaterial) {
    if (each.id != 0) materials.push_back({each.id, static_cast<int>(each.quantity)});
  }
  return materials;
}

bool ClubWine::canLevelUp(const WineStoreInfo& drink) {
  // Comfort, materials and money are not looked at here; mayLevelUp() adds them.
  return !drink.isLocked && drink.level < WineRules::kLevels &&
         static_cast<int>(drink.row().upgradeWineClubLevel) <= InterfaceMgr::g_user->clubLevel;
}

Obstacle ClubWine::mayLevelUp(int wineID) {
  const WineStoreInfo* drink = store_.find(wineID);
  if (!drink || !canLevelUp(*drink)) return {.text = "现在还不能升级这种酒水"};
  const auto& row = drink->row();
  if (InterfaceMgr::g_user->clubComfort < static_cast<int>(row.upgradeWineComfort)) {
    return {.text = "奢华度不够,需要达到" + std::to_string(row.upgradeWineComfort)};
  }
  return mayPay(materialsOf(row), row.upgradeWinePaperMoney);
}

void ClubWine::upLvlWine(int wineID) {
  // Read at the tap, as isDone compares with this level: from level 3, a store that shows 4 means
  // that the upgrade went through. Just the number is kept, since the pointer may be stale when
  // the answer comes.
  const WineStoreInfo* before = store_.find(wineID);
  add(LevelUp, &Cmd::upgradeWineReq,
      [this, wineID](auto& request) {
        request.wineId = static_cast<std::uint32_t>(wineID);
        return isFree(mayLevelUp(wineID));
      },
      &Cmd::upgradeWineRsp,
      {.take =
           [this](const cspkg::CSWineMakingUpgradeWineRsp& upgraded) {
             InterfaceMgr::g_user->setMoney(upgraded.money);
             if (auto* drink = store_.find(static_cast<int>(upgraded.wineId))) {
               // Taken before the level is written, so row() is read in the same state in which
               // mayLevelUp() read it.
               takeFromBag(materialsOf(drink->row()));
               drink->level = static_cast<int>(upgraded.level);
               store_.calcTimeForSale();
             }
             fireTaskEvent(TaskFinishEvent::LEVELUP_WINE);
           },
       .isDone =
           [this, wineID, level = before ? before->level : 0] {
             const auto* drink = store_.find(wineID);
             return drink && drink->level > level;
           },
       .over =
           [this, wineID](bool done) {
             const auto* drink = store_.find(wineID);
             if (done && drink) WineNotices::levelUp(*drink);
           }});
}

// --- places ---

const cspkg::CSResMixingGlass* ClubWine::nextGlass() const {
  // What the next glass takes stands in the row of the present one; the row after it is looked up
  // just to see that there is one. With glass 3, row 4 must exist and row 3 is returned. If 3 is
  // the last, the result is null.
  return ResManager::row<cspkg::CSResMixingGlass>(mixed_.mixGlassID + 1)
             ? ResManager::row<cspkg::CSResMixingGlass>(mixed_.mixGlassID)
             : nullptr;
}

std::vector<WineMixGlassInfo> ClubWine::materialsOf(const cspkg::CSResMixingGlass& row) {
  std::vector<WineMixGlassInfo> materials;
  for (const auto& [id, count] : {std::pair(row.unlockMaterial1ID, row.unlockMaterial1Count),
                                  std::pair(row.unlockMaterial2ID, row.unlockMaterial2Count),
                                  std::pair(row.unlockMaterial3ID, row.unlockMaterial3Count),
                                  std::pair(row.unlockMaterial4ID, row.unlockMaterial4Count)}) {
    if (id != 0) materials.push_back({id, static_cast<int>(count)});
  }
  return materials;
}

Obstacle ClubWine::mayOpenNextGlass() const {
  const auto* row = nextGlass();
  if (!row) return {.text = "调酒槽已经全部打开"};
  if (InterfaceMgr::g_user->clubLevel >= static_cast<int>(row->unlockClubLevel)) return Obstacle::none();
  return {.text = "需要夜店等级 " + std::to_string(row->unlockClubLevel)};
}

Obstacle ClubWine::mayAddGlass() const {
  // Must come first: it turns away the case without a next glass, in which nextGlass() is null and
  // would be dereferenced below.
  if (auto obstacle = mayOpenNextGlass()) return obstacle;
  const auto* row = nextGlass();
  return mayPay(materialsOf(*row), row->unlockPaperMoney);
}

void ClubWine::upLvlWineMixGlass() {
  add(Glass, &Cmd::unlockMixingGlassReq, [this](auto&) { return isFree(mayAddGlass()); },
      &Cmd::unlockMixingGlassRsp,
      {.take =
           [this](const cspkg::CSWineMakingUnlockMixingGlassRsp& added) {
             InterfaceMgr::g_user->setMoney(added.totalPaperMoney);
             // What was used is read from the answer, not from the table as for a drink's level,
             // so it does not depend on mixGlassID, which changes below.
             takeFromBag({{added.material1UsedID, static_cast<int>(added.material1UsedCount)},
                          {added.material2UsedID, static_cast<int>(added.material2UsedCount)},
                          {added.material3UsedID, static_cast<int>(added.material3UsedCount)},
                          {added.material4UsedID, static_cast<int>(added.material4UsedCount)}});
             mixed_.mixGlassID = static_cast<int>(added.mixingGlassId);
             fireTaskEvent(TaskFinishEvent::UNLOCK_WINE_CUP);
           },
       .isDone = [this, before = mixed_.mixGlassID] { return mixed_.mixGlassID > before; }});
}

// --- room ---

Obstacle ClubWine::mayAddStock(int wineID) {
  const WineStoreInfo* drink = store_.find(wineID);
  if (!drink) return {.text = "还没有解锁这种酒水"};
  if (drink->stockCount >= WineRules::kMostUnits) return {.text = "酒槽已满！"};
  // One drink at a time gets more room, so growth of another one blocks this one too.
  if (store_.growing()) return {.text = "正在升级库存中......."};
  const std::uint32_t price = drink->stockNeed().papaerMoney;
  return needsMoney(price);
}

void ClubWine::upWineStock(int wineID) {
  add(
      Stock, &Cmd::addStockReq,
      [this, wineID](auto& request) {
        request.wineId = static_cast<std::uint32_t>(wineID);
        return isFree(mayAddStock(wineID));
      },
      &Cmd::addStockRsp, stockDeed([this, wineID, before = unitsOf(wineID)] {
        // There are two ways to be done: the drink is growing, or its units have already gone up,
        // as when the answer leaves no time to wait. From 2 units, both "2 and growing" and a
        // plain 3 count.
        return getStockID() == wineID || unitsOf(wineID) > before;
      }));
}

// 0 means that this drink is not getting more room. For one that is, the price is at least 1, even
// if finishGold() gives 0.
int ClubWine::getStockGold(int wineID) {
  const WineStoreInfo* drink = store_.find(wineID);
  // Even when the last second has just gone by, the server may still see it.
  return drink && drink->isStockUp ? std::max(WineRules::finishGold(drink->stockUpTime()), 1) : 0;
}

void ClubWine::finishUpStock(int wineID, int goldUsed) {
  add(
      Stock, &Cmd::addStockReq,
      [this, wineID, goldUsed](auto& request) {
        // The gold was fixed at the call and is not reckoned anew now. The method is what sets
        // this apart from upWineStock(), which uses the same request.
        request = {.wineId = static_cast<std::uint32_t>(wineID),
                   .addMethod = cspkg::CS_WINE_MAKING_ADD_STOCK_METHOD_GOLD,
                   .accelerateGold = static_cast<std::uint32_t>(goldUsed)};
        // The growth may have ended while the errand waited; then nothing is sent and no gold is
        // spent.
        return getStockID() == wineID;
      },
      &Cmd::addStockRsp,
      stockDeed([this, wineID, before = unitsOf(wineID)] { return unitsOf(wineID) > before; }));
}

int ClubWine::unitsOf(int wineID) {
  const WineStoreInfo* drink = store_.find(wineID);
  return drink ? drink->stockCount : 0;
}

Deed<cspkg::CSWineMakingAddStockRsp> ClubWine::stockDeed(std::function<bool()> isDone) {
  return {.take =
              [this](const cspkg::CSWineMakingAddStockRsp& stock) {
                InterfaceMgr::g_user->setGold(std::int64_t{stock.totalGoldLeft});
                InterfaceMgr::g_user->setMoney(stock.totalPaperMoneyLeft);
                const int id = static_cast<int>(stock.wineId), units = WineRules::unitsOf(stock.stockCount);
                // No time left means that the room is there already, so tellStock() ends the
                // growth. Otherwise the drink is marked as growing for the seconds left.
                if (stock.addStockTimeLeftInSecond == 0) return tellStock(id, units);
                if (auto* drink = store_.find(id)) {
                  drink->stockCount = units;
                  drink->grow(stock.addStockTimeLeftInSecond);
                  fireTaskEvent(TaskFinishEvent::LEVELUP_WINE_MAX);
                }
              },
          .isDone = std::move(isDone)};
}

void ClubWine::tellStock(int wineID, int units) {
  auto* drink = store_.find(wineID);
  if (!drink) return;
  drink->stockCount = units;
  drink->isStockUp = false;
  constexpr int kNoticeFrom = 2;  // the club's level
  if (InterfaceMgr::g_user->clubLevel >= kNoticeFrom) WineNotices::moreRoom(*drink);
  fireTaskEvent(TaskFinishEvent::LEVELUP_WINE_MAX);
}

void ClubWine::cancelUpStock(int wineID) {
  add(Stock, &Cmd::cancelAddStockReq,
      [this, wineID](auto& request) {
        request.wineId = static_cast<std::uint32_t>(wineID);
        return getStockID() == wineID;
      },
      &Cmd::cancelAddStockRsp,
      {.take =
           [this](const cspkg::CSWineMakingCancelAddStockRsp& cancelled) {
             InterfaceMgr::g_user->setMoney(cancelled.totalPaperMoney);
             if (auto* drink = store_.find(static_cast<int>(cancelled.wineId))) drink->isStockUp = false;
           },
       .isDone = [this, wineID] { return getStockID() != wineID; }});
}

void ClubWine::queryAddStockResult(int wineID) {
  // Each question begins a longer pause. A success resets it, so the next growth does not inherit
  // the wait.
  stock_.begin();
  add(StockResult, &Cmd::finishAddStockReq,
      [this, wineID](auto& request) {
        request.wineId = static_cast<std::uint32_t>(wineID);
        return getStockID() == wineID;
      },
      &Cmd::finishAddStockRsp,
      {.take =
           [this](const cspkg::CSWineMakingFinishAddStockRsp& done) {
             tellStock(static_cast<int>(done.wineId), WineRules::unitsOf(done.stockCount));
             stock_.reset();
           },
       .refused =
           [this, wineID](wire::Said said) {
             // Three cases: if the time is not up, the drink goes on growing; on another error of
             // this command its growth is dropped without new units; a refusal that is not this
             // command's says nothing about the drink and changes nothing.
             const bool notYet = said.code == cspkg::CS_WINE_MAKING_FINISH_ADD_STOCK_ERROR_TIME_NOT_EXPIRED;
             const bool known = said.member == cspkg::CS_WINE_MAKING_CMD_FINISH_ADD_STOCK_ERROR_RSP;
             if (auto* drink = store_.find(wineID); drink && known && !notYet) drink->isStockUp = false;
             return Obstacle::none();  // it is only a question
           },
       .aloud = false});
}

// --- missing materials ---

int ClubWine::priceOfMissing(const std::vector<WineMixGlassInfo>& materials) {
  int gold = 0;
  for (const auto& each : materials) {
    const auto* item = ResManager::row<cspkg::CSResPackage>(each.unlockMaterialID);
    // A material without a row in the item table adds nothing. With 5 needed, 2 held and a price
    // of 10 gold, 30 is added.
    if (item) gold += each.missing() * static_cast<int>(item->priceInGold);
  }
  return gold;
}

void ClubWine::buyMissing(const std::vector<WineMixGlassInfo>& materials) {
  std::vector<ItemToBuy> items;
  for (const auto& each : materials) {
    if (each.missing() > 0) items.push_back({each.unlockMaterialID, each.missing()});
  }
  // Comes before the busy check, so a player who lacks nothing gets no message during another
  // purchase.
  if (items.empty()) return;
  if (buying_) return MsgBox::ShowMsgBox(kStillBusy);
  // Purchases do not go through add(), so this flag keeps a second tap from buying the same again.
  // It is set before sending, as the callback clears it, whatever the outcome.
  buying_ = true;
  sendBuyItemsVec(scope_, items, BuyWith::Gold, [this](bool) { buying_ = false; });
}

}  // namespace velora
