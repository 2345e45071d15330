/*
 * Runs the club's scene: it builds an empty room, scrolls and zooms it, and updates and orders
 * what stands in it. createMap() clears the old scene, sizes the grid and sets running_, without
 * which the two frame tasks do nothing. mapLoop() then updates people and furniture, and
 * sortObjects() puts the children of objects_ in order of depth when something has changed. The
 * methods that show a certain place end in scrollTo(), which keeps the view within bounds, and set
 * the scale through zoomTo(), which tells listeners.
 */
#include "club/GameMap.h"

#include <cmath>
#include <unordered_map>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "club/Diagram.h"
#include "club/FrnResManager.h"
#include "club/GameFloor.h"
#include "club/GameWall.h"
#include "club/Surroundings.h"
#include "core/EventCenter.h"
#include "core/FrameManager.h"
#include "runtime/KeptPicture.h"
#include "runtime/Runtime.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

constexpr double kDesignWidth = 800;
/// By how much a club stands further left than in the middle.
constexpr double kAside = 52;
/// What the signs beside the right corner of the own club need while it can grow there.
constexpr double kSigns = 82;
/// So much of a club may lie beyond the left edge for that.
constexpr double kWallEdge = 12;
/// The point of a stage 800 wide about which the club is made smaller for a narrower one.
constexpr rt::Point kZoomCentre{308, 275};

/// The upper left corner of a floor picture, whose back corner is that of the room.
rt::Point floorPlace() {
  // tileToPoint() gives a tile's middle. The back corner lies half a tile's height above it, and
  // the picture begins MAX_ROOM_X tiles to its left.
  const MapPoint back = tileToPoint(toMap({0, 0}));
  return {back.x - GDef::MAX_ROOM_X * GDef::TILESIZE, back.y - GDef::TILESIZE / 2.0};
}

rt::Stage& screen() {
  return rt::Runtime::current().stage();
}

/// Tells those whose size depends on it.
void zoomTo(GameMap& map, double scale) {
  const double before = map.scale();
  map.setScale(scale);
  // Fired after the change, so that listeners read the new scale; true means that the club got
  // larger.
  if (scale != before) fire(EventDef::MOBILE_MOUSE_WHEEL, scale > before);
}

bool growsRight(TileSize room) {
  if (!GameMap::isOwnClub() || !InterfaceMgr::g_user) return false;
  // At the largest size there is no next row, and one that doesn't widen the room doesn't count.
  const auto* next = ResManager::row<cspkg::CSResExpansion>(InterfaceMgr::g_user->clubExpandLevel + 1);
  return next && static_cast<int>(next->XPos) > room.width;
}

rt::Point sizeOfStage() {
  return {screen().stageWidth(), screen().stageHeight()};
}

}  // namespace

GameMap::GameMap()
    : surroundings_(make<Surroundings>()),
      gridLayer_(make<rt::Container>()),
      objects_(make<rt::Container>()),
      wrappers_(make<rt::Container>()),
      moveGuide_(make<rt::Container>()),
      floor_(make<GameFloor>()),
      wall_(make<GameWall>()),
      diagram_(std::make_unique<Diagram>(*gridLayer_, *moveGuide_)) {
  for (rt::Container* layer :
       {static_cast<rt::Container*>(floor_.get()), gridLayer_.get(), moveGuide_.get()}) {
    layer->setPosition(floorPlace().x, floorPlace().y);
  }
  gridLayer_->setVisible(false);
  FrameManager& frames = rt::the<FrameManager>();
  frames.registTaskByFrame(scope_.guard([this] { mapLoop(); }), 1, -1, 30, "maploop");
  frames.registTaskByFrame(scope_.guard([this] { sortObjects(); }), 1, 1, 1, "sort");
}

