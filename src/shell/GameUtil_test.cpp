// Message boxes and the small helpers for texts.

#include "shell/GameUtil.h"

#include "app/AppTest.h"
#include "app/GDef.h"
#include "shell/EasyMessageBoxController.h"
#include "shell/MsgBoxOptionUI.h"
#include "shell/MsgBoxUI.h"
#include "shell/MsgBoxWithMoneyUI.h"
#include "shell/MsgBoxYesNoUI.h"
#include "tables/social.schema.h"
#include "ui/trelis/App.h"
#include "ui/trelis/DialogLayer.h"

namespace velora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// Runs the boxes on a test runtime whose clock the tests move by hand. shown() and up() look at
// what the dialog layer really shows, press() taps a button, and note() makes callbacks that write
// to `heard`, so a test can compare both what is up and which answers were called, in order.
class BoxesTest : public testing::Test, protected rt::TestRuntime {
 protected:
  BoxesTest() { trelis::App::init(); }

  /// What the boxes that are up say.
  static std::vector<std::string> shown() {
    std::vector<std::string> texts;
    for (const auto& dialog : trelis::App::dialog().shown()) {
      if (const auto box = dialog.as<MsgBoxUI>()) texts.push_back(box->hostess->label_text->text());
      if (const auto box = dialog.as<MsgBoxYesNoUI>()) texts.push_back(box->hostess->label_text->text());
      // The first option stands for the box, since showUIOption() gives each one the same title.
      if (const auto box = dialog.as<MsgBoxOptionUI>()) texts.push_back(box->item_0->text());
    }
    return texts;
  }
  /// The box of a kind that is up.
  template <class Box>
  static Ref<Box> up() {
    for (const auto& dialog : trelis::App::dialog().shown()) {
      if (auto box = dialog.as<Box>()) return box;
    }
    ADD_FAILURE() << "no such box is up";
    // Gives the caller something to work on, so the test fails with the message above rather than
    // on an empty reference.
    return make<Box>();
  }
  void press(const Ref<trelis::Button>& button) {
    // Well over the 400 ms in which a second tap is ignored, so each press counts as an answer.
    clock.advance(1000);
    button->clickHandler().execute();
  }
  std::function<void()> note(const std::string& what) {
    return [this, what] { heard.push_back(what); };
  }
  std::vector<std::string> heard;
  Scope scope;
};

TEST_F(BoxesTest, TheOldestWaitingOneComesUpThatCan) {
  GameUtil::showUIOK(scope, "A", note("a"));
  GameUtil::showUIYesNo(scope, "Q", note("yes"), note("no"));
  GameUtil::showUIOK("B");
  GameUtil::showUIRecharge(scope, "R", note("recharge"));
  GameUtil::showUIOK("C");
  // A and Q are of different kinds and stand side by side; B, R and C wait.
  EXPECT_THAT(shown(), ElementsAre("A", "Q"));
  press(up<MsgBoxYesNoUI>()->button_close);
  // B is older than R, but its box still shows A, so R comes up first.
  EXPECT_THAT(shown(), ElementsAre("A", "R"));
  EXPECT_FALSE(up<MsgBoxYesNoUI>()->button_ok->visible());
  press(up<MsgBoxYesNoUI>()->button_ok1);
  EXPECT_THAT(shown(), ElementsAre("A"));
  for (const char* next : {"B", "C"}) {
    press(up<MsgBoxUI>()->button_ok);
    EXPECT_THAT(shown(), ElementsAre(next));
  }
  press(up<MsgBoxUI>()->button_ok);
  EXPECT_THAT(shown(), IsEmpty());
  // B and C were asked without a callback and leave nothing here.
  EXPECT_THAT(heard, ElementsAre("no", "recharge", "a"));
}

TEST_F(BoxesTest, AQuestionGoesWithWhoAsksIt) {
  Scope screen;
  GameUtil::showUIYesNo(screen, "Q", note("yes"));
  GameUtil::showUIYesNo(screen, "waiting", note("yes"));
  GameUtil::showUIYesNo(scope, "R", note("other"));
  // Ends the question that is up and the one behind it. R must come up, not "waiting", although
  // that is older.
  screen.end();
  EXPECT_THAT(shown(), ElementsAre("R"));
  press(up<MsgBoxYesNoUI>()->button_ok);
  EXPECT_THAT(shown(), IsEmpty());
  EXPECT_THAT(heard, ElementsAre("other"));
}

