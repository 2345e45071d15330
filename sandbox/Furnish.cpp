#include "sandbox/Furnish.h"

#include <algorithm>
#include <map>
#include <set>

#include "club/FurnitureLimits.h"
#include "club/Placement.h"
#include "features/building/FurnitureSale.h"
#include "tables/codes.schema.h"

namespace velora::sandbox {

namespace {

using Row = FurnitureRow::Row;
using Rows = std::vector<const Row*>;

constexpr RoomTile kEntrance{0, 2};

/// Where pieces stand side by side, with their backs to a straight line and looking away from it.
struct Line {
  int direction;
  int back;      // the line's x or y
  int from, to;  // the first and the last tile along it
  int depth;     // of the deepest piece that may stand there
  int gap;       // tiles between two pieces, at least
};

class Furnisher {
 public:
  Furnisher(const cspkg::CSResourceRsp& tables, const cspkg::CSResExpansion& expansion, std::uint32_t level,
            std::uint32_t taste)
      : tables_(tables),
        expansion_(expansion),
        level_(level),
        taste_(taste),
        x_(static_cast<int>(expansion.XPos)),
        y_(static_cast<int>(expansion.YPos)) {
    grid_.clearGrid({x_, y_});
  }

  cspkg::CSClubDecorationList furnish() {
    for (const int type :
         {FurnitureRow::FRN_TYPE_FLOOR, FurnitureRow::FRN_TYPE_WALL, FurnitureRow::FRN_TYPE_DOOR}) {
      club_.items.emplace_back().id = best(type, 1)->ID;
    }
    danceFloors();
    backWalls();
    frontEdges();
    lounge();
    platform();
    lights();
    club_.count = static_cast<std::uint32_t>(club_.items.size());
    return std::move(club_);
  }

 private:
  // --- choosing ---

  /// What is for sale at the level, the cheapest first.
  Rows onSale(int type, int subType) const {
    Rows rows;
    for (const Row& row : tables_.decoration) {
      const bool isMeant = static_cast<int>(row.TypeID) == type && static_cast<int>(row.SubTypeID) == subType;
      const bool isForSale = sale::price(row) != 0 && row.specialType != cspkg::CS_TYPE_TIMELIMIT &&
                             !row.isLimitTime;  // always, and to keep
      if (isMeant && isForSale && row.requireClubLevel <= level_) rows.push_back(&row);
    }
    std::stable_sort(rows.begin(), rows.end(),
                     [](const Row* a, const Row* b) { return a->ComfortAddition < b->ComfortAddition; });
    return rows;
  }
  /// One of the three best, by taste. None when nothing is for sale yet.
  const Row* best(int type, int subType) const {
    const Rows rows = onSale(type, subType);
    if (rows.empty()) return nullptr;
    const std::size_t back = (taste_ >> (type % 4)) % 3;  // so that floors and walls go together in many ways
    return rows[rows.size() - 1 - std::min(back, rows.size() - 1)];
  }
  /// As many pieces of a kind as the club still may hold, one kind after the other from the best down.
  Rows mixed(int type, int subType) const {
    Rows rows = onSale(type, subType), chosen;
    if (rows.empty()) return {};
    std::reverse(rows.begin(), rows.end());
    if (rows.size() > 4) rows.resize(4);
    for (std::size_t i = 0; i < left(type, subType); ++i) chosen.push_back(rows[(i + taste_) % rows.size()]);
    return chosen;
  }
  /// As many as the club still may hold, all alike.
  Rows same(int type, int subType) const {
    const Row* row = best(type, subType);
    return row ? Rows(left(type, subType), row) : Rows();
  }
  std::size_t left(int type, int subType) const {
    const auto* kind = FurnitureKind::of(type, subType);
    const auto found = counts_.find(kind);
    return expansion_.*kind->most - (found == counts_.end() ? 0 : found->second);
  }

  // --- placing ---

  /// Places a piece, unless the club is full, something is in its way, or it would be in somebody's way.
  void put(const Row& row, RoomTile front, int direction) {
    const auto* kind = FurnitureKind::of(static_cast<int>(row.TypeID), static_cast<int>(row.SubTypeID));
    direction = FurnitureRow::directionAt(row, front, direction);
    if (counts_[kind] >= expansion_.*kind->most || !mayStandAt(grid_, row, front, direction)) return;
    const TileSize size = FurnitureRow::sizeOf(row, direction);
    const auto before = isUsed(row) ? tilesBefore(front, size, direction) : std::vector<RoomTile>();
    if (FurnitureRow::blockOf(row) == Node::BLOCK_FURNITURE) {
      const auto tiles = tilesOf(front, size);
      if (std::any_of(tiles.begin(), tiles.end(), [this](RoomTile tile) { return isKeptFree(tile); })) return;
      if (isUsed(row) && before.empty()) return;
      blockTiles(grid_, row, front, size);
      if (!everybodyGetsThrough()) return blockTiles(grid_, row, front, size, false);
    } else {
      blockTiles(grid_, row, front, size);
    }
    for (const RoomTile tile : before) keptFree_.insert({tile.x, tile.y});
    ++counts_[kind];
    auto& item = club_.items.emplace_back();
    item.id = row.ID;
    item.xpos = static_cast<std::uint32_t>(front.x);
    item.ypos = static_cast<std::uint32_t>(front.y);
    item.direction = static_cast<std::uint32_t>(direction);
  }

