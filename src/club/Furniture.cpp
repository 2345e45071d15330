/*
 * Builds a piece from its table row, fetches its pictures and looks after its place, direction and
 * blocks in the grid. createNoPos() sets up row, size and service objects, then loadPictures()
 * leads to build(): at once when the pictures are shared already, else when the pack arrives or
 * fails. Until then the lists in shown_ are empty, and methods that need them hold back. blocked_
 * remembers what was written into the grid, so that exactly that can be taken back.
 */
#include "club/Furniture.h"

#include "club/BusinessIcons.h"
#include "club/FrnAnimation.h"
#include "club/FrnResManager.h"
#include "club/GameMap.h"
#include "club/Placement.h"
#include "core/MobileLoaderManager.h"
#include "runtime/display/Shape.h"

namespace velora {

namespace {

/// Where the tiles of a dance floor lie, from its front corner.
constexpr MapPoint kDanceTiles[] = {{0, -GDef::TILESIZE},
                                    {-GDef::TILESIZE, -GDef::TILESIZE / 2},
                                    {GDef::TILESIZE, -GDef::TILESIZE / 2},
                                    {0, 0}};

/// How far the back corner of some tiles lies above the middle of the front one.
double heightOfTiles(TileSize size) {
  return (size.width + size.height - 1) * GDef::TILESIZE / 2.0;
}

}  // namespace

// --- Building and releasing

Furniture::Furniture() = default;
Furniture::~Furniture() = default;

void Furniture::create(const Row& row, RoomTile tile, int direction) {
  // The tile is set first because build() can run inside createNoPos() and sets the services to
  // work on this piece.
  pos_ = tile;
  placed_ = true;
  createNoPos(row, directionAt(row, tile, direction));
  place();
  setBlock();
}

void Furniture::createNoPos(const Row& row, int direction) {
  row_ = row;
  // In a row with 2 directions, 3 becomes 0. The upper limit of 4 is the number of lists in
  // shown_.
  dir_ = direction >= 0 && direction < std::min<int>(row.Direction, 4) ? direction : 0;
  size_ = sizeOf(row_, dir_);
  // Comes before the pictures, because build() calls service().doAllService().
  createWorkService();
  loadPictures();
}

void Furniture::createWorkService() {
  service_.reset();
  work_.reset();
  business_.reset();
  if (map().makers.service) service_ = map().makers.service(*this);
  if (map().makers.work) work_ = map().makers.work(*this);
  if (getTypeID() == FRN_TYPE_BUSINESS) business_ = std::make_unique<BusinessIcons>(*this);
}

void Furniture::release(bool realRelease) {
  // Both are told to stop while they still exist. Afterwards service() and work() answer with
  // their empty objects until createWorkService() runs again.
  service().stopService();
  work().removeWorker();
  service_.reset();
  work_.reset();
  business_.reset();
  wrapper_->remove();
  if (realRelease) loading_.end();
}

// --- Pictures

void Furniture::loadPictures() {
  if ((res_ = InterfaceMgr::g_frnResManager->getRes(row_.ResID))) return build();
  const std::string address = "res/furniture_new/" + row_.Type + "/" + symbolOf(row_) + ".pack";
  MobileLoaderManager::getAppDomainLoader(loading_, address,
                                          [this](const Ref<rt::Pack>& pack) { takePack(pack); });
  MobileLoaderManager::onFailed(loading_, address, [this] { build(); });
}

void Furniture::takePack(const Ref<rt::Pack>& pack) {
  FrnResManager& all = *InterfaceMgr::g_frnResManager;
  // Another piece of the kind may have read its pack in the meantime; then its pictures are
  // shared. A broken pack leaves res_ empty, and build() draws the placeholder.
  res_ = all.getRes(row_.ResID);
  if (!res_) {
    if (auto read = FrnRes::read(*pack, symbolOf(row_))) res_ = all.addRes(row_.ResID, std::move(read));
  }
  build();
}

void Furniture::build() {
  if (!res_) {
    buildPlaceholder();
  } else if (isDanceFloor(row_)) {
    // The four tiles have the same pictures: the first shows the light off, the second on.
    for (int tile = 0; tile < 4; ++tile) {
      for (const auto& direction : res_->directions) {
        for (FrnResElement element : direction) {
          element.xpos += static_cast<int>(kDanceTiles[tile].x);
          element.ypos += static_cast<int>(kDanceTiles[tile].y);
          addElement(element, tile);
        }
      }
      for (const auto& picture : shown_[tile]) add(picture);
    }
  } else {
    for (int direction = 0; direction < 4; ++direction) {
      for (const FrnResElement& element : res_->directions[direction]) addElement(element, direction);
    }
    // The direction was accepted before the pictures were known, so it may turn out to have none.
    if (!hasPictures(dir_)) dir_ = 0;
    size_ = sizeOf(row_, dir_);
    show(dir_);
  }
  constexpr double kOutline = 4;
  // Flat means that it blocks nothing, isn't for the wall and rises at most 4 above the back
  // corner of its tiles. localBounds() needs the pictures in place, so this comes after they are
  // added.
  flat_ = blockOf(row_) == Node::BLOCK_NONE && !isWallObject() &&
          localBounds().y >= -heightOfTiles(size_) - kOutline;
  loaded_ = true;
  service().doAllService();
  map().depthChanged();
  if (map().isFrnInFrnList(this)) map().checkLoadOver();
}

// An animation goes into both lists, one to show and one to move on. A picture whose image is
// missing is left out.
void Furniture::addElement(const FrnResElement& element, int list) {
  if (auto picture = res_->picture(element)) {
    shown_[list].push_back(std::move(picture));
  } else if (element.fileID <= 0 && element.animationID > 0) {
    auto animation = make<FrnAnimation>(res_, element);
    shown_[list].push_back(animation);
    moving_[list].push_back(std::move(animation));
  }
}

void Furniture::buildPlaceholder() {
  // The corner behind so many tiles.
  const auto corner = [](int x, int y) {
    // The front corner (0, 0) lies half a TILESIZE below the origin; (2, 1) lies one to the left
    // and one above.
    return rt::Point{(y - x) * GDef::TILESIZE * 1.0, (1 - x - y) * GDef::TILESIZE / 2.0};
  };
  auto ground = make<rt::Shape>();
  ground->polygon(
      {corner(0, 0), corner(size_.width, 0), corner(size_.width, size_.height), corner(0, size_.height)},
      {.fill = 0xFF4FA3, .fillAlpha = 0.5, .line = 1.5, .lineColour = 0xFFFFFF});
  add(ground);
}

void Furniture::show(int direction) {
  for (const auto& picture : shown_[onDisplay_]) removeChild(picture);
  int index = 0;  // people who are drawn in the piece stay in front
  for (const auto& picture : shown_[direction]) addAt(picture, index++);
  onDisplay_ = direction;
}

Ref<rt::Picture> Furniture::getMask(int direction) const {
  return res_ ? res_->mask(direction) : nullptr;
}

// --- Place and direction

void Furniture::updatePosDir(RoomTile tile, int direction, bool rb) {
  changeDir(directionAt(row_, tile, direction));
  pos_ = tile;
  placed_ = true;
  place();
  if (rb) setBlock();
  service().updatePos();
}

bool Furniture::changeDir(int direction) {
  if (direction == dir_) return true;
  // While the pictures are on their way any of the four passes; build() falls back to 0 later if
  // need be.
  if (direction < 0 || direction > 3 || (loaded_ && !hasPictures(direction))) return false;
  dir_ = direction;
  size_ = sizeOf(row_, dir_);
  if (loaded_ && !isDanceFloor(row_)) show(dir_);
  if (blocked_) setBlock();
  map().depthChanged();
  return true;
}

int Furniture::getNextDir() const {
  // The clamp keeps a row with 0 directions from dividing by zero. With 4, direction 3 goes on to
  // 0.
  const int next = (dir_ + 1) % std::clamp<int>(row_.Direction, 1, 4);
  return hasPictures(next) ? next : dir_;
}

bool Furniture::isUnderMost() const {
  return isDanceFloor(row_) || flat_;
}

Ground Furniture::getGround() const {
  const int block = blockOf(row_);
  const bool hangs = isWallObject() && (block == Node::BLOCK_NONE || block == Node::BLOCK_WALLIGHT);
  Ground ground = hangs ? Ground::ofWall(pos_, size_, dir_) : Ground::ofTiles(pos_, size_);
  ground.flat = isUnderMost();
  return ground;
}

rt::Point Furniture::getPosInScreen() const {
  return map().tileToStage(pos_);
}

void Furniture::place() {
  const MapPoint at = tileToPoint(toMap(pos_));
  setPosition(at.x, at.y);
  // The wrapper is no child of the piece, so it has to be moved along.
  wrapper_->setPosition(at.x, at.y);
  map().depthChanged();
}

void Furniture::setBlock() {
  // The old blocks go first, even when no new ones follow.
  removeBlock();
  if (!placed_ || misplaced_) return;
  blocked_ = Blocked{pos_, size_};
  blockTiles(map(), row_, pos_, size_);
}

void Furniture::removeBlock() {
  if (!blocked_) return;
  // Uses the recorded tile and size, as pos_ and size_ may have changed since.
  blockTiles(map(), row_, blocked_->tile, blocked_->size, false);
  blocked_.reset();
}

// --- Guests, workers and looks

IFrnService& Furniture::service() const {
  static IFrnService none;
  return service_ ? *service_ : none;
}

IFrnWork& Furniture::work() const {
  static IFrnWork none;
  return work_ ? *work_ : none;
}

void Furniture::onEnterFrame() {
  if (InterfaceMgr::g_frnResManager->isCloseEffect()) return;
  for (int list = 0; list < 4; ++list) {
    // Only the direction on display moves; a dance floor shows all four lists at once.
    if (list != dir_ && !isDanceFloor(row_)) continue;
    for (const auto& animation : moving_[list]) animation->updateFrame();
  }
}

void Furniture::setDanceState(int index, bool lightOn) {
  // Needs both pictures, so a call before they arrive does nothing.
  if (!isDanceFloor(row_) || index < 0 || index > 3 || shown_[index].size() < 2) return;
  shown_[index][0]->setVisible(!lightOn);
  shown_[index][1]->setVisible(lightOn);
}

void Furniture::hide() {
  setVisible(false);
  wrapper_->setVisible(false);
  removeBlock();
}

void Furniture::unHide() {
  setVisible(true);
  wrapper_->setVisible(true);
  setBlock();
}

void Furniture::addWrapper(const Ref<rt::DisplayObject>& icon) {
  if (!icon) return;
  wrapper_->add(icon);
  map().addWrapper(wrapper_);
}

void Furniture::delWrapper(const Ref<rt::DisplayObject>& icon) {
  wrapper_->removeChild(icon);
  // An empty wrapper leaves its layer; addWrapper() brings it back with the next icon.
  if (wrapper_->count() == 0) wrapper_->remove();
}

void Furniture::updateBusiness(const BusinessFrn& state) {
  if (business_) business_->update(state);
}

}  // namespace velora
