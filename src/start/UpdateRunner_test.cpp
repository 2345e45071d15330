// The version check before signing in. Whatever becomes of it, the player can go on.

#include "start/UpdateRunner.h"

#include "app/AppTest.h"
#include "app/Servers.h"
#include "core/MobileLoaderManager.h"
#include "ui/trelis/App.h"
#include "ui/trelis/WindowStack.h"

namespace velora {
namespace {

using testing::HasSubstr;

TEST(Versions, AreComparedNumberByNumber) {
  // The rows with 9 and 10, and with 12 and 9, would come out the other way if the parts were
  // compared as text. "soon" is read as 0 and the empty text is filled up with zeros, so neither
  // is newer than 12.0.116.
  const struct {
    const char *current, *newest;
    Update update;
  } cases[] = {{"12.0.116", "12.0.116", Update::None},
               {"12.0.116", "12.0.117", Update::Possible},
               {"12.0.116", "12.5.100", Update::Possible},
               {"12.5.116", "12.0.117", Update::None},
               {"12.0.116", "13.0.100", Update::Must},
               {"12.0.116", "9.9.999", Update::None},
               {"12.0.9", "12.0.10", Update::Possible},
               {"12.0", "12.0.1", Update::Possible},
               {"12.0.116", "", Update::None},
               {"12.0.116", "soon", Update::None}};
  for (const auto& c : cases) EXPECT_EQ(compareVersions(c.current, c.newest), c.update) << c.newest;
}

TEST(VersionDataTest, CountsOnlyAsItWasSigned) {
  const rt::Bytes package = rt::bytesOf("hello");
  // The line break at the end stands for a key kept in a text file; reading has to ignore it.
  const UpdateKey key = *UpdateKey::read(UpdateKey().write() + "\n");
  const VersionData data = VersionData::of("12.0.117", package, key);
  EXPECT_EQ(data.md5, "5d41402abc4b2a76b9719d911017c592");
  const auto read = VersionData::read(data.write());
  ASSERT_TRUE(read);
  EXPECT_EQ(read->newestProgramVersion, "12.0.117");
  EXPECT_TRUE(read->signedBy(key.publicHalf()));
  EXPECT_TRUE(read->fits(package));
  // The same five bytes in length, so the digest alone must tell the two apart.
  EXPECT_FALSE(read->fits(rt::bytesOf("hullo")));
  EXPECT_FALSE(read->fits({}));

  // Each copy differs from the signed data in one field. The size goes from 5 to 6, and the digest
  // comes from another package of equal length.
  VersionData newer = data, larger = data, other = data, unsignedData = data;
  newer.newestProgramVersion = "13.0.117";
  larger.size = 6;
  other.digest = VersionData::of("12.0.117", rt::bytesOf("hullo"), UpdateKey()).digest;
  unsignedData.signature.clear();
  for (const VersionData& forged : {newer, larger, other, unsignedData})
    EXPECT_FALSE(forged.signedBy(key.publicHalf()));
  for (const std::string& wrong : {UpdateKey().publicHalf(), std::string(), std::string(64, '0')})
    EXPECT_FALSE(data.signedBy(wrong)) << wrong;

  EXPECT_FALSE(VersionData::read({}));
  EXPECT_FALSE(VersionData::read(rt::bytesOf("no version")));
  EXPECT_FALSE(UpdateKey::read("no key"));
}

class UpdateTest : public AppTest {
 protected:
  UpdateTest() {
    trelis::App::init();
    Servers::current().files = server.url("/");
    Servers::current().updateKey = key.publicHalf();
    MobileLoaderManager::setUrl(server.url("/"));
    // Whatever a test has not published is answered with 404. A test without publish() therefore
    // sees a failed version check, and one without offer() a failed download.
    server.other = [](const std::string&) { return "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n"; };
  }
  // The parameter hides the fixture's own key, so a test can publish data signed by somebody else.
  // The package is measured here: change it before this call, not after.
  void publish(const std::string& version, const UpdateKey& key) {
    const VersionData data = VersionData::of(version, package, key);
    server.answers["/versionData.dat"] = rt::WebServer::ok(rt::textOf(data.write()));
  }
  void offer(const rt::Bytes& bytes) {
    server.answers[std::string("/") + UpdateRunner::kPackage] = rt::WebServer::ok(rt::textOf(bytes));
  }
  // Null when nothing is on top of the stack or something other than the update dialog is.
  static UpdateCheckDialog* dialog() {
    return dynamic_cast<UpdateCheckDialog*>(trelis::App::windowStack().top());
  }
  static bool can(const Ref<trelis::Button>& button) { return button->visible() && !button->disabled(); }
  std::string says() const { return dialog() ? dialog()->text_update_output->text() : ""; }
  // Runs one whole try. The button has to be locked as soon as it is pressed, and the try is over
  // when it can be pressed again, whether the package was installed or not.
  void update() {
    ASSERT_TRUE(can(dialog()->btn_doUpdate));
    dialog()->btn_doUpdate->clickHandler().execute();
    EXPECT_FALSE(can(dialog()->btn_doUpdate));
    ASSERT_TRUE(settle([&] { return can(dialog()->btn_doUpdate); }));
  }

