// The cards of the friend bar.

#include "features/friends/BuddyController.h"

#include "features/profile/codes.schema.h"
#include "shell/EzDialogController.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"
#include "shell/OpenWindows.h"
#include "tests/Visiting.h"
#include "ui/trelis/Label.h"

namespace velora {
namespace {

// Each test begins after login, with the friends told and the bar open. The wait matters, since
// without friends there are no cards to look at.
class FriendBar : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(game.enterClub("88888"));
    ASSERT_TRUE(game.until([] { return !g_friendList->getBuddiesInfo().empty(); }));
    open();
  }
  void open() {
    bar = InterfaceMgr::g_nuiDialog->showNUI<BuddyController>();
    game.settle();
  }
  // Cards count from 0 within the page that is shown. A missing card gives an empty text, so a
  // comparison fails instead of reading through null.
  std::string shown(int card, const char* what) {
    const auto* label = game.control<trelis::Label>("item" + std::to_string(card) + "/" + what);
    return label ? label->text() : "";
  }

  Playing game;
  Ref<BuddyController> bar;
};

TEST_F(FriendBar, ShowsTheOwnComfortAsItIsWhenItComesUp) {
  const Ref<BuddyInfo> own = g_friendList->getMyInfo();
  // seqNum counts from 1 and the cards from 0, so the friend in third place is on item2.
  ASSERT_EQ(shown(own->seqNum - 1, "label_Luxury"), std::to_string(InterfaceMgr::g_user->clubComfort));
  ASSERT_TRUE(game.tap("BuddyController/btn_close"));
  game.settle();
  // Changed while the bar is closed, so the new figure can only come from opening it again.
  InterfaceMgr::g_user->clubComfort = 36'000;
  fire(EventDef::UI_UPDATE_COMFORT);
  open();
  EXPECT_EQ(shown(own->seqNum - 1, "label_name"), own->name());
  EXPECT_EQ(shown(own->seqNum - 1, "label_Luxury"), "36000");
}

TEST_F(FriendBar, IsOpenedAtThePageWhereItWasClosed) {
  ASSERT_TRUE(game.drag("BuddyController/list", {-250, 0}));
  game.settle();
  const std::string name = shown(0, "label_name");
  // Makes sure the drag has turned the page; otherwise the last check would pass without proving
  // anything.
  EXPECT_NE(name, g_friendList->getBuddiesInfo()[0]->name());
  ASSERT_TRUE(game.tap("BuddyController/btn_close"));
  // Lets go of the test's own hold on the closed bar, so what is opened next doesn't lean on it.
  bar = nullptr;
  game.settle();
  open();
  EXPECT_EQ(shown(0, "label_name"), name);
}

TEST_F(FriendBar, StaysAtItsFriendWhenTheWindowChangesItsSize) {
  ASSERT_TRUE(game.drag("BuddyController/list", {-250, 0}));
  game.settle();
  const std::string name = shown(0, "label_name");
  // In between, the friend may stand anywhere on the page. At the final 800 the friend must be the
  // first card again, which fails if a resize overwrites the remembered place.
  for (const int width : {1300, 1000, 400, 800}) {
    game.runtime->stage().fit(width, 480);
    game.settle();
    bool isThere = false;
    for (int card = 0; card < bar->list->repeatX; ++card) isThere |= shown(card, "label_name") == name;
    EXPECT_TRUE(isThere) << width;
    // Holds for 400 as well, because fit() never reckons with less than kWidth.
    EXPECT_GE(bar->list->repeatX, 4) << width;
  }
  EXPECT_EQ(shown(0, "label_name"), name);
}

TEST_F(FriendBar, ClosesWhenSomethingOpensAtHome) {
  // The bar hears of windows through the window stack and of older screens through UI_SHOW, so
  // both ways are tried, and furnishing besides.
  const std::pair<const char*, std::function<void()>> openings[] = {
      {"a window", GameScreen::all().at("WineMain")},
      {"an older one", GameScreen::all().at(std::string(UIDefines::UIID_EXCHANGE))},
      {"furnishing", [] { HudButton::press("button_zhuangxiu"); }},
  };
  for (const auto& [what, show] : openings) {
    open();
    // Without this, a bar that had never opened would pass the check below.
    ASSERT_TRUE(game.control("BuddyController"));
    show();
    game.settle();
    EXPECT_FALSE(game.control("BuddyController")) << what;
    // The function picks the windows to keep; false for each closes them all.
    closeWindows([](const auto&) { return false; });
    game.settle();
    EXPECT_FALSE(game.control("BuddyController")) << "nor does it come back after " << what;
  }
}

TEST_F(FriendBar, ChoosesWomenOrMenOfThoseNearby) {
  bar->showTab(BuddyController::CLOSE_FRIENDS);
  game.settle();
  // Needs an account with club level 15 and no beginner's task, or showTab() returns without a
  // word.
  EXPECT_TRUE(game.sees("功能暂未开放！"));
  EXPECT_FALSE(game.control("tab_gender"));
  bar->showTab(BuddyController::NEAR_FRIENDS);
  for (const std::uint32_t gender :
       {cspkg::CS_PERSONAL_INFO_GENDER_FEMALE, cspkg::CS_PERSONAL_INFO_GENDER_MALE}) {
    bar->tab_gender->setSelectedIndex(gender == cspkg::CS_PERSONAL_INFO_GENDER_FEMALE ? 1 : 2);
    game.settle();
    for (int card = 0; card < 4; ++card) {
      const std::string name = shown(card, "label_name");
      const auto& all = g_friendList->getBuddiesInfo();
      const auto who = std::ranges::find_if(all, [&](const auto& each) { return each->name() == name; });
      // A card that is missing has an empty name and ends here, so four friends of each gender are
      // needed.
      ASSERT_NE(who, all.end());
      EXPECT_EQ((*who)->gender, gender) << name;
    }
  }
}

}  // namespace
}  // namespace velora
