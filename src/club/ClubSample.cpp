/*
 * Builds a whole club from fixed lists and shows it. What a running game already has, its
 * decoration table and its map, is used; otherwise made-up rows and a map of its own take their
 * place. Then the room is created, furnished and peopled, in this order, since furniture needs the
 * rows and people need the room.
 */
#include "club/ClubSample.h"

#include "club/FrnResManager.h"
#include "club/GameMap.h"
#include "club/SampleGuest.h"
#include "runtime/Runtime.h"
#include "tables/ResManager.h"
#include "tables/tables.schema.h"

namespace velora {

namespace {

// Tiles along each side, so positions in the lists below run from 0 to 11.
constexpr int kSize = 12;

// Each number used in kFurnished needs its row here, with more directions than the highest one
// used there: 23043 stands in direction 2 and has 4. The arguments follow the order of sampleRow.
std::vector<Furniture::Row> rows() {
  return {
      sampleRow(20001, "dan", 1, 1, 10001, {2, 2}, 1, 2),
      sampleRow(20051, "dan", 1, 2, 10051, {2, 2}, 1, 2),
      sampleRow(21002, "djs", 2, 1, 20002, {1, 1}, 4, 1),
      sampleRow(21052, "djs", 2, 2, 20052, {3, 2}, 2, 1),
      sampleRow(22002, "bar", 3, 1, 30002, {2, 3}, 2, 1),
      sampleRow(23001, "sea", 4, 1, 40001, {1, 1}, 1, 1),
      sampleRow(23002, "sea", 4, 1, 40002, {1, 1}, 1, 1),
      sampleRow(23022, "sea", 4, 2, 40022, {3, 1}, 2, 1),
      sampleRow(23042, "sea", 4, 3, 40042, {2, 3}, 4, 1),
      sampleRow(23043, "sea", 4, 3, 40043, {2, 3}, 4, 1),
      sampleRow(23062, "sea", 4, 4, 40062, {2, 3}, 4, 1),
      sampleRow(24005, "wal", 5, 1, 50005, {1, 1}, 1, 0),
      sampleRow(25001, "flo", 6, 1, 60001, {1, 1}, 1, 0),
      sampleRow(26001, "doo", 7, 1, 70001, {1, 1}, 1, 0),
      sampleRow(27001, "lig", 8, 1, 80001, {1, 1}, 2, 3),
      sampleRow(27002, "lig", 8, 1, 80002, {1, 1}, 2, 3),
      sampleRow(28001, "orn", 9, 1, 90001, {1, 1}, 1, 1),
      sampleRow(28063, "orn", 9, 3, 90063, {1, 1}, 1, 1),
      sampleRow(30101, "lux", 10, 1, 100101, {1, 1}, 1, 1),
      sampleRow(31001, "biz", 11, 1, 110001, {1, 1}, 2, 1),
  };
}

/// Decoration, tile of the front corner, direction.
const std::vector<cspkg::CSClubDecorationItem> kFurnished{
    {25001},           {24005},           {26001},
    {20001, 6, 6, 0},  {20001, 8, 6, 0},  {20001, 6, 8, 0},
    {20001, 8, 8, 0},  {20051, 4, 4, 0},  {22002, 1, 8, 0},
    {21052, 7, 2, 1},  {21002, 4, 0, 1},  {21002, 8, 0, 1},
    {23042, 11, 2, 1}, {23043, 11, 9, 2}, {23062, 1, 11, 0},
    {23022, 6, 11, 0}, {23001, 3, 9, 0},  {23002, 11, 4, 0},
    {27001, 0, 4, 0},  {27002, 2, 0, 1},  {28001, 11, 11, 0},
    {28063, 9, 11, 0}, {30101, 11, 5, 0}, {31001, 3, 0, 1},
};

// Figure and action go to SampleGuest as they are, tile and direction to the map.
struct Person {
  const char *figure, *action;
  RoomTile tile;
  int direction;
};
// The six who dance keep to tiles 5 to 8 both ways; the other three stand.
const std::vector<Person> kPeople{
    {"guest_lin", "dance_a", {6, 6}, 0}, {"look_f1", "dance_b", {7, 5}, 1},
    {"guest_ray", "dance_a", {8, 7}, 1}, {"look_m1", "dance_b", {5, 8}, 0},
    {"guest_zoe", "dance_a", {7, 8}, 2}, {"look_f3", "dance_a", {8, 5}, 3},
    {"guest_man", "stand", {2, 7}, 2},   {"guest_tom", "stand", {9, 10}, 1},
    {"guard", "stand", {1, 1}, 1},
};
constexpr const char* kWalkers[] = {"guest_woman", "look_f2", "guest_kai", "look_m4"};

/// The map, where no game has been started that brings its own.
struct Page {
  // Runs before the members are destroyed, so the globals never point at a map or pictures that
  // are gone.
  ~Page() {
    InterfaceMgr::g_map = nullptr;
    InterfaceMgr::g_frnResManager = nullptr;
  }
  // Declared before the map and therefore destroyed after it.
  FrnResManager pictures;
  Ref<GameMap> map = make<GameMap>();
};

}  // namespace

// Fills in only what the scene and the tests need; the other fields keep the defaults of Row.
Furniture::Row sampleRow(int id, const char* type, int typeID, int subTypeID, int resID, TileSize size,
                         int directions, int block) {
  Furniture::Row row;
  row.ID = id;
  row.Type = type;
  row.TypeID = typeID;
  row.SubTypeID = subTypeID;
  row.ResID = resID;
  row.Width = size.width;
  row.Height = size.height;
  row.Direction = directions;
  row.IsBlock = block;
  // Follows from the block value alone, so a row cannot block like a wall light and yet stand on
  // the floor.
  row.IsStickToWall = block == Node::BLOCK_WALLIGHT;
  return row;
}

void showClubScene() {
  // One row stands for the whole table: if the first decoration is known, the loaded table is left
  // as it is.
  if (!ResManager::row<cspkg::CSResDecoration>(kFurnished.front().id)) {
    auto set = std::make_shared<cspkg::CSResourceRsp>();
    set->decoration = rows();
    // The list and its count are separate fields and must agree.
    set->decorationCount = static_cast<std::uint32_t>(set->decoration.size());
    ResManager::onCSResource(set);
  }
  // A map that is already there is taken over, and what follows rebuilds its room.
  if (!InterfaceMgr::g_map) {
    Page& page = rt::the<Page>();
    InterfaceMgr::g_map = page.map.get();
    InterfaceMgr::g_frnResManager = &page.pictures;
    // Index 0 puts the map behind everything else on the stage.
    rt::Runtime::current().stage().addAt(page.map, 0);
  }
  GameMap& map = *InterfaceMgr::g_map;

  map.createMap(1, kSize, kSize);
  // Here, too, the count is given beside the list and taken from its size.
  map.onDecoration({.count = static_cast<std::uint32_t>(kFurnished.size()), .items = kFurnished});
  map.setMapScale();
  map.moveView(0, -28);  // the whole height of the room
  for (const Person& person : kPeople) {
    map.addActorExisted(make<SampleGuest>(person.figure, person.action), person.tile, person.direction);
  }
  for (const char* figure : kWalkers) {
    // The walkers all start on the same tile and have begun to wander before the map gets them.
    auto walker = make<SampleGuest>(figure, "walk");
    walker->wander();
    map.addActorExisted(walker, {0, 2}, 0);
  }
}

}  // namespace velora
