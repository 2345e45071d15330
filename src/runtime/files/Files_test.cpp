/*
 * Tries Files out on real files in a fresh temporary folder for each test. A write is only handed
 * over by write(), yet reading through the same Files must give the new content at once. Tests
 * therefore call finish() before they look into the folder themselves, and then poll() before they
 * look at outcomes. The zlib test at the end stands alone and needs no folder.
 */
#include "runtime/files/Files.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/file.h>
#include <unistd.h>

#include <fstream>

#include "runtime/TestRuntime.h"
#include "runtime/files/Zlib.h"

using namespace velora;
using namespace velora::rt;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Members are destroyed in reverse order: files first, then scope, and folder last, so the folder
// is still there while Files ends.
struct FilesTest : testing::Test {
  TemporaryFolder folder;
  Scope scope;
  Files files{Folders::below(folder.path())};

  void put(Place place, std::string_view name, std::string_view text) {
    files.write(scope, place, name, bytesOf(text));
  }
  // A missing file reads as "none", which spares the tests an optional; no test may therefore
  // write that word as content.
  std::string get(Place place, std::string_view name) const {
    const auto bytes = files.read(place, name);
    return bytes ? textOf(*bytes) : "none";
  }
};

TEST_F(FilesTest, NamesStayBelowTheirPlace) {
  // Steps upwards are dropped, not followed: "a/../../../b" becomes "a/b" and not "b". A lone dot
  // goes too, while three dots are an ordinary name. The last case needs its length of 4, or the
  // string would end at the zero byte.
  const std::pair<std::string, std::string> cases[] = {
      {"a/b", "a/b"},
      {"../a", "a"},
      {"a/../../../b", "a/b"},
      {"/etc/passwd", "etc/passwd"},
      {"http_/host:80/./x?v", "http_/host:80/x?v"},
      {".../a", ".../a"},
      {std::string("a\0/b", 4), "a_/b"},
  };
  for (const auto& [name, expected] : cases) {
    EXPECT_EQ(files.path(Place::Documents, name), folder.path() / "documents" / expected) << name;
  }
}

TEST_F(FilesTest, WhatWasWrittenCountsAtOnceAndLasts) {
  std::vector<bool> outcomes;
  const auto done = [&](bool written) { outcomes.push_back(written); };
  files.write(scope, Place::Player, "deep/folder/file", bytesOf("old"), done);
  // The second write follows before the outcome of the first is known. It must win, so the size
  // below is the 4 of "new!" and not the 3 of "old".
  files.write(scope, Place::Player, "deep/folder/file", bytesOf("new!"), done);
  EXPECT_TRUE(files.exists(Place::Player, "deep/folder/file"));
  EXPECT_EQ(files.size(Place::Player, "deep/folder/file"), 4u);
  EXPECT_EQ(get(Place::Player, "deep/folder/file"), "new!");

  files.finish();
  EXPECT_THAT(outcomes, IsEmpty());  // outcomes come in poll() only
  files.poll();
  // A second round must not report anything again: two writes give two outcomes.
  files.poll();
  EXPECT_THAT(outcomes, ElementsAre(true, true));
  EXPECT_EQ(get(Place::Player, "deep/folder/file"), "new!");
  EXPECT_THAT(files.list(Place::Player, "deep/folder"), ElementsAre("file"));
}

TEST_F(FilesTest, AWriteThatFailsSaysSoAndLeavesNothingBehind) {
  put(Place::Storage, "folder/file", "content");
  std::vector<bool> outcomes;
  const auto done = [&](bool written) { outcomes.push_back(written); };
  files.write(scope, Place::Storage, "folder", bytesOf("x"), done);           // a folder stands there
  files.write(scope, Place::Storage, "folder/file/sub", bytesOf("x"), done);  // a file stands in the way
  files.write(scope, Place::Application, "file", bytesOf("x"), done);         // read only
  files.write(scope, Place::Storage, "..", bytesOf("x"), done);               // no name
  files.finish();
  files.poll();
  EXPECT_THAT(outcomes, ElementsAre(false, false, false, false));
  EXPECT_EQ(get(Place::Storage, "folder/file"), "content");
  // Comparing the whole tree also shows leftovers that list() might not give, such as a
  // half-written file or a folder made for a write that then failed.
  std::vector<std::string> left;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.path())) {
    left.push_back(std::filesystem::relative(entry.path(), folder.path()));
  }
  EXPECT_THAT(left, testing::UnorderedElementsAre("storage", "storage/folder", "storage/folder/file"));
}