  /// Whether people stand in front of it.
  static bool isUsed(const Row& row) {
    const bool isSpeaker = row.TypeID == FurnitureRow::FRN_TYPE_DJ && row.SubTypeID == 1;
    return row.Direction > 1 && row.TypeID != FurnitureRow::FRN_TYPE_FACADE && !isSpeaker;
  }
  /// Where they can stand.
  std::vector<RoomTile> tilesBefore(RoomTile front, TileSize size, int direction) const {
    constexpr RoomTile kSteps[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
    std::vector<RoomTile> free;
    const auto own = tilesOf(front, size);
    for (const RoomTile tile : own) {
      const RoomTile next{tile.x + kSteps[direction].x, tile.y + kSteps[direction].y};
      const bool isOwn = std::find(own.begin(), own.end(), next) != own.end();
      if (!isOwn && !grid_.isBlock(toMap(next), Node::BLOCK_WALK)) free.push_back(next);
    }
    return free;
  }
  bool isKeptFree(RoomTile tile) const { return keptFree_.contains({tile.x, tile.y}); }

  /// Whether every tile on which nothing stands can still be reached from the entrance.
  bool everybodyGetsThrough() const {
    std::set<std::pair<int, int>> reached{{kEntrance.x, kEntrance.y}};
    std::vector<RoomTile> next{kEntrance};
    const auto isFree = [this](RoomTile tile) {
      return grid_.inRoom(tile) && !grid_.isBlock(toMap(tile), Node::BLOCK_WALK);
    };
    while (!next.empty()) {
      const RoomTile at = next.back();
      next.pop_back();
      for (const RoomTile tile :
           {RoomTile{at.x + 1, at.y}, {at.x - 1, at.y}, {at.x, at.y + 1}, {at.x, at.y - 1}}) {
        if (isFree(tile) && reached.emplace(tile.x, tile.y).second) next.push_back(tile);
      }
    }
    std::size_t free = 0;
    for (int x = 0; x < x_; ++x) {
      for (int y = 0; y < y_; ++y) free += isFree({x, y});
    }
    return reached.size() == free;
  }

  /// Spreads the first pieces evenly along a line, as many as there is room for, and takes them away.
  void spread(Rows& pieces, const Line& line) {
    const bool alongX = line.direction % 2 == 1;
    const auto depthIn = [&](const Row* row, int direction) {
      const TileSize size = FurnitureRow::sizeOf(*row, direction);
      return alongX ? size.height : size.width;
    };
    // What is too deep stands sideways.
    const auto directionOf = [&](const Row* row) {
      const auto ways = static_cast<int>(row->Direction);
      const int direction = line.direction % ways;
      return depthIn(row, direction) > line.depth ? (direction + 1) % ways : direction;
    };
    const auto depthOf = [&](const Row* row) { return depthIn(row, directionOf(row)); };
    const auto lengthOf = [&](const Row* row) {
      const TileSize size = FurnitureRow::sizeOf(*row, directionOf(row));
      return alongX ? size.width : size.height;
    };
    Rows chosen, others;
    int free = line.to - line.from + 1;
    for (const Row* row : pieces) {
      const bool fits = depthOf(row) <= line.depth && lengthOf(row) <= free;
      (fits ? chosen : others).push_back(row);
      if (fits) free -= lengthOf(row) + line.gap;
    }
    pieces = others;
    free += line.gap * static_cast<int>(chosen.size());
    const int gaps = std::max<int>(static_cast<int>(chosen.size()) - 1, 1);
    int at = line.from;
    for (int i = 0; const Row* row : chosen) {
      const int end = at + free * i++ / gaps + lengthOf(row) - 1;
      const int front = line.back + (line.direction < 2 ? depthOf(row) - 1 : 0);
      put(*row, alongX ? RoomTile{end, front} : RoomTile{front, end}, directionOf(row));
      at += lengthOf(row);
    }
  }

  /// The first of each list, then the second of each, and so on.
  static Rows inTurn(const std::vector<Rows>& lists) {
    Rows all;
    for (std::size_t i = 0;
         std::any_of(lists.begin(), lists.end(), [i](auto& list) { return i < list.size(); }); ++i) {
      for (const Rows& list : lists) {
        if (i < list.size()) all.push_back(list[i]);
      }
    }
    return all;
  }

  // --- the parts of the club ---

  /// Near the back walls, as square as their number allows.
  void danceFloors() {
    const auto most = static_cast<int>(left(FurnitureRow::FRN_TYPE_DANCE, 1));
    int columns = 1;
    while ((columns + 1) * (columns + 1) <= most && 2 * (columns + 1) <= x_ - 6) ++columns;
    const int rows = std::min(most / columns, (y_ - 6) / 2);
    floor_ = {3, 3, 2 * columns, 2 * rows};
    const Row* tile = best(FurnitureRow::FRN_TYPE_DANCE, 1);
    const Row* other = taste_ % 2 == 1 ? onSale(FurnitureRow::FRN_TYPE_DANCE, 1).back() : tile;
    for (int i = 0; i < columns * rows; ++i) {
      const int column = i / rows, row = i % rows;
      put((column + row) % 2 ? *other : *tile, {floor_.x + 2 * column + 1, floor_.y + 2 * row + 1}, 0);
    }
  }

  /// DJs and their speakers along one wall, bars along the other, and beside them what guests pay to use.
  void backWalls() {
    const Rows business = mixed(FurnitureRow::FRN_TYPE_BUSINESS, 1);
    const auto half = business.begin() + static_cast<std::ptrdiff_t>(business.size() / 2);
    const Rows speakers = same(FurnitureRow::FRN_TYPE_DJ, 1), desks = same(FurnitureRow::FRN_TYPE_DJ, 2);
    const Rows bars = same(FurnitureRow::FRN_TYPE_COUNTER, 1);
    Rows music = inTurn({speakers, desks, {business.begin(), half}, same(FurnitureRow::FRN_TYPE_FACADE, 2)});
    Rows drinks = inTurn({bars, {half, business.end()}});
    spread(music, {1, 0, 4, x_ - 1, 3, 0});
    spread(drinks, {0, 0, 3, y_ - 1, 2, 0});
  }

  /// Seats that look into the room, with lamps and plants between them.
  void frontEdges() {
    const Rows lamps = mixed(FurnitureRow::FRN_TYPE_FACADE, 3),
               plants = mixed(FurnitureRow::FRN_TYPE_FACADE, 1);
    Rows right = inTurn({lamps, same(FurnitureRow::FRN_TYPE_SEAT, 3), mixed(FurnitureRow::FRN_TYPE_SEAT, 1)});
    spread(right, {2, x_ - 1, 4, y_ - 1, 2, 0});
    Rows left = inTurn({plants, same(FurnitureRow::FRN_TYPE_SEAT, 4), mixed(FurnitureRow::FRN_TYPE_SEAT, 2)});
    spread(left, {3, y_ - 1, 3, x_ - 4, 2, 0});
  }

  /// Rows of chairs and precious things that look at the dancers.
  void lounge() {
    Rows pieces = inTurn({mixed(FurnitureRow::FRN_TYPE_LUXURY, 1), mixed(FurnitureRow::FRN_TYPE_SEAT, 1),
                          mixed(FurnitureRow::FRN_TYPE_SEAT, 2), mixed(FurnitureRow::FRN_TYPE_FACADE, 1),
                          mixed(FurnitureRow::FRN_TYPE_DANCE, 2), mixed(FurnitureRow::FRN_TYPE_SEAT, 1)});
    const int right = floor_.x + floor_.width, left = floor_.y + floor_.height;  // first tiles behind it
    for (int row = 2; right + row <= x_ - 4 || left + row <= y_ - 4; row += 3) {
      if (left + row <= y_ - 4) spread(pieces, {3, left + row, 3, right - 1, 2, 1});
      if (right + row <= x_ - 4) spread(pieces, {2, right + row, 4, y_ - 4, 2, 1});
    }
  }

  /// For a lead dancer, wherever there is room.
  void platform() {
    const Row* row = best(FurnitureRow::FRN_TYPE_DANCE, 2);
    const auto* kind = FurnitureKind::of(FurnitureRow::FRN_TYPE_DANCE, 2);
    for (int y = 3; row && y < y_; ++y) {
      for (int x = x_ - 1; x > 3 && counts_[kind] == 0; --x) put(*row, {x, y}, 0);
    }
  }

  /// Along both walls.
  void lights() {
    const Rows lamps = mixed(FurnitureRow::FRN_TYPE_LIGHT, 1);
    const auto perWall = static_cast<int>(lamps.size() + 1) / 2;
    for (int i = 0; const Row* lamp : lamps) {
      const int along = i / 2;
      put(*lamp,
          i % 2 ? RoomTile{2 + along * (x_ - 2) / perWall, 0} : RoomTile{0, 3 + along * (y_ - 3) / perWall},
          0);
      ++i;
    }
  }

  struct {
    int x, y, width, height;
  } floor_{};
  const cspkg::CSResourceRsp& tables_;
  const cspkg::CSResExpansion& expansion_;
  const std::uint32_t level_, taste_;
  const int x_, y_;
  TileGrid grid_;
  std::map<const FurnitureKind*, std::uint32_t> counts_;
  std::set<std::pair<int, int>> keptFree_{{2, 0}, {3, 0}};  // guard and waiter stand there
  cspkg::CSClubDecorationList club_;
};

}  // namespace

cspkg::CSClubDecorationList furnish(const cspkg::CSResourceRsp& tables, std::uint32_t expansion,
                                    std::uint32_t level, std::uint32_t taste) {
  return Furnisher(tables, tables.expansion.at(expansion - 1), level, taste).furnish();
}

}  // namespace velora::sandbox
