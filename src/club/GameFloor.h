#pragma once

// The club's floor: the picture of the chosen one, cut to the room, with the edge of its slab along the two
// front sides; beside it the floors of the private rooms and, where the next one will be, the button that
// unlocks it.
//
// The layer's origin is the upper left corner of a floor picture.

#include <array>

#include "club/Tiles.h"
#include "runtime/display/Clip.h"
#include "runtime/display/Picture.h"

namespace cspkg {
struct CSResDecoration;
}

namespace velora {

class GameFloor : public rt::Container {
 public:
  static constexpr int kRooms = 3;

  GameFloor();

  /// An empty room.
  void reset(TileSize room);
  /// Takes the floor of a decoration's row; it is shown when its picture has come.
  void changeFloor(const cspkg::CSResDecoration& row);
  bool isShown() const { return whole_ && edge_; }
  /// The room has grown.
  void changeSize(TileSize room);
  /// The comfort that the chosen floor gives.
  int getComfortAdd() const { return comfort_; }

  // Private rooms, 0 to 2. Room 0 lies at the club's front corner.

  void changeSRoomFloor(int room, const cspkg::CSResDecoration& row);
  void removeSRoomFloor(int room);
  /// -1 means all of them.
  void hideSRoomFloor(int room = -1) { showSRoomFloor(room, false); }
  void unHideSRoomFloor(int room = -1) { showSRoomFloor(room, true); }
  /// Shows the button if there is a room to unlock and the club is good enough for it.
  void addUnlockSRoomBtn();
  void removeUnlockSRoomBtn();

 private:
  /// The back corner of a private room, on this layer.
  rt::Point cornerOf(int room) const;
  void lay();
  void placeSRoomFloors();
  /// Along the two front sides of a floor that begins at `corner`.
  void layEdge(rt::Container& on, RoomTile corner, TileSize size);
  void showSRoomFloor(int room, bool shown);
  void onUnlockSRoom();

  TileSize room_{0, 0};
  int comfort_ = 0;
  Ref<rt::PictureData> whole_, edge_;
  Ref<rt::Container> club_ = make<rt::Container>();
  std::array<Ref<rt::PictureData>, kRooms> roomFloors_;
  std::array<Ref<rt::Container>, kRooms> rooms_;  // each covers the edge of the one behind it
  Ref<rt::Clip> unlock_;
  Scope scope_, load_;
  std::array<Scope, kRooms> roomLoads_;
};

}  // namespace velora
