/*
 * Leads a guest through his visit as a chain of states: a drink at the bar and perhaps a stop on
 * the way out, or a dance or a rest, and then the door. visit books a place and walks there,
 * arrived starts the service, and a timer leads on. exitRoom gives the place back and walks to the
 * entrance, where exited pays the tip and lets him go. Walks and timers are tied to scope_, so
 * ending it cancels them, and piece_ holds the booked place until leavePlace returns it.
 */
#include "features/guests/GuestStates.h"

#include "actors/EmotionIcon.h"
#include "actors/FrnService.h"
#include "app/GameUser.h"
#include "club/GameMap.h"
#include "core/Containers.h"
#include "features/guests/BusinessFrnManager.h"
#include "features/guests/EvaluationIcon.h"
#include "features/guests/GuestRules.h"
#include "features/playtime/IAntiAddictSys.h"
#include "features/shop/ITrader.h"
#include "features/staff/IStaff.h"
#include "features/wine/IClubWine.h"
#include "runtime/Runtime.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/items.schema.h"

namespace velora {

namespace {

constexpr int kDrinking = 2000, kPause = 1000, kAmusement = 20'000, kMovement = 4000;  // ms
constexpr int kTrading = 20'000;  // that the trader waits for the player

/// Flies money from a guest to the balance, or what of it a player gets who has played for too long. Whoever
/// is gone when it lands, it counts. False when that is nothing.
bool pay(const Actor& guest, std::uint32_t price, double above) {
  const std::uint32_t money = g_antiAddictSys->shareOf(price);
  // In arrived this false leaves buyWineOK unset, so at home the drink ends as a refused one.
  if (money == 0) return false;
  const rt::DisplayObject* figure = guest.getCurrAction();
  InterfaceMgr::g_user->holdMoney(money);
  InterfaceMgr::g_ui->flyMoney(money, figure ? figure->toStage({0, -above}) : rt::Point());
  return true;
}

std::uint32_t tipOf(const Actor& guest) {
  const GameUser& user = *InterfaceMgr::g_user;
  const auto* level = ResManager::row<cspkg::CSResUpgrade>(user.clubLevel);
  // Only a guest whose drink was paid tips, and without the row of the club's level there is no
  // base to reckon from.
  if (!guest.buyWineOK || !level) return 0;
  // The qualifier is needed: the function of the same name around this line hides the shared one
  // with four arguments.
  return velora::tipOf(level->baseOfFee, user.clubComfort, Random::getNumberRandom(0.9, 1.1),
                       g_staff->hasLeadDancer());
}

}  // namespace

// --- what all have in common ---

void GuestState::endState(int nextState, const std::any& parms) {
  // The flag says whether the guest stays in the club: true when he changes state, false when the
  // state is released. ActorState_Rest puts him back on the map only for true.
  leavePlace(true);
  AbstractActorState::endState(nextState, parms);
}

void GuestState::release() {
  leavePlace(false);
  AbstractActorState::release();
}

bool GuestState::visit(const Ref<Furniture>& piece) {
  const Ref<MapActor> guest(actor_);
  const Path way = piece ? piece->service().getServicePath(actor_) : Path();
  // No piece, no way or a place that can't be booked ends the visit before anything is held, and
  // the caller chooses what comes instead.
  if (way.empty() || !bookPlace(*piece, guest, way.back())) return false;
  piece_ = piece;
  const auto then = scope_.guard([this](Actor&) { arrived(); });
  // Prefers a way around people and falls back on the one found first. If both fail, piece_ still
  // holds the booking, and leavePlace returns it when the state ends.
  return actor_->walkAmongPeople(way.back(), then) || actor_->walkByPath(way, then);
}

void GuestState::leavePlace(bool) {
  // piece_ is emptied first, so the second call does nothing when exitRoom has already left the
  // place and endState follows.
  if (const auto piece = std::exchange(piece_, nullptr))
    piece->service().endServiceActor(Ref<MapActor>(actor_));
}

void GuestState::exitRoom() {
  scope_.end();  // after a standstill, rounds at the place may still be due
  leavePlace(true);
  if (!actor_->walkAmongPeople(kEntrance, scope_.guard([this](Actor&) { exited(); }))) exited();
}

void GuestState::exited() {
  // A reference of its own keeps the guest alive until the call is through, whatever exited lets
  // go of.
  const Ref<Actor> guest(actor_);
  pay(*guest, tipOf(*guest), 0);
  guest->exited();
}

void GuestState::nextService() {
  const bool dances = Random::getIntRandom(0, 1) == 0;
  actor_->gotoState(dances ? ActorStateID::STATE_DANCE : ActorStateID::STATE_REST);
}

// --- drinking ---

void ActorState_GotoDrink::startState(const std::any&) {
  // Without a bar or a free place he is gone at once, with no walk to the door.
  if (!visit(InterfaceMgr::g_map->minBar())) exited();
}

void ActorState_GotoDrink::arrived() {
  piece_->service().doService(Ref<MapActor>(actor_));
  const auto ordered = g_clubWine->getRandomWine();
  if (ordered) actor_->buyWine = Actor::BuyWine{ordered->id, ordered->level};
  actor_->addHeadIcon(make<EmotionIcon>(actor_->buyWine, EmotionIcon::Ordered));
  // The row is null without an order too, so the test below needs to ask for the row alone before
  // it reads the stock.
  const auto* row = ordered ? ResManager::row<cspkg::CSResWine>(ordered->id, ordered->level) : nullptr;
  // The order shows in any club, but the drink is paid only at home and with stock left. With none
  // in store buyWineOK stays as it was.
  if (row && ordered->curStoreNum > 0 && InterfaceMgr::g_buddy->isAtHome()) {
    actor_->buyWineOK = pay(*actor_, row->sellPriceOfPerUnitWine, 100);
  }
  rt::Runtime::current().timers().after(scope_, kDrinking, [this] { drunk(); });
}

void ActorState_GotoDrink::drunk() {
  const auto leave = [this] { actor_->gotoState(ActorStateID::STATE_BEFORE_LEAVE); };
  const bool atHome = InterfaceMgr::g_buddy->isAtHome();
  const bool trades = atHome && actor_->getType() == Actor::NPCTYPE_BUSINESS_MAN;
  // The trader comes first, so he gets neither a refusal nor a star, and waits 20 seconds instead
  // of one. In another club a guest shows no sign and just leaves after the pause.
  if (trades) {
    g_trader->showSign(*actor_);
  } else if (atHome && !actor_->buyWineOK) {
    actor_->addHeadIcon(make<EmotionIcon>(actor_->buyWine, EmotionIcon::Refused));
    return leave();
  } else if (atHome) {
    EvaluationIcon::show(*actor_);
  }
  rt::Runtime::current().timers().after(scope_, trades ? kTrading : kPause, leave);
}

/// Whether a guest may stop there for a moment: nobody stands there or is going to, or is served there.
bool ActorState_BeforeLeave::isFree(RoomTile tile) const {
  GameMap& map = *InterfaceMgr::g_map;
  const auto isAt = [&](const Ref<MapActor>& person) {
    const auto& other = static_cast<const Actor&>(*person);
    // For someone walking, the end of his way counts and not where he is now, so two guests don't
    // choose the same tile to stop on.
    return &other != actor_ && (other.isWalking() ? other.getWalkPath().back() : other.getPos()) == tile;
  };
  return std::ranges::none_of(map.getActorList(), isAt) && !isPlaceToStand(tile);
}

void ActorState_BeforeLeave::startState(const std::any&) {
  Path way = InterfaceMgr::g_map->findPathPastPeople(actor_->getPos(), kEntrance);
  if (way.size() < 2 || Random::getNumberRandom(0, 1) > 0.5) return exitRoom();
  const auto length = static_cast<int>(way.size());
  const int stop = static_cast<int>(Random::getNumberRandom(0, length));
  // Keeps the first tiles of the way: of 10, a stop of 7 leaves seven. A stop of 0 becomes the
  // middle, 5, and as the way has at least two tiles, it is never empty when its end is read
  // below.
  way.resize(stop == 0 ? length / 2 : stop);
  if (!isFree(way.back())) return exitRoom();
  actor_->walkAmongPeople(way.back(), scope_.guard([this](Actor&) {
    rt::Runtime::current().timers().after(scope_, kPause, [this] { exitRoom(); });
  }));
}

// --- dancing and resting ---

void ActorState_Free::startState(const std::any&) {
  // Draws from the whole range of ids, so each number from drinking to resting has to be a state a
  // guest can be sent to.
  actor_->gotoState(Random::getIntRandom(ActorStateID::STATE_GOTODRINK, ActorStateID::STATE_REST));
}

void ActorState_Dance::startState(const std::any&) {
  const auto floors = InterfaceMgr::g_map->findFurnitureType(Furniture::FRN_TYPE_DANCE);
  if (floors.empty() || !visit(anyOf(floors))) exited();
}

void ActorState_Dance::arrived() {
  piece_->service().doService(Ref<MapActor>(actor_));
  rt::Timers& timers = rt::Runtime::current().timers();
  // 20000 / 4000 - 1 makes four rounds, at 4, 8, 12 and 16 seconds. A fifth would fall due at 20,
  // just when he leaves.
  timers.every(
      scope_, kMovement, [this] { piece_->service().updateService(Ref<MapActor>(actor_)); },
      kAmusement / kMovement - 1);
  timers.after(scope_, kAmusement, [this] { exitRoom(); });
}

void ActorState_Rest::startState(const std::any&) {
  const auto seats = InterfaceMgr::g_map->findFurnitureType(Furniture::FRN_TYPE_SEAT);
  if (seats.empty() || !visit(anyOf(seats))) exited();
}

void ActorState_Rest::arrived() {
  const Ref<MapActor> guest(actor_);
  // Read before the seat's service begins, so that leavePlace can put him back facing the same
  // way.
  direction_ = actor_->getDir();
  sits_ = true;
  InterfaceMgr::g_map->removeActor(guest);
  piece_->service().doService(guest);
  rt::Runtime::current().timers().after(scope_, kAmusement, [this] { exitRoom(); });
}

void ActorState_Rest::leavePlace(bool stays) {
  const Ref<Actor> guest(actor_);
  GuestState::leavePlace(stays);
  // sits_ is cleared as it is read, so he is put back on the map once at most, and not at all on
  // release. The service has ended by then, and his position is read afterwards.
  if (std::exchange(sits_, false) && stays)
    InterfaceMgr::g_map->addActorExisted(guest, guest->getPos(), direction_);
}

// --- what no guest is sent to yet ---

void ActorState_Boring::stroll() {
  const Path way = InterfaceMgr::g_map->getRandomPath(actor_->getPos());
  if (actor_->walkByPath(way, scope_.guard([this](Actor&) { exitRoom(); }))) return;
  constexpr int kTries = 4;
  // Tries again after a second each time; the fourth failure, about three seconds after the first,
  // sends him out.
  if (++failed_ == kTries) return exitRoom();
  rt::Runtime::current().timers().after(scope_, kPause, [this] { stroll(); });
}

void ActorState_GotoBusiness::startState(const std::any&) {
  // No piece drawn, or none he can reach and book, takes him on to a dance or a rest.
  if (!visit(rt::the<BusinessFrnManager>().getWorkBusinessFrn())) nextService();
}

void ActorState_GotoBusiness::arrived() {
  piece_->service().doService(Ref<MapActor>(actor_));
  actor_->addHeadIcon(make<EmotionIcon>(EmotionIcon::EMOTION_GOOD));
  // The piece is still his here; it is given back when nextService changes the state.
  rt::the<BusinessFrnManager>().sellOnce(piece_->getUID());
  rt::Runtime::current().timers().after(scope_, kPause, [this] { nextService(); });
}

// States are entered by id alone, so one that gotoState is given in this code has to be listed
// here.
void registGuestStates() {
  ActorStateID::regist<ActorState_GotoDrink>(ActorStateID::STATE_GOTODRINK);
  ActorStateID::regist<ActorState_BeforeLeave>(ActorStateID::STATE_BEFORE_LEAVE);
  ActorStateID::regist<ActorState_Free>(ActorStateID::STATE_FREE);
  ActorStateID::regist<ActorState_Dance>(ActorStateID::STATE_DANCE);
  ActorStateID::regist<ActorState_Rest>(ActorStateID::STATE_REST);
  ActorStateID::regist<ActorState_Boring>(ActorStateID::STATE_BORING);
  ActorStateID::regist<ActorState_GotoBusiness>(ActorStateID::STATE_GOTOBUSINESS);
}

}  // namespace velora
