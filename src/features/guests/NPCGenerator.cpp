#include "features/guests/NPCGenerator.h"

#include "actors/Actor.h"
#include "app/ClubReplies.h"
#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/poll.schema.h"
#include "club/GameMap.h"
#include "core/Containers.h"
#include "core/EventCenter.h"
#include "features/friends/IFriendList.h"
#include "features/guests/GuestStates.h"
#include "features/guests/UnlockNPCManager.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {

const JoinsGame<NPCGenerator> joins(InterfaceMgr::g_npcGenerator);
const Hears minute(&cspkg::CSOnTimerRsp::EvilVampireId, &NPCGenerator::setEvilVampireID);

Ref<Actor> sendIn(int npcID, RoomTile tile, int direction, int state, std::uint32_t special = 0,
                  std::uint32_t uin = 0) {
  const auto guest = InterfaceMgr::g_map->addActor(npcID, tile, direction, uin).as<Actor>();
  guest->unlockNPCID = special;
  guest->gotoState(state);
  return guest;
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

void NPCGenerator::setEvilVampireID(std::uint32_t id) {
  if (!GameMap::isOwnClub() || InterfaceMgr::g_controller->isBuilding()) return;
  g_vampires->setEvil(id);
  if (id != 0 && evil_ == None) evil_ = Announced;
}

void NPCGenerator::setFriendInScene(std::uint32_t uin, bool here) {
  if (!here) {
    if (const auto worker = atWork_.find(uin); worker != atWork_.end()) atWork_.erase(worker);
    return;
  }
  atWork_.insert(uin);
  const auto visitor = visitors_.find(uin);
  if (visitor == visitors_.end()) return;
  if (const Ref<Actor> guest = visitor->second.get()) InterfaceMgr::g_map->removeActorReal(guest);
  visitors_.erase(visitor);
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
  if (evil_ == Announced) {  // nobody dares to come just then
    evil_ = Known;
    return;
  }
  constexpr int kOneIsAFriend = 5;
  if (Random::getIntRandom(1, kOneIsAFriend) == 1) return createFriend();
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

void NPCGenerator::createFriend() {
  const auto& friends = g_friendList->getBuddiesInfo();
  if (friends.empty()) return;
  const BuddyInfo& who = *friends[Random::getIntRandom(0, static_cast<int>(friends.size()) - 1)];
  const auto here = visitors_.find(who.uinKX);
  const bool isHere = atWork_.contains(who.uinKX) || (here != visitors_.end() && !here->second.expired());
  if (isHere || who.uinKX == InterfaceMgr::g_user->userid) return;
  constexpr int kOfficial = 95;
  const auto* outfit = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(who.avatarID));
  int look = who.uinKX == GDef::TECHER_MIREL ? kOfficial : outfit ? static_cast<int>(outfit->actionId) : 0;
  if (look == 0) {
    const std::vector<int> plain = guestNPCs();
    if (plain.empty()) return;
    look = plain[Random::getIntRandom(0, static_cast<int>(plain.size()) - 1)];
  }
  const auto guest = sendIn(look, kEntrance, 0, ActorStateID::STATE_GOTODRINK, 0, who.uinKX);
  guest->setActorName(who.name());
  visitors_[who.uinKX] = guest;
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
