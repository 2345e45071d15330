/*
 * Turns invitations into vampire guests on the floor. vampireCame queues an invitation, announce
 * books a window for it, welcome shows that window, and once it has closed letIn and comeIn put
 * the vampire on the map. loving_ holds those whose heart is still to be taken; when the floor is
 * to be cleared, sendAway saves their ids in away_ for the second timer to bring back. Apart from
 * this, onOwned and grown keep neutralVampire, indexed by kind, in step with the server's list.
 */
#include "features/vampires/VampireGuests.h"

#include "app/ClubReplies.h"
#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/TaskFinishEvent.h"
#include "app/TimeUtil.h"
#include "app/club.schema.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/vampires/NeutralVampire.h"
#include "features/vampires/UIVamPireExpUp.h"
#include "features/vampires/VampireRows.h"
#include "features/vampires/VampireWarManager.h"
#include "features/vampires/VampireWelcomeWindow.h"
#include "shell/EzDialogController.h"
#include "shell/showList.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {

const JoinsGame<VampireGuests> joins(InterfaceMgr::g_vampireGuests, g_vampires);
const Hears told(&cspkg::CSClubRsp::vampireList, &VampireGuests::onOwned);

}  // namespace

VampireGuests::VampireGuests() {
  ActorStateID::regist<ActorState_NeutralVampire>(ActorStateID::STATE_NEUTRAL_VAMPIRE);
  // The timer is also the retry: an invitation that found the player elsewhere stays in waiting_
  // until a later second finds canCome true.
  listen(scope_, EventDef::CLIENT_SECOND_TIMER, [this] {
    announce();
    if (away_.empty() || !canCome()) return;
    // away_ is emptied before anybody walks in, so each id comes back once. The empty money marks
    // a guest who has drunk already.
    for (const std::uint32_t id : std::exchange(away_, {})) comeIn(id, {});
  });
  listen(scope_, EventDef::GENERATOR_GUEST_STOP, [this] { sendAway(); });
  // Guests and spies stand still under the pointer; other actors, and those without a state, are
  // left alone.
  const auto holdUp = [this](EventId<Ref<Actor>> event, void (AbstractActorState::*call)()) {
    listen(scope_, event, [call](const Ref<Actor>& actor) {
      const bool isVampire = actor->neutralVampireID != 0 || actor->spyID != 0;
      if (AbstractActorState* state = isVampire ? actor->getState() : nullptr) (state->*call)();
    });
  };
  holdUp(EventDef::ACTOR_ROLL_OVER, &AbstractActorState::pause);
  holdUp(EventDef::ACTOR_ROLL_OUT, &AbstractActorState::unPause);
}

bool VampireGuests::atWar() const {
  return rt::the<VampireWarManager>().isRunning();
}

// --- the day's rating ---

int VampireGuests::getEvaluationLevel() const {
  // Counts from 1 and stops at the first kind whose threshold is not reached, even if a later one
  // would be. With every kind invited it gives MAX_NEUTRAL_VAMPIRE + 1, which getEvaluationMax
  // relies on.
  int level = 1;
  while (level <= GDef::MAX_NEUTRAL_VAMPIRE && VampireRow::of(level - 1).invitedToday()) ++level;
  return level;
}

int VampireGuests::getEvaluationMax() const {
  const int level = getEvaluationLevel();
  return level > GDef::MAX_NEUTRAL_VAMPIRE ? InterfaceMgr::g_user->evaluation
                                           : VampireRow::of(level - 1).threshold;
}

// --- invitations ---

void VampireGuests::vampireCame(std::uint32_t id, std::uint32_t money) {
  waiting_.push_back({id, money});
  InterfaceMgr::g_user->holdMoney(money);
  const auto* row = ResManager::row<cspkg::CSResNeutralVampireAttr>(id);
  // The type comes from the tables and is used as an index, so it is checked against the array
  // first.
  if (row && row->type < neutralVampire.size()) {
    neutralVampire[row->type].id = id;
    cameAt_[row->type] = TimeUtil::getServerTime();
  }
  fire(EventDef::UI_UPDATE_EVALUTION);
  announce();
  if (row) fireTaskEvent(TaskFinishEvent::INVITE_VAMPIRE, static_cast<int>(row->type));
}

