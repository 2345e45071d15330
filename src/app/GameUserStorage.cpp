// What the player keeps: the bag and the storage.

#include <algorithm>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/Rented.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

// Gives the first entry with this id, or `end()`. List may be const as well, which is how the
// const getters use it. The storage can hold several entries of one id, and callers then see the
// earliest of them.
template <class List>
auto withId(List& list, std::uint32_t id) {
  return std::find_if(list.begin(), list.end(), [&](const auto& entry) { return entry.id == id; });
}

}  // namespace

// --- bag ---

void GameUser::addToBag(std::uint32_t itemID, int num, bool bCheckExchangeTip) {
  // A count of zero or less changes nothing and skips the exchange check too.
  if (num <= 0) return;
  const auto found = withId(bagItems, itemID);
  if (found != bagItems.end()) {
    found->number = clampedSum(found->number, num);
  } else {
    cspkg::CSPackageItem item;
    item.id = itemID;
    item.number = num;
    bagItems.push_back(item);
  }
  if (bCheckExchangeTip) InterfaceMgr::g_exchangeManager->checkExchangeTips(static_cast<int>(itemID));
}

void GameUser::removeFromBag(std::uint32_t itemID, int num) {
  const auto found = withId(bagItems, itemID);
  if (found == bagItems.end() || num <= 0) return;
  // Taking more than there is stops at 0: an entry of 1 less 4 becomes 0 and is then erased, so
  // the bag keeps no empty entries.
  found->number = clampedSum(found->number, -num);
  if (found->number == 0) bagItems.erase(found);
}

// The pointer goes into `bagItems` itself. It may dangle after the next addToBag or removeFromBag,
// so use it at once.
const cspkg::CSPackageItem* GameUser::getBagItem(std::uint32_t id) const {
  const auto found = withId(bagItems, id);
  return found == bagItems.end() ? nullptr : &*found;
}

// --- storage ---

void GameUser::addToStorage(std::uint32_t frnID, int number, std::uint32_t endUseTime, bool updateUI) {
  if (number <= 0) return;
  // Entries merge when both the old and the new one have no end. A piece with an end gets an entry
  // of its own, even beside one with the same end.
  const auto stack = std::find_if(buildItems.begin(), buildItems.end(), [&](const auto& item) {
    return item.id == frnID && item.endUseTime == 0 && endUseTime == 0;
  });
  if (stack != buildItems.end()) {
    stack->number += number;
  } else {
    cspkg::CSStorageDecorationItem item;
    item.id = frnID;
    item.number = number;
    item.endUseTime = endUseTime;
    buildItems.push_back(item);
  }
  if (updateUI) fire(EventDef::UI_UPDATE_STORAGE);
}

// Looks at the first entry with exactly this id and end. It takes `num` whole or nothing: 6 out of
// a stack of 5 is refused, with no change and no event.
bool GameUser::useStorageFrn(std::uint32_t frnID, std::uint32_t endUseTime, int num) {
  const auto found = std::find_if(buildItems.begin(), buildItems.end(), [&](const auto& item) {
    return item.id == frnID && item.endUseTime == endUseTime;
  });
  if (found == buildItems.end() || num < 0 || found->number < static_cast<std::uint32_t>(num)) return false;
  found->number -= num;
  if (found->number == 0) buildItems.erase(found);
  fire(EventDef::UI_UPDATE_STORAGE);
  return true;
}

void GameUser::dropOverStorage(std::int64_t now) {
  std::vector<std::string> names;
  const auto goesBack = [&](const auto& item) {
    if (!Rented::isOver(item.endUseTime, static_cast<double>(now))) return false;
    // Names are gathered while the entry still exists. A piece without a row in the tables goes as
    // well, but unnamed.
    if (const auto* row = ResManager::row<cspkg::CSResDecoration>(item.id)) names.push_back(row->Name);
    return true;
  };
  // The event follows the removal, so whoever hears it finds the storage already without those
  // pieces.
  if (std::erase_if(buildItems, goesBack) > 0) fire(EventDef::UI_UPDATE_STORAGE);
  Rented::tellOver(names);
}

bool GameUser::isInStorage(std::uint32_t frnID) const {
  return withId(buildItems, frnID) != buildItems.end();
}

int GameUser::getFrnNum(std::uint32_t frnID) const {
  const auto found = withId(buildItems, frnID);
  return found == buildItems.end() ? 0 : static_cast<int>(found->number);
}

}  // namespace velora