void GameMap::created() {
  for (const Ref<rt::DisplayObject>& layer : std::initializer_list<Ref<rt::DisplayObject>>{
           surroundings_, floor_, gridLayer_, wall_, objects_, wrappers_, moveGuide_}) {
    add(layer);
  }
  stageSize_ = sizeOfStage();
  screen().on(scope_, rt::Event::Resize, [this] {
    // exchange() gives the old size, so this is the point that was in the middle before. When the
    // stage goes from 800 to 1000 wide, it moves from 400 to 500 if the scene reaches that far.
    const rt::Point middle = fromStage(std::exchange(stageSize_, sizeOfStage()) * 0.5);
    show(middle, stageSize_ * 0.5, scale());
  });
}

// Defined here because the header only declares Diagram, which unique_ptr must know in full to
// delete.
GameMap::~GameMap() = default;

// --- The scene

void GameMap::createMap(int background, int width, int height) {
  // Who goes on before that has seen nothing since.
  if (Subscription& kept = rt::the<rt::KeptPicture>().until; !kept) {
    constexpr int kPatience = 1500;  // ms; something may never come
    // The callback is empty because the subscription itself is what counts: the old picture is
    // kept while it lasts, and mapLoop() ends it sooner once the club is whole.
    kept = rt::Runtime::current().timers().after(scope_, kPatience, [] {});
  }
  removeAllActor();
  removeAllFurniture();
  // Pieces of private rooms are in their rooms' lists and not in furniture_, so they are removed
  // separately.
  for (int room = 0; room < GameFloor::kRooms; ++room) {
    InterfaceMgr::g_stateRoomMgr->eachSRoomFrn(
        room, [this](Furniture& piece) { removeSRoomFrn(Ref<Furniture>(&piece)); });
  }
  reset();
  // Comes before floor and wall, which take their size from the grid.
  clearGrid({width, height});
  bgID_ = background;
  changeBG(background);
  // 0 tells mapLoop() not to wait for a floor or wall, and lets changeDoor() take the old club's
  // door again.
  floorID_ = wallID_ = doorID_ = 0;
  floor_->reset(getCurSize());
  wall_->reset(getCurSize());
  barPath_.clear();
  barPathBack_.clear();
  moveCenter();
  // Otherwise the first frame would count the time before the scene as elapsed.
  lastUpdate_ = rt::Runtime::current().clock().now();
  running_ = true;
  lightEff->create();
}

void GameMap::reset() {
  running_ = false;
  setPosition(0, 0);
}

void GameMap::changeBG(int background) {
  surroundings_->setPosition(GDef::MAP_OFFSET_X, GDef::MAP_OFFSET_Y);
  surroundings_->change(background);
}

void GameMap::changeFloor(int floorID) {
  const Furniture::Row* row = floorID ? ResManager::row<cspkg::CSResDecoration>(floorID) : nullptr;
  if (!row) return;
  floorID_ = floorID;
  floor_->changeFloor(*row);
}

void GameMap::changeStateRoomFloor(int room, int floorID) {
  if (const Furniture::Row* row = ResManager::row<cspkg::CSResDecoration>(floorID))
    floor_->changeSRoomFloor(room, *row);
}

void GameMap::changeWall(int wallID) {
  if (wallID) wallID_ = wallID;
  wall_->createWall(wallID);
}

void GameMap::changeDoor(int doorID) {
  if (doorID == 0 || doorID == doorID_) return;
  doorID_ = doorID;
  wall_->addDoor(doorID);
}

void GameMap::showEffects(bool shown) {
  InterfaceMgr::g_frnResManager->setCloseEffect(!shown);
}

// --- The view

rt::Point GameMap::tileToStage(RoomTile tile) const {
  const MapPoint at = tileToPoint(toMap(tile));
  return toStage({at.x, at.y});
}

MapTile GameMap::screenToTile(rt::Point stage) const {
  const rt::Point at = fromStage(stage);
  return pointToTile({at.x, at.y});
}

