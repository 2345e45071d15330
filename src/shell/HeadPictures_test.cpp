// Head pictures come in groups, each with an end of its own.

#include "shell/HeadPictures.h"

#include "app/AppTest.h"
#include "app/GDef.h"
#include "core/MobileLoaderManager.h"
#include "features/friends/codes.schema.h"
#include "features/friends/friends.schema.h"
#include "runtime/display/Picture.h"
#include "runtime/display/Shape.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using testing::ElementsAre;

// Serves one small JPEG under two paths and puts `screen` on the stage, without which put would
// drop the pictures.
class HeadPicturesTest : public AppTest {
 protected:
  HeadPicturesTest() {
    // Relative addresses such as head.jpg are thereby looked up on the test's own web server.
    MobileLoaderManager::setUrl(server.url("/"));
    const auto jpeg = rt::PictureData::create(10, 10, 0xFF336699, 1)->encodeJpeg(80);
    for (const char* path : {"/head.jpg", "/res/actor/mirelle.png"}) {
      server.answers[path] = rt::WebServer::ok({jpeg.begin(), jpeg.end()});
    }
    runtime.stage().add(screen);
  }
  // A shape of 30 by 40 at height 5. A picture laid over it has to report the same rectangle.
  Ref<rt::DisplayObject> placeholder(double x) {
    auto shape = make<rt::Shape>();
    shape->rect({0, 0, 30, 40}, {});
    shape->setPosition(x, 5);
    screen->add(shape);
    return shape;
  }
  /// Where pictures lie, from the back to the front.
  std::vector<rt::Rect> pictures() const {
    std::vector<rt::Rect> places;
    for (const auto& child : screen->children()) {
      // The placeholders stay among the children as shapes, so the cast is what tells pictures
      // from them.
      if (child.as<rt::Picture>()) places.push_back(child->boundsIn(*screen));
    }
    return places;
  }
  Ref<rt::Container> screen = make<rt::Container>();
};

TEST_F(HeadPicturesTest, AFailedGroupLeavesTheOthers) {
  std::vector<std::size_t> groups;
  reply = [&](const cspkg::CSPkg& asked) {
    const auto& wanted = asked.body.friendList->content.getMoreDetailReq->friendUin;
    groups.push_back(wanted.size());
    // The first group gets an error and the second a proper answer, which shows that they don't
    // depend on one another.
    if (groups.size() == 1) {
      auto made = command(cspkg::CS_CMD_ERROR_RESULT);
      made.body.errorResult.emplace();
      return made;
    }
    auto made = command(cspkg::CS_CMD_FRIEND_LIST);
    auto& list = made.body.friendList.emplace();
    list.friendListCmdID = cspkg::CS_FRIEND_LIST_CMD_GET_MORE_DETAIL_RSP;
    auto& found = list.content.getMoreDetailRsp.emplace();
    for (const std::uint32_t uin : wanted) {
      // Player 1 gets an empty address, at which put returns at once. TECHER_MIREL gets head.jpg
      // like the rest, though getPortrait puts its own address in place of that.
      found.friendInfo.push_back({.friendUin = uin, .friendHeadImg = uin == 1 ? "" : "head.jpg"});
    }
    found.friendCount = static_cast<std::uint32_t>(wanted.size());
    return made;
  };
  // Fifty copies of one entry fill the first group exactly, so the four added below make up the
  // second.
  std::vector<HeadPictures::Wanted> wanted(50, {9, placeholder(0)});
  wanted.push_back({1, placeholder(100)});  // has no picture
  wanted.push_back({2, placeholder(200)});
  wanted.push_back({GDef::TECHER_MIREL, placeholder(300)});
  wanted.push_back({3, placeholder(400)});
  // Its picture still loads, but the placeholder has no parent by then.
  screen->removeChild(wanted.back().placeholder);  // no longer shown
  HeadPictures::getPortrait(wanted);
  ASSERT_TRUE(settle([&] { return pictures().size() == 2; }));
  // A third picture could still be on its way when two are there, so the remaining loads have to
  // end before the places are compared.
  settle([&] { return runtime.http().underWay() == 0; });
  EXPECT_THAT(groups, ElementsAre(50, 4));
  EXPECT_THAT(pictures(), testing::UnorderedElementsAre(rt::Rect{200, 5, 30, 40}, rt::Rect{300, 5, 30, 40}));
}

}  // namespace
}  // namespace velora
