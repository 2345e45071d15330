/*
 * Checks the reader's error messages on small texts, and then the real data files against each
 * other and against the rules of the game. TablesTest loads all tables once and shares them among
 * its tests. Some tests look at the tables alone: rising keys, references that lead somewhere, the
 * guide's rewards, the sizes of clubs. Others place the furniture of whole clubs on a TileGrid
 * through expectRulesKept(), with the same placement functions as the building mode. Messages name
 * the row at fault, since what usually needs mending is a line in a table.
 */
#include "sandbox/Tables.h"

#include <gtest/gtest.h>

#include <fstream>
#include <set>

#include "actors/codes.schema.h"
#include "club/FurnitureLimits.h"
#include "club/Placement.h"
#include "features/building/FurnitureSale.h"
#include "features/shop/codes.schema.h"
#include "features/tasks/codes.schema.h"
#include "runtime/TestRuntime.h"
#include "sandbox/Clubs.h"
#include "sandbox/People.h"
#include "sandbox/TableFile.h"
#include "wire/Access.h"

namespace velora::sandbox {
namespace {

// Gives the last row as name|cost, "nothing" for a table without rows, or the error's text, so
// that good and bad input fit into one list of cases. The file's name matters, because it begins
// each error message.
std::string read(const char* text) {
  const rt::TemporaryFolder folder;
  const auto file = folder.path() / "wine.table";
  std::ofstream(file) << text;
  try {
    const auto rows = readTable<cspkg::CSResWine>(file);
    return rows.empty() ? "nothing" : rows.back().name + "|" + std::to_string(rows.back().costPerUnitWine);
  } catch (const TableError& error) {
    return error.what();
  }
}

TEST(TableFile, SaysWhereATableIsWrong) {
  // The second case covers several rules at once: \r at line ends, a value shared by all rows, and
  // a + line that reaches both rows with id 1. Only the last row is compared, so Rum shows that
  // the + line does not stop at the first match. In the case of 256, `level` is one byte wide. The
  // last two cases pass the ends of a list of four elements and of an element with two parts.
  const std::pair<const char*, const char*> cases[] = {
      {"id name costPerUnitWine\n1 \"Rum, Cola\" 30", "Rum, Cola|30"},
      {"id level costPerUnitWine=7\r\n1 1\r\n1 2\r\n+ id name\r\n1 Rum\r\n", "Rum|7"},
      {"# none\n\n", "nothing"},
      {"1 2", "wine.table:1: a line with the names of the columns must come first"},
      {"id nme", "wine.table:1: CSResWine has no field nme"},
      {"id name\n1 Rum\n2", "wine.table:3: name is missing"},
      {"id name\n1 Rum Cola", "wine.table:2: Cola stands behind the last column"},
      {"id costPerUnitWine\n1 30x", "wine.table:2: costPerUnitWine: 30x is no number"},
      {"id level\n1 256", "wine.table:2: level: 256 is too large"},
      {"id name\n1 \"Rum", "wine.table:2: name: \"Rum lacks a closing quote"},
      {"id name\n1 Rum\n+ id level\n2 1", "wine.table:4: no row 2 stands above"},
      {"id upgradeMaterial\n1 1,2,3,4,5", "wine.table:2: upgradeMaterial: 1,2,3,4,5 has too many elements"},
      {"id upgradeMaterial\n1 1:2:3", "wine.table:2: upgradeMaterial: 1:2:3 has too many parts"},
  };
  for (const auto& [text, wanted] : cases) EXPECT_EQ(read(text), wanted) << text;
}

class TablesTest : public testing::Test {
 protected:
  /// The numbers in one field of all rows of a table.
  static std::vector<std::uint32_t> column(const wire::Field& table, const std::string& name) {
    const auto& fields = table.type->fields;
    const auto field =
        std::find_if(fields.begin(), fields.end(), [&](const auto& each) { return name == each.name; });
    std::vector<std::uint32_t> numbers;
    // Goes through the field descriptions instead of the structs' members, so that one function
    // serves tables of different row types.
    const wire::Elements rows(table, wire::memberOf(table, static_cast<const void*>(tables.get())));
    for (std::size_t i = 0; i < rows.count; ++i) {
      numbers.push_back(wire::number(wire::memberOf(*field, rows[i])));
    }
    return numbers;
  }
  template <class Rows, class Key>
  static std::set<std::uint32_t> keys(const Rows& rows, Key key) {
    // Being a set, this hides keys that occur twice; the order test is what finds those.
    std::set<std::uint32_t> all;
    for (const auto& row : rows) all.insert(row.*key);
    return all;
  }
  // Searches from front to back, so it does not rely on the sorting that another test checks. An
  // unknown number throws, which ends the test with that number in the message.
  static const FurnitureRow::Row& piece(std::uint32_t id) {
    const auto& rows = tables->decoration;
    const auto found = std::find_if(rows.begin(), rows.end(), [&](const auto& row) { return row.ID == id; });
    if (found == rows.end()) throw std::out_of_range("no furniture " + std::to_string(id));
    return *found;
  }

