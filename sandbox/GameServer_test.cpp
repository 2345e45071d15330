// Requests as the game sends them, and what they leave in the world's file.

#include "features/login/character.schema.h"
#include "runtime/files/FullDisk.h"
#include "sandbox/AskingTest.h"

namespace velora::sandbox {
namespace {

class Requests : public AskingTest {
 protected:
  /// Asks for a first character.
  ServerReply::End choose(std::uint32_t avatarId) {
    created = answer(&cspkg::CSPkgBody::character, &cspkg::CSCharacterCmd::createCharacterReq,
                     {.sex = 1, .avatarId = avatarId}, &cspkg::CSCharacterCmd::createCharacterRsp)
                  .has_value();
    return end;
  }
  /// What is kept of the player.
  Store::Texts kept() const {
    const rt::TemporaryFolder other;  // the server has the file for itself
    for (const char* part : {"world.db", "world.db-wal"}) {
      std::filesystem::copy(folder.path() / part, other.path() / part);
    }
    return Store(other.path() / "world.db").read(10001);
  }

  bool created = false;
};

TEST_F(Requests, ChangeTheFileOnlyWhenTheyAreAccepted) {
  EXPECT_EQ(choose(999'999), ServerReply::End::Answered);
  EXPECT_FALSE(created);
  EXPECT_TRUE(kept().empty());
  choose(1);
  EXPECT_TRUE(created);
  const Store::Texts before = kept();
  EXPECT_NE(before.at("character").find(R"("avatarId":1)"), std::string::npos);
  clock.advance(3'600'000);
  choose(1);
  EXPECT_FALSE(created);  // there is one already
  EXPECT_EQ(kept(), before);
}

TEST_F(Requests, FailWhenTheDiskIsFull) {
  {
    const rt::FullDisk full;
    EXPECT_EQ(choose(1), ServerReply::End::Failed);
  }
  choose(1);
  EXPECT_TRUE(created);
}

}  // namespace
}  // namespace velora::sandbox
