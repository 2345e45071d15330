// Every number in the tables that names a picture has one.

#include <gtest/gtest.h>

#include <filesystem>

#include "club/Furniture.h"
#include "sandbox/People.h"
#include "sandbox/Tables.h"

namespace velora {
namespace {

// Looks for the file below the app's res folder. A missing one is an EXPECT failure, not an
// ASSERT, so the loops run on and one run reports the whole set of missing pictures; from tells
// whose row asked for it.
void expectPicture(const std::string& name, const std::string& from) {
  EXPECT_TRUE(std::filesystem::exists(std::filesystem::path(VELORA_APP) / "res" / name))
      << from << ": " << name;
}

TEST(TablePictures, Exist) {
  const auto tables = sandbox::loadTables();
  const auto number = [](std::uint32_t value) { return std::to_string(value); };
  for (const auto& row : tables->decoration) {
    const std::string symbol = "furniture_new/" + row.Type + "/" + Furniture::symbolOf(row);
    // A floor is a plain .png while other furniture is a .pack, and both need an _s.png as well.
    // So symbol x leads to x.png or x.pack, and to x_s.png.
    expectPicture(symbol + (row.TypeID == Furniture::FRN_TYPE_FLOOR ? ".png" : ".pack"), row.Name);
    expectPicture(symbol + "_s.png", row.Name);
  }
  for (const auto& row : tables->npcAction) {
    expectPicture("npc/" + row.ResID + ".pack", row.Name);
    expectPicture("actor/" + row.ResID + ".png", row.Name);
  }
  for (const auto& row : tables->wine) {
    expectPicture("wine/" + number(row.resId1) + ".png", row.name);
    expectPicture("wine/" + number(row.resId2) + ".png", row.name);
  }
  for (const auto& row : tables->resPackage)
    expectPicture("icon/item/" + number(row.iconId) + ".png", row.name);
  for (const auto& row : tables->task) {
    expectPicture("icon/task/" + number(row.targetIcon1) + ".png", row.name);
    expectPicture("icon/task/" + number(row.taskInfoIcon) + ".png", row.name);
  }
  for (const auto& row : tables->scene) {
    // For id 3 these are bg/bg3/0_0.jpg, bg/bg3_m.jpg and bg/bg3_s.jpg: the first lies inside a
    // folder, the others beside it.
    for (const char* picture : {"/0_0.jpg", "_m.jpg", "_s.jpg"})
      expectPicture("bg/bg" + number(row.id) + picture, row.name);
  }
  for (const auto& row : tables->specialGuest)
    expectPicture("icon/unlocknpc/" + number(row.id) + ".png", "guest");
  for (const auto& row : tables->neutralVampire)
    expectPicture("vampire/T" + number(row.resId) + ".png", row.name);
  for (const auto& row : tables->exchange) {
    // Zero stands for no icon here; without the check the test would ask for icon/exchange/0.png.
    if (row.unlockIconResId)
      expectPicture("icon/exchange/" + number(row.unlockIconResId) + ".png", "exchange");
  }
  for (const auto& row : tables->notice) expectPicture("news/" + number(row.imagId) + ".jpg", "notice");
  for (const auto& row : tables->seed) {
    expectPicture("garden/" + number(row.iconId) + "_a.png", row.name);
    expectPicture("garden/" + number(row.iconId) + "_b.png", row.name);
  }
  for (const auto& row : tables->shopHome) {
    // Rows with another posType are passed over, so their itemId needs no picture in shop_home.
    if (row.posType == 4) expectPicture("shop_home/" + number(row.itemId) + ".jpg", "shop");
  }
  for (const auto& person : sandbox::people()) expectPicture("actor/" + person.head + ".png", person.name);
}

}  // namespace
}  // namespace velora
