// The older screens on their layer: stacking, places, packs that come late or not at all, and what flies to
// the HUD.

#include "runtime/input/Back.h"
#include "runtime/text/InputField.h"
#include "shell/legacy/LegacyTest.h"
#include "shell/legacy/ScreenCtrl.h"
#include "shell/legacy/UIMBTop.h"

namespace velora {
namespace {

// Adds nothing to the module, for cases that are about the layer alone.
struct Plain : IUIModule {};

class UIManagerTest : public LegacyTest {
 protected:
  UIManagerTest() {
    layer->addUIModule<Plain>("box");
    // An odd width on purpose: centred on a stage 800 wide it would begin at 249.5, and the cases
    // below expect 249.
    addSkins(zk::areaClip("box", 301, 100));
    // Centred on 800 x 480 this box begins at (300, 190), so its button covers x 350 to 450 and y
    // 250 to 280. That is why the cases below tap at (400, 265).
    addSkins(
        zk::areaClip("wnd_tips", 200, 100, 1,
                     child("label_content", 0, 0, 200, 40, true) + child("btn_queding", 50, 60, 100, 30)));
  }
};

TEST_F(UIManagerTest, ScreensOfOneIdStackAndTheNewestIsMeant) {
  // With no such screen open, hiding has to do nothing.
  layer->hideUI("box");
  const auto first = layer->showUI("box"), second = layer->showUI("box");
  EXPECT_EQ(layer->getUI("box"), second);
  layer->bringUITop("box");
  // Hides the newest of the two. From here on getUI() passes over it, though its skin stays on the
  // layer until the closing is over.
  layer->hideUI("box");
  EXPECT_EQ(layer->getUI("box"), first) << "the other is still on its way out";
  EXPECT_TRUE(second->getRes()->parent());
  // Both screens have the same skin and place, so the middle of the one that closes lies over the
  // other as well.
  const rt::Point middle = onStage(*second->getRes()).centre();
  EXPECT_TRUE(first->getRes()->hit(middle));
  EXPECT_FALSE(second->getRes()->hit(middle)) << "taps are for what lies behind";
  pass(600);
  EXPECT_FALSE(second->getRes()->parent());
  EXPECT_TRUE(first->getRes()->parent());
  EXPECT_FALSE(layer->showUI("unknown"));
}

TEST_F(UIManagerTest, ScreensPopUpIntoTheirAreasAndFollowTheStage) {
  layer->addUIModule<Plain>(UIDefines::UIID_BAG);
  layer->addUIModule<Plain>("tall");
  addSkins(zk::areaClip(std::string(UIDefines::UIID_BAG), 400, 100));
  addSkins(zk::areaClip("tall", 300, 600));
  const auto box = layer->showUI("box"), bag = layer->showUI(UIDefines::UIID_BAG),
             tall = layer->showUI("tall");
  // The pop-up starts at a fifth of the final size: 301 * 0.2 = 60.2. The tall one ends 480 high
  // and starts at 192, which is 0.4 of that.
  EXPECT_NEAR(onStage(*box->getRes()).width, 60.2, 0.01);
  EXPECT_NEAR(onStage(*tall->getRes()).height, 192, 0.01) << "a large one begins larger";
  pass(600);
  expectAt(*box->getRes(), {249, 190, 301, 100});
  // Centred across but not down: it ends at 384 + 100 = 484, 4 below the edge of the stage.
  expectAt(*bag->getRes(), {200, 384, 400, 100});
  // 600 does not fit into 480, so the whole screen shrinks by 0.8 to 240 x 480 and is centred at
  // (800 - 240) / 2 = 280.
  expectAt(*tall->getRes(), {280, 0, 240, 480});
  runtime.stage().fit(1000, 480);
  expectAt(*box->getRes(), {349, 190, 301, 100});

  layer->addUIModule<Plain>("wide");
  addSkins(zk::areaClip("wide", 800, 400));
  // One is opened before the stage shrinks and one after it. Both have to end in the same place,
  // so a running pop-up must take up the new size.
  const auto before = layer->showUI("wide");
  runtime.stage().fit(640, 480);  // while it pops up
  const auto after = layer->showUI("wide");
  pass(600);
  for (const auto& wide : {before, after}) expectAt(*wide->getRes(), {0, 80, 640, 320});
  // A stage 640 wide scales by 640 / 800 = 0.8. The lower edge stays at 404 + 80 = 484 as before,
  // while the width shrinks to 320.
  expectAt(*bag->getRes(), {160, 404, 320, 80});  // so that bars that share an edge still do
  runtime.stage().fit(1000, 480);
  expectAt(*before->getRes(), {100, 40, 800, 400});

  layer->addUIModule<Plain>("wall");
  addSkins(zk::areaClip("wall", 1120, 480));
  const auto wall = layer->showUI("wall");
  pass(600);
  runtime.stage().fit(800, 480);
  // Wider than the stage, yet not shrunk: 160 hang over on either side. At 640 the factor is again
  // 0.8, not 640 / 1120, which gives 896 x 384 at (-128, 48).
  expectAt(*wall->getRes(), {-160, 0, 1120, 480});
  runtime.stage().fit(640, 480);
  expectAt(*wall->getRes(), {-128, 48, 896, 384});
}

TEST_F(UIManagerTest, TheWholeScreenIsAskedForAndFollowedWhenItIsThere) {
  // Writes down each call, with a "!" where the state has just changed, so that one string holds
  // both the calls and their order.
  struct Bar : IUIModule {
    void setScreenState(bool full, bool screenChange) override {
      told += std::string(full ? "full" : "window") + (screenChange ? "! " : " ");
    }
    std::string told;
  };
  layer->addUIModule<Bar>(UIDefines::UIID_PARTY_TOOL);
  addSkins(zk::areaClip(std::string(UIDefines::UIID_PARTY_TOOL), 100, 100));
  const auto bar = layer->showUI(UIDefines::UIID_PARTY_TOOL).as<Bar>();
  std::vector<bool> asked;
  rt::Stage& stage = runtime.stage();
  stage.fullScreenAsked.listen(scope, [&](bool whole) { asked.push_back(whole); });
  ScreenCtrl& screen = layer->screenCtrl();
  EXPECT_FALSE(screen.onScreenEsc());
  // This only asks. The state follows when the stage reports it, since the window may take its
  // time.
  screen.ScreenChange();
  EXPECT_FALSE(screen.bFullScreen()) << "the window has not followed yet";
  stage.fit(1000, 480);
  stage.reportFullScreen(true);
  EXPECT_TRUE(screen.bFullScreen());
  layer->showUI("box");
  // In full screen the key is used up and asks for the window, the second entry in `asked`.
  // Before, in the window, it returned false and asked for nothing.
  EXPECT_TRUE(screen.onScreenEsc());
  stage.reportFullScreen(false);
  EXPECT_EQ(asked, (std::vector{true, false}));
  EXPECT_EQ(bar->told, "window full! full window! ");
}

TEST_F(UIManagerTest, BoxesDarkenWhatLiesBehindAndTakeOneTap) {
  const auto box = layer->showUI(UIDefines::UIID_MBTOP_OK).as<UIMBTop>();
  int taps = 0;
  box->setContext("少了", [&] {
    ++taps;
    layer->hideUI(UIDefines::UIID_MBTOP_OK);
  });
  // The dim is a screen with an id of its own, which comes and goes with the box without being
  // asked for here.
  const auto dim = layer->getUI(UIDefines::UIID_MBTOP_BG);
  ASSERT_TRUE(dim);
  EXPECT_LT(layer->indexOf(dim->getRes()), layer->indexOf(box->getRes()));
  expectAt(*dim->getRes(), {0, 0, 800, 480});
  pass(600);
  tap({400, 265});
  // The skin is still there while it fades, but a second tap must not run the function again.
  tap({400, 265});  // it is closing
  EXPECT_EQ(taps, 1);
  EXPECT_FALSE(layer->getUI(UIDefines::UIID_MBTOP_BG));
  pass(600);
  EXPECT_EQ(layer->count(), 0);
}

TEST_F(UIManagerTest, AsSoonAsABoxClosesKeysAreForWhatLiesBehind) {
  const auto field = make<rt::InputField>();
  // At index 0 it lies behind the layer, as a field of the game below the boxes would.
  runtime.stage().addAt(field, 0);
  runtime.stage().setFocus(field.get());
  for (const char* text : {"behind", "in front"}) {
    const auto box = layer->showUI(UIDefines::UIID_MBTOP_OK).as<UIMBTop>();
    box->setContext(text, [&] { layer->hideUI(UIDefines::UIID_MBTOP_OK); });
  }
  EXPECT_FALSE(runtime.stage().focus());
  pass(600);
  // Each step back closes the newest box that is not yet closing. The second one follows at once,
  // without waiting for the first to fade, and after it the field has the focus again.
  EXPECT_TRUE(rt::goBack(runtime.stage()));
  EXPECT_EQ(layer->getAllUI(UIDefines::UIID_MBTOP_OK).size(), 1u);
  EXPECT_TRUE(rt::goBack(runtime.stage())) << "the first is still on its way out";
  EXPECT_FALSE(layer->getUI(UIDefines::UIID_MBTOP_OK));
  EXPECT_EQ(runtime.stage().focus(), field.get());
  // With no box left there is nothing to go back from, and the caller is told so.
  EXPECT_FALSE(rt::goBack(runtime.stage()));

  // The button of the box has the keys when it is tapped.
  const auto box = layer->showUI(UIDefines::UIID_MBTOP_OK).as<UIMBTop>();
  box->setContext("", [&] { layer->hideUI(UIDefines::UIID_MBTOP_OK); });
  pass(600);
  tap({400, 265});
  EXPECT_EQ(runtime.stage().focus(), field.get());
}

TEST_F(UIManagerTest, APackThatFailsIsSaidAndCanBeTriedAgain) {
  constexpr std::string_view id = "res/mui/late::box";
  layer->addUIModule<Plain>(id);
  std::string heard;
  EXPECT_FALSE(layer->showUI(id));
  // The pack is not there yet. This listener goes with the failed attempt: "lost" must not turn up
  // when a later attempt succeeds.
  layer->listenUiLoad(scope, id, [&] { heard += "lost "; });
  ASSERT_TRUE(until([] { return notices() > 0; }));

  writePack("res/mui/late", zk::areaClip("box", 10, 10));
  Scope ended;
  // No showUI() comes in between, so a failure must not be remembered against the id. Those who
  // listen are called in the order in which they came, without the one whose scope has ended.
  layer->listenUiLoad(scope, id, [&] { heard += "first "; });
  layer->listenUiLoad(ended, id, [&] { heard += "ended "; });
  layer->listenUiLoad(scope, id, [&] { heard += "second "; });
  ended.end();
  ASSERT_TRUE(until([&] { return layer->isUILoaded(id); }));
  EXPECT_EQ(heard, "first second ");
  EXPECT_TRUE(layer->showUI(id));
  // Even when the pack is there the call comes later and not from within listenUiLoad(), so a
  // caller can finish its own work first.
  layer->listenUiLoad(scope, id, [&] { heard += "later"; });
  EXPECT_EQ(heard, "first second ");
  pass(200);
  EXPECT_EQ(heard, "first second later");
  // The pack is loaded but has no such screen, which must not count as loaded.
  layer->listenUiLoad(scope, "res/mui/late::unknown", [&] { heard = "never"; });
  pass(200);
  EXPECT_NE(heard, "never");
}

TEST_F(UIManagerTest, GainsFlyToTheirPlaces) {
  // Without a place given by setFlyDest(), money goes to a fixed point, a tip rises by 100 from
  // its start at (100, 200), and an avatar goes to the lower right corner of the stage. The last
  // two types have no place of their own and get the origin and 600 ms.
  const struct {
    int type;
    rt::Point to;
    int time;
  } cases[] = {{UIManager::FLYTYPE_MONEY, {300, 45}, 600},
               {UIManager::FLYTYPE_TIP, {100, 100}, 1200},
               {UIManager::FLYTYPE_AVATAR, {800, 480}, 600},
               {0, {0, 0}, 600},
               {14, {0, 0}, 600}};
  for (const auto& one : cases) {
    EXPECT_EQ(layer->getFlyDestPos(one.type, {100, 200}), one.to) << one.type;
    EXPECT_EQ(UIManager::getFlyDestTime(one.type), one.time) << one.type;
  }
  const auto hud = make<rt::Container>(), counter = make<rt::Container>();
  hud->setPosition(20, 10);
  counter->setPosition(400, 5);
  hud->add(counter);
  layer->setFlyDest(UIManager::FLYTYPE_MONEY, counter);
  // The place given now replaces the fixed one, and is added up through the parents: 20 + 400 and
  // 10 + 5.
  EXPECT_EQ(layer->getFlyDestPos(UIManager::FLYTYPE_MONEY), (rt::Point{420, 15}));

  int landed = 0;
  const auto land = [&] { ++landed; };
  // Without a skin nothing flies, and `land` is not called either, as the zero further down shows.
  EXPECT_FALSE(layer->addFlyObject(scope, "unknown", {}, UIManager::FLYTYPE_MONEY, land));
  EXPECT_TRUE(layer->addFlyObject(scope, "box", {10, 10}, UIManager::FLYTYPE_MONEY, land));
  runtime.input().move({12, 12});
  frames(1);
  EXPECT_EQ(runtime.stage().hit({12, 12}), nullptr) << "what flies by takes no taps";
  EXPECT_EQ(landed, 0);
  // Money takes 600 ms, so by now it has landed once and has left the layer.
  pass(700);
  EXPECT_EQ(landed, 1);
  EXPECT_EQ(layer->count(), 0);
}

TEST_F(UIManagerTest, AnArrowWaitsForItsScreen) {
  addSkins(zk::areaClip("pic_s", 20, 20));
  // The screen is not open yet. The arrow is kept and joins the skin when showUI() opens it, as
  // the last child and so in front.
  layer->addTaskGuide("box", UIManager::TASK_GUIDE_DOWN, 30, 40);
  const auto* skin = static_cast<rt::Container*>(layer->showUI("box")->getRes());
  ASSERT_EQ(skin->count(), 2);
  EXPECT_EQ(skin->childAt(1)->y(), 40);
  fire(EventDef::MOUSE_DOWN_EVENT, {});
  EXPECT_EQ(skin->count(), 1);
}

}  // namespace
}  // namespace velora
