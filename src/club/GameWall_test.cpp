/*
 * Tests the club's walls, door and floor, and the button that unlocks the next private room. The
 * fixture writes small packs of plain colours to where the game loads them from; the tests then
 * change the map, wait for the loads and look at single pixels or count children. As each frame
 * has its own colour, a pixel tells which piece stands on a tile.
 */
#include "club/GameWall.h"

#include "club/ClubTest.h"
#include "club/GameFloor.h"
#include "club/TestPack.h"

namespace velora {
namespace {

class Room : public ClubTest {
 protected:
  /// Ships a pack with a clip whose frames are of one colour each and anchored at their foot.
  void ship(const std::string& name, const std::vector<rt::Pixel>& colours) {
    // Each frame gets two children, its picture and the area "a" from which GameWall takes size
    // and anchor. Both are limited to that one frame, so that no other colour shows through.
    TestPack pack;
    auto children = nlohmann::json::array();
    for (int frame = 1; frame <= static_cast<int>(colours.size()); ++frame) {
      const std::string picture = "p" + std::to_string(frame);
      pack.picture(picture, colours[frame - 1]);
      const nlohmann::json when{{"first", frame}, {"last", frame}};
      children.push_back({{"symbol", picture}});
      children.push_back({{"name", "a"}, {"area", true}, {"y", 100}, {"width", 30}, {"height", 100}});
      for (int part = 1; part <= 2; ++part) children[children.size() - part].update(when);
    }
    pack.clip(name, static_cast<int>(colours.size()), children);
    const rt::Bytes file = pack.file();
    // The first three letters of the name serve as the folder, as the row's Type does in the game:
    // "wal_06" goes to "wal/wal_06.pack".
    std::ofstream(shipped("res/furniture_new/" + name.substr(0, 3) + "/" + name + ".pack"), std::ios::binary)
        .write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
  }

