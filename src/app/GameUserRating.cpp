// What the club is worth to its guests: comfort, the day's rating, and the charm of its owner.

#include <algorithm>

#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/TaskFinishEvent.h"
#include "app/UnsavedFurniture.h"
#include "base/Log.h"
#include "runtime/Runtime.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"
#include "tables/social.schema.h"

namespace velora {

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
  const auto& unsaved = rt::the<UnsavedFurniture>().comfort;
  clubComfort = comfortOf({.furniture = InterfaceMgr::g_scene->getAllFrnComfort() - (unsaved ? unsaved() : 0),
                           .rooms = InterfaceMgr::g_stateRoomMgr->getComfortAdd(),
                           .exchange = InterfaceMgr::g_exchangeManager->getExchangeComfort(),
                           .roomFactor = InterfaceMgr::g_stateRoomMgr->getComfortPerAdd(),
                           .hired = InterfaceMgr::g_hire->hireComfort(),
                           .sylex = InterfaceMgr::g_hire->sylexAdd(),
                           .flowers = InterfaceMgr::g_garden->getComfortAdd()});
  fire(EventDef::UI_UPDATE_COMFORT, 0);
}

void GameUser::generateVampireLevel() {
  for (int type = 0; type < GDef::MAX_NEUTRAL_VAMPIRE; ++type) {
    if (const std::uint32_t own = neutralVampire[type].id; own != 0) {
      const auto* row = ResManager::row<cspkg::CSResNeutralVampireAttr>(own);
      if (row) evalution_list[type] = static_cast<int>(row->needScore);
      evalution_id[type] = static_cast<int>(own);
      continue;
    }
    const auto* first = ResManager::findResNeturalVampireType(type, true);
    const auto* last = ResManager::findResNeturalVampireType(type, false);
    if (evalution_id[type] == 0 && first) evalution_id[type] = static_cast<int>(first->id);
    if (last) evalution_list[type] = static_cast<int>(last->needScore);
  }
}

int GameUser::getEvaluationLevel() const {
  const auto above = std::find_if(evalution_list.begin(), evalution_list.end(),
                                  [&](int threshold) { return threshold > evaluation; });
  return static_cast<int>(above - evalution_list.begin()) + 1;
}

int GameUser::getEvaluationMax() const {
  const int level = getEvaluationLevel();
  return level > 5 ? evaluation : evalution_list[level - 1];
}

int GameUser::getCurrEvaluationMax() const {
  const int level = getEvaluationLevel();
  if (level > 5) return 0;
  return evalution_list[level - 1] - (level > 1 ? evalution_list[level - 2] : 0);
}

int GameUser::getCurrEvaluationMin() const {
  const int level = getEvaluationLevel();
  return level == 1 || level > 5 ? evaluation : evaluation - evalution_list[level - 2];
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

void GameUser::updateTotalCharmLevel() {
  std::uint64_t reached = 0;
  for (const auto& row : ResManager::rows<cspkg::CSResCharm>()) {
    partyData.charmLevel = row.level > 0 ? row.level - 1 : 0;
    partyData.maxCharm = row.exp;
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