  static void SetUpTestSuite() { tables = loadTables(); }
  static void TearDownTestSuite() { tables.reset(); }
  // Const, so that no test can change what the next one sees.
  static inline std::shared_ptr<const cspkg::CSResourceRsp> tables;
};

TEST_F(TablesTest, RowsAreInTheOrderInWhichTheyAreLookedUp) {
  // Rows are found by halving, so keys must rise. Some are also counted through from 1.
  const struct {
    const char *table, *key;
    bool counted = false;
  } cases[] = {
      {"upgrade", "Level", true},
      {"expansion", "ExpansionID", true},
      {"decoration", "ID"},
      {"npcAction", "NPCID"},
      {"resPackage", "id"},
      {"neutralVampire", "id"},
      {"mixingGlass", "id", true},
      {"task", "id"},
      {"avatar", "id"},
      {"hire", "friendLevel"},
      {"dayGift", "id"},
      {"charm", "level", true},
      {"partyScore", "id", true},
      {"interactRewards", "id", true},
      {"scene", "id", true},
      {"specialGuest", "id"},
      {"exchange", "id"},
      {"giftPackage", "id"},
      {"partyCity", "provinceId", true},
      {"vipRights", "level", true},
      {"roomGuestAttr", "id"},
      {"roomAttr", "level", true},
      {"roomStyle", "id"},
      {"starGuest", "id"},
      {"closeFriend", "id", true},
      {"shopHome", "id"},
      {"themeParty", "id"},
      {"seed", "id"},
      {"flowerpot", "id", true},
      {"phoneGiftPackage", "id"},
  };
  const auto& fields = wireType(tables.get()).fields;
  for (const auto& c : cases) {
    const auto table = std::find_if(fields.begin(), fields.end(),
                                    [&](const auto& each) { return each.name == std::string(c.table); });
    const auto numbers = column(*table, c.key);
    // Must stop the test here, because front() and back() below need at least one row.
    ASSERT_FALSE(numbers.empty()) << c.table;
    // With greater_equal, adjacent_find looks for a key that is not larger than the one before it.
    // Finding none means that keys rise strictly, so duplicates fail too.
    EXPECT_EQ(std::adjacent_find(numbers.begin(), numbers.end(), std::greater_equal<>()), numbers.end())
        << c.table;
    // Keys that rise strictly from 1 and end at the number of rows can have no gap. 1, 2, 4 would
    // end at 4 with only 3 rows.
    EXPECT_TRUE(!c.counted || (numbers.front() == 1 && numbers.back() == numbers.size())) << c.table;
  }
  EXPECT_EQ(tables->upgrade.size(), std::size_t(GDef::MAX_LV));
  EXPECT_EQ(tables->expansion.size(), 23u);
  EXPECT_EQ(tables->roomAttr.size(), 60u);
  EXPECT_EQ(tables->partyScore.size(), 7u);
  // Wines repeat their id for each level, so they cannot join the cases above. They must stand by
  // id and then by level: row 7 is id 2, level 3. The size is asserted first, because the loop
  // indexes without a check.
  ASSERT_EQ(tables->wine.size(), 16u * 5);
  for (std::uint32_t i = 0; i < 80; ++i) {
    EXPECT_TRUE(tables->wine[i].id == i / 5 + 1 && tables->wine[i].level == i % 5 + 1) << "drink " << i;
  }
}

TEST_F(TablesTest, WhatRowsNameExists) {
  const auto items = keys(tables->resPackage, &cspkg::CSResPackage::id);
  const auto furniture = keys(tables->decoration, &cspkg::CSResDecoration::ID);
  const auto figures = keys(tables->npcAction, &cspkg::CSResNPCAction::NPCID);
  const auto outfits = keys(tables->avatar, &cspkg::CSResAvatar::id);
  const auto tasks = keys(tables->task, &cspkg::CSResTask::id);
  const auto sizes = keys(tables->expansion, &cspkg::CSResExpansion::ExpansionID);
  const auto flowers = keys(tables->seed, &cspkg::CSResSeed::id);
  // Tells which row is being checked. The lambda below holds it by reference, so it must be set
  // before each call.
  std::string what;
  const auto expect = [&](const std::set<std::uint32_t>& all, std::uint32_t id, const char* from) {
    // 0 means that the field names nothing, as in a table cell that was left out.
    EXPECT_TRUE(id == 0 || all.contains(id)) << from << " " << what << " names " << id;
  };

  for (const auto& wine : tables->wine) {
    what = wine.name;
    for (const auto& material : wine.upgradeMaterial) expect(items, material.id, "drink");
  }
  for (const auto& glass : tables->mixingGlass) {
    what = std::to_string(glass.id);
    expect(items, glass.unlockMaterial1ID, "glass");
    expect(items, glass.unlockMaterial2ID, "glass");
  }
  for (const auto& task : tables->task) {
    what = std::to_string(task.id);
    expect(tasks, task.preID, "task");
    for (const auto& reward : task.rewards) {
      // Rewards 1 and 2 are money and experience, not things. Above them the number itself tells
      // the table: 10601 is looked up among items, 20001 among furniture.
      if (reward.id > 2) expect(reward.id < 20000 ? items : furniture, reward.id, "task");
    }
    for (const auto& condition : task.finishCondition) {
      if (condition.eventType == cspkg::FINISH_EVENT_BULIDING) expect(furniture, condition.objId, "task");
    }
  }
  for (const auto& outfit : tables->avatar) what = outfit.name, expect(figures, outfit.actionId, "outfit");
  for (const auto& star : tables->starGuest) what = star.name, expect(outfits, star.npcID, "star");
  for (const auto& guest : tables->specialGuest) {
    what = std::to_string(guest.id), expect(figures, guest.resId, "guest");
  }
  for (const auto& vampire : tables->neutralVampire)
    what = vampire.name, expect(figures, vampire.resId, "vampire");
  for (const auto& scene : tables->scene) what = scene.name, expect(sizes, scene.expansionId, "scene");
  for (const auto& slot : tables->shopHome) {
    what = std::to_string(slot.id);
    if (slot.posType != 4) {
      // itemType is the index: 1 for items, 2 for outfits, 3 for furniture. The second thing in a
      // slot is optional, and its type is 0 if there is none.
      const std::set<std::uint32_t>* const all[] = {nullptr, &items, &outfits, &furniture};
      expect(*all[slot.itemType], slot.itemId, "shop");
      if (slot.itemType2) expect(*all[slot.itemType2], slot.itemId2, "shop");
    }
  }
  for (const auto& exchange : tables->exchange) {
    what = std::to_string(exchange.id);
    // This material is a credit and has no row among the items, so it is left out of the check.
    constexpr std::uint32_t kPartyCredit = 5;
    for (const auto& material : exchange.exchangeMaterial) {
      if (material.id != kPartyCredit) expect(items, material.id, "exchange");
    }
    // Indexed by prizeType. Types 0 to 3 name no row in these tables and are skipped; 4 is
    // furniture, 5 items and 6 outfits.
    const std::set<std::uint32_t>* const prizes[] = {nullptr,    nullptr, nullptr, nullptr,
                                                     &furniture, &items,  &outfits};
    if (const auto* all = prizes[exchange.prizeType]) {
      expect(*all, exchange.prizeValue, "exchange");
      expect(*all, exchange.prizeValue2, "exchange");
    }
  }
  for (const auto& package : tables->giftPackage) {
    what = package.desc;
    for (const auto& line : package.giftPackage) {
      expect(line.type == cspkg::CS_REWARDS_TYPE_FURNITURE ? furniture : items, line.ID, "package");
    }
  }
  // Seeds are sold as items, and a seed that is sold must grow.
  for (const auto& seed : tables->seed) what = seed.name, expect(items, seed.id, "seed");
  // The opposite direction to the line above: every item numbered from 13000 to 13999 needs a row
  // in `seed`.
  for (const std::uint32_t item : items) {
    if (item >= 13000 && item < 14000) what = "", expect(flowers, item, "seed");
  }
}

TEST_F(TablesTest, NewPlayersFindWhatTheyExpect) {
  // Eight outfits, men first, numbered as they are offered.
  std::vector<const cspkg::CSResAvatar*> offered;
  for (const auto& outfit : tables->avatar) {
    if (outfit.isDefault) offered.push_back(&outfit);
  }
  // Asserted, because the loop below reads exactly eight entries.
  ASSERT_EQ(offered.size(), 8u);
  for (std::uint32_t i = 0; i < 8; ++i) {
    EXPECT_EQ(offered[i]->id, i + 1);
    EXPECT_EQ(offered[i]->sex, i < 4 ? cspkg::CS_CHARACTER_SEX_MALE : cspkg::CS_CHARACTER_SEX_FEMALE);
  }

  // The guide ends as soon as the club has level 2, so that must come with its last step and no sooner.
  std::uint32_t exp = 0, money = 0, moneyForFloor = 0, previous = 0;
  for (const auto& task : tables->task) {
    if (task.id < 501 || task.id > 559) continue;
    // Stands before the rewards are added, so it sees the experience with which the player begins
    // this task. upgrade[1] is level 2, as levels count from 1.
    EXPECT_LT(exp, tables->upgrade[1].Experience) << "before task " << task.id;
    // Each task must name the one before it in the table. Together with the check for 550 below,
    // this makes the guide a single chain without branches.
    EXPECT_EQ(task.preID, previous);
    previous = task.id;
    // Taken before the rewards of task 547 itself are added, so the floor must be affordable
    // without them.
    if (task.id == 547) moneyForFloor = money;
    for (const auto& reward : task.rewards) {
      if (reward.id == 1) money += reward.value;
      if (reward.id == 2) exp += reward.value;
    }
  }
  EXPECT_EQ(previous, 550u);
  EXPECT_GE(exp, tables->upgrade[1].Experience);

  // The guide shows what this floor costs and gives, and buys it with what its tasks have paid until then.
  EXPECT_EQ(piece(20001).BuyPriceInPaperMoney, 28000u);
  EXPECT_EQ(piece(20001).ComfortAddition, 26u);
  EXPECT_GE(moneyForFloor, 28000u);
  EXPECT_EQ(money, 30000u) << "as much as for skipping the guide";
}

TEST_F(TablesTest, TheClubGrows) {
  // Points to the row of the next smaller size. It is null for the first row, which has nothing to
  // be compared with.
  const cspkg::CSResExpansion* before = nullptr;
  for (const auto& now : tables->expansion) {
    EXPECT_GT(now.FlowOfPeoplePerMin, 0u);
    EXPECT_LE(std::max(now.XPos, now.YPos), std::uint32_t(GDef::MAX_ROOM_X)) << now.ExpansionID;
    if (before) {
      EXPECT_GT(now.XPos * now.YPos, before->XPos * before->YPos) << now.ExpansionID;
      // A larger area alone is not enough. Going from 10 by 10 to 12 by 9 adds 8 tiles, but
      // furniture at the far edge would lose its place.
      EXPECT_TRUE(now.XPos >= before->XPos && now.YPos >= before->YPos) << now.ExpansionID;
      // `most` and `least` are pointers to members of the expansion row, so each kind brings along
      // the columns that limit it. `least` is null for kinds without a minimum.
      for (const FurnitureKind& kind : FurnitureKind::all()) {
        EXPECT_GE(now.*kind.most, before->*kind.most) << kind.name << " at " << now.ExpansionID;
        if (kind.least) {
          // What the new size demands must already fit into the old one. If a size needs 4 of a
          // kind, the size before it must allow at least 4.
          EXPECT_LE(now.*kind.least, before->*kind.most) << "no room to prepare " << now.ExpansionID;
        }
      }
    }
    before = &now;
  }
}

/// What the building mode would say of a club, and whether people get around in it.
void expectRulesKept(const cspkg::CSResExpansion& expansion, const cspkg::CSClubDecorationList& club,
                     const std::function<const FurnitureRow::Row&(std::uint32_t)>& piece) {
  TileGrid grid;
  grid.clearGrid({static_cast<int>(expansion.XPos), static_cast<int>(expansion.YPos)});
  FurnitureRows rows;
  // Holds types, not pieces, so two floors count once and cannot stand in for a missing door.
  std::set<std::uint32_t> room;
  std::vector<std::pair<std::uint32_t, RoomTile>> used;  // pieces that people walk to, with a tile in front
  for (const auto& item : club.items) {
    const FurnitureRow::Row& row = piece(item.id);
    // Floor, wall and door take no tiles and do not count towards the limits, so they leave the
    // loop here.
    if (FurnitureRow::isPartOfRoom(row)) {
      room.insert(row.TypeID);
      continue;
    }
    const RoomTile tile{static_cast<int>(item.xpos), static_cast<int>(item.ypos)};
    const auto direction = static_cast<int>(item.direction);
    // Asked before this piece blocks its own tiles, since otherwise it would collide with itself.
    // The grid holds the pieces listed earlier, so of two that overlap the later one is reported.
    EXPECT_TRUE(mayStandAt(grid, row, tile, direction)) << row.Name << " at " << tile.x << ", " << tile.y;
    EXPECT_EQ(FurnitureRow::directionAt(row, tile, direction), direction) << row.Name;
    blockTiles(grid, row, tile, FurnitureRow::sizeOf(row, direction));
    rows.push_back(&row);
    // The tile from which a counter is used: one further along x for direction 0, one further
    // along y for direction 1.
    const RoomTile front[] = {{tile.x + 1, tile.y}, {tile.x, tile.y + 1}};
    if (row.TypeID == FurnitureRow::FRN_TYPE_COUNTER) used.push_back({item.id, front[direction]});
    if (FurnitureRow::isDanceFloor(row)) used.push_back({item.id, tile});
  }
  EXPECT_EQ(room.size(), 3u) << "floor, wall and door";
  EXPECT_EQ(limitWarning(rows, expansion, false), "");
  // Without this, a club with neither counter nor dance floor would pass the loop below untested.
  EXPECT_FALSE(used.empty());
  // Runs only after all pieces have been placed, because a later one may close the way to an
  // earlier one. Every path starts at tile 0, 2, and an empty path means that there is none.
  for (const auto& [id, tile] : used) {
    EXPECT_FALSE(grid.findPath({0, 2}, tile).empty()) << "nobody gets to " << piece(id).Name;
  }
}

TEST_F(TablesTest, TheNewClubKeepsTheRulesOfTheBuildingMode) {
  auto club = newClub();
  club.items.push_back({.id = 20001, .xpos = 4, .ypos = 7});  // as the guide does
  expectRulesKept(tables->expansion[0], club, piece);
}

// Furniture that a building task asks for must not be there in full already, or the task would be
// fulfilled before the player does anything. If a task asks for 2, the club may hold at most 1.
// Only the first condition of a task is looked at.
TEST_F(TablesTest, TheNewClubStillLacksWhatTasksAskFor) {
  const auto club = newClub();
  for (const auto& task : tables->task) {
    const auto& asked = task.finishCondition[0];
    if (asked.eventType != cspkg::FINISH_EVENT_BULIDING) continue;
    const auto there = std::ranges::count(club.items, asked.objId, &cspkg::CSClubDecorationItem::id);
    EXPECT_LT(there, asked.objValue) << task.name;
  }
}

// Puts each known person's club through the same rules as the new club, with the size that this
// person has reached. Its furniture must also be open at the owner's level and have a price.
TEST_F(TablesTest, ClubsKeepTheRulesOfTheirOwners) {
  const auto clubs = readClubs(dataFolder() / "Clubs.plan", *tables);
  for (const Person& person : people()) {
    if (roleOf(person.uin) == Role::Stranger) continue;  // a new player's club
    const auto club = clubs.find(person.uin);
    SCOPED_TRACE(person.name);
    // Asserted, because the lines below read the club through this iterator.
    ASSERT_NE(club, clubs.end());
    // Sizes count from 1 and the vector from 0. at() throws if a person has a size that the table
    // lacks.
    expectRulesKept(tables->expansion.at(person.expansion - 1), club->second, piece);
    for (const auto& item : club->second.items) {
      EXPECT_LE(piece(item.id).requireClubLevel, person.level) << piece(item.id).Name;
      EXPECT_NE(sale::price(piece(item.id)), 0) << piece(item.id).Name << " is not for sale";
    }
  }
}

TEST_F(TablesTest, PeopleHaveWhatTheirLevelOpens) {
  std::set<std::uint32_t> uins, scenes, rooms;
  std::set<std::string> looks;
  for (const Person& person : people()) {
    SCOPED_TRACE(person.name);
    // Only neighbours count here, so the two checks after the loop are about them alone.
    if (isNeighbour(person.uin)) scenes.insert(person.scene), rooms.insert(person.expansion);
    EXPECT_TRUE(uins.insert(person.uin).second);
    EXPECT_TRUE(looks.insert(person.head).second) << "somebody else has this head";
    EXPECT_LE(tables->expansion.at(person.expansion - 1).RequiredLevel, person.level);
    EXPECT_LE(tables->scene.at(person.scene - 1).requireClubLevel, person.level);
    EXPECT_TRUE(std::any_of(tables->avatar.begin(), tables->avatar.end(), [&](const auto& outfit) {
      return outfit.id == person.outfit && outfit.sex == person.sex;
    })) << person.outfit;
  }
  // at() above has already refused scenes outside the table, so as many different scenes as rows
  // means that every scene has a neighbour.
  EXPECT_EQ(scenes.size(), tables->scene.size()) << "neighbours live everywhere";
  // Both the smallest and the largest size must occur among the neighbours.
  EXPECT_TRUE(rooms.contains(1) && rooms.contains(static_cast<std::uint32_t>(tables->expansion.size())));
}

TEST_F(TablesTest, PrivateRoomsAreFurnishedWithoutOverlap) {
  for (const auto& style : tables->roomStyle) {
    // Starts with the tiles that must stay free, so a piece on the way in fails just like one that
    // stands on another piece.
    std::set<std::pair<int, int>> taken{{0, 2}, {0, 3}, {0, 4}};  // the way in
    bool floor = false, sofa = false;
    for (const auto& item : style.decorations) {
      // An entry with id 0 is an empty place in the list.
      if (item.id == 0) continue;
      const FurnitureRow::Row& row = piece(item.id);
      if (row.TypeID == FurnitureRow::FRN_TYPE_FLOOR) {
        // The floor lies under the other pieces, so it takes no tiles.
        floor = true;
        continue;
      }
      // Seats with a SubTypeID from 3 on are the sofas. One of them is enough, as the flag stays
      // set.
      sofa |= row.TypeID == FurnitureRow::FRN_TYPE_SEAT && row.SubTypeID >= 3;
      const RoomTile front{static_cast<int>(item.xPos), static_cast<int>(item.ypos)};
      for (const RoomTile tile :
           tilesOf(front, FurnitureRow::sizeOf(row, static_cast<int>(item.direction)))) {
        EXPECT_TRUE(tile.x >= 0 && tile.y >= 0 && tile.x < 7 && tile.y < 7) << style.name << ": " << row.Name;
        // emplace() reports false for a tile that is already in the set, which is how an overlap
        // shows. The room has 7 by 7 tiles, numbered 0 to 6.
        EXPECT_TRUE(taken.emplace(tile.x, tile.y).second) << style.name << ": " << row.Name;
      }
    }
    EXPECT_TRUE(floor && sofa) << style.name;  // guests sit on sofas only
  }
}

}  // namespace
}  // namespace velora::sandbox
