#include "club/GameWall.h"

#include <nlohmann/json.hpp>

#include "club/ClubTest.h"
#include "club/GameFloor.h"
#include "runtime/files/Zlib.h"

namespace velora {
namespace {

class Room : public ClubTest {
 protected:
  /// Ships a pack with a clip whose frames are pictures of one colour each, 30 × 100 and anchored at their
  /// foot.
  void ship(const std::string& name, const std::vector<rt::Pixel>& colours) {
    auto entries = nlohmann::json::array(), children = nlohmann::json::array();
    rt::Bytes blobs;
    for (std::size_t i = 0; i < colours.size(); ++i) {
      const int frame = static_cast<int>(i) + 1;
      rt::Bytes pixels;
      for (int p = 0; p < 30 * 100; ++p) {
        for (int shift = 0; shift < 32; shift += 8)
          pixels.push_back(static_cast<std::uint8_t>(colours[i] >> shift));
      }
      const rt::Bytes packed = rt::deflated(pixels);
      const std::string picture = "p" + std::to_string(frame);
      entries.push_back({{"kind", "picture"},
                         {"name", picture},
                         {"width", 30},
                         {"height", 100},
                         {"offset", blobs.size()},
                         {"packed", packed.size()},
                         {"size", pixels.size()}});
      blobs.insert(blobs.end(), packed.begin(), packed.end());
      children.push_back({{"symbol", picture}, {"first", frame}, {"last", frame}});
      children.push_back({{"name", "a"},
                          {"area", true},
                          {"first", frame},
                          {"last", frame},
                          {"y", 100},
                          {"width", 30},
                          {"height", 100}});
    }
    entries.push_back({{"kind", "clip"}, {"name", name}, {"frames", colours.size()}, {"children", children}});
    const std::string index = nlohmann::json{{"entries", entries}}.dump();
    std::ofstream file(shipped("res/furniture_new/" + name.substr(0, 3) + "/" + name + ".pack"),
                       std::ios::binary);
    const std::uint32_t head[] = {1, static_cast<std::uint32_t>(index.size())};
    file << "VPAK";
    file.write(reinterpret_cast<const char*>(head), sizeof head);
    file << index;
    file.write(reinterpret_cast<const char*>(blobs.data()), static_cast<std::streamsize>(blobs.size()));
  }

  rt::Pixel colourAt(RoomTile tile, rt::Point above = {5, -50}) {
    const MapPoint at = tileToPoint(toMap(tile));
    rt::Pixel colour = 0;
    for (const auto& child : map->gameWall().children()) {
      const auto& picture = static_cast<const rt::Picture&>(*child);
      const rt::Pixel there = picture.data()->at(at.x + above.x - picture.x(), at.y + above.y - picture.y());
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
    ship("doo_09", {0x00000000, 0, 0, 0, 0x00000000});  // one looks through all of it
    if (doorFirst) map->changeDoor(DOOR);
    map->changeWall(WALL);
    map->changeDoor(DOOR);
    ASSERT_TRUE(until([&] { return map->gameWall().count() == 6 + 10 + 1; }));
    EXPECT_EQ(colourAt({-1, 0}), kRed);
    EXPECT_EQ(colourAt({-1, 2}), 0u) << "the opening";
    EXPECT_EQ(colourAt({-1, 3}), kGreen);
    EXPECT_EQ(colourAt({0, -1}), kBlue);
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
  for (const RoomTile tile : {RoomTile{10, 5}, {5, 10}, {-1, 5}, {5, -1}})
    EXPECT_EQ(colourOn(tile) >> 24, 0u);

  map->gameFloor().changeSize({12, 11});
  EXPECT_EQ(parts.count(), 1 + 12 + 11);
  EXPECT_EQ(colourOn({11, 10}), kBlue);
  map->changeFloor(FLOOR);
  map->createMap(1, 10, 10);  // another club before it has come
  frames(5);
  EXPECT_EQ(parts.count(), 0);
}

}  // namespace
}  // namespace velora
