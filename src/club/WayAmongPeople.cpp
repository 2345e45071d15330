#include "club/WayAmongPeople.h"

#include <algorithm>
#include <array>
#include <utility>

namespace velora {

namespace {

constexpr int kForeseen = 6;  // steps; later on others may have changed their minds

/// Where a walker can be one step later: elsewhere, or still there.
std::array<RoomTile, 5> movesFrom(RoomTile tile) {
  const auto [x, y] = tile;
  return {{{x - 1, y}, {x + 1, y}, {x, y - 1}, {x, y + 1}, tile}};
}

/// A value for each tile, also for those right outside the room.
template <class T>
class PerTile {
 public:
  explicit PerTile(T first) : all_((GDef::MAX_ROOM_X + GDef::SP_ROOM_LENGTH + 2) * kColumn, first) {}
  T& operator[](RoomTile tile) { return all_[(tile.x + 1) * kColumn + tile.y + 1]; }

 private:
  static constexpr int kColumn = GDef::MAX_ROOM_Y + 2;
  std::vector<T> all_;
};

constexpr int kNoWay = 1 << 16;

/// How many steps it is from everywhere to one tile.
PerTile<int> stepsTo(const TileGrid& room, RoomTile end) {
  PerTile<int> steps(kNoWay);
  std::vector<RoomTile> queue{end};
  steps[end] = 0;
  for (std::size_t head = 0; head < queue.size(); ++head) {
    const RoomTile from = queue[head];
    for (const RoomTile to : movesFrom(from)) {
      const Node* node = room.getNode(to);
      const bool isFree = node && !Node{.walkable = node->walkable}.isBlock(Node::BLOCK_WALK);
      if (!isFree || steps[to] != kNoWay) continue;
      steps[to] = steps[from] + 1;
      queue.push_back(to);
    }
  }
  return steps;
}

/// Whether somebody on this way is on the tile at that step, or comes or goes just then.
bool isOn(const Path& way, RoomTile tile, int step) {
  for (int at = step - 1; at <= step + 1; ++at) {
    const bool over = at >= static_cast<int>(way.size());
    if (over && way.back() == kEntrance) return false;
    if ((over ? way.back() : way[at]) == tile) return true;
  }
  return false;
}

}  // namespace

Path wayAmongPeople(const TileGrid& room, RoomTile start, RoomTile end, const std::vector<Path>& others) {
  const Path direct = room.findPathPastPeople(start, end);
  if (direct.size() < 2) return direct;
  PerTile<int> steps = stepsTo(room, end);
  struct Place {
    RoomTile tile;
    std::size_t before;  // the one from which it was reached
  };
  std::vector<Place> reached{{start, 0}};
  std::size_t latest = 0, best = 0;  // where the last step's begin; the end of the quickest way
  int fewest = kNoWay;
  for (int step = 1; step <= kForeseen; ++step) {
    PerTile<char> seen(false);
    const std::size_t first = std::exchange(latest, reached.size());
    for (std::size_t from = first; from < latest; ++from) {
      auto moves = movesFrom(reached[from].tile);
      std::ranges::stable_sort(moves, {}, [&](RoomTile tile) { return steps[tile]; });
      for (const RoomTile to : moves) {
        const int rest = steps[to];
        if (rest == kNoWay || seen[to]) continue;
        if (std::ranges::any_of(others, [&](const Path& way) { return isOn(way, to, step); })) continue;
        seen[to] = true;
        reached.push_back({to, from});
        if ((rest == 0 || step == kForeseen) && step + rest < fewest) {
          fewest = step + rest;
          best = reached.size() - 1;
        }
      }
    }
  }
  if (best == 0) return direct;
  Path way;
  for (std::size_t at = best; at != 0; at = reached[at].before) way.push_back(reached[at].tile);
  way.push_back(start);
  std::ranges::reverse(way);
  const Path rest = room.findPathPastPeople(way.back(), end);
  way.insert(way.end(), rest.begin() + 1, rest.end());
  return way;
}

}  // namespace velora
