#include "club/DepthOrder.h"

#include <algorithm>
#include <cmath>
#include <queue>

namespace velora {

namespace {

constexpr int kTile = Ground::kTile;
constexpr int kInset = 3;    // what stands on a tile keeps off its edges, and so off the wall
constexpr int kPerson = 12;  // from the middle of a person's ground to its edge
constexpr int kReach = 40;   // how far pictures lean over the sides of their ground

/// Twice the distance of the middle from the back corner; flat things count as further back than all others.
int distance(const Ground& ground) {
  return ground.x0 + ground.x1 + ground.y0 + ground.y1 - (ground.flat ? 1 << 24 : 0);
}

bool haveMet(const Ground& a, const Ground& b) {
  return a.x0 < b.x1 && b.x0 < a.x1 && a.y0 < b.y1 && b.y0 < a.y1;
}

}  // namespace

Ground Ground::ofTiles(RoomTile front, TileSize size) {
  return {(front.x - size.width + 1) * kTile + kInset, (front.y - size.height + 1) * kTile + kInset,
          (front.x + 1) * kTile - kInset, (front.y + 1) * kTile - kInset};
}

Ground Ground::ofWall(RoomTile front, TileSize size, int direction) {
  Ground ground = ofTiles(front, size);
  if (direction % 2 == 0) {
    ground.x0 -= kInset;
    ground.x1 = ground.x0 + 1;
  } else {
    ground.y0 -= kInset;
    ground.y1 = ground.y0 + 1;
  }
  return ground;
}

Ground Ground::ofFeet(MapPoint feet) {
  const MapPoint corner = tileToPoint(toMap({0, 0}));
  const double sum = (feet.y - corner.y) / (GDef::TILESIZE / 2),
               difference = (feet.x - corner.x) / GDef::TILESIZE;
  const auto middle = [](double tiles) { return static_cast<int>(std::lround((tiles + 0.5) * kTile)); };
  const int x = middle((sum + difference) / 2), y = middle((sum - difference) / 2);
  return {x - kPerson, y - kPerson, x + kPerson, y + kPerson};
}

Depth compairObjectDepth(const Ground& a, const Ground& b) {
  if (a.flat != b.flat) return a.flat ? Depth::Behind : Depth::InFront;
  // Seen from the front, a ground reaches from x0 - y1 to x1 - y0.
  if (a.x1 - a.y0 + kReach <= b.x0 - b.y1 || b.x1 - b.y0 + kReach <= a.x0 - a.y1) return Depth::SideBySide;
  const bool behind = a.x1 <= b.x0 || a.y1 <= b.y0, inFront = b.x1 <= a.x0 || b.y1 <= a.y0;
  if (behind != inFront) return behind ? Depth::Behind : Depth::InFront;
  if (behind) return Depth::SideBySide;
  // They overlap: the smaller one stands on the larger, as people on a stage.
  const auto size = [](const Ground& g) { return (g.x1 - g.x0) * (g.y1 - g.y0); };
  int order = size(b) - size(a);
  if (order == 0) order = distance(a) - distance(b);
  return order == 0 ? Depth::SideBySide : order < 0 ? Depth::Behind : Depth::InFront;
}

void DepthOrder::relate(int a, int b, std::vector<std::vector<int>>& inFrontOf,
                        std::vector<int>& behind) const {
  // All flat things come first anyway.
  if (all_[a].flat != all_[b].flat) return;
  const bool areMoving = std::min(a, b) >= static_cast<int>(fixed_);
  const Depth depth =
      areMoving && haveMet(all_[a], all_[b]) ? Depth::Behind : compairObjectDepth(all_[a], all_[b]);
  if (depth == Depth::SideBySide) return;
  if (depth == Depth::InFront) std::swap(a, b);
  inFrontOf[a].push_back(b);
  ++behind[b];
}

void DepthOrder::setFixed(std::vector<Ground> grounds) {
  all_ = std::move(grounds);
  fixed_ = all_.size();
  fixedInFrontOf_.assign(fixed_, {});
  fixedBehind_.assign(fixed_, 0);
  for (std::size_t a = 0; a < fixed_; ++a) {
    for (std::size_t b = a + 1; b < fixed_; ++b) {
      relate(static_cast<int>(a), static_cast<int>(b), fixedInFrontOf_, fixedBehind_);
    }
  }
}

const std::vector<int>& DepthOrder::sort(const std::vector<Ground>& moving) {
  all_.resize(fixed_);
  all_.insert(all_.end(), moving.begin(), moving.end());
  const int count = static_cast<int>(all_.size());
  inFrontOf_.resize(std::max<std::size_t>(inFrontOf_.size(), count));
  for (int i = 0; i < count; ++i) inFrontOf_[i].clear();
  behind_ = fixedBehind_;
  behind_.resize(count, 0);
  for (int b = static_cast<int>(fixed_); b < count; ++b) {
    for (int a = 0; a < b; ++a) relate(a, b, inFrontOf_, behind_);
  }

  // Takes away, again and again, the furthest of those with nothing left behind them.
  order_.clear();
  using Entry = std::pair<int, int>;  // distance, number
  std::priority_queue<Entry, std::vector<Entry>, std::greater<>> ready;
  const auto offer = [&](int i) { ready.emplace(distance(all_[i]), i); };
  for (int i = 0; i < count; ++i) {
    if (behind_[i] == 0) offer(i);
  }
  const auto take = [&](int i) {
    behind_[i] = -1;
    order_.push_back(i);
    const auto freeOne = [&](int next) {
      if (--behind_[next] == 0) offer(next);
    };
    if (i < static_cast<int>(fixed_))
      std::for_each(fixedInFrontOf_[i].begin(), fixedInFrontOf_[i].end(), freeOne);
    std::for_each(inFrontOf_[i].begin(), inFrontOf_[i].end(), freeOne);
  };
  while (static_cast<int>(order_.size()) < count) {
    if (!ready.empty()) {
      const int next = ready.top().second;
      ready.pop();
      take(next);
      continue;
    }
    // Things that stand in each other can hide one another in a circle: the furthest of them begins.
    int furthest = -1;
    for (int i = 0; i < count; ++i) {
      if (behind_[i] > 0 && (furthest < 0 || distance(all_[i]) < distance(all_[furthest]))) furthest = i;
    }
    take(furthest);
  }
  return order_;
}

}  // namespace velora