// Catches invitations the rating has earned but nobody has reported. Only a threshold crossed just
// now counts: with 40 needed, going from 35 to 45 invites, going from 40 to 45 does not. cameAt_
// keeps a kind that came today from being invited twice.
void VampireGuests::findUnheard(int ratingBefore) {
  for (const auto& kind : neutralVampire) {
    const auto* row = ResManager::row<cspkg::CSResNeutralVampireAttr>(kind.id);
    if (!row) continue;
    const int needed = static_cast<int>(row->needScore);
    const bool isReached = ratingBefore < needed && needed <= InterfaceMgr::g_user->evaluation;
    const bool isKnown = TimeUtil::isSameDaye(cameAt_[row->type], TimeUtil::getServerTime());
    if (isReached && !isKnown) vampireCame(kind.id, 0);
  }
}

bool VampireGuests::canCome() {
  return GameMap::isOwnClub() && !InterfaceMgr::g_controller->isBuilding() &&
         InterfaceMgr::g_map->gameRunning();
}

void VampireGuests::announce() {
  // One window at a time: announced_ stays set from the booking until welcome has its turn.
  if (announced_ || waiting_.empty() || !canCome()) return;
  announced_ = true;
  rt::the<showList>().setUIInArray([this] { return welcome(); }, showList::Briefly);
}

Ref<rt::DisplayObject> VampireGuests::welcome() {
  // Cleared before the check below, or an invitation put off here could never be announced again.
  // It has not left waiting_ yet at this point.
  announced_ = false;
  if (!canCome()) return nullptr;  // the player has gone elsewhere
  const Invitation next = waiting_.front();
  waiting_.pop_front();
  const auto* row = ResManager::row<cspkg::CSResNeutralVampireAttr>(next.id);
  if (!row) {
    // The money was held in vampireCame; without a row no guest will come to spend it, so it is
    // released here.
    InterfaceMgr::g_user->collectMoney(next.money);
    return nullptr;
  }
  const auto window = InterfaceMgr::g_nuiDialog->showNUI<VampireWelcomeWindow>();
  window->setVampire(static_cast<int>(row->type), scope_.guard([this, next] { letIn(next); }));
  return window;
}

void VampireGuests::letIn(const Invitation& who) {
  // The player may have left while the window was open. The invitation goes back to the front,
  // keeping its place and its money.
  if (!canCome()) return void(waiting_.push_front(who));
  comeIn(who.id, who.money);
  fire(EventDef::CLUB_LIGHT_SHOW);
}

void VampireGuests::comeIn(std::uint32_t id, const std::any& money) {
  const auto* row = ResManager::row<cspkg::CSResNeutralVampireAttr>(id);
  const auto guest = InterfaceMgr::g_map->addActor(row->resId, kEntrance, 0).as<Actor>();
  guest->neutralVampireID = id;
  guest->regRollEvent();
  // Only a weak reference, so the list does not keep a removed actor alive.
  loving_.emplace_back(guest.get());
  guest->gotoState(ActorStateID::STATE_NEUTRAL_VAMPIRE, money);
}

// Has to run while the actors still exist, since loving_ would give nothing afterwards. Only the
// ids are kept; comeIn makes new actors from them.
void VampireGuests::sendAway() {
  for (const auto& each : std::exchange(loving_, {})) {
    const Ref<Actor> vampire = each.get();
    if (vampire && vampire->getState()) away_.push_back(vampire->neutralVampireID);
  }
}

void VampireGuests::heartTaken(const Actor& vampire) {
  std::erase_if(loving_, [&](const auto& each) { return each.get().get() == &vampire; });
}

// --- growing ---

void VampireGuests::onOwned(const cspkg::CSNeutralVampireList& kinds) {
  auto& known = neutralVampire;
  // The position in the list is the kind. The list may be shorter than the array, and the kinds
  // beyond its end keep what they have.
  for (std::size_t type = 0; type < std::min(kinds.items.size(), known.size()); ++type) {
    const auto& now = kinds.items[type];
    // The first news of a kind is taken over silently; only a later change of row or experience
    // counts as growth.
    if (known[type].id == 0) {
      known[type] = now;
    } else if (known[type].id != now.id || known[type].exp != now.exp) {
      grown(now);
      InterfaceMgr::g_client->askOwned(scope_);  // the money that comes with the news is not in hand yet
    }
  }
}

void VampireGuests::grown(const cspkg::CSNeutralVampire& now) {
  const auto* row = ResManager::row<cspkg::CSResNeutralVampireAttr>(now.id);
  if (!row) return;
  // Each level has a row of its own, so a changed id means a new level and is announced. More
  // experience within the same row only refreshes the screens.
  const std::uint32_t before = std::exchange(neutralVampire[row->type], now).id;
  fire(EventDef::UI_UPDATE_EVALUTION);
  if (before != now.id) UIVamPireExpUp::announce(now.id);
}

}  // namespace velora
