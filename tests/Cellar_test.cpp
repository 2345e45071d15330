// The cellar as the game keeps it: the same as the world's, whatever becomes of the answers.

#include "app/GameUser.h"
#include "features/wine/ClubWine.h"
#include "sandbox/Answers.h"
#include "tests/Playing.h"

namespace velora {
namespace {

// Picks wines through the game's ClubWine and follows the queue, which queue() writes as one digit
// for each slot. The game's money must match the world's, which money() reads.
class Cellar : public testing::Test {
 protected:
  void SetUp() override { ASSERT_TRUE(game.enterClub("10001")); }

  ClubWine& wine() { return rt::the<ClubWine>(); }
  sandbox::GameServer& server() { return game.servers->game; }
  std::uint32_t money() {
    std::uint32_t money = 0;
    server().change([&](sandbox::World& world) { money = world.player(10001).money; });
    return money;
  }
  std::string queue() {
    std::string queue;
    for (const auto& slot : wine().getWinesMixingInfo()) queue += std::to_string(slot.mixState);
    return queue;
  }

  Playing game;
};

TEST_F(Cellar, MixesWhatIsPicked) {
  EXPECT_EQ(queue(), "4445666666");
  wine().mixWine(1);
  wine().mixWine(2);
  EXPECT_EQ(queue(), "3345666666") << "a pick takes its place at once";
  game.settle();
  EXPECT_EQ(queue(), "1245666666");
  EXPECT_EQ(InterfaceMgr::g_user->clubMoney, 2950u);
  EXPECT_EQ(money(), 2950u);
  // After 21 seconds the first mix is done and the second moves to the front and starts: 1245
  // becomes 1445, with the freed slot showing 4 again.
  game.pass(21'000);
  game.settle();
  EXPECT_EQ(queue(), "1445666666");
  EXPECT_EQ(wine().getWineStoreInfoByID(1)->curStoreNum, 350u);
}

}  // namespace
}  // namespace velora
