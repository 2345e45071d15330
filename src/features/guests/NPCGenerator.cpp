#include "features/guests/NPCGenerator.h"

#include "actors/Actor.h"
#include "app/EventDef.h"
#include "app/JoinsGame.h"
#include "club/GameMap.h"
#include "core/Containers.h"
#include "core/EventCenter.h"
#include "features/guests/GuestStates.h"
#include "features/guests/UnlockNPCManager.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {

const JoinsGame<NPCGenerator> joins(InterfaceMgr::g_npcGenerator);

void sendIn(int npcID, RoomTile tile, int direction, int state, std::uint32_t special = 0) {
  const auto guest = InterfaceMgr::g_map->addActor(npcID, tile, direction).as<Actor>();
  guest->unlockNPCID = special;
  guest->gotoState(state);
}

}  // namespace

NPCGenerator::NPCGenerator() {
  registGuestStates();
  listen(scope_, EventDef::GENERATOR_GUEST_START, [this] { startGenerate(); });
  listen(scope_, EventDef::GENERATOR_GUEST_STOP, [this] { stopGenerate(); });
}

void NPCGenerator::startGenerate() {
  timer_.end();
  timer_ = rt::Runtime::current().timers().every(scope_, generateTime(), [this] { createGuest(); });
}

std::vector<int> NPCGenerator::guestNPCs() {
  std::vector<int> all;
  for (const auto* row : ResManager::getResNPCByType(Actor::NPCTYPE_GUEST)) {
    all.push_back(static_cast<int>(row->NPCID));
  }
  return all;
}

void NPCGenerator::createGuest() {
  if (InterfaceMgr::g_task->getNewbieTaskID() != 0 || !GameMap::isOwnClub()) return;
  const int door = InterfaceMgr::g_map->getBlockValue(toMap(kEntrance));
  if (door == Node::BLOCK_ALL || door == Node::BLOCK_FURNITURE) return;
  const std::vector<int> plain = guestNPCs();
  const auto special = rt::the<UnlockNPCManager>().whoComes();
  const int all = static_cast<int>(plain.size() + special.size());
  if (all == 0) return;
  const int who = Random::getIntRandom(0, all - 1);
  if (who < static_cast<int>(plain.size())) {
    sendIn(plain[who], kEntrance, 0, ActorStateID::STATE_GOTODRINK);
  } else {
    const auto& row = *special[who - plain.size()];
    sendIn(static_cast<int>(row.resId), kEntrance, 0, ActorStateID::STATE_GOTODRINK, row.id);
  }
}

void NPCGenerator::createRandomActor(int guests, int tries) {
  GameMap& map = *InterfaceMgr::g_map;
  const std::vector<int> looks = guestNPCs();
  if (InterfaceMgr::g_task->getNewbieTaskID() != 0 || looks.empty()) return;
  for (; guests > 0 && tries > 0; --tries) {
    const RoomTile tile{Random::getIntRandom(1, map.sizeX() - 1), Random::getIntRandom(1, map.sizeY() - 1)};
    const int direction = Random::getIntRandom(0, 3);
    if (map.isBlock(toMap(tile), Node::BLOCK_WALK)) continue;
    const int look = looks[Random::getIntRandom(0, static_cast<int>(looks.size()) - 1)];
    sendIn(look, tile, direction, ActorStateID::STATE_FREE);
    --guests;
  }
}

}  // namespace velora
