/*
 * Tests Secrets on real files in a temporary folder, new for each test. A Secrets built anew on
 * the same Files stands for a later run of the game, and the tests look at the folder itself for
 * names, contents and permissions.
 */
#include "runtime/files/Secrets.h"

#include <gmock/gmock.h>

#include <set>

#include "runtime/TestRuntime.h"

using namespace velora;
using namespace velora::rt;
namespace fs = std::filesystem;

namespace {

// The order of the members matters: files is built from the path of folder and is destroyed before
// the folder is removed.
struct SecretsTest : testing::Test {
  TemporaryFolder folder;
  Files files{Folders::below(folder.path())};
  const fs::path place = folder.path() / "player/secrets";

  /// What the next run of the game finds.
  std::optional<std::string> later(const std::string& account) {
    // The new Secrets starts without a key in memory, so the answer can't rest on one that an
    // earlier object held.
    files.finish();
    return Secrets(files).get(account);
  }
  fs::path fileOf(const std::string& account) {  // the one that keeping this account's secret makes
    // The folder must exist by now, or the iterator throws. An account that already has a file
    // adds no new one, and the result is then an empty path.
    const std::set<fs::path> before{fs::directory_iterator(place), fs::directory_iterator()};
    Secrets(files).set(account, "secret of " + account);
    files.finish();
    for (const auto& entry : fs::directory_iterator(place)) {
      if (!before.contains(entry.path())) return entry.path();
    }
    return {};
  }
};

TEST_F(SecretsTest, LastAndBelongToOneAccount) {
  Secrets secrets(files);
  EXPECT_FALSE(secrets.get("10001"));
  EXPECT_TRUE(secrets.set("10001", "pässword"));
  EXPECT_TRUE(secrets.set("10002", ""));
  EXPECT_EQ(secrets.get("10001"), "pässword");
  EXPECT_EQ(later("10001"), "pässword");
  EXPECT_EQ(later("10002"), "");
  secrets.remove("10001");
  EXPECT_FALSE(later("10001"));
  EXPECT_EQ(later("10002"), "");
}

TEST_F(SecretsTest, CannotBeReadFromTheFiles) {
  Secrets(files).set("player@home", "open sesame");
  files.finish();
  int count = 0;
  for (const auto& entry : fs::directory_iterator(place)) {
    ++count;
    EXPECT_EQ(entry.status().permissions() & (fs::perms::group_all | fs::perms::others_all), fs::perms::none);
    const std::string content =
        textOf(*files.read(Place::Player, "secrets/" + entry.path().filename().string()));
    for (const char* telling : {"player", "sesame"}) {
      EXPECT_EQ((entry.path().filename().string() + content).find(telling), std::string::npos);
    }
  }
  EXPECT_EQ(count, 2);  // the key and the item
}

TEST_F(SecretsTest, AFileIsWorthNothingUnderAnotherAccountsName) {
  // Makes the folder and the key first, so that fileOf() finds only the item as new.
  Secrets(files).set("first", "x");
  files.finish();
  const fs::path mine = fileOf("mine"), yours = fileOf("yours");
  fs::copy_file(yours, mine, fs::copy_options::overwrite_existing);
  EXPECT_FALSE(later("mine"));
  EXPECT_EQ(later("yours"), "secret of yours");
}

TEST_F(SecretsTest, ADamagedKeyLosesTheOldOnesOnly) {
  Secrets(files).set("a", "old");
  files.finish();
  // Five bytes are too few for a key of 32.
  fs::resize_file(place / "key", 5);
  EXPECT_FALSE(later("a"));
  Secrets(files).set("a", "new");
  EXPECT_EQ(later("a"), "new");
}

TEST_F(SecretsTest, AKeyThatOthersCouldReadIsClosedToThem) {
  Secrets(files).set("a", "x");
  fs::permissions(place / "key", fs::perms::others_read, fs::perm_options::add);
  EXPECT_EQ(later("a"), "x");
  EXPECT_EQ(fs::status(place / "key").permissions(), fs::perms::owner_read | fs::perms::owner_write);
}

}  // namespace
