// What the club is worth to its guests: comfort, the day's rating, and the charm of its owner.

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/TaskFinishEvent.h"
#include "app/UnsavedFurniture.h"
#include "base/Log.h"
#include "runtime/Runtime.h"
#include "tables/ResManager.h"
#include "tables/social.schema.h"

namespace velora {

// Besides storing the value, this reports to the tasks and may look for newly unlocked guests,
// which setCalComfort() does not do. With the check on, g_unlockNPC must be set.
void GameUser::setComfort(int comfort, bool bCheckUnlockNPC) {
  trace("comfort is ", comfort);
  clubComfort = comfort;
  fire(EventDef::UI_UPDATE_COMFORT);
  fireTaskEvent(TaskFinishEvent::COMFORT);
  if (bCheckUnlockNPC) InterfaceMgr::g_unlockNPC->checkNewUnlockNPC();
}

int GameUser::comfortOf(const ComfortParts& p) {
  const double flat = double(p.furniture) + p.rooms + p.exchange;
  // Whole hundredths of a percent leave no more than a rounding error behind the comma.
  return static_cast<int>(flat * (p.roomFactor + p.hired / 10000.0) + p.sylex + p.flowers + 1e-6);
}

void GameUser::setCalComfort() {
  // A function that may be unset, which counts as 0. Unsaved pieces stand in the scene already, so
  // their comfort is taken off again.
  const auto& unsaved = rt::the<UnsavedFurniture>().comfort;
  clubComfort = comfortOf({.furniture = InterfaceMgr::g_scene->getAllFrnComfort() - (unsaved ? unsaved() : 0),
                           .rooms = InterfaceMgr::g_stateRoomMgr->getComfortAdd(),
                           .exchange = InterfaceMgr::g_exchangeManager->getExchangeComfort(),
                           .roomFactor = InterfaceMgr::g_stateRoomMgr->getComfortPerAdd(),
                           .hired = InterfaceMgr::g_hire->hireComfort(),
                           .sylex = InterfaceMgr::g_hire->sylexAdd(),
                           .flowers = InterfaceMgr::g_garden->getComfortAdd()});
  fire(EventDef::UI_UPDATE_COMFORT);
}

void GameUser::setPartyData(int currCharm, int maxCharm, int totalCharm, int charmLevel, int credit,
                            int popularity) {
  const auto put = [](std::uint32_t& field, int value) {
    if (value != -1) field = value;
  };
  put(partyData.curCharm, currCharm);
  put(partyData.maxCharm, maxCharm);
  put(partyData.totalCharm, totalCharm);
  put(partyData.charmLevel, charmLevel);
  put(partyData.credit, credit);
  partyData.popularity = popularity;
  fire(EventDef::UI_UPDATE_PARTY_DATA);
}

void GameUser::addPartyCharm(int addCharm) {
  partyData.totalCharm = clampedSum(partyData.totalCharm, addCharm);
  updateTotalCharmLevel();
}

// Each row holds what its own level takes, not a running total, so the rows must come in rising
// order. With rows of 100, 200 and 300, a total of 150 passes the first and stops in the second:
// level 1, 50 of 200.
void GameUser::updateTotalCharmLevel() {
  // 64 bits wide, so that adding up the rows cannot wrap.
  std::uint64_t reached = 0;
  for (const auto& row : ResManager::rows<cspkg::CSResCharm>()) {
    partyData.charmLevel = row.level > 0 ? row.level - 1 : 0;
    partyData.maxCharm = row.exp;
    // Strictly less: a total of exactly 100 fills the first row and stands at 0 in the second.
    if (partyData.totalCharm < reached + row.exp) {
      partyData.curCharm = static_cast<std::uint32_t>(partyData.totalCharm - reached);
      break;
    }
    partyData.curCharm = row.exp;  // beyond the last row: its bar is full
    reached += row.exp;
  }
  fire(EventDef::UI_UPDATE_PARTY_DATA);
}

}  // namespace velora
