// The queue of files: order, failures, and what becomes of what was loaded.

#include <gtest/gtest.h>

#include "core/MobileLoaderManager.h"
#include "runtime/TestRuntime.h"
#include "ui/zk/CachedFiles.h"
#include "ui/zk/Global.h"
#include "ui/zk/QLoader.h"
#include "ui/zk/TestPack.h"

namespace velora::zk {
namespace {

/// Answers when the test says so.
struct Desk : FileSource {
  std::vector<std::string> asked;
  Answer answer;
  void fetch(Scope& scope, const std::string& address, Answer to) override {
    asked.push_back(address);
    // Guarded callbacks fall silent once the scope has ended, as a source has to.
    answer = {scope.guard(to.progress), scope.guard(to.complete), scope.guard(to.failed)};
  }
  void complete(const rt::Bytes& file) {
    // A copy, because completing a file makes the queue fetch the next one, which overwrites
    // answer during the call. The second call below therefore goes to the finished file and must
    // not be heard.
    const auto now = answer;
    now.complete(file);
    now.complete(file);  // once is enough
  }
  void fail() {
    const auto now = answer;
    now.failed("gone");
  }
};

class ZkQLoaderTest : public testing::Test, protected rt::TestRuntime {
 protected:
  ZkQLoaderTest() {
    // Set before any file is added, since a source counts from the next fetch on.
    QLoader::setSource(desk);
    const auto queue = QLoader::getInstance();
    queue->start.listen(scope, [this] { heard += "start "; });
    queue->progress.listen(scope, [this](const LoadProgress& p) {
      heard += std::to_string(p.loaded) + "/" + std::to_string(p.total) + " ";
    });
    queue->complete.listen(scope, [this](const ObjectEvent& event) { heard += event.data.text() + " "; });
    queue->ioError.listen(scope, [this](const std::string& reason) { heard += reason + " "; });
    queue->end.listen(scope, [this] { heard += "end "; });
  }
  std::string heard;
  Scope scope;
  std::shared_ptr<Desk> desk = std::make_shared<Desk>();
};

TEST_F(ZkQLoaderTest, FilesComeOneAfterTheOtherAndAFailureStopsNothing) {
  const auto a = QLoader::add("a", QLoader::TYPE_XML);
  const auto b = QLoader::add("b", QLoader::TYPE_XML), c = QLoader::add("c", QLoader::TYPE_XML);
  // The file being loaded is not counted: a is under way, b and c wait.
  EXPECT_EQ(QLoader::getRestCount(), 2);
  // The queue hears of a file that began at once before its caller does, of the others after it.
  a->complete.listen(scope, [&](const ObjectEvent&) { heard += "(a) "; });
  b->ioError.listen(scope, [&](const std::string&) { heard += "(b) "; });
  c->complete.listen(scope, [&](const ObjectEvent&) { heard += "(c) "; });
  EXPECT_EQ(desk->asked, std::vector<std::string>{"a"});
  desk->answer.progress({1, 2});
  desk->complete(rt::bytesOf("<a/>"));
  // The failure of b still lets c begin, which leaves nothing waiting.
  desk->fail();
  EXPECT_EQ(QLoader::getRestCount(), 0);
  desk->complete(rt::bytesOf("<c/>"));
  // For a the queue's text comes before (a), while for b and c the caller's mark comes first.
  // Start and end are each heard once for the whole run, not once for each file.
  EXPECT_EQ(heard, "start 1/2 <a/> (a) (b) gone (c) <c/> end ");
  EXPECT_EQ(desk->asked, (std::vector<std::string>{"a", "b", "c"}));
}

TEST_F(ZkQLoaderTest, ACancelledFileMakesRoomForTheNext) {
  EXPECT_EQ(QLoader::cancelCurrentFile(), std::nullopt);
  QLoader::add("a");
  QLoader::add("b", QLoader::TYPE_XML);
  // Keeps the callbacks of a, as the desk's answer is replaced when b is fetched.
  const auto late = desk->answer;
  EXPECT_EQ(QLoader::cancelCurrentFile(), "a");
  // Too late: the scope of a ended with the cancelling, so nothing is added to what was heard.
  late.complete({});
  desk->complete(rt::bytesOf("b"));
  EXPECT_EQ(heard, "start b end ");
}

TEST_F(ZkQLoaderTest, APackIsSharedOnlyWhenAskedFor) {
  for (const bool shared : {false, true}) {
    const std::string name = shared ? "common" : "own";
    const auto loader = QLoader::add(name, QLoader::TYPE_FILE, shared);
    Ref<rt::Pack> pack;
    loader->complete.listen(scope, [&](const ObjectEvent& event) { pack = *event.data.as<Ref<rt::Pack>>(); });
    desk->complete(packFile(areaClip(name, 10, 10)));
    // With the pack given as the domain its symbol is found either way; by name alone it is found
    // when the pack was shared.
    EXPECT_TRUE(Global::instance().getClass(name, pack));
    EXPECT_EQ(static_cast<bool>(Global::instance().getClass(name)), shared);
  }
  heard.clear();
  QLoader::add("broken", QLoader::TYPE_FILE);
  desk->complete(rt::bytesOf("VPAK?"));
  // The source delivered the bytes, but they do not open as a pack, so the loader reports an error
  // in place of complete and the queue still comes to its end.
  EXPECT_EQ(heard, "start no pack: broken end ");
}

TEST_F(ZkQLoaderTest, FilesComeFromTheGamesCache) {
  QLoader::setSource(std::make_shared<CachedFiles>());
  const rt::Bytes file{1, 2, 3};
  MobileLoaderManager::writeBaFileAsUrl(scope, "res/table.dat", file);
  // Writing takes its time, and the file has to be in the cache before it is asked for.
  ASSERT_TRUE(until([] { return MobileLoaderManager::fileCheck("res/table.dat"); }));
  rt::Bytes loaded;
  const auto loader = QLoader::add("res/table.dat");
  // Listening after add() misses nothing, because a source never answers before fetch() has
  // returned.
  loader->complete.listen(scope, [&](const ObjectEvent& event) { loaded = *event.data.as<rt::Bytes>(); });
  EXPECT_TRUE(until([&] { return !loaded.empty(); }));
  EXPECT_EQ(loaded, file);
  frames(1);
  // Plain bytes have no text, so complete adds just its blank between start and end.
  EXPECT_EQ(heard, "start  end ");
}

}  // namespace
}  // namespace velora::zk
