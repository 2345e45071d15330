// The HUDs, played in the real game.

#include <gtest/gtest.h>

#include "app/GameConfig.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/MusicLogic.h"
#include "club/GameMap.h"
#include "features/hud/FriendHomeHud.h"
#include "features/hud/IHuds.h"
#include "features/hud/MobileMainHud.h"
#include "features/staff/IStaff.h"
#include "features/tasks/ITaskList.h"
#include "features/wine/IClubWine.h"
#include "shell/HeadPictures.h"
#include "shell/HudButton.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIManager.h"
#include "tests/Playing.h"
#include "ui/trelis/App.h"
#include "ui/trelis/Folder.h"
#include "ui/trelis/HudManager.h"

namespace velora {
namespace {

struct Size {
  int width, height;
};
// The shapes run from 5:3 to 13:6, so a flight's goal that does not follow its counter on a wider
// screen is noticed.
constexpr Size kSizes[] = {{800, 480}, {1280, 720}, {2340, 1080}};

/// Features that are not there yet, as the HUD asks them.
struct Bar : IClubWine {
  Cellar cellar() const override {
    return {.onSale = false, .allOnSale = false, .served = 0.5, .hourlyIncome = 1200};
  }
};
struct Staff : IStaff, IHireManager {
  // Every post is vacant: this is the value that MainBottomControl::updateMark compares with to
  // show the exclamation mark.
  int vacantPosts() const override { return kPosts; }
  // In hundredths of a percent: the tip has to show 1255 as 12.55%.
  int hireComfort() const override { return 1255; }
};
struct Book : ITaskList {
  // Hands out a copy, so a test that changes tasks must fire UI_TASK_UPDATE before the strip can
  // know of it.
  std::vector<Running> runningTasks() const override { return tasks; }
  void openTask(std::uint32_t id) override { opened = id; }
  std::vector<Running> tasks;
  std::uint32_t opened = 0;
};

class HudTest : public testing::Test, protected Playing {
 protected:
  // Leaves a club in which nobody pays, so that the amounts a test compares change only by what
  // the test itself does.
  HudTest() {
    // Not ASSERT_TRUE, because a fatal assertion returns from its function with a value, which a
    // constructor cannot do.
    EXPECT_TRUE(enterClub("88888"));
    fire(EventDef::GENERATOR_GUEST_STOP);  // who would pay
    InterfaceMgr::g_map->removeAllActor();
    settle();
  }
  // The slots are global, but what the tests put into them are locals of the test bodies. They are
  // emptied here, before Playing is torn down and before the next test begins, so that no later
  // call goes to an object that is gone.
  ~HudTest() override {
    g_clubWine = nullptr;
    g_staff = nullptr;
    InterfaceMgr::g_hire = nullptr;
    g_taskList = nullptr;
  }

