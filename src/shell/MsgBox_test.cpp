// The toast: each message is seen, one after the other.

#include "shell/MsgBox.h"

#include <gmock/gmock.h>

#include "runtime/TestRuntime.h"
#include "runtime/display/Clip.h"
#include "runtime/display/Shape.h"
#include "runtime/text/TextField.h"
#include "ui/trelis/App.h"
#include "ui/trelis/AssetManager.h"
#include "ui/zk/TestPack.h"

namespace velora {
namespace {

class ToastTest : public testing::Test, protected rt::TestRuntime {
 protected:
  ToastTest() {
    // At this size the toast has a scale of 1.
    runtime.stage().fit(800, 480);
    trelis::App::init();
    rt::Symbols::shared().add(zk::packOf(zk::areaClip("png.common.bg", 60, 60)));
    trelis::App::asset().cacheBitmapData("png.common.bg", rt::PictureData::create(60, 60, 0xFF336699, 1));
  }
  /// The toast on top of the stage, if it is there.
  static MsgBox* toast() {
    // Looks at the topmost child only, so a test must put nothing above the toast.
    const auto& children = trelis::App::stage().children();
    return children.empty() ? nullptr : dynamic_cast<MsgBox*>(children.back().get());
  }
  static rt::TextField* text() {
    if (!toast()) return nullptr;
    for (const auto& child : toast()->children()) {
      if (auto* text = dynamic_cast<rt::TextField*>(child.get())) return text;
    }
    return nullptr;
  }
  static std::string says() { return text() ? text()->text() : ""; }
};

TEST_F(ToastTest, FadesInStaysAndDriftsAway) {
  // The angle brackets show that plain text is escaped and not read as markup.
  MsgBox::ShowMsgBox("<保存成功>");
  ASSERT_TRUE(toast());
  EXPECT_EQ(says(), "<保存成功>");
  EXPECT_DOUBLE_EQ(toast()->alpha(), 0.5);
  // The fade in takes 1000 ms and the hold 200, so at 1100 the toast stands still.
  pass(1100);
  EXPECT_DOUBLE_EQ(toast()->alpha(), 1);
  const rt::Rect place = toast()->boundsIn(runtime.stage());
  EXPECT_NEAR(place.centre().x, 400, 1);
  EXPECT_NEAR(place.centre().y, 240, 1);
  // At 1700 ms the fade out, begun at 1200, is halfway; by 2600 it is over.
  pass(600);
  ASSERT_TRUE(toast());
  EXPECT_LT(toast()->alpha(), 1);
  EXPECT_LT(toast()->boundsIn(runtime.stage()).y, place.y);
  pass(900);
  EXPECT_FALSE(toast());
}

TEST_F(ToastTest, NoMessageIsLost) {
  for (const char* text : {"1", "2", "3"}) MsgBox::ShowMsgBox(text);
  std::string seen;
  for (int i = 0; i < 60 && toast(); ++i) {
    // A message lasts for many frames but is noted once.
    if (!seen.ends_with(says())) seen += says();
    frames(1);
  }
  EXPECT_EQ(seen, "123");
  EXPECT_FALSE(toast());
  MsgBox::ShowMsgBox("4");
  // Leads into the hold, where a new message replaces the old one at once.
  pass(1100);
  MsgBox::ShowMsgBox("5");  // while the other one stands still
  EXPECT_EQ(says(), "5");
  pass(1100);
  // Starts the fade out, so "6" has to wait. That fade takes 1000 ms, and after 1100 "6" is there.
  MsgBox::Hide();
  MsgBox::ShowMsgBox("6");
  EXPECT_EQ(says(), "5");
  pass(1100);
  EXPECT_EQ(says(), "6");
}

TEST_F(ToastTest, WrapsLongTextsAndOpensLinksOnly) {
  const rt::Point middle{400, 240};
  auto behind = make<trelis::Box>();
  auto shape = make<rt::Shape>();
  shape->rect({0, 0, 800, 480}, {});
  behind->add(shape);
  // Lies below the toast and fills the stage, so it is hit wherever the toast lets touches
  // through.
  runtime.stage().addAt(behind, 0);
  ASSERT_EQ(runtime.stage().hit(middle), behind.get());
  MsgBox::ShowMsgBox("短");
  // The height of a single line, to measure the wrapped text by.
  const double line = text()->height();
  frames(1);
  EXPECT_EQ(runtime.stage().hit(middle), behind.get());
  // Longer than the 2200 ms that a toast lasts, so the next one starts afresh.
  pass(3000);
  MsgBox::ShowMsgBox("这是一条很长很长的消息，一行放不下，所以要换行，让玩家也能看完");
  EXPECT_GT(text()->height(), 1.5 * line);
  EXPECT_NEAR(text()->width(), 220, 1);
  pass(3000);
  MsgBox::ShowLinkMsgBox("新版本", "查看", "https://velora.example/news");
  // The link works while the toast is still fading in.
  pass(100);
  text()->send(rt::LinkEvent("open"));
  ASSERT_EQ(native.calls.size(), 1u);
  EXPECT_EQ(native.calls[0].text, "https://velora.example/news");
}

}  // namespace
}  // namespace velora