  const UpdateKey key;
  // 3.5 * 1,048,576 bytes, which the dialog has to show as 3.5MB.
  rt::Bytes package = rt::Bytes(3'670'016, 7);
  int wentOn = 0;
  UpdateRunner runner{[this] { ++wentOn; }};
};

TEST_F(UpdateTest, GoesOnWhenThereIsNothingNewer) {
  publish("12.0.116", key);
  runner.start();
  ASSERT_TRUE(settle([&] { return says().find("没有发现新版本") != std::string::npos; }));
  EXPECT_EQ(wentOn, 0);
  // Just over the 3000 ms for which the message stays before the game goes on.
  pass(3100);
  EXPECT_EQ(wentOn, 1);
  EXPECT_FALSE(dialog());
}

TEST_F(UpdateTest, CanBeSkippedWithoutAnAnswer) {
  runner.start();
  ASSERT_TRUE(settle([&] { return can(dialog()->btn_skipupdate); }));
  EXPECT_FALSE(can(dialog()->btn_doUpdate));
  dialog()->btn_skipupdate->clickHandler().execute();
  EXPECT_EQ(wentOn, 1);
}

TEST_F(UpdateTest, IsOfferedByThePublisherOnly) {
  // A fresh key signs here, while the fixture has set the public half of its own. The data is well
  // formed and newer, yet counts as no answer.
  publish("13.0.1", UpdateKey());
  runner.start();
  ASSERT_TRUE(settle([&] { return can(dialog()->btn_skipupdate); }));
  EXPECT_FALSE(can(dialog()->btn_doUpdate));
  EXPECT_THAT(says(), HasSubstr("拿不到新版本信息"));
}

TEST_F(UpdateTest, IsAskedForAtProtectedAddressesOnly) {
  // The data is signed with the right key and newer, so the address is the one reason left for not
  // offering it.
  publish("13.0.1", key);
  std::string& files = Servers::current().files;
  files.replace(files.find("127.0.0.1"), 9, "0.0.0.0");  // the same server, as if it were another machine's
  runner.start();
  ASSERT_TRUE(settle([&] { return can(dialog()->btn_skipupdate); }));
  EXPECT_FALSE(can(dialog()->btn_doUpdate));
}

TEST_F(UpdateTest, MayBeLargerThanAnyOtherFile) {
  package.resize((64 << 20) + 1);
  // The package now has 67,108,865 bytes, one more than 64 MiB. It is published after it has
  // grown, so the signed size and digest match it.
  publish("13.0.1", key);
  offer(package);
  runner.start();
  ASSERT_TRUE(settle([&] { return can(dialog()->btn_doUpdate); }));
  update();
  EXPECT_EQ(native.calls.size(), 1u) << says();
}

TEST_F(UpdateTest, InstallsOnlyTheWholePackage) {
  publish("13.0.1", key);
  runner.start();
  ASSERT_TRUE(settle([&] { return can(dialog()->btn_doUpdate); }));
  EXPECT_THAT(says(), HasSubstr("新版本大小:3.5MB"));
  EXPECT_FALSE(can(dialog()->btn_skipupdate)) << "the first number is newer";
  // No package is on the server yet, so this first try ends in the failure handler.
  update();
  EXPECT_THAT(says(), HasSubstr("下载失败"));
  rt::Bytes damaged = package;
  // One byte goes from 7 to 8 and the length stays, so the download succeeds and install() has to
  // find the damage by the digest.
  damaged[5] = 8;
  offer(damaged);
  update();
  EXPECT_THAT(says(), HasSubstr("不完整"));
  EXPECT_TRUE(native.calls.empty());
  // The damaged copy must have left the cache, so that the next try can fetch the good package.
  EXPECT_FALSE(MobileLoaderManager::fileCheck(UpdateRunner::kPackage));
  offer(package);
  update();
  ASSERT_EQ(native.calls.size(), 1u);
  EXPECT_EQ(native.calls[0].name, "installPackage");
  EXPECT_EQ(std::filesystem::file_size(native.calls[0].text), package.size());
}

}  // namespace
}  // namespace velora
