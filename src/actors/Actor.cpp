/*
 * Carries a person over the map, picks the figure that shows it and hands it from state to state.
 * Time comes in through updateFrame(), which lets the leg grow, moves pos_ half way and calls
 * nextStep() when the leg is done; nextStep() shows the right action or ends the walk in
 * endWalk(), whose call may already begin another. place() turns this into a position, also for
 * glide() between updates. gotoState() notes the id, and the ending state comes back through
 * endStateOver().
 */
#include "actors/Actor.h"

#include "actors/FrnService.h"
#include "club/GameMap.h"
#include "club/WayAmongPeople.h"
#include "core/Containers.h"
#include "runtime/Glide.h"
#include "runtime/display/Clip.h"

namespace velora {

namespace {

bool inParty() {
  return InterfaceMgr::g_controller->state() == IController::PARTY;
}

/// The direction from one tile to another; `otherwise` when it is the same.
int directionTo(RoomTile from, RoomTile to, int otherwise) {
  if (to.y != from.y) return to.y > from.y ? 1 : 3;
  if (to.x != from.x) return to.x > from.x ? 0 : 2;
  return otherwise;
}

}  // namespace

void Actor::serve(GameMap& map) {
  map.makers.service = makeFrnService;
  map.makers.actor = [](int npcID, std::uint64_t uid) { return make<Actor>(npcID, uid); };
  map.makers.removeAllActorData = [] { InterfaceMgr::g_sharedActorResMgr->removeAllActorData(); };
}

Actor::Actor(int npcID, std::uint64_t uid) : uid_(uid), walkedAt_(rt::Runtime::current().clock().now()) {
  changeView(npcID);
  rt::the<rt::Glide>().moved.listen(scope_, [this] { glide(); });
}

Actor::~Actor() {
  if (currState_) currState_->release();
}

void Actor::changeView(int npcID) {
  look_.change(npcID);
}

// --- Where it is

rt::Point Actor::getRandomPos() const {
  return {pos_.x + Random::getNumberRandom(0, 1), pos_.y + Random::getNumberRandom(0, 1)};
}

void Actor::setPos(RoomTile tile, bool forceStopWalking) {
  pos_ = legStart_ = tile;
  legTime_ = 0;
  if (forceStopWalking) {
    currRoadIndex_ = -1;
    needStop_ = false;
    moveOver_ = {};
  }
  place();
}

void Actor::setPosDir(RoomTile tile, int direction, rt::Container* layer) {
  setHost(tile, direction, layer);
  // setHost() has just emptied layer_. Naming the container here too is what lets place() move the
  // figure, which it leaves alone inside furniture.
  layer_ = parent_;
}

void Actor::setHost(RoomTile tile, int direction, rt::Container* furniture) {
  pos_ = tile;
  dir_ = direction;
  layer_ = nullptr;
  parent_ = WeakRef<rt::Container>(furniture);
  // setAction() prefers the container that the old figure is in to parent_. Taken out here, the
  // old figure cannot draw the next one back to the former place.
  if (currAction_ && currAction_->parent() != furniture) currAction_->remove();
}

/// On its tile, or on its way to the next ones.
MapPoint Actor::feet(int aheadMs) const {
  int time = legTime_ + aheadMs;
  if (!isWalking() || time == 0) return tileToPoint(toMap(pos_));
  int next = currRoadIndex_ + 1;
  RoomTile start = legStart_;
  // With 450 ms gone and 100 ahead, time is 550: the first 500 use up this leg, and the figure is
  // 50/500 into the next one. Where the walk ends, time is cut to 500 and the figure waits on that
  // tile.
  for (; time > kTileTime && !endsAt(next); time -= kTileTime) start = roadLine_[next++];
  time = std::min(time, kTileTime);
  const MapPoint from = tileToPoint(toMap(start)), to = tileToPoint(toMap(roadLine_[next]));
  return {from.x + (to.x - from.x) * time / kTileTime, from.y + (to.y - from.y) * time / kTileTime};
}

void Actor::place(int aheadMs) {
  if (!currAction_ || !currAction_->parent() || layer_.get() != currAction_->parent()) return;
  const MapPoint point = feet(aheadMs);
  currAction_->setPosition(point.x, point.y);
  getWrapper()->setPosition(point.x, point.y);
}

// --- What it does

void Actor::setAction(const std::string& name, int direction) {
  actionName_ = name;
  dir_ = direction;
  const Ref<ActorAction> next = look_.figure({name, direction < 2 ? 1 : 2});
  // Name and direction are kept even without a figure, so resetAction() can try them again.
  if (!next) return;

  Ref<rt::Container> parent = parent_.get();
  int index = parent ? parent->count() : 0;
  if (const auto last = currAction_) {
    last->stop();
    last->setScaleX(1);
    next->setPosition(last->x(), last->y());
    if (rt::Container* holder = last->parent()) {
      parent = Ref<rt::Container>(holder);
      index = holder->indexOf(last.get());
      last->remove();
    }
  }
  parent_ = parent;
  currAction_ = next;
  next->setScaleX(isFlip() ? -1 : 1);
  next->setMaskBitmap(nullptr);  // of a seat where the person sat before
  if (!next->shadow()) next->setShadow(rt::Clip::create("pic_shadow"));
  if (parent) parent->addAt(next, index);
  place();
  next->play(true);
  figureShown(*next);
}

// --- Walking

bool Actor::walkTo(RoomTile target, MoveOver moveOver) {
  return InterfaceMgr::g_map && walkByPath(InterfaceMgr::g_map->findPath(pos_, target), std::move(moveOver));
}

bool Actor::walkByPath(const Path& path, MoveOver moveOver) {
  return walk(path, false, std::move(moveOver));
}

bool Actor::walkAmongPeople(RoomTile target, MoveOver moveOver) {
  return InterfaceMgr::g_map && walk(wayAmongPeople(target), true, std::move(moveOver));
}

bool Actor::walk(const Path& path, bool letsPass, MoveOver moveOver) {
  if (path.empty()) return false;
  const Ref<Actor> self(this);
  roadLine_ = path;
  if (path.front() != pos_ && InterfaceMgr::g_map) {
    if (Path own = InterfaceMgr::g_map->findPath(pos_, path.back()); !own.empty()) roadLine_ = std::move(own);
  }
  currRoadIndex_ = 0;
  needStop_ = false;
  letsPass_ = letsPass;
  legTime_ = 0;
  // The call of a walk that was still going on is dropped here without being made.
  moveOver_ = std::move(moveOver);
  // A path of one tile ends at once, so moveOver may run before this returns; self keeps the
  // person alive until then.
  nextStep();
  return true;
}

Path Actor::tilesAhead() const {
  if (!isWalking()) return {pos_};
  return {roadLine_.begin() + currRoadIndex_ + (legTime_ >= kTileTime / 2), roadLine_.end()};
}

Path Actor::wayAmongPeople(RoomTile target) const {
  std::vector<Path> others;
  for (const auto& person : InterfaceMgr::g_map->getActorList()) {
    if (person.get() != this) others.push_back(static_cast<const Actor&>(*person).tilesAhead());
  }
  return velora::wayAmongPeople(*InterfaceMgr::g_map, pos_, target, others);
}

void Actor::stopWalk(bool quickStop) {
  if (!isWalking()) return;
  needStop_ = true;
  // With needStop_ set this ends the walk on pos_, which past half way is already the next tile.
  // Otherwise the leg is walked to its end first.
  if (quickStop) nextStep();
}

/// On the way to a tile: looks how to go on from there, so that the figure can glide on into the next step.
void Actor::lookAhead() {
  const int next = currRoadIndex_ + 1;
  if (!letsPass_ || endsAt(next)) return;
  // Who rests or steps aside again and again is in a narrow place, and goes on past people.
  constexpr int kTimes = 4;
  const RoomTile target = roadLine_.back();
  // Counts earlier entries of this tile only: with four of them letsPass_ goes off, and the check
  // at the top then keeps the path as it is for the rest of the walk.
  letsPass_ = std::count(roadLine_.begin(), roadLine_.begin() + next, pos_) < kTimes;
  const Path way = letsPass_ ? wayAmongPeople(target) : InterfaceMgr::g_map->findPathPastPeople(pos_, target);
  if (way.empty()) return;
  // The way has to begin with pos_, which is roadLine_[next]. So the leg under way keeps its goal,
  // and only what follows it changes.
  roadLine_.resize(next);
  roadLine_.insert(roadLine_.end(), way.begin(), way.end());
}

/// On a tile of the path: goes on to the next one, or ends.
void Actor::nextStep() {
  legTime_ = 0;
  if (endsAt(currRoadIndex_)) return endWalk();
  legStart_ = pos_;
  const RoomTile next = roadLine_[currRoadIndex_ + 1];
  const int direction = directionTo(pos_, next, dir_);
  // After a rest the walk has to be shown again even in the same direction: on A A B, index 0
  // shows standing and index 1 counts as a beginning.
  const bool begins = currRoadIndex_ == 0 || roadLine_[currRoadIndex_ - 1] == pos_, rests = next == pos_;
  if (rests) {
    setAction(waiterState_ ? "stand_w" : "stand", direction);
  } else if (begins || direction != dir_) {
    setAction(isRun_ ? "run" : waiterState_ ? "walk_w" : "walk", direction);
  }
}

/// At a party people stop before a place that somebody has taken.
bool Actor::endsAt(int roadIndex) const {
  const int last = static_cast<int>(roadLine_.size()) - 1;
  if (needStop_ || roadIndex >= last) return true;
  return inParty() && roadIndex + 1 == last && InterfaceMgr::g_map &&
         InterfaceMgr::g_map->getBlockValue(toMap(roadLine_.back())) == Node::BLOCK_PARTY_WALK;
}

void Actor::endWalk() {
  currRoadIndex_ = -1;
  needStop_ = false;
  // What a player does at a party, the party says.
  if (!inParty() || getUinKX() == 0) setAction(waiterState_ ? "stand_w" : "stand", dir_);
  place();
  // Emptied before the call, because moveOver may begin a new walk that stores its own.
  if (const auto moveOver = std::exchange(moveOver_, {})) moveOver(*this);
}

void Actor::updateFrame(int elapsedMs) {
  const Ref<Actor> self(this);  // who arrives may leave the map
  walkedAt_ = rt::Runtime::current().clock().now();
  // A long frame is spent leg by leg: from 400 ms, 700 more finish this leg, fill the next and
  // leave 100 in a third, if the path is that long.
  while (elapsedMs > 0 && isWalking() && currAction_) {
    const int step = std::min(elapsedMs, kTileTime - legTime_);
    elapsedMs -= step;
    const bool wasOnTile = legTime_ < kTileTime / 2;
    legTime_ += step;
    // True once in a leg, even when one step covers all of it, so pos_ is right before nextStep()
    // reads it.
    if (wasOnTile && legTime_ >= kTileTime / 2) {
      pos_ = roadLine_[currRoadIndex_ + 1];
      lookAhead();
    }
    if (legTime_ < kTileTime) break;
    ++currRoadIndex_;
    nextStep();
  }
  place();
}

/// Shows a walk where the next frame will find it. The person stays on its tile.
void Actor::glide() {
  const std::int64_t ahead = rt::Runtime::current().clock().now() - walkedAt_;
  // At most one tile ahead, so a figure doesn't run on when updates stay away; legTime_ and pos_
  // are not touched.
  if (isWalking()) place(static_cast<int>(std::min<std::int64_t>(ahead, kTileTime)));
}

void Actor::kicked() {
  gotoState(ActorStateID::STATE_NONE);
  walkTo(kEntrance, [](Actor& actor) { actor.exited(); });
}

void Actor::exited() {
  if (InterfaceMgr::g_map) InterfaceMgr::g_map->removeActorReal(Ref<MapActor>(this));
}

// --- What it wants

void Actor::gotoState(int stateID, std::any parms) {
  const Ref<Actor> self(this);
  // Comes before endState(), whose base version calls endStateOver(), where the id is read.
  nextStateID_ = stateID;
  if (const auto current = currState_) {
    current->endState(stateID, parms);
  } else {
    endStateOver(parms);
  }
}

void Actor::endStateOver(const std::any& parms) {
  if (nextStateID_ == -1) return;
  const auto next = ActorStateID::createState(std::exchange(nextStateID_, -1), *this);
  retire(std::exchange(currState_, next));
  next->startState(parms);
}

void Actor::killState() {
  nextStateID_ = -1;
  const auto state = std::exchange(currState_, nullptr);
  if (!state) return;
  state->release();
  retire(state);
}

int Actor::getStateID() const {
  return currState_ ? currState_->getStateID() : ActorStateID::STATE_NONE;
}

/// A state may end in the middle of its own work: it is kept until that is over.
void Actor::retire(Ref<AbstractActorState> state) {
  if (state) rt::Runtime::current().timers().after(scope_, 0, [state = std::move(state)] {});
}

// --- Fighting

void Actor::addHP(int delta) {
  if (getStateID() == ActorStateID::STATE_DIE) return;
  hp_ += delta;
  updateHP(hp_);
  // Who listens has to bring the person into STATE_DIE: the check above goes by the state and not
  // by hp_, so another hit at 0 would send this again.
  if (hp_ <= 0) killed.send(*this);
}

// --- What is seen

void Actor::switchWrapperTopmost() {
  if (InterfaceMgr::g_map) InterfaceMgr::g_map->switchWrapperTopmost(getWrapper());
}

void Actor::release() {
  // The walk is not ended, but without currAction_ neither updateFrame() nor place() takes it any
  // further.
  if (currAction_) {
    currAction_->stop();
    currAction_->remove();
    currAction_ = nullptr;
  }
  releaseOverlays();
}

}  // namespace velora