TEST_F(FilesTest, WhatAKilledGameLeftUnfinishedGoesWithTheNextWrite) {
  // This first write makes the player folder, without which the two files below could not be
  // created.
  put(Place::Player, "a", "x");
  files.finish();
  const auto abandoned = folder.path() / "player/.unfinished-AAAAAA",
             beingWritten = folder.path() / "player/.unfinished-BBBBBB";
  for (const auto& file : {abandoned, beingWritten}) std::ofstream(file) << "half";
  // A flock lock belongs to the opened file and not to the process, so this descriptor stands for
  // another game although it is the same process. The lock is all that tells the two unfinished
  // files apart.
  const int other = open(beingWritten.c_str(), O_RDONLY | O_CLOEXEC);  // by another running game
  ASSERT_EQ(flock(other, LOCK_EX), 0);
  put(Place::Player, "a", "y");
  files.finish();
  EXPECT_FALSE(std::filesystem::exists(abandoned));
  EXPECT_TRUE(std::filesystem::exists(beingWritten));
  close(other);
}

TEST_F(FilesTest, AnEndedScopeHearsNothingButItsFileIsWritten) {
  bool called = false;
  {
    // The scope ends before finish() and poll(), so the outcome has nobody left to go to, while
    // the bytes must still reach the file.
    Scope shortLived;
    files.write(shortLived, Place::Player, "file", bytesOf("kept"), [&](bool) { called = true; });
  }
  files.finish();
  files.poll();
  EXPECT_FALSE(called);
  EXPECT_EQ(get(Place::Player, "file"), "kept");
}

TEST_F(FilesTest, RemovingAndClearingReachWhatIsStillBeingWritten) {
  // There is no finish() before the removals, so they may meet files that are not on the disk yet.
  for (const char* name : {"a", "b/c", "b/d"}) put(Place::Documents, name, "x");
  put(Place::Player, "settings", "mine");
  EXPECT_TRUE(files.remove(Place::Documents, "b"));
  EXPECT_THAT(files.list(Place::Documents), ElementsAre("a"));
  // Removing what isn't there succeeds, as the wanted state is already reached.
  EXPECT_TRUE(files.remove(Place::Documents, "missing"));
  EXPECT_FALSE(files.remove(Place::Documents, "../"));  // not the place itself
  EXPECT_TRUE(files.clear(Place::Documents));
  EXPECT_THAT(files.list(Place::Documents), IsEmpty());
  EXPECT_FALSE(files.exists(Place::Documents, "a"));
  EXPECT_EQ(get(Place::Player, "settings"), "mine");
}

TEST_F(FilesTest, FileAddressesLeadIntoTheGamesFoldersOnly) {
  put(Place::Documents, "music/a b.mp3", "song");
  std::ofstream(folder.path() / "outside") << "secret";
  const std::string address = files.address(Place::Documents, "music/a b.mp3");
  EXPECT_EQ(address, "file://" + (folder.path() / "documents/music/a b.mp3").string());
  EXPECT_EQ(files.readAddress(address), bytesOf("song"));
  // The address of the empty name is that of the place itself, from which the bad addresses below
  // are built.
  const std::string place = files.address(Place::Documents, "");
  for (const std::string& bad :
       {"file://" + (folder.path() / "outside").string(), place + "../outside", place + "music",
        std::string("file:///etc/passwd"), std::string("/etc/passwd")}) {
    EXPECT_FALSE(files.readAddress(bad)) << bad;
  }
}

TEST(ZlibTest, GivesBackWhatItTookWithinTheBound) {
  const Bytes zeros(1'000'000);
  const Bytes packed = deflated(zeros);
  EXPECT_LT(packed.size(), 5'000u);
  EXPECT_EQ(inflated(packed), zeros);
  // The bound is inclusive: exactly 1,000,000 bytes pass, and a bound of 999,999 gives none.
  EXPECT_EQ(inflated(packed, zeros.size()), zeros);
  EXPECT_FALSE(inflated(packed, zeros.size() - 1));
  // Packed emptiness gives empty bytes, which is not the same as none; an input without any bytes,
  // tried at the end, gives none.
  EXPECT_EQ(inflated(deflated({}), 0), Bytes());

  Bytes damaged = packed;
  // The packed data stays as it was, so only comparing the sum can notice this.
  damaged.back() ^= 1;  // in the check sum
  EXPECT_FALSE(inflated(damaged));
  EXPECT_FALSE(inflated(ByteView(packed).first(packed.size() / 2)));
  EXPECT_FALSE(inflated({}));
}

}  // namespace
