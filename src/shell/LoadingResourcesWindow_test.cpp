// Fetching all of the art at once, from a server that does not always do its part.

#include "shell/LoadingResourcesWindow.h"

#include "app/AppTest.h"
#include "core/MobileLoaderManager.h"
#include "runtime/files/Zlib.h"
#include "ui/trelis/App.h"

namespace velora {
namespace {

TEST(ArtList, IsReadAsItIsWritten) {
  // The second path survives only a split at the last bar. Its size fits into 32 bits without a
  // sign, but not into a signed int, which ends at 2'147'483'647.
  const std::vector<ArtFile> files{{"res/a.pack", 12}, {"res/b|c.png", 4'000'000'000}};
  const rt::Bytes file = writeFileList(files);
  EXPECT_EQ(readFileList(file), files);
  EXPECT_EQ(readFileList({}), std::vector<ArtFile>());
  // An entry with a full address is dropped, but the list as such remains valid.
  EXPECT_EQ(readFileList(writeFileList({{"http://elsewhere/a.png", 5}})), std::vector<ArtFile>());
  // Three ways of being no list: bytes that were not compressed, a compressed list that lost its
  // last six bytes, and compressed bytes that hold something else.
  EXPECT_FALSE(readFileList(rt::bytesOf("no list")));
  EXPECT_FALSE(readFileList({file.begin(), file.end() - 6}));
  EXPECT_FALSE(readFileList(rt::deflated(rt::bytesOf("no list"))));
}

TEST(ArtList, SizesAreWrittenForPeople) {
  // The cases lie on both sides of the step from B to KB. The last one needs rounding:
  // 1'300'000'000 / 1'048'576 = 1239.776...
  const std::pair<std::uint64_t, const char*> cases[] = {{0, "0B"},
                                                         {1023, "1023B"},
                                                         {1024, "1KB"},
                                                         {1536, "1.5KB"},
                                                         {1'572'864, "1.5MB"},
                                                         {3'145'728, "3MB"},
                                                         {1'300'000'000, "1239.78MB"}};
  for (const auto& [bytes, text] : cases) EXPECT_EQ(sizeText(bytes), text);
}

class ArtDownload : public AppTest {
 protected:
  ArtDownload() {
    trelis::App::init();
    MobileLoaderManager::setUrl(server.url("/"));
    // Whatever a test has not published is refused, the list included.
    server.other = [](const std::string&) { return "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n"; };
  }
  /// The server lists so many files of 100 bytes, and has them.
  void publish(int count) {
    std::vector<ArtFile> files;
    // A second call overwrites the answers, by which a test mends files that it broke before.
    for (int i = 0; i < count; ++i) {
      files.push_back({"art/" + std::to_string(i), 100});
      server.answers["/art/" + std::to_string(i)] = rt::WebServer::ok(std::string(100, 'x'));
    }
    server.answers["/fileList"] = rt::WebServer::ok(rt::textOf(writeFileList(files)));
  }
  void open() {
    window->show();
    // group_load appears with showState, so the list has been read when this returns.
    ASSERT_TRUE(settle([&] { return window->group_load->visible(); }));
  }
  void press(const Ref<trelis::Button>& button) {
    // The handler is called directly, so this makes sure that a player could have pressed the
    // button too.
    ASSERT_TRUE(button->visible() && !button->disabled());
    button->clickHandler().execute();
  }
  auto requests() const {
    // Leaves out the request for the list.
    return std::count_if(server.requests.begin(), server.requests.end(),
                         [](const std::string& request) { return request.starts_with("GET /art/"); });
  }
  std::string says() const { return window->label_progress->text(); }
  bool stopped() {
    // The load button is hidden while a round runs and comes back at its end.
    return settle([&] { return window->button_load->visible(); });
  }

  Ref<LoadingResourcesWindow> window = make<LoadingResourcesWindow>();
};

TEST_F(ArtDownload, FetchesWhatIsMissing) {
  publish(12);
  // One of the twelve is in the cache already, which leaves 11 * 100 = 1100 bytes, or 1.07KB, and
  // eleven requests.
  MobileLoaderManager::writeBaFileAsUrl(scope, "art/3", rt::Bytes(100));
  open();
  EXPECT_EQ(says(), "总共大小：1.07KB");
  press(window->button_load);
  ASSERT_TRUE(stopped());
  EXPECT_EQ(says(), "下载详情：已完成");
  EXPECT_TRUE(window->button_load->disabled());
  EXPECT_EQ(window->progressbar_loading->value(), 1);
  EXPECT_EQ(requests(), 11);
  // Opened again, the window still knows its list and its progress.
  window->close();
  window->show();
  EXPECT_EQ(says(), "下载详情：已完成");
}

TEST_F(ArtDownload, OffersAgainWhatFailed) {
  publish(7);
  // One file is refused and one has 4 bytes in place of 100, so five of seven arrive: 500 of 700
  // bytes.
  server.answers.erase("/art/2");
  server.answers["/art/4"] = rt::WebServer::ok("half");
  open();
  press(window->button_load);
  ASSERT_TRUE(stopped());
  EXPECT_EQ(says(), "下载详情：500B/700B");
  // The list is not read again; pressing load fetches the two files that failed.
  publish(7);
  press(window->button_load);
  ASSERT_TRUE(stopped());
  EXPECT_EQ(says(), "下载详情：已完成");
}

TEST_F(ArtDownload, BeginsNothingNewOnceItIsCancelled) {
  publish(12);
  open();
  press(window->button_load);
  press(window->button_cancle);
  // The five downloads begun by the first press still finish, which makes 500 of 1200 bytes.
  EXPECT_TRUE(settle([&] { return says() == "下载详情：500B/1.17KB"; })) << says();
  // Some frames more, in which a sixth request would show if one had been begun.
  for (int i = 0; i < 3; ++i) frames(1);
  EXPECT_EQ(requests(), LoadingResourcesWindow::ROUNT);
  press(window->button_load);
  ASSERT_TRUE(stopped());
  EXPECT_EQ(says(), "下载详情：已完成");
}

TEST_F(ArtDownload, SaysWhenThereIsNoList) {
  window->show();
  EXPECT_EQ(window->label_tips->text(), "检查中.........");
  ASSERT_TRUE(settle([&] { return window->label_tips->text() == "检测失败，请重新检测..."; }));
  window->close();
  // An empty file is a valid list but isn't kept, so the window asks again when it is opened next.
  server.answers["/fileList"] = rt::WebServer::ok("");
  open();
  EXPECT_EQ(says(), "下载详情");
  EXPECT_TRUE(window->button_load->disabled());
  window->close();
  publish(1);
  // The one listed file is in the cache, so the window is complete without any download.
  MobileLoaderManager::writeBaFileAsUrl(scope, "art/0", rt::Bytes(100));
  window->show();
  ASSERT_TRUE(settle([&] { return says() == "下载详情：已完成"; })) << says();
  EXPECT_TRUE(window->button_load->disabled());
}

}  // namespace
}  // namespace velora
