// How a player leaves the game, also when something is wrong with its files.

#include <SDL_keycode.h>
#include <gtest/gtest.h>

#include <fstream>

#include "app/GameConfig.h"
#include "app/InterfaceMgr.h"
#include "club/GameMap.h"
#include "features/building/IBuilding.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"
#include "shell/legacy/UIManager.h"
#include "tests/Playing.h"
#include "ui/trelis/App.h"
#include "ui/trelis/AssetManager.h"

namespace velora {
namespace {

// The sign-in button stands for the whole screen: once it is there, the game has got through its
// start.
bool signingIn(const Playing& game) {
  return game.control("btn_login");
}

TEST(Leaving, IsAskedByTheGameItself) {
  Playing game;
  ASSERT_TRUE(game.until([&] { return signingIn(game); }));
  game.pass(2000);
  game.runtime->askToClose();
  game.pass(500);
  ASSERT_TRUE(game.sees("退出Velora？"));
  ASSERT_TRUE(game.tap("button_close"));
  EXPECT_FALSE(game.sees("退出Velora？"));
  EXPECT_FALSE(game.runtime->quitting());
  // Refusing has to forget the first request. If it still counted, this one would end the game at
  // once, as two requests in a row do.
  game.runtime->askToClose();
  game.pass(500);
  ASSERT_TRUE(game.tap("button_ok"));
  EXPECT_TRUE(game.runtime->quitting());
}

TEST(Leaving, SaysWhatIsNotSaved) {
  Playing game;
  ASSERT_TRUE(game.enterClub("10001"));
  // Opens the question, notes whether it mentions unsaved furnishing, and refuses it, so that it
  // can be called again and again. The checks inside are EXPECTs because ASSERT can't be used in a
  // function that returns a value.
  const auto warns = [&] {
    game.runtime->askToClose();
    game.settle();
    EXPECT_TRUE(game.sees("退出Velora？"));
    const bool warned = game.sees("装修还没有保存");
    EXPECT_TRUE(game.tap("button_close"));
    game.settle();
    return warned;
  };
  HudButton::press("button_zhuangxiu");
  game.settle();
  EXPECT_FALSE(warns()) << "nothing is different yet";
  // The piece is taken off the map directly, without the furnishing window, so the warning must
  // come from comparing the furniture itself.
  map().removeFurniture(map().getFurnitureList().back());
  EXPECT_TRUE(warns());
  g_building->discard();
  game.settle();
  EXPECT_FALSE(warns());
}

TEST(Leaving, NeedsNoAnswerFromWhoClosesTwice) {
  Playing game;
  ASSERT_TRUE(game.until([&] { return signingIn(game); }));
  game.runtime->askToClose();
  EXPECT_FALSE(game.runtime->quitting());
  // No time passes between the two requests, and the question was never answered.
  game.runtime->askToClose();
  EXPECT_TRUE(game.runtime->quitting());
}

TEST(Leaving, NeedsNoQuestionBeforeThePicturesAreThere) {
  Playing game;
  // Nothing was waited for after the start, so the game can't draw a question yet and has to quit
  // at the first request.
  game.runtime->askToClose();
  EXPECT_TRUE(game.runtime->quitting());
}

TEST(Leaving, EscapeClosesWhatIsInFrontFirst) {
  Playing game;
  ASSERT_TRUE(game.enterClub("10001"));
  // This is the back key of Android devices. Settling after it lets one closing finish before the
  // next key comes.
  const auto escape = [&] {
    game.runtime->input().keyDown(SDLK_AC_BACK);
    game.runtime->input().keyUp(SDLK_AC_BACK);
    game.settle();
  };
  GameScreen::older(UIDefines::UIID_EXCHANGE)();
  game.settle();
  ASSERT_TRUE(InterfaceMgr::g_ui->getUI(UIDefines::UIID_EXCHANGE));
  escape();
  EXPECT_FALSE(InterfaceMgr::g_ui->getUI(UIDefines::UIID_EXCHANGE));
  // One key press does one thing: it closed the window and must not also ask about leaving.
  EXPECT_FALSE(game.sees("退出Velora？"));

  InterfaceMgr::g_boxes->showUIOK("只有一个按钮");
  game.settle();
  HudButton::press("button_zhuangxiu");
  game.settle();
  std::string seen;
  // Each round notes what is in front and then presses the key. With the box over the furnishing
  // mode this gives "box ", "furnishing ", "club ", and the question ends the loop after three
  // rounds. The limit of 6 stops a game that never asks.
  for (int i = 0; i < 6 && !game.sees("退出Velora？"); ++i) {
    seen += game.sees("只有一个按钮")                  ? "box "
            : InterfaceMgr::g_controller->isBuilding() ? "furnishing "
                                                       : "club ";
    escape();
  }
  EXPECT_EQ(seen, "box furnishing club ");
  escape();
  EXPECT_FALSE(game.sees("退出Velora？")) << "the question is in front, too";
}

TEST(DamagedFiles, MissingPicturesAreToldOnce) {
  Playing game;
  ASSERT_TRUE(game.until([&] { return signingIn(game); }));
  game.pass(2000);
  EXPECT_FALSE(game.sees("游戏文件已损坏"));
  // The same picture is asked for twice. A second message would still be there after the single
  // tap below.
  for (int i = 0; i < 2; ++i) trelis::App::asset().getAsset("png.common.gone");
  EXPECT_TRUE(game.sees("游戏文件已损坏"));
  game.tapAt({400, 20});
  EXPECT_FALSE(game.sees("游戏文件已损坏"));
}

TEST(DamagedFiles, UnreadableSettingsAreToldBeforeSigningIn) {
  Playing game([](Playing& game) {
    const auto folder = rt::Folders::below(game.folder.path()).player;
    std::filesystem::create_directories(folder);
    // The closing brace is missing, so the text can't be parsed. The stream is a temporary and
    // closes at the end of the statement, which puts the text on disk before the game reads it.
    std::ofstream(folder / GameConfig::kFile) << R"({"gameServer": "http://game.example/data",)";
  });
  ASSERT_TRUE(game.until([&] { return game.sees("设置文件无法读取"); }));
  // Signing in has to wait until the player has confirmed the message.
  EXPECT_FALSE(signingIn(game));
  game.pass(1000);
  ASSERT_TRUE(game.tap("button_ok"));
  EXPECT_TRUE(game.until([&] { return signingIn(game); }));
}

}  // namespace
}  // namespace velora