void GameMap::scrollTo(rt::Point wanted) {
  // On whole pixels, so that everything moves alike, and a slow finger moves it as far as a quick one.
  const auto onPixel = [pixels = screen().density()](double at) { return std::round(at * pixels) / pixels; };
  // Clamped after the rounding, so that rounding can't push the place past the limits. At a
  // density of 2, 10.3 first becomes 10.5.
  const rt::Point place = clampScroll({onPixel(wanted.x), onPixel(wanted.y)}, scale(), screen().stageWidth(),
                                      screen().stageHeight());
  setPosition(place.x, place.y);
}

void GameMap::show(rt::Point point, rt::Point stage, double wantedScale) {
  const double smallest =
      std::max(screen().stageWidth() / GDef::BG_WIDTH, screen().stageHeight() / GDef::BG_HEIGHT);
  // The scene must cover the stage on both axes, hence the larger ratio above; it wins even over
  // kLargestScale.
  zoomTo(*this, std::max(std::min(wantedScale, kLargestScale), smallest));
  // scale() may differ from what was wanted. To show a point at 400 at the stage's 300 with scale
  // 2, the map is asked to go to -500.
  scrollTo(stage - point * scale());
}

void GameMap::moveCenter() {
  zoomTo(*this, 1);
  const double more = std::max(screen().stageWidth() - kDesignWidth, 0.0);
  // A stage 1000 wide has 200 more than the design, and half of it, 100, shifts the club to the
  // right.
  double place = -GDef::BGPOSX - kAside + more / 2;
  const TileSize room = getCurSize();
  if (growsRight(room)) {
    const double left = tileToPoint(toMap({0, room.height})).x, right = tileToPoint(toMap({room.width, 0})).x;
    // The place at which the right corner and the signs just fit. Lengths on the map are lengths
    // on the stage here, because the scale was set to 1 first.
    const double whole = screen().stageWidth() - right - kSigns;
    if (whole + left >= -kWallEdge) place = std::min(place, whole);  // else they don't fit beside the club
  }
  scrollTo({place, static_cast<double>(-GDef::BGPOSY)});
}

void GameMap::moveActorCenter(const MapActor& actor) {
  const rt::Point at = tileToStage(actor.getPos());
  // The tile's place on the stage already includes the present scroll, so what is added is its
  // distance from the middle.
  scrollTo({x() + screen().stageWidth() / 2 - at.x, y() + screen().stageHeight() / 2 - at.y});
}

void GameMap::setMapScale() {
  const double wanted =
      std::min(screen().stageWidth() / kDesignWidth, screen().stageHeight() / rt::Stage::kHeight);
  // fromStage() uses the view as it is now. If the width gives a scale of 0.8, the point is sent
  // from 308 to 246.4 across but stays at 275 down.
  show(fromStage(kZoomCentre), {kZoomCentre.x * wanted, kZoomCentre.y}, wanted);
}

void GameMap::showWhole(TileSize ground) {
  constexpr double kWall = 120, kCounters = 50, kMargin = 18;
  const auto at = [](int x, int y) { return tileToPoint(toMap({x, y})); };
  const double left = at(0, ground.height).x, top = at(0, 0).y - kWall;
  const rt::Rect club{left, top, at(ground.width, 0).x - left, at(ground.width, ground.height).y - top};
  const rt::Rect free{kMargin, kCounters, screen().stageWidth() - 2 * kMargin,
                      screen().stageHeight() - kCounters - kMargin};
  // With 764 free and a club 955 wide the width allows 0.8; the 1.0 keeps a small club from being
  // enlarged.
  show(club.centre(), free.centre(), std::min({1.0, free.width / club.width, free.height / club.height}));
}

// --- Each frame

