#include "club/ClubSample.h"

#include "club/FrnResManager.h"
#include "club/GameMap.h"
#include "club/SampleGuest.h"
#include "runtime/Runtime.h"
#include "tables/ResManager.h"
#include "tables/tables.schema.h"

namespace velora {

namespace {

constexpr int kSize = 12;

std::vector<Furniture::Row> rows() {
  return {
      {.ID = 20001,
       .Type = "dan",
       .TypeID = 1,
       .SubTypeID = 1,
       .Direction = 1,
       .ResID = 10001,
       .Width = 2,
       .Height = 2,
       .IsBlock = 2},
      {.ID = 20051,
       .Type = "dan",
       .TypeID = 1,
       .SubTypeID = 2,
       .Direction = 1,
       .ResID = 10051,
       .Width = 2,
       .Height = 2,
       .IsBlock = 2},
      {.ID = 21002,
       .Type = "djs",
       .TypeID = 2,
       .SubTypeID = 1,
       .Direction = 4,
       .ResID = 20002,
       .Width = 1,
       .Height = 1,
       .IsBlock = 1},
      {.ID = 21052,
       .Type = "djs",
       .TypeID = 2,
       .SubTypeID = 2,
       .Direction = 2,
       .ResID = 20052,
       .Width = 3,
       .Height = 2,
       .IsBlock = 1},
      {.ID = 22002,
       .Type = "bar",
       .TypeID = 3,
       .SubTypeID = 1,
       .Direction = 2,
       .ResID = 30002,
       .Width = 2,
       .Height = 3,
       .IsBlock = 1},
      {.ID = 23001,
       .Type = "sea",
       .TypeID = 4,
       .SubTypeID = 1,
       .Direction = 1,
       .ResID = 40001,
       .Width = 1,
       .Height = 1,
       .IsBlock = 1},
      {.ID = 23002,
       .Type = "sea",
       .TypeID = 4,
       .SubTypeID = 1,
       .Direction = 1,
       .ResID = 40002,
       .Width = 1,
       .Height = 1,
       .IsBlock = 1},
      {.ID = 23022,
       .Type = "sea",
       .TypeID = 4,
       .SubTypeID = 2,
       .Direction = 2,
       .ResID = 40022,
       .Width = 3,
       .Height = 1,
       .IsBlock = 1},
      {.ID = 23042,
       .Type = "sea",
       .TypeID = 4,
       .SubTypeID = 3,
       .Direction = 4,
       .ResID = 40042,
       .Width = 2,
       .Height = 3,
       .IsBlock = 1},
      {.ID = 23043,
       .Type = "sea",
       .TypeID = 4,
       .SubTypeID = 3,
       .Direction = 4,
       .ResID = 40043,
       .Width = 2,
       .Height = 3,
       .IsBlock = 1},
      {.ID = 23062,
       .Type = "sea",
       .TypeID = 4,
       .SubTypeID = 4,
       .Direction = 4,
       .ResID = 40062,
       .Width = 2,
       .Height = 3,
       .IsBlock = 1},
      {.ID = 24005, .Type = "wal", .TypeID = 5, .SubTypeID = 1, .Direction = 1, .ResID = 50005},
      {.ID = 25001, .Type = "flo", .TypeID = 6, .SubTypeID = 1, .Direction = 1, .ResID = 60001},
      {.ID = 26001, .Type = "doo", .TypeID = 7, .SubTypeID = 1, .Direction = 1, .ResID = 70001},
      {.ID = 27001,
       .Type = "lig",
       .TypeID = 8,
       .SubTypeID = 1,
       .Direction = 2,
       .IsStickToWall = 1,
       .ResID = 80001,
       .Width = 1,
       .Height = 1,
       .IsBlock = 3},
      {.ID = 27002,
       .Type = "lig",
       .TypeID = 8,
       .SubTypeID = 1,
       .Direction = 2,
       .IsStickToWall = 1,
       .ResID = 80002,
       .Width = 1,
       .Height = 1,
       .IsBlock = 3},
      {.ID = 28001,
       .Type = "orn",
       .TypeID = 9,
       .SubTypeID = 1,
       .Direction = 1,
       .ResID = 90001,
       .Width = 1,
       .Height = 1,
       .IsBlock = 1},
      {.ID = 28063,
       .Type = "orn",
       .TypeID = 9,
       .SubTypeID = 3,
       .Direction = 1,
       .ResID = 90063,
       .Width = 1,
       .Height = 1,
       .IsBlock = 1},
      {.ID = 30101,
       .Type = "lux",
       .TypeID = 10,
       .SubTypeID = 1,
       .Direction = 1,
       .ResID = 100101,
       .Width = 1,
       .Height = 1,
       .IsBlock = 1},
      {.ID = 31001,
       .Type = "biz",
       .TypeID = 11,
       .SubTypeID = 1,
       .Direction = 2,
       .ResID = 110001,
       .Width = 1,
       .Height = 1,
       .IsBlock = 1},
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

struct Person {
  const char *figure, *action;
  RoomTile tile;
  int direction;
};
const std::vector<Person> kPeople{
    {"guest_lin", "dance_a", {6, 6}, 0}, {"look_f1", "dance_b", {7, 5}, 1},
    {"guest_ray", "dance_a", {8, 7}, 1}, {"look_m1", "dance_b", {5, 8}, 0},
    {"guest_zoe", "dance_a", {7, 8}, 2}, {"look_f3", "dance_a", {8, 5}, 3},
    {"guest_man", "stand", {2, 7}, 2},   {"guest_tom", "stand", {9, 10}, 1},
    {"guard", "stand", {1, 1}, 1},
};
constexpr const char* kWalkers[] = {"guest_woman", "look_f2", "guest_kai", "look_m4"};

struct Page {
  FrnResManager pictures;
  Ref<GameMap> map = make<GameMap>();
};

}  // namespace

void showClubScene() {
  if (!ResManager::findResDecoration(kFurnished.front().id)) {
    auto set = std::make_shared<cspkg::CSResourceRsp>();
    set->decoration = rows();
    set->decorationCount = static_cast<std::uint32_t>(set->decoration.size());
    ResManager::onCSResource(set);
  }
  Page& page = rt::the<Page>();
  GameMap& map = *page.map;
  InterfaceMgr::g_map = &map;
  InterfaceMgr::g_frnResManager = &page.pictures;
  rt::Runtime::current().stage().addAt(page.map, 0);

  map.createMap(1, kSize, kSize);
  map.onDecoration({.count = static_cast<std::uint32_t>(kFurnished.size()), .items = kFurnished});
  map.setMapScale();
  for (const Person& person : kPeople) {
    map.addActorExisted(make<SampleGuest>(person.figure, person.action), person.tile, person.direction);
  }
  for (const char* figure : kWalkers) {
    auto walker = make<SampleGuest>(figure, "walk");
    walker->wander();
    map.addActorExisted(walker, {0, 2}, 0);
  }
}

}  // namespace velora
