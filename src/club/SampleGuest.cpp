/*
 * Shows a figure from a pack and lets it wander about the club. The constructor asks for the pack,
 * and setAction() can build an animation only once that has come. updateFrame() adds up the time,
 * takes tiles off a random path and lets place() set figure and wrapper between the present tile
 * and the next.
 */
#include "club/SampleGuest.h"

#include <cstring>

#include "club/GameMap.h"
#include "core/MobileLoaderManager.h"

namespace velora {

namespace {

/// The frames of an action, from the pack's table: a header of four numbers, then eight for each frame.
std::pair<rt::Point, Animation::Frames> framesOf(const rt::Pack::Bytes& table) {
  // A number past the table's end reads as 0, so a short table gives no frames.
  const auto number = [&](std::size_t index) {
    std::int32_t value = 0;
    if (index * 4 + 4 <= table.size()) std::memcpy(&value, table.data() + index * 4, 4);
    return value;
  };
  auto frames = std::make_shared<std::vector<AnimationFrameData>>();
  // Stops at the last whole frame, whatever count the header gives: two frames need 4 + 16
  // numbers, or 80 bytes.
  for (int i = 0; i < number(3) && 4 + i * 8 + 8u <= table.size() / 4; ++i) {
    const auto field = [&](int index) { return number(4 + i * 8 + index); };
    frames->push_back({.delay = field(0),
                       .offsetX = field(2),
                       .offsetY = field(3),
                       .width = field(4),
                       .height = field(5),
                       .posX = field(6),
                       .posY = field(7)});
  }
  return {{static_cast<double>(number(1)), static_cast<double>(number(2))}, frames};
}

}  // namespace

SampleGuest::SampleGuest(const std::string& figure, std::string action)
    : name_(figure), action_(std::move(action)) {
  MobileLoaderManager::getAppDomainLoader(scope_, "res/npc/" + name_ + ".pack", [this](const auto& pack) {
    pack_ = pack;
    // Makes up for calls that came before the pack; they could only note the direction.
    setAction(action_, direction_);
  });
}

void SampleGuest::setPosDir(RoomTile tile, int direction, rt::Container* layer) {
  tile_ = tile;
  direction_ = direction;
  layer->add(figure_);
  place();
}

// The name is ignored in favour of the action given at construction. The old figure goes first, so
// without a picture table nothing is shown.
void SampleGuest::setAction(const std::string&, int direction) {
  direction_ = direction;
  figure_->removeChildren();
  if (!pack_) return;
  // Two drawings serve four directions: 0 and 1 use the first, 2 and 3 the second, and 0 and 3 are
  // mirrored.
  const std::string symbol = name_ + "_" + action_ + (direction < 2 ? "_1" : "_2");
  const auto table = pack_->data(symbol + "con");
  if (!table) return;
  const auto [hotPoint, frames] = framesOf(*table);
  auto animation = make<Animation>();
  animation->setDataLoaded(hotPoint, static_cast<int>(frames->size()), frames, pack_->picture(symbol));
  animation->play(true);
  figure_->add(animation);
  figure_->setScaleX(direction % 3 == 0 ? -1 : 1);
}

void SampleGuest::updateFrame(int elapsedMs) {
  if (!wandering_) return;
  underWay_ += elapsedMs;
  // One long call may cross several tiles: two and a half times kTileTime takes two off the path
  // and ends halfway to the third.
  while (underWay_ >= kTileTime || path_.empty()) {
    if (!path_.empty()) {
      tile_ = path_.front();
      path_.erase(path_.begin());
      underWay_ -= kTileTime;
    }
    if (path_.empty()) {
      path_ = InterfaceMgr::g_map->getRandomPath(tile_);
      // A path of fewer than two tiles leads nowhere; the guest waits and asks again at the next
      // call.
      if (path_.size() < 2) return path_.clear();
      path_.erase(path_.begin());
    }
    const RoomTile next = path_.front();
    const int direction = next.x > tile_.x ? 0 : next.y > tile_.y ? 1 : next.x < tile_.x ? 2 : 3;
    // Only on a turn, since setAction() builds the animation anew.
    if (direction != direction_) setAction("walk", direction);
  }
  place();
}

void SampleGuest::place() {
  // Without a path both ends are the same tile, so the figure stands still whatever time has added
  // up.
  const MapPoint from = tileToPoint(toMap(tile_)),
                 to = path_.empty() ? from : tileToPoint(toMap(path_.front()));
  const auto between = [&](double a, double b) {
    return a + static_cast<int>(b - a) * underWay_ / kTileTime;
  };
  const double x = between(from.x, to.x), y = between(from.y, to.y);
  figure_->setPosition(x, y);
  wrapper_->setPosition(x, y);
}

}  // namespace velora
