// Those who live in the world from the beginning: the game finds their pictures, and agrees with the world
// about their clubs.

#include <gtest/gtest.h>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/club.schema.h"
#include "club/GameMap.h"
#include "core/MobileLoaderManager.h"
#include "runtime/display/Picture.h"
#include "sandbox/People.h"
#include "shell/HeadPictures.h"
#include "tests/OtherPlayer.h"
#include "tests/Playing.h"

namespace velora {
namespace {

using cspkg::CSClubUnion, cspkg::CSPkgBody;

// Goes into the list by hand in everybody(), and is the account whose comfort is held to a fixed
// number.
constexpr std::uint32_t kNewPlayer = 10001;

class Comfort : public testing::TestWithParam<std::uint32_t> {};
TEST_P(Comfort, IsWhatTheGameCounts) {
  Playing game;
  ASSERT_TRUE(game.enterClub(std::to_string(GetParam())));
  GameUser& user = *InterfaceMgr::g_user;
  // Cleared first, so that what is compared below comes from this count and not from signing in.
  user.clubComfort = 0;
  user.setCalComfort();
  // The same account asks the servers a second time, past the game, so that the two sums have
  // different sources.
  OtherPlayer again(*game.servers, GetParam());
  const auto club = again.ask(&CSPkgBody::club, &CSClubUnion::clubReq, {}, &CSClubUnion::clubRes);
  ASSERT_TRUE(club);
  std::uint32_t told = 0;
  // A status without comfort counts as zero.
  for (const auto& status : club->status.Status) told += status.value.comfort.valueOr(0);
  EXPECT_GT(user.clubComfort, 0);
  EXPECT_EQ(told, static_cast<std::uint32_t>(user.clubComfort));
  // For the others it is enough that both sides agree. Here a mistake that both share would show
  // too.
  if (GetParam() == kNewPlayer) {
    EXPECT_EQ(user.clubComfort, 279);
  }
}
// One run for each entry, named after its account, such as Account10001.
std::vector<std::uint32_t> everybody() {
  std::vector<std::uint32_t> all{kNewPlayer};
  for (const sandbox::Person& person : sandbox::people()) all.push_back(person.uin);
  return all;
}
INSTANTIATE_TEST_SUITE_P(All, Comfort, testing::ValuesIn(everybody()),
                         [](const auto& each) { return "Account" + std::to_string(each.param); });

TEST(People, HavePicturesOnTheFileServer) {
  Playing game;
  Scope scope;
  std::string address = game.servers->files.address();
  // Keeps what stands before "/mobileRes", since the portraits lie beside that folder and not in
  // it.
  address.resize(address.find("/mobileRes"));
  int arrived = 0;
  for (const sandbox::Person& person : sandbox::people()) {
    const std::string uin = std::to_string(person.uin);
    // A missing picture comes as null and adds nothing, so the count stays short and the wait
    // below fails with the number that did arrive.
    MobileLoaderManager::getBitmapLoader(
        scope, address + "/plexa/" + uin + "/" + uin + "/100",
        [&](const Ref<rt::PictureData>& picture) { arrived += picture != nullptr; });
  }
  EXPECT_TRUE(game.until([&] { return arrived == static_cast<int>(sandbox::people().size()); })) << arrived;
}

TEST(People, HaveAHeadOnceTheirFirstLookIsChosen) {
  Playing game;
  Scope scope;
  // Loads anew with each call. No answer by the time all is settled counts as no picture, just
  // like null.
  const auto head = [&] {
    std::optional<bool> arrived;
    MobileLoaderManager::getBitmapLoader(
        scope, HeadPictures::addressOf(10001),
        [&](const Ref<rt::PictureData>& picture) { arrived = picture != nullptr; });
    game.settle();
    return arrived.value_or(false);
  };
  game.signIn("10001");
  ASSERT_TRUE(game.until([&] { return game.control("SelectGender"); }));
  // Asks for the very address that is asked for again at the end, so a failure kept from here
  // would spoil the second answer.
  EXPECT_FALSE(head());
  ASSERT_TRUE(game.tap("btn_submit"));
  ASSERT_TRUE(game.until([&] { return !game.control("SelectGender"); }));
  EXPECT_TRUE(head()) << "that there was none is not remembered";
}

}  // namespace
}  // namespace velora
