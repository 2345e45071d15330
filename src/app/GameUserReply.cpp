// The reply that opens the club, taken apart.

#include <algorithm>

#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/TaskFinishEvent.h"
#include "app/TimeUtil.h"
#include "app/Totals.h"
#include "app/club.schema.h"
#include "app/codes.schema.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

/// The last value of a type is the one that counts; an empty one when the list has none.
const cspkg::CSClubStatusValue& getClubStatus(const cspkg::CSClubStatusList& list, std::uint32_t type) {
  // Static, because a reference to it is returned and must outlive the call. Its members are
  // unset, so callers' valueOr(0) turns a missing status into 0.
  static const cspkg::CSClubStatusValue none;
  const cspkg::CSClubStatusValue* found = &none;
  for (const auto& status : list.Status) {
    if (status.type == type) found = &status.value;
  }
  return *found;
}

}  // namespace

void GameUser::setStatusValue(int type, const cspkg::CSClubStatusValue& value) {
  if (rt::the<Totals>().areOutdated()) return;
  switch (type) {
    case cspkg::CS_ID_CLUB_POPULARITY:
      clubPopularity = value.popularity.valueOr(0);
      break;
    case cspkg::CS_ID_CLUB_COMFORT:
      clubComfort = static_cast<int>(value.comfort.valueOr(0));
      break;
    case cspkg::CS_ID_CLUB_EXP:
      // Without a level setExp() takes the number as it is, so what is pending comes off here: a
      // total of 500 with 80 pending passes 420. setMoney() and setGold() below make their
      // deductions themselves.
      setExp(static_cast<int>(value.clubExp.valueOr(0)) - clubTempExp);
      break;
    case cspkg::CS_ID_PLAYER_MONEY:
      setMoney(value.money.valueOr(0));
      break;
    case cspkg::CS_ID_PLAYER_ZB:
      setGold(value.ZB.valueOr(0));
      break;
    case cspkg::CS_ID_PLAYER_SP:
      actorHP = static_cast<int>(value.sp.valueOr(0));  // an item may lift it above what setHP() allows
      fire(EventDef::UI_UPDATE_HP);
      break;
    default:
      break;
  }
}

// Shared by onGetRes() and onGetOwned(). It replaces whole lists and records instead of merging
// them, and fires nothing; events are up to the callers.
void GameUser::takeOwned(const cspkg::CSClubRsp& info) {
  hasGetHallowmasVipGift = info.hasGetHallowmasVipGift;
  candyData = info.candyData;
  halloweenGift = info.unionGame;
  partyData = info.partyData;
  personInfo = info.personalInfo;
  // While the club is furnished, some of it stands there and is not saved yet.
  if (!InterfaceMgr::g_controller->isBuilding()) buildItems = info.storageDecoration.items;
  bagItems = info.clubPackage.items;
}

void GameUser::onGetOwned(const cspkg::CSClubRsp& info) {
  fire(EventDef::REMOVE_ALL_DROP);  // the bag of the answer holds already what lies on the floor
  takeOwned(info);
  const auto total = [&](std::uint32_t type, auto member) {
    return (getClubStatus(info.status, type).*member).valueOr(0);
  };
  using Value = cspkg::CSClubStatusValue;
  // Goes before stamina and money because a higher level adds its gains to both. If a level brings
  // 500 and the total of 2000 holds them already, setMoney() afterwards puts the balance right;
  // the other way round it would show 2500.
  setExp(static_cast<int>(total(cspkg::CS_ID_CLUB_EXP, &Value::clubExp)),
         static_cast<int>(total(cspkg::CS_ID_CLUB_LEVEL, &Value::clubLevel)));
  setHP(static_cast<int>(total(cspkg::CS_ID_PLAYER_SP, &Value::sp)));
  setGold(std::int64_t{total(cspkg::CS_ID_PLAYER_ZB, &Value::ZB)});
  setMoney(std::int64_t{total(cspkg::CS_ID_PLAYER_MONEY, &Value::money)});
  evaluation = static_cast<int>(total(cspkg::CS_ID_CLUB_SCORE, &Value::clubScore));
  for (const auto changed : {EventDef::UI_UPDATE_BAG, EventDef::UI_UPDATE_EVALUTION}) fire(changed);
}