void GameMap::mapLoop() {
  if (!running_) return;
  const rt::Rect seen =
      surroundings_->rootMatrix().inverse().bounds({0, 0, screen().stageWidth(), screen().stageHeight()});
  surroundings_->look(seen);
  const bool isWhole = (floorID_ == 0 || floor_->isShown()) && (wallID_ == 0 || wall_->isShown()) &&
                       !loading_ && surroundings_->showsAll(seen);
  if (isWhole) rt::the<rt::KeptPicture>().until.end();
  const std::int64_t now = rt::Runtime::current().clock().now();
  constexpr std::int64_t kLongest = 60'000;  // takes everybody to where they were going
  const auto elapsed = static_cast<int>(std::min(now - std::exchange(lastUpdate_, now), kLongest));
  // Goes over a copy, because an update may add or remove people; one removed meanwhile is
  // skipped.
  for (const auto present = actors_; const auto& actor : present) {
    const bool stillHere = std::find(actors_.begin(), actors_.end(), actor) != actors_.end();
    if (stillHere) actor->updateFrame(elapsed);
  }
  // By index, so that a piece that changes the list while it runs leaves no invalid iterator
  // behind.
  for (std::size_t i = 0; i < furniture_.size(); ++i) furniture_[i]->onEnterFrame();
  for (int room = 0; room < GameFloor::kRooms; ++room) {
    InterfaceMgr::g_stateRoomMgr->eachSRoomFrn(room, [](Furniture& piece) { piece.onEnterFrame(); });
  }
}

void GameMap::sortObjects() {
  if (!running_) return;
  // sorted_ holds furniture first and people after, by the numbers that depth_ uses: with 3
  // pieces, people begin at 3. The furniture is numbered anew just when a piece has changed.
  if (std::exchange(depthStale_, false)) {
    std::vector<Ground> grounds;
    sorted_.clear();
    for (const auto& child : objects_->children()) {
      const auto* piece = dynamic_cast<const Furniture*>(child.get());
      if (!piece) continue;
      sorted_.push_back(piece);
      grounds.push_back(piece->getGround());
    }
    fixed_ = sorted_.size();
    depth_.setFixed(std::move(grounds));
    feet_.clear();
    orderStale_ = true;
  }
  std::vector<const rt::DisplayObject*> people;
  for (const auto& actor : actors_) people.push_back(actor->getCurrAction());
  std::vector<Ground> feet;
  std::vector<const rt::DisplayObject*> figures;  // as they are drawn now, which those who meet keep to
  for (const auto& child : objects_->children()) {
    if (std::ranges::find(people, child.get()) == people.end()) continue;
    feet.push_back(Ground::ofFeet({child->x(), child->y()}));
    figures.push_back(child.get());
  }
  const bool sameFigures = sorted_.size() == fixed_ + figures.size() &&
                           std::equal(figures.begin(), figures.end(), sorted_.begin() + fixed_);
  // The flag is tested first so that it is cleared whatever the other tests say. When nobody has
  // moved and the figures are the same, the last order still holds.
  if (!std::exchange(orderStale_, false) && sameFigures && feet == feet_) return;
  sorted_.resize(fixed_);
  sorted_.insert(sorted_.end(), figures.begin(), figures.end());
  feet_ = std::move(feet);
  arrange(depth_.sort(feet_));
}

void GameMap::arrange(const std::vector<int>& order) {
  const auto& children = objects_->children();
  // The size is compared first, so that equal() doesn't run past the children. Others behind the
  // ordered ones don't matter.
  const bool arranged = children.size() >= order.size() &&
                        std::equal(order.begin(), order.end(), children.begin(),
                                   [&](int number, const auto& child) { return child == sorted_[number]; });
  if (arranged) return;
  std::unordered_map<const rt::DisplayObject*, int> ranks;
  // The size is read before the insertion, so the back-most gets 0 and the next 1.
  for (int number : order) ranks.emplace(sorted_[number], static_cast<int>(ranks.size()));
  // What is no part of the order, such as buttons, stays in front.
  const auto rankOf = [&](const rt::DisplayObject& object) {
    const auto found = ranks.find(&object);
    return found == ranks.end() ? static_cast<int>(ranks.size()) : found->second;
  };
  objects_->sort([&](const auto& a, const auto& b) { return rankOf(a) < rankOf(b); });
}

}  // namespace velora
