// Those who live in the world from the beginning: the game finds their pictures, and agrees with the world
// about their clubs.

#include <gtest/gtest.h>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "club/GameMap.h"
#include "core/MobileLoaderManager.h"
#include "runtime/display/Picture.h"
#include "sandbox/People.h"
#include "tests/Playing.h"

namespace velora {
namespace {

class Comfort : public testing::TestWithParam<const char*> {};
TEST_P(Comfort, IsTheSameForTheGameAndTheWorld) {
  Playing game;
  const auto uin = static_cast<std::uint32_t>(std::stoul(GetParam()));
  if (sandbox::roleOf(uin) == sandbox::Role::Player) {
    game.servers->game.change([uin](sandbox::World& world) { world.player(uin).character.avatarId = 1; });
  }
  game.signIn(GetParam());
  ASSERT_TRUE(game.until([] { return InterfaceMgr::g_map && InterfaceMgr::g_map->gameRunning(); }))
      << game.texts();
  GameUser& user = *InterfaceMgr::g_user;
  user.clubComfort = 0;
  user.setCalComfort();
  std::uint32_t comfort = 0;
  game.servers->game.change([&](sandbox::World& world) { comfort = world.comfort(world.player(uin)); });
  EXPECT_EQ(static_cast<std::uint32_t>(user.clubComfort), comfort);
  EXPECT_GT(comfort, 0u);
}
INSTANTIATE_TEST_SUITE_P(All, Comfort, testing::Values("10001", "55555", "66666", "88888"),
                         [](const auto& each) { return "Account" + std::string(each.param); });

TEST(People, HavePicturesOnTheFileServer) {
  Playing game;
  Scope scope;
  std::string address = game.servers->files.address();
  address.resize(address.find("/mobileRes"));
  int arrived = 0;
  for (const sandbox::Person& person : sandbox::people()) {
    const std::string uin = std::to_string(person.uin);
    MobileLoaderManager::getBitmapLoader(
        scope, address + "/plexa/" + uin + "/" + uin + "/100",
        [&](const Ref<rt::PictureData>& picture) { arrived += picture != nullptr; });
  }
  EXPECT_TRUE(game.until([&] { return arrived == static_cast<int>(sandbox::people().size()); })) << arrived;
}

}  // namespace
}  // namespace velora