  // The default point lies halfway up a piece, which reaches 100 above its tile, and 5 from its
  // left edge, clear of the outline that closes a row's last piece.
  rt::Pixel colourAt(RoomTile tile, rt::Point above = {5, -50}) {
    const MapPoint at = tileToPoint(toMap(tile));
    rt::Pixel colour = 0;
    for (const auto& child : map->gameWall().children()) {
      const auto& picture = static_cast<const rt::Picture&>(*child);
      const rt::Pixel there = picture.data()->at(at.x + above.x - picture.x(), at.y + above.y - picture.y());
      // Later children lie on top, so the last one that isn't fully transparent wins; 0 means that
      // nothing is there.
      if (there >> 24) colour = there;
    }
    return colour;
  }
};

constexpr rt::Pixel kRed = 0xFFFF0000, kGreen = 0xFF00FF00, kBlue = 0xFF0000FF, kGrey = 0xFF808080;

TEST_F(Room, WallsRepeatTheirPiecesAndTheDoorIsCutOutWhicheverComesFirst) {
  for (const bool doorFirst : {false, true}) {
    map->createMap(1, 10, 6);
    ship("wal_06", {kRed, kGreen, kBlue, kGrey});
    // Five frames, because the door is taken from frame 1 and its opening from frame 5.
    ship("doo_09", {0x00000000, 0, 0, 0, 0x00000000});  // one looks through all of it
    if (doorFirst) map->changeDoor(DOOR);
    map->changeWall(WALL);
    map->changeDoor(DOOR);
    // Six pieces on the left, ten on the right and the door; the count is reached only when both
    // packs have come.
    ASSERT_TRUE(until([&] { return map->gameWall().count() == 6 + 10 + 1; }));
    EXPECT_EQ(colourAt({-1, 0}), kRed);
    EXPECT_EQ(colourAt({-1, 2}), 0u) << "the opening";
    EXPECT_EQ(colourAt({-1, 3}), kGreen);
    EXPECT_EQ(colourAt({0, -1}), kBlue);
    // Four frames make a cycle of 2, so tile 9 takes piece 2 + 9 % 2 = 3, the grey one.
    EXPECT_EQ(colourAt({9, -1}), kGrey);
    EXPECT_EQ(map->getAllFrnComfort(), 500);
  }
  map->gameWall().expandWall({11, 7});
  EXPECT_EQ(map->gameWall().count(), 7 + 11 + 1);
  EXPECT_EQ(colourAt({10, -1}), kBlue) << "the new pieces go on with the row";
  EXPECT_EQ(colourAt({-1, 2}), 0u);
}

TEST_F(Room, AFloorFillsTheRoomAndALateOneIsDropped) {
  rt::PictureData::create(1320, 660, kRed, 1)->savePng(shipped("res/furniture_new/flo/flo_07.png"));
  rt::PictureData::create(1320, 660, kBlue, 1)->savePng(shipped("res/furniture_new/flo/flo_123456.png"));
  rt::PictureData::create(30, 40, kGrey, 1)->savePng(shipped("res/furniture_new/other/hold.png"));
  map->changeFloor(FLOOR);
  map->changeFloor(OTHER_FLOOR);
  // The number 0 must leave the pending floor alone: the blue one is still expected below, and the
  // red one asked for before it must not appear.
  map->changeFloor(0);
  const auto& parts = static_cast<const rt::Container&>(*map->gameFloor().childAt(0));
  ASSERT_TRUE(until([&] { return parts.count() == 1 + 10 + 10; }));
  frames(3);
  const auto colourOn = [&](RoomTile tile) {
    const auto& picture = static_cast<const rt::Picture&>(*parts.childAt(0));
    const rt::Point at = picture.fromStage(map->tileToStage(tile));
    return picture.data()->at(at.x, at.y);
  };
  for (const RoomTile tile : {RoomTile{0, 0}, {9, 0}, {0, 9}, {9, 9}}) EXPECT_EQ(colourOn(tile), kBlue);
  // The tiles just past each side must be transparent, which shows that the picture was cut to the
  // room.
  for (const RoomTile tile : {RoomTile{10, 5}, {5, 10}, {-1, 5}, {5, -1}})
    EXPECT_EQ(colourOn(tile) >> 24, 0u);

  map->gameFloor().changeSize({12, 11});
  EXPECT_EQ(parts.count(), 1 + 12 + 11);
  EXPECT_EQ(colourOn({11, 10}), kBlue);
  map->changeFloor(FLOOR);
  // The map is made anew while the red floor is still loading; the frames that follow give a late
  // picture the chance to appear.
  map->createMap(1, 10, 10);  // another club before it has come
  frames(5);
  EXPECT_EQ(parts.count(), 0);
}

struct PrivateRooms : IStateRoomMgr {
  int unlocked = 0, asked = 0;
  int getStateRoomUnlockNum() const override { return unlocked; }
  void sendUnlockSRoom() override { ++asked; }
};

TEST_F(Room, TheNextPrivateRoomIsUnlockedWhenTheClubIsLargeEnough) {
  TestPack pack;
  pack.picture("lock", kRed);
  pack.clip("btn_dianjijiesuo", 1, {{{"symbol", "lock"}, {"name", "pic_jiesuo"}}, {{"symbol", "lock"}}});
  // The button's clip has to be known before the club is laid out, since the floor shows it from
  // there.
  rt::Symbols::shared().add(pack.open());
  PrivateRooms rooms;
  InterfaceMgr::g_stateRoomMgr = &rooms;
  const struct {
    int level, expansion, unlocked;
    // A locked button is still shown: `shown` is whether there is one at all, `open` whether a
    // click on it asks for the room. Level 29 is one short of the 30 needed, expansions 16 and 20
    // are one short of 17 and 21, and with 3 rooms unlocked none is left.
    bool shown, open;
  } cases[] = {{29, 23, 0, false, false}, {30, 1, 0, true, true},   {30, 16, 1, true, false},
               {30, 17, 1, true, true},   {80, 20, 2, true, false}, {80, 21, 2, true, true},
               {80, 23, 3, false, false}};
  GameFloor& floor = map->gameFloor();
  const int parts = floor.count();
  for (const auto& c : cases) {
    user.clubLevel = c.level;
    user.clubExpandLevel = c.expansion;
    rooms = {};
    rooms.unlocked = c.unlocked;
    map->onDecoration({});  // the club is laid out
    EXPECT_EQ(floor.count(), parts + c.shown) << c.level << ", " << c.expansion;
    if (!c.shown) continue;
    // The button comes after the floor's own children, so its index is their former count.
    auto* button = static_cast<rt::Container*>(floor.childAt(parts));
    EXPECT_EQ(button->child("pic_jiesuo")->visible(), c.open) << c.expansion;
    button->send(rt::PointerEvent(rt::PointerEvent::Click, {}, false));
    EXPECT_EQ(rooms.asked, c.open ? 1 : 0) << c.expansion;
  }
  struct Visiting : IGameBuddy {
    bool isAtHome() const override { return false; }
  } visiting;
  InterfaceMgr::g_buddy = &visiting;
  // Level 80 and expansion 23 remain from the last case, so at home the first room would be on
  // offer; only the visit can hide it.
  rooms.unlocked = 0;
  map->createMap(1, 10, 10);
  map->onDecoration({});
  EXPECT_EQ(floor.count(), parts) << "not in a friend's club";
  // Both managers are locals of this test, so the global pointers must not outlive it.
  InterfaceMgr::g_buddy = nullptr;
  InterfaceMgr::g_stateRoomMgr = nullptr;
}

}  // namespace
}  // namespace velora
