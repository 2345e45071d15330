/*
 * A timer calls createGuest() every two seconds, which picks a look that nobody present has, and
 * sendIn() puts the actor on the map and starts its state. One call in five goes to createFriend()
 * instead, which adds the friend's name and an entry in visitors_. createRandomActor() works
 * without the timer and puts guests straight on the floor. All three rely on sent_, whose weak
 * references tell who is still there without any notice when a guest leaves.
 */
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

}  // namespace

NPCGenerator::NPCGenerator() {
  registGuestStates();
  listen(scope_, EventDef::GENERATOR_GUEST_START, [this] { startGenerate(); });
  listen(scope_, EventDef::GENERATOR_GUEST_STOP, [this] { stopGenerate(); });
}

void NPCGenerator::startGenerate() {
  // A second start begins the interval anew, so that two timers do not send guests side by side.
  timer_.end();
  timer_ = rt::Runtime::current().timers().every(scope_, generateTime(), [this] { createGuest(); });
}

void NPCGenerator::setEvilVampireID(std::uint32_t id) {
  if (!GameMap::isOwnClub() || InterfaceMgr::g_controller->isBuilding()) return;
  g_vampires->setEvil(id);
  // Moves on from None alone. createGuest() turns Announced into Known and nothing sets it back,
  // so however many ids arrive, one guest in all is called off.
  if (id != 0 && evil_ == None) evil_ = Announced;
}

void NPCGenerator::setFriendInScene(std::uint32_t uin, bool here) {
  if (!here) {
    // Erases one entry by its iterator. Erasing by value would take both entries of a friend who
    // changes posts, and he could come as a guest while at work.
    if (const auto worker = atWork_.find(uin); worker != atWork_.end()) atWork_.erase(worker);
    return;
  }
  atWork_.insert(uin);
  const auto visitor = visitors_.find(uin);
  if (visitor == visitors_.end()) return;
  if (const Ref<Actor> guest = visitor->second.get()) InterfaceMgr::g_map->removeActorReal(guest);
  visitors_.erase(visitor);
}

Ref<Actor> NPCGenerator::sendIn(const Look& look, RoomTile tile, int direction, int state,
                                std::uint32_t uin) {
  const auto guest = InterfaceMgr::g_map->addActor(look.npcID, tile, direction, uin).as<Actor>();
  guest->unlockNPCID = look.special;
  // Clears out those who have left each time one is sent, or the list would grow with every guest.
  std::erase_if(sent_, [](const auto& each) { return each.expired(); });
  sent_.push_back(WeakRef<Actor>(guest));
  guest->gotoState(state);
  return guest;
}

bool NPCGenerator::isHere(int npcID) const {
  return std::ranges::any_of(sent_, [npcID](const auto& each) {
    const Ref<Actor> guest = each.get();
    // The reference gives null once the guest is gone, and the look is free again.
    return guest && guest->getResID() == npcID;
  });
}

std::vector<NPCGenerator::Look> NPCGenerator::plainLooks() const {
  std::vector<Look> all;
  for (const auto* row : ResManager::getResNPCByType(Actor::NPCTYPE_GUEST)) {
    const auto npcID = static_cast<int>(row->NPCID);
    if (!isHere(npcID)) all.push_back({npcID});
  }
  return all;
}

void NPCGenerator::createGuest() {
  if (InterfaceMgr::g_task->getNewbieTaskID() != 0 || !GameMap::isOwnClub()) return;
  const int door = InterfaceMgr::g_map->getBlockValue(toMap(kEntrance));
  // With something in the doorway this turn is dropped, and the next tick of the timer tries
  // again.
  if (door == Node::BLOCK_ALL || door == Node::BLOCK_FURNITURE) return;
  if (evil_ == Announced) {  // nobody dares to come just then
    evil_ = Known;
    return;
  }
  constexpr int kOneIsAFriend = 5;
  // This turn belongs to the friend even if createFriend() finds nobody fit: then no guest comes
  // until the next tick.
  if (Random::getIntRandom(1, kOneIsAFriend) == 1) return createFriend();
  std::vector<Look> looks = plainLooks();
  for (const auto* row : rt::the<UnlockNPCManager>().whoComes()) {
    const auto npcID = static_cast<int>(row->resId);
    // A special guest joins the same list as the plain ones. The row's id goes along, so that
    // sendIn() can mark the actor with it.
    if (!isHere(npcID)) looks.push_back({npcID, row->id});
  }
  if (!looks.empty()) sendIn(anyOf(looks), kEntrance, 0, ActorStateID::STATE_GOTODRINK);
}

void NPCGenerator::createFriend() {
  const auto& friends = g_friendList->getBuddiesInfo();
  if (friends.empty()) return;
  const BuddyInfo& who = *anyOf(friends);
  const auto here = visitors_.find(who.uinKX);
  // An entry in visitors_ whose actor has expired does not keep the friend away. It is overwritten
  // when he comes again.
  const bool isKept = atWork_.contains(who.uinKX) || (here != visitors_.end() && !here->second.expired());
  if (isKept || who.uinKX == InterfaceMgr::g_user->userid) return;
  constexpr int kOfficial = 95;
  const auto* outfit = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(who.avatarID));
  // An avatar without a row gives 0, which stands for no look of his own, and the friend then
  // borrows one of the plain looks.
  Look look{who.uinKX == GDef::TECHER_MIREL ? kOfficial : outfit ? static_cast<int>(outfit->actionId) : 0};
  if (look.npcID == 0) {
    const std::vector<Look> plain = plainLooks();
    if (plain.empty()) return;
    look = anyOf(plain);
  }
  // Needed for a look from the avatar, which has not been checked yet. Plain looks have passed
  // isHere() already.
  if (isHere(look.npcID)) return;
  const auto guest = sendIn(look, kEntrance, 0, ActorStateID::STATE_GOTODRINK, who.uinKX);
  guest->setActorName(who.name());
  visitors_[who.uinKX] = guest;
}

void NPCGenerator::createRandomActor(int guests, int tries) {
  GameMap& map = *InterfaceMgr::g_map;
  if (InterfaceMgr::g_task->getNewbieTaskID() != 0) return;
  // A blocked tile costs a try but no guest, so the loop ends on a full floor too: by default
  // after 10 tries, or sooner with 3 guests placed.
  for (; guests > 0 && tries > 0; --tries) {
    const RoomTile tile{Random::getIntRandom(1, map.sizeX() - 1), Random::getIntRandom(1, map.sizeY() - 1)};
    const int direction = Random::getIntRandom(0, 3);
    if (map.isBlock(toMap(tile), Node::BLOCK_WALK)) continue;
    // Asked anew in each round, since the guest just sent has taken a look out of the choice.
    const std::vector<Look> looks = plainLooks();
    if (looks.empty()) return;
    sendIn(anyOf(looks), tile, direction, ActorStateID::STATE_FREE);
    --guests;
  }
}

}  // namespace velora