// The asker outlives the game. Its scope still holds both questions when the controller is gone,
// and ending them then must touch nothing of it.
TEST(Boxes, AreGoneBeforeTheLastWhoAsks) {
  Scope asker;
  {
    const rt::TestRuntime game;
    trelis::App::init();
    for (const char* question : {"closed by another", "up at the end"}) {
      // Closes the box without an answer, so the first question stays open in the asker's scope
      // although its box is down.
      for (const auto& box : trelis::App::dialog().shown()) box->close();
      GameUtil::showUIYesNo(asker, question, {});
    }
    EXPECT_EQ(trelis::App::dialog().shown().size(), 1u);
  }
  asker.end();
}

TEST_F(BoxesTest, ADoubleTapAnswersOneQuestion) {
  // The second box is asked for by the first one's answer, so it comes up right under the finger.
  GameUtil::showUIOK(scope, "first", [&] { GameUtil::showUIOK(scope, "second", note("second")); });
  press(up<MsgBoxUI>()->button_ok);
  // 150 ms after the answer is within the 400, so the tap on the second box must be ignored and
  // leave it up.
  clock.advance(150);
  up<MsgBoxUI>()->button_ok->clickHandler().execute();
  EXPECT_THAT(shown(), ElementsAre("second"));
  press(up<MsgBoxUI>()->button_ok);
  EXPECT_THAT(heard, ElementsAre("second"));
}

TEST_F(BoxesTest, AnAnswerMayAskTheNextQuestion) {
  GameUtil::showUIOK(scope, "first", [&] {
    // The box is closed before its answer is called.
    EXPECT_THAT(shown(), IsEmpty());
    GameUtil::showUIOK(scope, "second", note("second"));
  });
  GameUtil::showUIOK("waiting");
  press(up<MsgBoxUI>()->button_ok);
  // The question from the answer goes ahead of "waiting", as the next one is looked for only after
  // the answer has run.
  EXPECT_THAT(shown(), ElementsAre("second"));
  press(up<MsgBoxUI>()->button_ok);
  EXPECT_THAT(shown(), ElementsAre("waiting"));
  EXPECT_THAT(heard, ElementsAre("second"));
}

TEST_F(BoxesTest, AnAnswerThatFailsLeavesTheNextQuestion) {
  GameUtil::showUIOK(scope, "first", [] { throw std::runtime_error("x"); });
  GameUtil::showUIOK("waiting");
  press(up<MsgBoxUI>()->button_ok);
  // The exception stays within the handler, which still lets the next one up.
  EXPECT_THAT(shown(), ElementsAre("waiting"));
}

TEST_F(BoxesTest, ALongTextCanBeReadToItsEnd) {
  // From a single line to more than the bubble can hold; only the 40 lines are expected to need
  // scrolling.
  for (const int lines : {1, 7, 11, 40}) {
    SCOPED_TRACE(lines);
    std::string text;
    for (int line = 1; line <= lines; ++line) text += std::to_string(line) + "\n";
    // The last line break would add an empty line to the text.
    text.pop_back();
    GameUtil::showUIYesNo(scope, text, {});
    const auto box = up<MsgBoxYesNoUI>();
    box->validate();
    const HostessUI& hostess = *box->hostess;
    const rt::Rect words = hostess.panel->boundsIn(*box);
    // The visible part of the text ends above the button, and the button lies within the bubble.
    EXPECT_LT(words.bottom(), box->button_ok->y());
    EXPECT_LT(box->button_ok->y() + box->button_ok->height(), hostess.bubble->y() + hostess.bubble->height());
    const rt::Rect drawn = box->boundsIn(runtime.stage());
    EXPECT_GE(drawn.y, 0);
    EXPECT_LE(drawn.bottom(), rt::Stage::kHeight);
    // What does not fit into the panel; up to 1 is allowed for rounding.
    const double rest = hostess.label_text->height() - hostess.panel->height();
    EXPECT_EQ(rest > 1, lines == 40) << rest;
    runtime.input().wheel(hostess.panel->boundsIn(runtime.stage()).centre(), -30);
    frames(2);
    // The wheel must stop at the end of the text, and not move one that fits.
    EXPECT_NEAR(hostess.panel->scrolled().y, std::max(rest, 0.0), 1);
    // Otherwise the next question would wait behind this one, and up() would find the old text.
    press(box->button_close);
    frames(2);
  }
}