// Writes most fields directly instead of through the set functions. Going through setExp() would
// treat the step from level 0 to the player's level as a level-up and hand out its money and
// stamina again.
void GameUser::onGetRes(const cspkg::CSClubRsp& info) {
  const auto status = [&](std::uint32_t type) -> const auto& {
    return getClubStatus(info.status, type);
  };
  const auto& name = status(cspkg::CS_ID_CLUB_NAME).clubName;
  clubName = name ? *name : "";
  // Stops at 0 when more is pending than the total holds: 100 with 300 pending shows 0 instead of
  // wrapping round.
  clubMoney = clampedSum(status(cspkg::CS_ID_PLAYER_MONEY).money.valueOr(0), -std::int64_t{clubTempMoney});
  clubGold = status(cspkg::CS_ID_PLAYER_ZB).ZB.valueOr(0);
  clubLevel = status(cspkg::CS_ID_CLUB_LEVEL).clubLevel.valueOr(0);
  clubExp = static_cast<int>(status(cspkg::CS_ID_CLUB_EXP).clubExp.valueOr(0)) - clubTempExp;
  // Needs the clubLevel set above.
  clubExpMax = expMaxOf(clubLevel);
  clubPopularity = status(cspkg::CS_ID_CLUB_POPULARITY).popularity.valueOr(0);
  clubComfort = status(cspkg::CS_ID_CLUB_COMFORT).comfort.valueOr(0);
  actorLevel = status(cspkg::CS_ID_PLAYER_LEVEL).playerLevel.valueOr(0);
  actorHP = status(cspkg::CS_ID_PLAYER_SP).sp.valueOr(0);
  actorHPMax = status(cspkg::CS_ID_PLAYER_MAX_SP).maxsp.valueOr(0);
  clubAssets = status(cspkg::CS_ID_CLUB_ASSETS).clubAssets.valueOr(0);
  clubExpandLevel = status(cspkg::CS_ID_EXPANSION_ID).expansionId.valueOr(0);
  // Without a row for this expansion the room keeps the size it had. The size must be known before
  // createMap() below.
  if (const auto* room = ResManager::row<cspkg::CSResExpansion>(clubExpandLevel)) {
    roomSizeX = static_cast<int>(room->XPos);
    roomSizeY = static_cast<int>(room->YPos);
  }
  evaluation = status(cspkg::CS_ID_CLUB_SCORE).clubScore.valueOr(0);

  serverTime = info.ServerTime.low();
  TimeUtil::adjustServerTime(info.ServerTime);
  sceneID = static_cast<int>(info.sceneId);

  takeOwned(info);
  fireTaskEvent(TaskFinishEvent::CREATE_ROOM);

  bkID = static_cast<int>(info.backgrdId);
  // The map is made first, from the club's own background or else the scene's, and then the
  // decoration is handed to it.
  InterfaceMgr::g_scene->createMap(bkID != 0 ? bkID : sceneID, roomSizeX, roomSizeY);
  InterfaceMgr::g_scene->onDecoration(info.clubDecoration);

  // Turns the reply's number into seconds left: 120 gives 180. Signed 64-bit arithmetic lets a
  // number above 300 go negative, which the setter raises to 0, so the next tick asks for stamina
  // if it is below its maximum.
  setLeftHPRecoverTime(kRecoverTime - std::int64_t{info.leftUpdateSPTime});
  vipRights = info.vipRights;
  leftFreeMixerLucky.assign(info.giveGift.freeTimes.begin(), info.giveGift.freeTimes.end());
  InterfaceMgr::g_scene->setMapScale();
}

}  // namespace velora
