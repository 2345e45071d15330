/*
 * Runs a vampire guest's visit: it looks for a counter, drinks, shows its heart, and then dances,
 * rests or goes home. step_ records how far it has come, and stroll() and unPause() read it to
 * choose between looking for a counter again and moving on. Walks and retries hang on waiting_,
 * which pause() can cut off, while the timers of the drinking run on scope_. The money is split
 * into bundles at the start; throwing and letGo() both take them out of bundles_, so that none
 * counts twice.
 */
#include "features/vampires/NeutralVampire.h"

#include <algorithm>

#include "actors/EmotionIcon.h"
#include "actors/FrnService.h"
#include "app/GameUser.h"
#include "club/GameMap.h"
#include "core/Containers.h"
#include "features/vampires/VampireExpIcon.h"
#include "features/wine/IClubWine.h"
#include "runtime/Runtime.h"
#include "shell/Drops.h"
#include "shell/legacy/UIManager.h"

namespace velora {

namespace {

constexpr int kOrder = 1000, kPause = 1000, kNumberStays = 1000;  // ms

rt::Timers& timers() {
  return rt::Runtime::current().timers();
}

/// Any of them that a visitor can reach, with the way there.
std::pair<Ref<Furniture>, Path> anyWithWay(const std::vector<Ref<Furniture>>& pieces, const Actor& visitor) {
  // Without pieces, both halves of the pair are empty. A piece can also come back with an empty
  // way, so callers must test the way first.
  if (pieces.empty()) return {};
  const auto& piece = pieces[Random::getIntRandom(0, static_cast<int>(pieces.size()) - 1)];
  return {piece, piece->service().getServicePath(&visitor)};
}

/// For a sum: below the HUD's counters, and those of others who drink now.
double freeLine() {
  constexpr double kFirst = 56, kHeight = 44;
  double y = kFirst;
  // Compares heights exactly, which works because the sums stand at 56, 100, 144 and so on. With
  // two of them up, the third gets 144.
  const auto isThere = [&y](const auto& shown) { return shown->y() == y && shown.template as<UINumber>(); };
  while (std::ranges::any_of(InterfaceMgr::g_ui->children(), isThere)) y += kHeight;
  return y;
}

}  // namespace

void ActorState_NeutralVampire::startState(const std::any& money) {
  const auto* spends = std::any_cast<std::uint32_t>(&money);
  if (!spends) return showHeart();
  money_ = *spends;
  for (const std::uint32_t bundle : bundlesOf(money_)) bundles_.push_back(bundle);
  findDrink();
}

// --- coming and going ---

void ActorState_NeutralVampire::findDrink() {
  const auto bars = InterfaceMgr::g_map->findFurnitureType(Furniture::FRN_TYPE_COUNTER);
  const auto [bar, way] = anyWithWay(bars, *actor_);
  // The order of the tests matters: without a counter bar is null, and the empty way stops the
  // condition before *bar is used.
  if (way.empty() || !bookPlace(*bar, Ref<MapActor>(actor_), way.back())) return stroll();
  bar_ = bar;
  actor_->walkByPath(way, waiting_.guard([this](Actor&) { drink(); }));
}

void ActorState_NeutralVampire::stroll() {
  constexpr int kStrolls = 10;
  // Walks taken while thirsty count too, but don't send a thirsty vampire home. For a content one
  // the limit ends the retries when no walk can start.
  if (++strolls_ > kStrolls && step_ == Content) return leave();
  const Path way = InterfaceMgr::g_map->getRandomPath(actor_->getPos());
  const auto then = waiting_.guard([this](Actor&) { step_ == Content ? moveOn() : findDrink(); });
  if (actor_->walkByPath(way, then)) return;
  timers().after(waiting_, kPause, [this] { step_ == Content ? stroll() : findDrink(); });
}

void ActorState_NeutralVampire::moveOn() {
  const auto hasPlace = [](int type) { return !InterfaceMgr::g_map->findFurnitureType(type).empty(); };
  std::vector<int> states;
  if (hasPlace(Furniture::FRN_TYPE_DANCE)) states.push_back(ActorStateID::STATE_DANCE);
  if (hasPlace(Furniture::FRN_TYPE_SEAT)) states.push_back(ActorStateID::STATE_REST);
  if (states.empty()) return leave();
  actor_->gotoState(states[Random::getIntRandom(0, static_cast<int>(states.size()) - 1)]);
}

void ActorState_NeutralVampire::leave() {
  const auto gone = waiting_.guard([](Actor& actor) { actor.exited(); });
  if (!actor_->walkAmongPeople(kEntrance, gone)) actor_->exited();
}

void ActorState_NeutralVampire::pause() {
  if (paused_ || step_ == Drinking) return;
  paused_ = true;
  waiting_.end();
  // The place goes back at once, since unPause() begins again with findDrink() and books a new
  // one.
  if (const auto bar = std::exchange(bar_, nullptr)) bar->service().endServiceActor(Ref<MapActor>(actor_));
  actor_->stopWalk();
}

void ActorState_NeutralVampire::unPause() {
  if (!std::exchange(paused_, false)) return;
  step_ == Content ? stroll() : findDrink();
}

// --- drinking ---

void ActorState_NeutralVampire::drink() {
  step_ = Drinking;
  bar_->service().doService(Ref<MapActor>(actor_));
  for (const auto& drink : g_clubWine->drinks()) orders_.push_back({drink.id, drink.level});
  // With no drinks number_ is not made; drunk() allows for that and still throws the whole sum.
  if (orders_.empty()) return drunk();

  number_ = make<UINumber>("num_moneyaddxixuegui", -4, UINumber::ALIGN_MID);
  number_->setTakesPointer(false);
  number_->setChildrenTakePointer(false);
  number_->setPosition(rt::Runtime::current().stage().stageWidth() / 2, freeLine());
  InterfaceMgr::g_ui->add(number_);
  began_ = rt::Runtime::current().clock().now();
  timers().every(scope_, 1, [this] { count(); });
  order();
}

void ActorState_NeutralVampire::order() {
  // With three drinks the orders come at 0, 1 and 2 seconds, and this ends the drinking at 3.
  if (ordered_ == orders_.size()) return drunk();
  actor_->buyWine = orders_[ordered_++];
  actor_->addHeadIcon(make<BigEmotionIcon>(*actor_->buyWine, EmotionIcon::Ordered));
  timers().after(scope_, kOrder, [this] { order(); });
}

void ActorState_NeutralVampire::count() {
  constexpr std::int64_t kMost = 4999;
  const std::int64_t passed = rt::Runtime::current().clock().now() - began_;
  // Rises by one per millisecond. Of 12000 it shows 1500 after 1.5 seconds and stops at 4999; the
  // full sum appears in drunk().
  number_->show(static_cast<double>(std::min({passed, kMost, std::int64_t{money_}})), true);
  throwBundle();
}

void ActorState_NeutralVampire::drunk() {
  // Ends count() before number_ is given up, as a later tick would use a null number.
  scope_.end();
  while (!bundles_.empty()) throwBundle();
  if (const auto number = std::exchange(number_, nullptr)) {
    number->show(money_, true);
    // Hangs on the scope of g_ui, because the vampire may have left this state before the second
    // is over.
    timers().after(InterfaceMgr::g_ui->scope, kNumberStays, [number] { number->remove(); });
  }
  std::exchange(bar_, nullptr)->service().endServiceActor(Ref<MapActor>(actor_));
  showHeart();
}

void ActorState_NeutralVampire::showHeart() {
  actor_->addHeadIcon(make<VampireExpIcon>(*actor_));
  step_ = Content;
  stroll();
}

void ActorState_NeutralVampire::throwBundle() {
  if (bundles_.empty()) return;
  const std::uint32_t money = bundles_.front();
  bundles_.pop_front();
  const auto beside = [] { return 1.0 * Random::getIntRandom(-50, 50); };
  rt::the<Drops>().add(actor_->getPos(), dropBundle(money, {beside(), beside()}));
}

// --- being taken away ---

void ActorState_NeutralVampire::letGo() {
  // Runs from endState(), release() and the destructor, so it must bear being repeated: what it
  // gives back is swapped out first, and a second run finds nothing. actor_ may be null by then.
  waiting_.end();
  if (const auto bar = std::exchange(bar_, nullptr); bar && actor_) {
    bar->service().endServiceActor(Ref<MapActor>(actor_));
  }
  if (const auto number = std::exchange(number_, nullptr)) number->remove();
  for (const std::uint32_t money : std::exchange(bundles_, {})) InterfaceMgr::g_user->collectMoney(money);
}

void ActorState_NeutralVampire::endState(int nextState, const std::any& parms) {
  letGo();
  AbstractActorState::endState(nextState, parms);
}

void ActorState_NeutralVampire::release() {
  letGo();
  AbstractActorState::release();
}

}  // namespace velora