TEST_F(BoxesTest, OptionsAreChosenByTheirPlace) {
  std::vector<int> chosen;
  const auto ask = [&](const std::string& name) {
    GameUtil::showUIOption(
        scope, {name, "b", ""}, [&](int option) { chosen.push_back(option); }, note("cancelled"));
  };
  ask("1");
  ask("2");
  ask("3");
  // One box serves all three questions in turn, so this reference stays good to the end.
  const auto box = up<MsgBoxOptionUI>();
  box->item_tab->setSelectedIndex(2);
  press(box->button_ok);
  EXPECT_THAT(shown(), ElementsAre("2"));
  // Nothing is selected here by the test: the box must have gone back to option 0, not kept 2.
  press(box->button_ok);  // the choice before is forgotten
  EXPECT_THAT(shown(), ElementsAre("3"));
  press(box->button_cancle);
  EXPECT_THAT(chosen, ElementsAre(2, 0));
  EXPECT_THAT(heard, ElementsAre("cancelled"));
}

// Zero counts as no gain and is red. The largest amount does not fit a signed 32-bit number, where
// it would become -1 and turn red; it must stay whole and black.
TEST_F(BoxesTest, AmountsAreRedUnlessTheyAreGains) {
  const struct {
    std::int64_t amount;
    bool money;
    const char* text;
    std::uint32_t colour;
  } cases[] = {{50, true, "50", 0},
               {0, false, "0", 0xFF0000},
               {-120, true, "-120", 0xFF0000},
               {4'294'967'295, false, "4294967295", 0}};
  for (const auto& c : cases) {
    GameUtil::showMoneyUIOK("", c.amount, c.money);
    const auto box = up<MsgBoxWithMoneyUI>();
    EXPECT_EQ(box->text_money->text(), c.text);
    EXPECT_EQ(box->text_money->format().colour, c.colour) << c.text;
    EXPECT_EQ(box->pic_money->visible(), c.money) << c.text;
    EXPECT_EQ(box->pic_gold->visible(), !c.money) << c.text;
    // Frees the box, so that the next case is shown at once.
    press(box->button_ok);
  }
}

TEST_F(BoxesTest, APriceMayChangeWhileItIsAsked) {
  std::vector<int> paid;
  const auto pay = [&](int price) { paid.push_back(price); };
  // Both are up together, since each of these questions has a box of its own.
  const auto first = GameUtil::showDynamicGoldUI(scope, "first", pay),
             second = GameUtil::showDynamicGoldUI(scope, "second", pay);
  first->setMoneyGold(-50, false);
  second->setMoneyGold(-7, false);
  first->setMoneyGold(-30, false);
  EXPECT_EQ(first->text_money->text(), "-30");
  press(first->button_ok);
  press(second->button_close);
  // The first pays its last price, -30 turned round, and not the 50 before; changing the second
  // had no effect on it, and closing that one pays nothing.
  EXPECT_THAT(paid, ElementsAre(30));
  EXPECT_THAT(trelis::App::dialog().shown(), IsEmpty());
}

TEST_F(BoxesTest, NoticesDoNotDisturbWhoMovesFurniture) {
  struct Moving : IController {
    int state() const override { return MOVING; }
  } moving;
  // Points to a local object, so it is taken back before the test ends.
  InterfaceMgr::g_controller = &moving;
  GameUtil::showUIOK("notice");
  GameUtil::showMoneyUIOK("notice", 5);
  GameUtil::showUIYesNo(scope, "question", {});
  EXPECT_THAT(shown(), ElementsAre("question"));
  // shown() does not read money boxes, so the count proves that the second notice is not up
  // either.
  EXPECT_EQ(trelis::App::dialog().shown().size(), 1u);
  InterfaceMgr::g_controller = nullptr;
  press(up<MsgBoxYesNoUI>()->button_ok);
  EXPECT_THAT(shown(), IsEmpty());
}

TEST_F(BoxesTest, ThePotionIsOfferedOnceAtATime) {
  struct Bag : IBag {
    std::vector<std::uint32_t> used;
    void useItem(std::uint32_t item) override { used.push_back(item); }
  } bag;
  InterfaceMgr::g_bag = &bag;
  GameUtil::showAddSpUI("1");
  GameUtil::showAddSpUI("2");
  press(up<MsgBoxYesNoUI>()->button_close);
  EXPECT_THAT(shown(), IsEmpty());
  // Offer "2" was dropped, not queued, while "1" stood. Once "1" is declined, a new one may come.
  GameUtil::showAddSpUI("3");
  press(up<MsgBoxYesNoUI>()->button_ok);
  // Declining used nothing; only the yes to "3" did.
  EXPECT_THAT(bag.used, ElementsAre(10501u));
  struct Guide : ITaskManager {
    bool guiding() const override { return true; }
  } guide;
  InterfaceMgr::g_task = &guide;
  GameUtil::showAddSpUI("4");
  EXPECT_THAT(shown(), IsEmpty());
  InterfaceMgr::g_task = nullptr;
  InterfaceMgr::g_bag = nullptr;
}

TEST(GameUtilTest, KnowsStarSigns) {
  const struct {
    std::uint32_t month, day;
    const char* sign;
  } cases[] = {{1, 19, "魔羯"}, {1, 20, "水瓶"},  {2, 19, "双鱼"},  {5, 20, "金牛"}, {9, 22, "处女"},
               {9, 23, "天秤"}, {12, 21, "射手"}, {12, 22, "魔羯"}, {0, 5, "魔羯"},  {13, 1, ""}};
  for (const auto& c : cases)
    EXPECT_EQ(GameUtil::getZodiacByBirth(c.month, c.day), c.sign) << c.month << "." << c.day;
}

TEST(GameUtilTest, ReadsDice) {
  // Among them rows in mixed order, a row broken by a missing 5, four dice instead of five, and
  // numbers that are on no die.
  const std::pair<std::vector<std::uint32_t>, int> cases[] = {
      {{2, 3, 4, 5, 6}, GDef::DICE_RESULT_LONG},        {{5, 4, 1, 2, 3}, GDef::DICE_RESULT_LONG},
      {{1, 2, 3, 4, 6}, GDef::DICE_RESULT_NONE},        {{2, 2, 3, 4, 5}, GDef::DICE_RESULT_ONE_D},
      {{3, 3, 5, 5, 1}, GDef::DICE_RESULT_TWO_D},       {{1, 6, 1, 5, 1}, GDef::DICE_RESULT_THREE},
      {{6, 6, 6, 1, 1}, GDef::DICE_RESULT_THREE_AND_D}, {{1, 1, 1, 6, 6}, GDef::DICE_RESULT_THREE_AND_D},
      {{4, 4, 4, 4, 2}, GDef::DICE_RESULT_FOUR},        {{5, 5, 5, 5, 5}, GDef::DICE_RESULT_FIVE},
      {{5, 5, 5, 5}, GDef::DICE_RESULT_NONE},           {{0, 7, 99, 3, 3}, GDef::DICE_RESULT_ONE_D}};
  for (const auto& [faces, result] : cases) {
    EXPECT_EQ(GameUtil::getDiceResult(faces), result) << testing::PrintToString(faces);
  }
}

TEST(GameUtilTest, FindsCities) {
  auto tables = std::make_shared<cspkg::CSResourceRsp>();
  tables->partyCity.resize(1);
  // The province is found by this id and not by its place in the table, which is 0; the city by
  // its place in the list.
  tables->partyCity[0].provinceId = 4;
  tables->partyCity[0].citys.resize(2);
  tables->partyCity[0].citys[1].name = "苏州";
  tables->partyCityCount = 1;
  ResManager::onCSResource(tables);
  EXPECT_EQ(GameUtil::getCityName(4, 1), "苏州");
  // Just past the end of two cities; the line after asks for a province without a row.
  EXPECT_EQ(GameUtil::getCityName(4, 2), "");
  EXPECT_EQ(GameUtil::getCityName(5, 0), "");
  ResManager::onUserLocalSave();
}

}  // namespace
}  // namespace velora
