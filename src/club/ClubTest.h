/*
 * Sets up the globals that club code reaches for, and takes them down again after each test. The
 * constructor loads a small decoration table, registers one shared picture, points the globals at
 * the fixture's own members and only then builds the room. Tests place pieces by the Decoration
 * numbers and can read in `traced` what was logged.
 */
#pragma once

// For tests: an empty club of 10 × 10 tiles in a running game without a window, with a few decorations to put
// into it. Their pictures are at hand; each piece is shown as one opaque rectangle, 40 wide and 60 high,
// whose lower edge lies on the piece's point.

#include <gtest/gtest.h>

#include <fstream>

#include "app/GameUser.h"
#include "base/Log.h"
#include "club/ClubSample.h"
#include "club/FrnResManager.h"
#include "club/GameMap.h"
#include "club/TestActor.h"
#include "core/MobileLoaderManager.h"
#include "runtime/TestRuntime.h"
#include "tables/ResManager.h"
#include "tables/tables.schema.h"

namespace velora {

// The runtime is a base, so it is running before the map is made and still there when the map is
// destroyed.
class ClubTest : public testing::Test, protected rt::TestRuntime {
 protected:
  // Number n must be the n-th row of the table below, because rows are also reached by position.
  enum Decoration {
    DANCE = 1,
    STAGE,
    SPEAKER,
    BAR,
    SOFA,
    WALL,
    FLOOR,
    OTHER_FLOOR,
    DOOR,
    LAMP,
    RUG,
    PLANT,
    GAME,
    UNDRAWN,
    SCREEN
  };

  ClubTest() {
    // The former target was already saved in before_, whose initializer runs ahead of this body.
    traceTo() = [this](const std::string& line) { traced += line + "\n"; };
    auto set = std::make_shared<cspkg::CSResourceRsp>();
    set->decoration = {
        sampleRow(DANCE, "dan", 1, 1, DANCE, {2, 2}, 1, 1),
        sampleRow(STAGE, "dan", 1, 2, STAGE, {1, 1}, 1, 1),
        sampleRow(SPEAKER, "djs", 2, 1, SPEAKER, {1, 1}, 4, 1),
        sampleRow(BAR, "bar", 3, 1, BAR, {1, 3}, 2, 1),
        sampleRow(SOFA, "sea", 4, 3, SOFA, {2, 3}, 4, 1),
        sampleRow(WALL, "wal", 5, 1, WALL, {1, 1}, 1, 0),
        sampleRow(FLOOR, "flo", 6, 1, FLOOR, {1, 1}, 1, 0),
        sampleRow(OTHER_FLOOR, "flo", 6, 1, 123456, {1, 1}, 1, 0),
        sampleRow(DOOR, "doo", 7, 1, DOOR, {1, 1}, 1, 0),
        sampleRow(LAMP, "lig", 8, 1, LAMP, {1, 1}, 2, 3),
        sampleRow(RUG, "orn", 9, 1, RUG, {9, 9}, 1, 0),
        sampleRow(PLANT, "orn", 9, 1, PLANT, {1, 1}, 1, 1),
        sampleRow(GAME, "biz", 11, 1, GAME, {1, 1}, 2, 1),
        sampleRow(UNDRAWN, "orn", 9, 1, UNDRAWN, {1, 2}, 4, 1),
        sampleRow(SCREEN, "orn", 9, 2, LAMP, {1, 2}, 2, 3),
    };
    // Numbers begin at 1 and positions at 0: WALL is 6 and lies at 5.
    for (const auto& [id, comfort] : {std::pair{WALL, 100}, {FLOOR, 200}, {DOOR, 400}, {PLANT, 5}}) {
      set->decoration[id - 1].ComfortAddition = comfort;
    }
    set->decorationCount = static_cast<std::uint32_t>(set->decoration.size());
    // Limits per level of the club. The user starts at level 1, so with one dance floor and two
    // sofas.
    set->expansion = {{.ExpansionID = 1, .MaxDanceCount = 1, .MaxSofaCount = 2, .MaxFurnishingsCount = 9},
                      {.ExpansionID = 2, .MaxDanceCount = 1, .MaxSofaCount = 3},
                      {.ExpansionID = 3, .MaxDanceCount = 2, .MaxSofaCount = 3}};
    set->expansionCount = 3;
    ResManager::onCSResource(set);
    // Keeps downloads on this machine, away from a real server.
    MobileLoaderManager::setUrl("http://127.0.0.1:1/");

    auto block = std::make_shared<FrnRes>();
    block->images[1].bd = rt::PictureData::create(40, 60, 0xFFFFFFFF, 1);
    // Puts the middle of the lower edge on the piece's point: the picture covers -20 to 20 across
    // and -60 to 0 in height.
    for (auto& direction : block->directions) direction = {{.fileID = 1, .xpos = -20, .ypos = -60}};
    // Stops before UNDRAWN, which so has no picture. SCREEN needs none of its own, since its row
    // names that of LAMP; OTHER_FLOOR names 123456, which is not registered.
    for (int id = 1; id < UNDRAWN; ++id) pictures.addRes(id, block);
    // A reference of the fixture's own keeps the block alive for the whole test.
    block_ = block;

    InterfaceMgr::g_user = &user;
    InterfaceMgr::g_frnResManager = &pictures;
    InterfaceMgr::g_map = map.get();
    user.clubExpandLevel = 1;
    runtime.stage().fit(800, 480);
    runtime.stage().add(map);
    map->createMap(1, 10, 10);
  }
  ~ClubTest() override {
    // People and furniture go while the globals are still set; these are cleared only afterwards.
    map->removeAllActor();
    map->removeAllFurniture();
    map->remove();
    InterfaceMgr::g_map = nullptr;
    InterfaceMgr::g_frnResManager = nullptr;
    InterfaceMgr::g_user = nullptr;
    ResManager::onUserLocalSave();
    traceTo() = before_;
  }

  /// Puts a file into the application folder.
  std::filesystem::path shipped(const std::string& name) {
    // Only the folders are made here. The caller writes the file at the path that comes back.
    const auto path = folder.path() / "application" / name;
    std::filesystem::create_directories(path.parent_path());
    return path;
  }

  // Each traced line ends with a line break.
  std::string traced;
  GameUser user;
  FrnResManager pictures;
  // Declared after the user and the pictures, so it is destroyed before them.
  Ref<GameMap> map = make<GameMap>();

 private:
  std::shared_ptr<const FrnRes> block_;
  std::function<void(const std::string&)> before_ = traceTo();
};

}  // namespace velora
