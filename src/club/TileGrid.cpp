/*
 * Tells what blocks a tile and finds the shortest way between two. Questions go through getNode(),
 * which knows only the present room and the columns beside it, while setBlock() and take() go
 * through at(), which reaches the whole array. findPath() searches the same nodes by the same
 * table, so a change to isBlock() also changes where people walk.
 */
#include "club/TileGrid.h"

#include <algorithm>

namespace velora {

// The cases are what the tile holds, `kind` is what wants to go there, and the two can't be
// swapped: furniture stops a walker, but BLOCK_WALK on a tile does not stop furniture.
bool Node::isBlock(int kind) const {
  switch (value()) {
    case BLOCK_NONE:
      return false;
    case BLOCK_FURNITURE:
      return kind != BLOCK_WALLIGHT;
    case BLOCK_DANCETILE:
      return kind != BLOCK_WALLIGHT && kind != BLOCK_WALK;
    case BLOCK_WALLIGHT:
      return kind != BLOCK_FURNITURE && kind != BLOCK_DANCETILE && kind != BLOCK_WALK;
    case BLOCK_WALK:
      return kind != BLOCK_FURNITURE && kind != BLOCK_DANCETILE && kind != BLOCK_WALLIGHT;
    // Free for kinds 1 to 4, and blocked for another BLOCK_PARTY_WALK.
    case BLOCK_PARTY_WALK:
      return kind < BLOCK_FURNITURE || kind > BLOCK_WALK;
    default:
      return true;
  }
}

void TileGrid::clearGrid(TileSize room) {
  // Also clears `taken` and the wall lights, in the whole array and not just in the room. The
  // columns beside the room stay as set.
  nodes_.fill({});
  setRoomSize(room);
}

void TileGrid::setRoomSize(TileSize room) {
  size_ = {std::clamp(room.width, 0, GDef::MAX_ROOM_X), std::clamp(room.height, 0, GDef::MAX_ROOM_Y)};
}

const Node* TileGrid::getNode(RoomTile tile) const {
  const bool inside = tile.x >= 0 && tile.y >= 0 && tile.x < size_.width + strip_ && tile.y < size_.height;
  return inside ? const_cast<TileGrid*>(this)->at(tile) : nullptr;
}

bool TileGrid::isBlock(MapTile tile, int kind) const {
  const Node* node = getNode(toRoom(tile));
  return !node || node->isBlock(kind);
}

int TileGrid::getBlockValue(MapTile tile) const {
  const Node* node = getNode(toRoom(tile));
  return node ? node->value() : Node::BLOCK_ALL;
}

void TileGrid::setBlock(MapTile tile, int value) {
  if (Node* node = at(toRoom(tile))) node->walkable = value;
}

void TileGrid::take(MapTile tile, Node::Block value) {
  // walkable is left alone, so it counts again as soon as the tile is given back.
  if (Node* node = at(toRoom(tile))) node->taken = value;
}

void TileGrid::setMultiBlock(MapTile front, TileSize size, int value) {
  for (RoomTile tile : tilesOf(toRoom(front), size)) setBlock(toMap(tile), value);
}

bool TileGrid::isWallBlock(MapTile tile) const {
  // inRoom() has to come first: it makes sure that getNode() returns a node.
  return !inRoom(toRoom(tile)) || getNode(toRoom(tile))->wallBlock;
}

void TileGrid::setWallBlock(MapTile tile, bool blocked) {
  if (inRoom(toRoom(tile))) at(toRoom(tile))->wallBlock = blocked;
}

Path TileGrid::findPath(RoomTile start, RoomTile end, bool pastPeople) const {
  // Takes the node by value, so clearing `taken` changes a copy and not the grid.
  const auto isBlocked = [pastPeople](Node node) {
    if (pastPeople) node.taken = Node::BLOCK_NONE;
    return node.isBlock(Node::BLOCK_WALK);
  };
  const Node* const goal = getNode(end);
  if (!getNode(start) || !goal) return {};
  // Comes before the test of the goal, so somebody who stands on a blocked tile still gets a way
  // of that one tile.
  if (start == end) return {start};
  if (isBlocked(*goal)) return {};

  // Every step costs the same, so tiles are reached in the order of their distance. The search goes from the
  // end to the start: whoever a tile was reached from is the next step.
  std::array<RoomTile, kWidth * kHeight> queue, next;
  // A tile is marked when it is queued and so enters the queue once at most, which keeps the queue
  // within its fixed size.
  std::array<bool, kWidth * kHeight> reached{};
  const auto index = [](RoomTile tile) { return tile.x * kHeight + tile.y; };
  std::size_t head = 0, tail = 0;
  queue[tail++] = end;
  reached[index(end)] = true;
  while (head < tail) {
    const RoomTile from = queue[head++];
    for (const RoomTile to : {RoomTile{from.x - 1, from.y}, RoomTile{from.x + 1, from.y},
                              RoomTile{from.x, from.y - 1}, RoomTile{from.x, from.y + 1}}) {
      const Node* node = getNode(to);
      if (!node || reached[index(to)] || (isBlocked(*node) && to != start)) continue;
      reached[index(to)] = true;
      next[index(to)] = from;
      // The first time the start is reached is by a shortest way, so the search can stop here.
      if (to == start) {
        Path path{start};
        while (path.back() != end) path.push_back(next[index(path.back())]);
        return path;
      }
      queue[tail++] = to;
    }
  }
  return {};
}

}  // namespace velora
