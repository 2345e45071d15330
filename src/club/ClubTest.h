#pragma once

// For tests: an empty club of 10 × 10 tiles in a running game without a window, with a few decorations to put
// into it. Their pictures are at hand; each piece is shown as one opaque rectangle, 40 wide and 60 high,
// whose lower edge lies on the piece's point.

#include <gtest/gtest.h>

#include <fstream>

#include "app/GameUser.h"
#include "base/Log.h"
#include "club/FrnResManager.h"
#include "club/GameMap.h"
#include "club/TestActor.h"
#include "core/MobileLoaderManager.h"
#include "runtime/TestRuntime.h"
#include "tables/ResManager.h"
#include "tables/tables.schema.h"

namespace velora {

class ClubTest : public testing::Test, protected rt::TestRuntime {
 protected:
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
    UNDRAWN
  };

  ClubTest() {
    traceTo() = [this](const std::string& line) { traced += line + "\n"; };
    using Row = Furniture::Row;
    auto set = std::make_shared<cspkg::CSResourceRsp>();
    set->decoration = {
        Row{.ID = DANCE, .TypeID = 1, .SubTypeID = 1, .Direction = 1, .Width = 2, .Height = 2, .IsBlock = 1},
        Row{.ID = STAGE, .TypeID = 1, .SubTypeID = 2, .Direction = 1, .Width = 1, .Height = 1, .IsBlock = 1},
        Row{.ID = SPEAKER,
            .TypeID = 2,
            .SubTypeID = 1,
            .Direction = 4,
            .Width = 1,
            .Height = 1,
            .IsBlock = 1},
        Row{.ID = BAR, .TypeID = 3, .SubTypeID = 1, .Direction = 2, .Width = 1, .Height = 3, .IsBlock = 1},
        Row{.ID = SOFA, .TypeID = 4, .SubTypeID = 3, .Direction = 4, .Width = 2, .Height = 3, .IsBlock = 1},
        Row{.ID = WALL, .Type = "wal", .TypeID = 5, .SubTypeID = 1, .ResID = 6, .ComfortAddition = 100},
        Row{.ID = FLOOR, .Type = "flo", .TypeID = 6, .SubTypeID = 1, .ResID = 7, .ComfortAddition = 200},
        Row{.ID = OTHER_FLOOR, .Type = "flo", .TypeID = 6, .SubTypeID = 1, .ResID = 123456},
        Row{.ID = DOOR, .Type = "doo", .TypeID = 7, .SubTypeID = 1, .ResID = 9, .ComfortAddition = 400},
        Row{.ID = LAMP,
            .TypeID = 8,
            .SubTypeID = 1,
            .Direction = 2,
            .IsStickToWall = 1,
            .Width = 1,
            .Height = 1,
            .IsBlock = 3},
        Row{.ID = RUG, .TypeID = 9, .SubTypeID = 1, .Direction = 1, .Width = 9, .Height = 9, .IsBlock = 0},
        Row{.ID = PLANT,
            .TypeID = 9,
            .SubTypeID = 1,
            .Direction = 1,
            .Width = 1,
            .Height = 1,
            .IsBlock = 1,
            .ComfortAddition = 5},
        Row{.ID = UNDRAWN,
            .Type = "orn",
            .TypeID = 9,
            .SubTypeID = 1,
            .Direction = 4,
            .Width = 1,
            .Height = 2,
            .IsBlock = 1},
    };
    for (Row& row : set->decoration) {
      if (row.ResID == 0) row.ResID = row.ID;
    }
    set->decorationCount = static_cast<std::uint32_t>(set->decoration.size());
    set->expansion = {{.ExpansionID = 1, .MaxDanceCount = 1, .MaxSofaCount = 2, .MaxFurnishingsCount = 9},
                      {.ExpansionID = 2, .MaxDanceCount = 1, .MaxSofaCount = 3},
                      {.ExpansionID = 3, .MaxDanceCount = 2, .MaxSofaCount = 3}};
    set->expansionCount = 3;
    ResManager::onCSResource(set);
    MobileLoaderManager::setUrl("http://127.0.0.1:1/");

    auto block = std::make_shared<FrnRes>();
    block->images[1].bd = rt::PictureData::create(40, 60, 0xFFFFFFFF, 1);
    for (auto& direction : block->directions) direction = {{.fileID = 1, .xpos = -20, .ypos = -60}};
    for (int id = 1; id < UNDRAWN; ++id) pictures.addRes(id, block);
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
    const auto path = folder.path() / "application" / name;
    std::filesystem::create_directories(path.parent_path());
    return path;
  }

  std::string traced;
  GameUser user;
  FrnResManager pictures;
  Ref<GameMap> map = make<GameMap>();

 private:
  std::shared_ptr<const FrnRes> block_;
  std::function<void(const std::string&)> before_ = traceTo();
};

}  // namespace velora
