/*
 * Builds the floor layer from pictures that arrive in any order. The change calls start loads,
 * whose callbacks store the picture and call lay() for the club or placeSRoomFloors() for the
 * private rooms; both rebuild their containers from what has come so far. changeSize() runs the
 * same two steps again, because the cut, the edge and the places of the private rooms depend on
 * room_.
 */
#include "club/GameFloor.h"

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "club/Furniture.h"
#include "club/PrivateRoom.h"
#include "club/RoomCut.h"
#include "core/MobileLoaderManager.h"
#include "runtime/text/TextField.h"

namespace velora {

namespace {

constexpr double kTile = GDef::TILESIZE, kHalf = kTile / 2;
constexpr double kMiddle = GDef::MAX_ROOM_X * kTile;  // of a floor picture's upper edge
constexpr double kEdgeRise = 24;                      // of an edge piece above the corner where it begins

std::string pictureOf(const Furniture::Row& row) {
  return "res/furniture_new/" + row.Type + "/" + Furniture::symbolOf(row) + ".png";
}

}  // namespace

GameFloor::GameFloor() {
  add(club_);
  // Later children lie in front, so room 0 goes in last.
  for (int room = kRooms - 1; room >= 0; --room) add(rooms_[room] = make<rt::Container>());
}

void GameFloor::reset(TileSize room) {
  // A picture still on its way for the old club must not appear in the new one. edge_ stays, as it
  // is the same for every floor.
  load_.end();
  for (int i = 0; i < kRooms; ++i) removeSRoomFloor(i);
  removeUnlockSRoomBtn();
  room_ = room;
  whole_ = nullptr;
  comfort_ = 0;
  lay();
}

void GameFloor::changeFloor(const cspkg::CSResDecoration& row) {
  comfort_ = static_cast<int>(row.ComfortAddition);
  // This also ends a pending load of the edge, which is why the edge is asked for again below
  // until it has come.
  load_.end();
  MobileLoaderManager::getBitmapLoader(load_, pictureOf(row), [this](const Ref<rt::PictureData>& picture) {
    whole_ = picture;
    lay();
  });
  if (edge_) return;
  MobileLoaderManager::getBitmapLoader(load_, "res/furniture_new/other/hold.png",
                                       [this](const Ref<rt::PictureData>& edge) {
                                         // Floors that came first were laid without an edge, so
                                         // both the club's and the private ones are laid again.
                                         edge_ = edge;
                                         lay();
                                         placeSRoomFloors();
                                       });
}

void GameFloor::changeSize(TileSize room) {
  room_ = room;
  lay();
  placeSRoomFloors();
  if (unlock_ && unlock_->parent()) addUnlockSRoomBtn();  // not while the club is furnished
}

void GameFloor::lay() {
  club_->removeChildren();
  if (!whole_) return;
  club_->add(cutToRoom(*whole_, room_));
  layEdge(*club_, {0, 0}, room_);
}

void GameFloor::layEdge(rt::Container& on, RoomTile corner, TileSize size) {
  if (!edge_) return;
  const Ref<rt::PictureData> last = lastPiece(*edge_, End::Right);
  const auto piece = [&](int x, int y, int scale) {
    // A run that has come down to 1 ends there, at the left or right corner, with the piece from
    // lastPiece().
    auto part = make<rt::Picture>(x == 1 || y == 1 ? last : edge_);
    const int right = corner.x + x, front = corner.y + y;
    // For a room of 10 by 12 the front piece, at 10,12, lies 2 tiles left of kMiddle and 11 tiles
    // less kEdgeRise down.
    part->setPosition(kMiddle + (right - front) * kTile, (right + front) * kHalf - kEdgeRise);
    part->setScaleX(scale);
    on.add(part);
  };
  for (int y = size.height; y > 0; --y) piece(size.width, y, 1);
  // Mirrored for the left front side. The front corner gets a piece from both runs.
  for (int x = size.width; x > 0; --x) piece(x, size.height, -1);
}

rt::Point GameFloor::cornerOf(int room) const {
  const auto [x, y] = PrivateRoom::corner(room, room_);
  return {kMiddle + (x - y) * kTile, (x + y) * kHalf};
}

void GameFloor::changeSRoomFloor(int room, const cspkg::CSResDecoration& row) {
  if (room < 0 || room >= kRooms) return;
  // One scope for each room, so that a new floor here leaves the loads of the others going.
  roomLoads_[room].end();
  MobileLoaderManager::getBitmapLoader(roomLoads_[room], pictureOf(row), [this, room](const auto& picture) {
    roomFloors_[room] = picture;
    placeSRoomFloors();
  });
}

void GameFloor::placeSRoomFloors() {
  for (int room = 0; room < kRooms; ++room) {
    rooms_[room]->removeChildren();
    if (!roomFloors_[room]) continue;
    const rt::Point corner = cornerOf(room);
    auto floor = make<rt::Picture>(roomFloors_[room]);
    // The back corner lies that many tiles from the picture's left edge.
    floor->setPosition(corner.x - GDef::SP_ROOM_LENGTH * kTile, corner.y);
    rooms_[room]->add(floor);
    layEdge(*rooms_[room], PrivateRoom::corner(room, room_), {GDef::SP_ROOM_LENGTH, GDef::SP_ROOM_LENGTH});
  }
}

void GameFloor::removeSRoomFloor(int room) {
  if (room < 0 || room >= kRooms) return;
  roomLoads_[room].end();
  // Without this the next placeSRoomFloors() would bring the floor back.
  roomFloors_[room] = nullptr;
  rooms_[room]->removeChildren();
}

void GameFloor::showSRoomFloor(int room, bool shown) {
  for (int i = 0; i < kRooms; ++i) {
    if (room == -1 || room == i) rooms_[i]->setVisible(shown);
  }
}

void GameFloor::addUnlockSRoomBtn() {
  // Taken off first, so that it is gone if a test below fails.
  removeUnlockSRoomBtn();
  const int next = InterfaceMgr::g_stateRoomMgr->getStateRoomUnlockNum();
  const GameUser* user = InterfaceMgr::g_user;
  if (!user || user->clubLevel < PrivateRoom::kClubLevel || next < 0 || next >= kRooms) return;
  if (!unlock_) {
    unlock_ = rt::Clip::create("btn_dianjijiesuo");
    if (!unlock_) return;
    unlock_->setChildrenTakePointer(false);
    unlock_->on(scope_, rt::PointerEvent::Click, [this] { onUnlockSRoom(); });
  }
  const PrivateRoom& room = PrivateRoom::at(next);
  // Too small a club still gets the button, but with the condition in place of the offer.
  const bool met = user->clubExpandLevel >= room.expansion;
  const auto show = [&](const char* part, bool shown) {
    rt::DisplayObject* object = unlock_->child(part);
    if (object) object->setVisible(shown);
    return object;
  };
  show("pic_jiesuo", met);
  show("lable_jiesuotiaojian", !met);
  if (auto* group = dynamic_cast<rt::Container*>(show("group_jiesuotiaojian", !met))) {
    if (auto* text = group->child<rt::TextField>("lable_jiesuotiaojian")) text->setText(room.condition);
  }
  const rt::Point corner = cornerOf(next);
  unlock_->setPosition(corner.x - 40, corner.y + 60);  // over the middle of the room
  add(unlock_);
}

void GameFloor::removeUnlockSRoomBtn() {
  if (unlock_) unlock_->remove();
}

void GameFloor::onUnlockSRoom() {
  // Asked anew, since the next room may have changed since the button was put up.
  const int next = InterfaceMgr::g_stateRoomMgr->getStateRoomUnlockNum();
  if (next < 0 || next >= kRooms || InterfaceMgr::g_user->clubExpandLevel < PrivateRoom::at(next).expansion)
    return;
  InterfaceMgr::g_stateRoomMgr->sendUnlockSRoom();
}

}  // namespace velora
