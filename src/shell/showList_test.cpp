// Boxes that announce something: one at a time, in order, and none is lost.

#include "shell/showList.h"

#include <gtest/gtest.h>

#include "app/InterfaceMgr.h"
#include "runtime/TestRuntime.h"
#include "runtime/input/Back.h"
#include "shell/legacy/UIManager.h"
#include "ui/trelis/App.h"
#include "ui/trelis/DialogLayer.h"
#include "ui/zk/TestPack.h"

namespace velora {
namespace {

class ShowListTest : public testing::Test, protected rt::TestRuntime {
 protected:
  struct Box : trelis::Dialog {
    std::string text;
  };
  // Its state can be changed in the middle of a test, to start and end the furnishing that holds
  // boxes back.
  struct Hand : IController {
    int state() const override { return current; }
    int current = NORMAL;
  };

  ShowListTest() {
    trelis::App::init();
    // Has to be set before the first offer, as the list asks the controller without testing for
    // null. The destructor clears it because hand goes with the fixture.
    InterfaceMgr::g_controller = &hand;
  }
  ~ShowListTest() override { InterfaceMgr::g_controller = nullptr; }

  void offer(const std::string& text, showList::Turn turn = showList::InTurn) {
    list.setUIInArray(
        [text] {
          // May run long after offer has returned, so the text is captured by value.
          const auto box = make<Box>();
          box->text = text;
          box->show();
          return box;
        },
        showList::UntilClosed, turn);
  }
  /// What is up now.
  static std::string up() {
    std::string texts;
    // Joins the texts of all open boxes: if one covered another, both would appear in the string
    // and the comparison would fail.
    for (const auto& box : trelis::App::dialog().shown()) texts += box.as<Box>()->text;
    return texts;
  }
  /// Closes what is up, and tells what comes then.
  std::string closed() {
    trelis::App::dialog().shown().front()->close();
    // The list looks every 100 ms, so 300 leaves it time to notice the closing.
    pass(300);
    return up();
  }

  Hand hand;
  showList& list = rt::the<showList>();
};

TEST_F(ShowListTest, EachBoxWaitsForTheOneBeforeAndTasksComeFirst) {
  EXPECT_TRUE(list.checkUI());
  offer("level ");
  EXPECT_EQ(up(), "level ");  // at once
  EXPECT_FALSE(list.checkUI());
  offer("drink");
  offer("task 1", showList::BeforeOthers);
  offer("guest");
  // Goes behind task 1 but before drink, the first entry that is InTurn. The queue is now task 1,
  // task 2, drink, guest.
  offer("task 2", showList::BeforeOthers);
  list.setUIInArray([]() -> Ref<rt::DisplayObject> { return {}; });  // what has nothing to say ends no queue
  // A box that fails is dropped like an empty one: showNext goes on to "last" in the same loop.
  list.setUIInArray([]() -> Ref<rt::DisplayObject> { throw std::runtime_error("broken"); });
  offer("last");
  pass(5000);
  EXPECT_EQ(up(), "level ");
  for (const char* next : {"task 1", "task 2", "drink", "guest", "last", ""}) EXPECT_EQ(closed(), next);
  EXPECT_TRUE(list.checkUI());
}

TEST_F(ShowListTest, WhatIsOnlyReadClosesItselfAfterThreeSeconds) {
  int closings = 0;
  Scope buttons;
  const auto brief = [&] {
    const auto box = make<Box>();
    box->text = "level";
    const auto button = make<trelis::Box>();
    // Counts closings through the Back handler; closed() calls close() directly and adds nothing.
    button->on(buttons, rt::Back, [&closings, box = box.get()] {
      ++closings;
      box->close();
    });
    box->add(button);
    box->show();
    return box;
  };
  list.setUIInArray(brief, showList::Briefly);
  list.setUIInArray(brief, showList::Briefly);
  pass(2500);
  EXPECT_EQ(closed(), "level") << "the player was faster";
  // With the time since it came up inside closed(), the second box has now been read for about
  // 2700 ms. Had it inherited the first one's 2500, it would be gone.
  pass(2500);
  EXPECT_EQ(up(), "level") << "the next one has its own time";
  const auto above = make<Box>();
  above->show();
  // While covered, the box gains no time. Once uncovered it needs about 300 ms more, so it is gone
  // within the 1000 below and drink follows.
  pass(5000);
  above->close();
  EXPECT_EQ(up(), "level") << "nobody could read it meanwhile";
  offer("drink");
  pass(1000);
  EXPECT_EQ(up(), "drink");
  pass(10'000);
  EXPECT_EQ(up(), "drink");
  EXPECT_EQ(closings, 1);
}

TEST_F(ShowListTest, WaitsWhileFurnitureIsMovedAndGoesOnByItself) {
  hand.current = IController::MOVING;
  offer("level");
  pass(3000);
  EXPECT_EQ(up(), "");
  hand.current = IController::SELECT;
  pass(300);
  EXPECT_EQ(up(), "") << "the club is still being furnished";
  // Nothing calls the list from here on; its own timer has to find the way free.
  hand.current = IController::NORMAL;
  pass(300);
  EXPECT_EQ(up(), "level");
}

TEST_F(ShowListTest, NeverCoversAQuestion) {
  const auto question = make<Box>();
  question->text = "buy?";
  // Opened without the list, which must notice it among the open dialogs.
  question->show();
  offer("level");
  pass(3000);
  EXPECT_EQ(up(), "buy?");
  EXPECT_EQ(closed(), "level");
}

TEST_F(ShowListTest, NeverCoversAnOlderScreenThatDimsTheStage) {
  rt::Symbols::shared().add(zk::packOf(zk::areaClip("black_50", 40, 40)));
  const auto layer = make<UIManager>();
  InterfaceMgr::g_ui = layer.get();
  runtime.stage().addAt(layer, 0);
  layer->showUI(UIDefines::UIID_MBTOP_BG);
  offer("level");
  pass(3000);
  EXPECT_EQ(up(), "");
  layer->hideUI(UIDefines::UIID_MBTOP_BG);
  pass(300);
  EXPECT_EQ(up(), "level");
  // A raw pointer, cleared so that it does not outlast the layer of this test.
  InterfaceMgr::g_ui = nullptr;
}

TEST_F(ShowListTest, ABoxThatOffersAnotherWhileItOpensIsNotCovered) {
  list.setUIInArray([this] {
    // Offered while the first box is still being made and no dialog is open yet. The showing_ flag
    // alone keeps "second" in the queue; without it, that box would come up first.
    offer("second");
    const auto box = make<Box>();
    box->text = "first";
    box->show();
    return box;
  });
  EXPECT_EQ(up(), "first");
  EXPECT_EQ(closed(), "second");
}

}  // namespace
}  // namespace velora