  // A missing control and one that is no label both give the substitute text, so a comparison
  // fails with a readable message instead of a crash.
  std::string read(const std::string& label) const {
    const auto* found = dynamic_cast<trelis::Label*>(control(label));
    return found ? found->text() : "(not there)";
  }
  // False means closed or not there at all; a test that needs the folder to exist has to check
  // that separately.
  bool open(const std::string& folder) const {
    const auto* found = dynamic_cast<trelis::Folder*>(control(folder));
    return found && found->state_open();
  }
  // The control must exist, since the pointer is used unchecked. The result is in stage units, the
  // same that tapAt and drag take.
  rt::Rect place(const std::string& name) const { return control(name)->boundsIn(runtime->stage()); }
  std::vector<rt::Pixel> pixelsOf(const std::string& name) const {
    const auto picture = rt::PictureData::create(place(name).width, place(name).height);
    picture->draw(*control(name));
    return picture->pixels();
  }
  /// Lets a finger go from one place to another, and tells how far the club has moved.
  double drag(rt::Point from, rt::Point to) {
    // Only the horizontal way is measured, and a result of 0 means that something above the club
    // kept the gesture.
    const double before = InterfaceMgr::g_map->x();
    runtime->input().press(from);
    pass(100);
    // Ten equal moves, 100 ms apart, make a slow finger rather than a jump: from x 200 to 230 it
    // advances 3 units at a time.
    for (int step = 1; step <= 10; ++step) {
      runtime->input().move(from + (to - from) * (step / 10.0));
      pass(100);
    }
    runtime->input().release(to);
    // The position is read only after things have come to rest, so that movement after the release
    // counts too.
    settle();
    return InterfaceMgr::g_map->x() - before;
  }
  /// Whether a tap there reaches the club.
  bool free(rt::Point at) const { return !trelis::App::hud().holds(runtime->stage().hit(at)); }
};

TEST_F(HudTest, FollowsTheAccount) {
  InterfaceMgr::g_config->config.debugMode = true;
  fire(EventDef::UI_UPDATE_GM_SHOW);  // the testers' panel, which a key brings up
  // Money stays whole at 999999, while 1234567 becomes 123 units of ten thousand with the rest
  // dropped. Gold is shortened earlier: 25000 already reads as 2, rounded down from 2.5.
  const struct {
    const char *command, *label, *shown;
  } cases[] = {{"money 999999", "label_money", "999999"},
               {"money 1234567", "label_money", "123万"},
               {"gold 25000", "label_gold", "2万"},
               {"sp 123", "label_tili", "123"},
               {"score 12", "label_pingjia", "12/20"}};
  for (const auto& [command, label, shown] : cases) {
    type("input_gm", command);
    ASSERT_TRUE(tap("button_gmsend"));
    settle();
    EXPECT_EQ(read(label), shown) << command;
  }
  // MainTop1Control answers this word with a window of its own and still sends it to the server,
  // so both sides are checked.
  type("input_gm", "online");
  ASSERT_TRUE(tap("button_gmsend"));
  settle();
  EXPECT_TRUE(sees("您的在线时长为<1秒"));
  EXPECT_FALSE(sees("gm指令没有执行")) << "the server knows that word, too";
  ASSERT_TRUE(tap("button_ok"));
  settle();
  // Two seconds are enough, because the label counts down in seconds.
  const std::string left = read("top2/label_time");
  pass(2000);
  EXPECT_NE(read("top2/label_time"), left) << "until the next point of stamina";
}

TEST_F(HudTest, TheButtonAtTheStaminaLeadsToAPotion) {
  // The first window asks whether to use a potion; its button leads on to the offer to buy one.
  ASSERT_TRUE(tap("button_tili"));
  settle();
  ASSERT_TRUE(sees("是否使用体力药水？"));
  ASSERT_TRUE(tap("button_ok"));
  settle();
  EXPECT_TRUE(sees("现在购买？")) << "there is none in the bag";
}

TEST_F(HudTest, OfMenuAndMusicPanelTheOneTappedLastStaysOpen) {
  ASSERT_TRUE(until([&] { return control("button_music") != nullptr; })) << "it comes with the first track";
  // Both places are noted while menu and panel are closed, because the taps below go to these
  // points whatever has opened there meanwhile.
  const rt::Point music = place("button_music").centre(), menu = place("bottom/button_open").centre();
  // Two points where the club can be touched while both are closed. The first lies under the open
  // music panel.
  const rt::Point overMusic{400, 440}, overMenu{400, 410};
  EXPECT_TRUE(free(overMusic) && free(overMenu));
  // There is no settling between the two taps, so the second has to win over the first.
  tapAt(menu);
  tapAt(music);
  settle();
  EXPECT_TRUE(open("part_music/folder"));
  EXPECT_FALSE(open("bottom/folder"));
  EXPECT_FALSE(free(overMusic));
  // Pausing comes first because the music is playing, and the panel shows only the button that
  // fits the state: pause while it sounds, play otherwise.
  for (const auto& [button, playing] : {std::pair("button_pause", false), {"button_play", true}}) {
    ASSERT_TRUE(tap(button));
    EXPECT_EQ(InterfaceMgr::g_music_mobile->sounding(), playing);
    EXPECT_TRUE(sees(playing ? "正在播放:" : "暂停中:"));
  }
  tapAt(music);
  tapAt(menu);
  settle();
  EXPECT_FALSE(open("part_music/folder"));
  EXPECT_TRUE(open("bottom/folder"));
  // A name without a feature behind it must bring up a notice instead of doing nothing.
  HudButton::press("a button that no feature has claimed");
  EXPECT_TRUE(sees("敬请期待"));
  settle();
  ASSERT_TRUE(tap("button_ok"));
  ASSERT_TRUE(tap("bottom/button_close"));
  settle();
  EXPECT_TRUE(free(overMusic) && free(overMenu));
}

TEST_F(HudTest, ASwipeClosesTheMusicPanelAndLeavesTheClubFree) {
  ASSERT_TRUE(until([&] { return control("button_music") != nullptr; }) && tap("button_music"));
  settle();
  // 190 units to the left leave the panel open, 490 close it. In both cases the club must not move
  // along underneath, hence the 0.
  EXPECT_EQ(drag({690, 440}, {500, 440}), 0);
  EXPECT_TRUE(open("part_music/folder")) << "that was short";
  EXPECT_EQ(drag({690, 440}, {200, 440}), 0);  // it begins on a button, which is not meant
  EXPECT_FALSE(open("part_music/folder"));
  // With the panel gone, the same height belongs to the club again, which follows the finger unit
  // for unit.
  EXPECT_EQ(drag({200, 440}, {230, 440}), 30);
}

TEST_F(HudTest, TheIncomeArrowShowsWhatThePanelDoes) {
  // Each place is measured while its button is there: the upward arrow exists only after the first
  // tap.
  const rt::Point down = place("button_down").centre();
  ASSERT_TRUE(tap("button_down"));
  const rt::Point up = place("button_up").centre();
  // The panel is open when this begins, so the taps close, open, close and open it without a pause
  // between. Arrow and panel must both end at open.
  for (const rt::Point& at : {up, down, up, down}) tapAt(at);
  settle();
  EXPECT_TRUE(control("button_up"));
  EXPECT_FALSE(control("button_down"));
  EXPECT_TRUE(open("group_shouru"));
}

TEST_F(HudTest, TheMusicOpensAlsoWhileTheMenuComesIn) {
  ASSERT_TRUE(tap("bottom/button_open"));
  // Long enough for the menu to have started and short enough for it to be still on its way when
  // the music is tapped.
  pass(120);
  ASSERT_TRUE(tap("button_music"));
  settle();
  EXPECT_TRUE(control("button_prev"));
  EXPECT_FALSE(control("button_jiushui"));
}

TEST_F(HudTest, MoneyFliesToItsCounterAndCountsOnce) {
  GameUser& user = *InterfaceMgr::g_user;
  UIManager& flights = *InterfaceMgr::g_ui;
  // The goals are asked for anew at each size, after the layout has had 100 ms to follow, and must
  // lie within the group that shows the amount.
  for (const auto& [width, height] : kSizes) {
    runtime->stage().fit(width, height);
    pass(100);
    EXPECT_TRUE(place("group_money").contains(flights.getFlyDestPos(UIManager::FLYTYPE_MONEY))) << width;
    EXPECT_TRUE(place("group_pingjia").contains(flights.getFlyDestPos(UIManager::FLYTYPE_EVALUATE))) << width;
  }
  const auto before = user.clubMoney;
  // The amount is held back before its flight starts. The counter must be unchanged after 300 ms
  // and exactly 500 higher at the end; counting at the start and on landing would give 1000.
  user.holdMoney(500);
  flights.flyMoney(500, {400, 300});
  pass(300);
  EXPECT_EQ(user.clubMoney, before);
  pass(5000);
  EXPECT_EQ(user.clubMoney, before + 500);
}

TEST_F(HudTest, HasAControlForEachButtonThatAFeatureClaims) {
  // A std::function, because a lambda cannot call itself by its own name. It compares the object
  // first and then goes down through the children; an object that is no container ends the search.
  const std::function<bool(const rt::DisplayObject&, const std::string&)> holds =
      [&](const rt::DisplayObject& object, const std::string& name) {
        const auto* container = dynamic_cast<const rt::Container*>(&object);
        return object.name() == name ||
               (container && std::ranges::any_of(container->children(),
                                                 [&](const auto& child) { return holds(*child, name); }));
      };
  // The friend's display is shown first so that getHud can find it, and the party's resources are
  // loaded so that createClipRes can build the bars.
  g_huds->showFriend();
  InterfaceMgr::g_mdLoader->load(InterfaceMgr::g_ui->scope, "res/ui/ui_party", [](const auto&) {});
  settle();
  const rt::DisplayObject* other = trelis::App::hud().getHud<FriendHomeHud>();
  for (const std::string& name : HudButton::allClaimed()) {
    // A name with a slash means a clip and a control inside it: for a/b, clip a is created and b
    // is searched in it. A plain name may be in either display.
    const std::size_t slash = name.find('/');
    if (slash == name.npos) {
      EXPECT_TRUE(holds(*trelis::App::hud().getHud<MobileMainHud>(), name) || holds(*other, name)) << name;
      continue;
    }
    const auto bar = UIManager::createClipRes(name.substr(0, slash));  // of a party room
    EXPECT_TRUE(bar && holds(*bar, name.substr(slash + 1))) << name;
  }
}

TEST_F(HudTest, CanBeTappedThroughWhatFlies) {
  UIManager& flights = *InterfaceMgr::g_ui;
  const rt::Point at = place("bottom/button_open").centre();
  const auto money = UIManager::createClipRes("pic_money");
  ASSERT_TRUE(money);
  // Start and goal are the same point, so for two seconds the picture stands still right over the
  // button.
  flights.addFlyObjectExistedPos(flights.scope, money, at, at, 2000);
  // If its layer took taps, a test would be told.
  flights.setTakesPointer(true);
  // The tap has to fail while the layer takes the pointer, and the message must name the layer.
  // That proves the successful tap below is not a matter of luck.
  const Outcome covered = tap("bottom/button_open");
  EXPECT_FALSE(covered);
  EXPECT_TRUE(std::string(covered.message()).find("UIManager") != std::string::npos) << covered.message();
  flights.setTakesPointer(false);
  EXPECT_TRUE(tap("bottom/button_open"));
}

TEST_F(HudTest, TheLongestTipIsWholeOnTheSmallestScreen) {
  Bar bar;
  Staff staff;
  g_clubWine = &bar;
  g_staff = &staff;
  InterfaceMgr::g_hire = &staff;
  ASSERT_TRUE(tap("group_shehua"));
  for (const char* line : {"当前奢华度 ", "装修+ ", "奖杯+ 0", "包房样式+ 0", "雇佣+ 12.55%", "包房等级+ 0%",
                           "当前小费+", "酒水不足导致小费收入下降", "雇佣职位有空缺，小费收入还可提高"}) {
    EXPECT_TRUE(sees(line)) << line;
  }
  // The tip lies over everything else.
  const rt::Rect tip = runtime->stage().children().back()->boundsIn(runtime->stage());
  // No edge may lie outside the 800 by 480 units of the stage.
  EXPECT_TRUE(tip.x >= 0 && tip.y >= 0 && tip.right() <= 800 && tip.bottom() <= 480);
}

TEST_F(HudTest, TheHighestLevelNeedsNoMoreExperience) {
  // This needs an account whose level has reached GDef::MAX_LV, where the tip's text returns
  // before it comes to the missing experience.
  ASSERT_TRUE(tap("group_head"));
  EXPECT_TRUE(sees("已是最高等级"));
  EXPECT_FALSE(sees("升级还需"));
}

TEST_F(HudTest, TheStripShowsTasksFinishedOnesFirst) {
  Book book;
  g_taskList = &book;
  // Putting a book into the slot tells nobody; the event makes the strip ask for the tasks again.
  fire(EventDef::UI_TASK_UPDATE);
  EXPECT_FALSE(control("group_task")) << "without a task there is no strip";
  // The finished task 3 has to come first although it stands last. The other two follow in
  // reverse, which gives 3, 2, 1.
  book.tasks = {{.id = 1, .icon = 1}, {.id = 2, .icon = 2}, {.id = 3, .icon = 3, .finished = true}};
  fire(EventDef::UI_TASK_UPDATE);
  const double rest = place("group_task").x;
  ASSERT_TRUE(tap("group_task/button_open"));
  settle();
  // The opened strip moves right by exactly 122 units, and folding it must bring it back to where
  // it was.
  EXPECT_EQ(place("group_task").x, rest + 122);
  for (const auto& [item, id] : {std::pair("item0", 3u), {"item1", 2u}, {"item2", 1u}}) {
    ASSERT_TRUE(tap(item));
    EXPECT_EQ(book.opened, id);
  }
  ASSERT_TRUE(tap("group_task/button_close"));
  settle();
  EXPECT_EQ(place("group_task").x, rest);
}

TEST_F(HudTest, TheOpenStripFoldsAfterATouchElsewhere) {
  // No book is used here: the strip fills with the tasks of the game itself, and that takes a
  // while.
  ASSERT_TRUE(until([&] { return control("group_task") != nullptr; }));
  const double rest = place("group_task").x;
  ASSERT_TRUE(tap("group_task/button_open"));
  settle();
  ASSERT_GT(place("group_task").x, rest);
  tapAt({400, 300});
  settle();
  EXPECT_EQ(place("group_task").x, rest);
  fire(EventDef::MOBILE_TASK_GUIDE_FANIL);
  // The hint must still be up after 9 seconds and gone after 10.5, so it ends between the two.
  pass(9000);
  EXPECT_TRUE(sees("点这里"));
  pass(1500);
  EXPECT_FALSE(sees("点这里"));
}

TEST_F(HudTest, TheMarkAtTheMenuOpensItAndGoesWithItsCause) {
  Staff staff;
  // With all posts vacant, the mark's condition holds whatever the cellar has. It is looked at
  // once a second, hence the waiting.
  g_staff = &staff;
  ASSERT_TRUE(until([&] { return control("tip_9") != nullptr; }));
  ASSERT_TRUE(tap("tip_9"));
  settle();
  EXPECT_TRUE(open("bottom/folder"));
  // Either text will do, because only one reminder is shown at a time and the cellar may come
  // before the staff.
  EXPECT_TRUE(sees("雇佣有空缺") || sees("酒水")) << "the cause";
  ASSERT_TRUE(tap("bottom/button_close"));
  settle();
  EXPECT_TRUE(control("tip_9")) << "it is still there";
  g_staff = nullptr;
  EXPECT_TRUE(until([&] { return control("tip_9") == nullptr; }, 2));
}

TEST_F(HudTest, DrawsNothingWhileNothingHappens) {
  rt::Stage& stage = runtime->stage();
  // The first track makes the music bar appear, and that drawing must not fall into the counted
  // time.
  until([] { return InterfaceMgr::g_music_mobile->getCurMusic() != nullptr; });
  // The reference keeps the map alive while it is off the stage.
  const Ref<rt::DisplayObject> club(InterfaceMgr::g_map);
  club->remove();        // somebody always moves there
  g_clubWine = nullptr;  // an empty cellar would wave all the time
  g_staff = nullptr;     // and so would a vacant post
  fire(EventDef::MOBILE_MIXINGWINE);
  // The event may have brought up a reminder, which stays for 3 seconds; it has to be gone before
  // counting starts.
  pass(5000);
  const auto canvas = rt::Canvas::inMemory(800, 480);
  // Draws once to begin with nothing outstanding, then goes on frame by frame in the game's time
  // and counts only the frames for which the stage asks to be drawn.
  const auto drawnIn = [&](int seconds) {
    int drawn = 0;
    stage.draw(*canvas);
    for (const auto end = clock.now() + seconds * 1000; clock.now() < end;) {
      pass(runtime->frameLength());
      if (!stage.needsDrawing()) continue;
      stage.draw(*canvas);
      ++drawn;
    }
    return drawn;
  };
  EXPECT_LE(drawnIn(50), 3) << "no more than what the server tells each minute";
  // With stamina missing, the countdown changes once a second: 50 drawings in 50 seconds, and the
  // 3 allowed above make 53.
  InterfaceMgr::g_user->setHP(5);
  EXPECT_LE(drawnIn(50), 53) << "the countdown of the stamina";
}

TEST_F(HudTest, AFriendsClubShowsWhatTheVisitHandsOver) {
  g_huds->showFriend();
  pass(200);
  EXPECT_FALSE(control("group_money"));
  EXPECT_TRUE(sees("正在前往好友的夜店")) << "the club is still on its way";
  EXPECT_FALSE(control("group_shehua"));
  const auto visit = [&](std::uint32_t friendUin, int level) {
    // The comfort is derived from the level, so level 11 must appear as 11000 and a mix-up of two
    // visits would show in both labels.
    g_huds->friendCame(HeadPictures::addressOf(friendUin), level, 1000 * level);
  };
  visit(640320007, 11);
  settle();
  // The first portrait serves as the pattern; after two more visits in quick succession the same
  // pixels must be there again.
  const auto first = pixelsOf("pic_head");
  visit(640320020, 70);
  visit(640320007, 11);  // the picture of the visit before comes late
  settle();
  EXPECT_TRUE(pixelsOf("pic_head") == first);
  EXPECT_EQ(read("label_level"), "11");
  EXPECT_EQ(read("label_shehua"), "11000");

  // Without a goods name only money and energy appear, and no picture of an item.
  g_huds->showVisitPrize({.energy = 2, .money = 300});
  pass(100);
  EXPECT_TRUE(sees("+300") && sees("+2"));
  EXPECT_FALSE(control("pic_good"));
  g_huds->showVisitPrize({.energy = 2, .money = 300, .goodsName = "体力药水", .goodsIconID = 10501});
  // The item is still to be seen after 1.5 seconds and gone after 2.5.
  pass(1500);
  EXPECT_TRUE(sees("体力药水 +1") && control("pic_good"));
  pass(1000);
  EXPECT_FALSE(sees("体力药水 +1"));

  g_huds->showMain();
  pass(200);
  EXPECT_TRUE(control("group_money"));
}

}  // namespace
}  // namespace velora
