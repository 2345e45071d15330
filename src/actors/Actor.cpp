#include "actors/Actor.h"

#include "club/GameMap.h"
#include "core/Containers.h"
#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"

namespace velora {

namespace {

constexpr RoomTile kEntrance{0, 2};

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
  map.makers.actor = [](int npcID, std::uint64_t uid) { return make<Actor>(npcID, uid); };
  map.makers.removeAllActorData = [] { InterfaceMgr::g_sharedActorResMgr->removeAllActorData(); };
}

Actor::Actor(int npcID, std::uint64_t uid) : m_uid(uid) {
  changeView(npcID);
}

Actor::~Actor() {
  if (m_currState) m_currState->release();
}

void Actor::changeView(int npcID) {
  look_.change(npcID);
}

// --- Where it is

rt::Point Actor::getRandomPos() const {
  return {m_pos.x + Random::getNumberRandom(0, 1), m_pos.y + Random::getNumberRandom(0, 1)};
}

void Actor::setPos(RoomTile tile, bool forceStopWalking) {
  m_pos = tile;
  if (forceStopWalking) {
    m_currRoadIndex = -1;
    m_bNeedStop = false;
    m_moveOverCallback = {};
  }
  place();
}

void Actor::setPosDir(RoomTile tile, int direction, rt::Container* layer) {
  setHost(tile, direction, layer);
  m_layer = m_parent;
}

void Actor::setHost(RoomTile tile, int direction, rt::Container* furniture) {
  m_pos = tile;
  m_dir = direction;
  m_layer = nullptr;
  m_parent = WeakRef<rt::Container>(furniture);
  if (m_currAction && m_currAction->parent() != furniture) m_currAction->remove();
}

/// Puts the figure on its tile, or on its way to the next one.
void Actor::place() {
  if (!m_currAction || !m_currAction->parent() || m_layer.get() != m_currAction->parent()) return;
  MapPoint point = tileToPoint(toMap(m_pos));
  if (isWalking() && legTime_ > 0) {
    const MapPoint from = tileToPoint(toMap(legStart_));
    const MapPoint to = tileToPoint(toMap(m_roadLine[m_currRoadIndex + 1]));
    point = {from.x + (to.x - from.x) * legTime_ / kTileTime,
             from.y + (to.y - from.y) * legTime_ / kTileTime};
  }
  m_currAction->setPosition(point.x, point.y);
  m_wrapper->setPosition(point.x, point.y);
}

// --- What it does

void Actor::setAction(const std::string& name, int direction) {
  m_actionName = name;
  m_dir = direction;
  const Ref<ActorAction> next = look_.figure({name, direction < 2 ? 1 : 2});
  if (!next) return;

  Ref<rt::Container> parent = m_parent.get();
  int index = parent ? parent->count() : 0;
  if (const auto last = m_currAction) {
    last->stop();
    last->setScaleX(1);
    next->setPosition(last->x(), last->y());
    if (rt::Container* holder = last->parent()) {
      parent = Ref<rt::Container>(holder);
      index = holder->indexOf(last.get());
      last->remove();
    }
  }
  m_parent = parent;
  m_currAction = next;
  next->setScaleX(isFlip() ? -1 : 1);
  next->setMaskBitmap(nullptr);  // of a seat where the person sat before
  if (!next->shadow()) next->setShadow(rt::Clip::create("pic_shadow"));
  if (parent) parent->addAt(next, index);
  place();
  next->play(true);
  overlays_->figureShown(*next);
}

// --- Walking

bool Actor::walkTo(RoomTile target, MoveOver moveOver) {
  return InterfaceMgr::g_map && walkByPath(InterfaceMgr::g_map->findPath(m_pos, target), std::move(moveOver));
}

bool Actor::walkByPath(const Path& path, MoveOver moveOver) {
  if (path.empty()) return false;
  const Ref<Actor> self(this);
  m_roadLine = path;
  if (path.front() != m_pos && InterfaceMgr::g_map) {
    if (Path own = InterfaceMgr::g_map->findPath(m_pos, path.back()); !own.empty())
      m_roadLine = std::move(own);
  }
  m_currRoadIndex = 0;
  m_bNeedStop = false;
  legTime_ = 0;
  m_moveOverCallback = std::move(moveOver);
  nextStep();
  return true;
}

void Actor::stopWalk(bool quickStop) {
  if (!isWalking()) return;
  m_bNeedStop = true;
  if (quickStop) nextStep();
}

/// On a tile of the path: goes on to the next one, or ends.
void Actor::nextStep() {
  legTime_ = 0;
  if (m_bNeedStop || m_currRoadIndex + 1 >= static_cast<int>(m_roadLine.size()) || isPartyMoveOver())
    return endWalk();
  legStart_ = m_pos;
  const int direction = directionTo(m_pos, m_roadLine[m_currRoadIndex + 1], m_dir);
  if (m_currRoadIndex == 0 || direction != m_dir)
    setAction(m_isRun ? "run" : m_waiterState ? "walk_w" : "walk", direction);
}

/// At a party people stop before a place that somebody has taken.
bool Actor::isPartyMoveOver() const {
  return inParty() && m_currRoadIndex + 2 == static_cast<int>(m_roadLine.size()) && InterfaceMgr::g_map &&
         InterfaceMgr::g_map->getBlockValue(toMap(m_roadLine.back())) == Node::BLOCK_PARTY_WALK;
}

void Actor::endWalk() {
  m_currRoadIndex = -1;
  m_bNeedStop = false;
  // What a player does at a party, the party says.
  if (!inParty() || getUinKX() == 0) setAction(m_waiterState ? "stand_w" : "stand", m_dir);
  place();
  if (const auto moveOver = std::exchange(m_moveOverCallback, {})) moveOver(*this);
}

void Actor::updateFrame(int elapsedMs) {
  const Ref<Actor> self(this);  // who arrives may leave the map
  while (elapsedMs > 0 && isWalking() && m_currAction) {
    const int step = std::min(elapsedMs, kTileTime - legTime_);
    elapsedMs -= step;
    legTime_ += step;
    if (legTime_ >= kTileTime / 2) m_pos = m_roadLine[m_currRoadIndex + 1];
    if (legTime_ < kTileTime) break;
    ++m_currRoadIndex;
    nextStep();
  }
  place();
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
  m_nextStateID = stateID;
  if (const auto current = m_currState) {
    current->endState(stateID, parms);
  } else {
    endStateOver(parms);
  }
}

void Actor::endStateOver(const std::any& parms) {
  if (m_nextStateID == -1) return;
  const auto next = ActorStateID::createState(std::exchange(m_nextStateID, -1), *this);
  retire(std::exchange(m_currState, next));
  next->startState(parms);
}

void Actor::killState() {
  m_nextStateID = -1;
  const auto state = std::exchange(m_currState, nullptr);
  if (!state) return;
  state->release();
  retire(state);
}

int Actor::getStateID() const {
  return m_currState ? m_currState->getStateID() : ActorStateID::STATE_NONE;
}

/// A state may end in the middle of its own work: it is kept until that is over.
void Actor::retire(Ref<AbstractActorState> state) {
  if (state) rt::Runtime::current().timers().after(scope_, 0, [state = std::move(state)] {});
}

// --- Fighting

void Actor::addHP(int delta) {
  if (getStateID() == ActorStateID::STATE_DIE) return;
  m_hpValue += delta;
  overlays_->updateHP(m_hpValue);
  if (m_hpValue <= 0) killed.send(*this);
}

// --- What is seen

void Actor::addWrapper(const Ref<rt::DisplayObject>& overlay) {
  if (overlay && overlay->parent() != m_wrapper.get()) m_wrapper->add(overlay);
}

void Actor::delWrapper(const Ref<rt::DisplayObject>& overlay) {
  m_wrapper->removeChild(overlay);
}

void Actor::switchWrapperTopmost() {
  if (InterfaceMgr::g_map) InterfaceMgr::g_map->switchWrapperTopmost(m_wrapper.get());
}

void Actor::release() {
  if (m_currAction) {
    m_currAction->stop();
    m_currAction->remove();
    m_currAction = nullptr;
  }
  overlays_->release();
}

}  // namespace velora
