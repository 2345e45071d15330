// What only a window does: it fills the screen, and brings what the input method says.

#include "runtime/Window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <map>

#include "runtime/GraphicsTrial.h"
#include "runtime/TestRuntime.h"
#include "runtime/text/InputField.h"

namespace velora::rt {
namespace {

class WindowTest : public testing::Test {
 protected:
  // The 0 leaves a driver alone that the environment has already chosen.
  WindowTest() { setenv("SDL_VIDEODRIVER", "dummy", 0); }
  TemporaryFolder folder;
  SystemClock clock;
  RecordingNative native;
  Runtime runtime{{.clock = clock, .seed = 1, .folders = Folders::below(folder.path()), .native = native}};
  Scope scope;
};

// The window is twice as wide as high, so a stage 480 high is 960 wide. Filling the screen gives
// it the screen's proportions, and coming back has to restore the 960.
TEST_F(WindowTest, FillsTheScreenAndComesBack) {
  Window window(runtime, "test", 800, 400);
  Stage& stage = runtime.stage();
  std::string told;
  stage.on(scope, Event::FullScreen, [&] { told += stage.fullScreen() ? "full " : "window "; });
  std::vector<double> widths;
  // The width is taken before the call, so each entry shows what the step before it has led to.
  const auto after = [&](int milliseconds, std::function<void()> call) {
    runtime.timers().after(scope, milliseconds, [&, call] {
      widths.push_back(std::round(stage.stageWidth()));
      call();
    });
  };
  after(1, [&] { stage.askFullScreen(true); });
  after(300, [&] { stage.askFullScreen(false); });
  after(600, [&] { runtime.quit(); });
  window.run();
  SDL_DisplayMode screen{};
  SDL_GetDesktopDisplayMode(0, &screen);
  EXPECT_EQ(widths, (std::vector{960.0, std::round(480.0 * screen.w / screen.h), 960.0}));
  EXPECT_EQ(told, "full window ");
}

// The tween lasts 1000 ms. At 36 pictures a second that is about 36 paintings, while frames alone
// would give about 12, so more than 18 proves that there are drawings between frames. 1500 ms at
// 12 frames a second are 18 frames; the clock is the real one, hence the tolerance.
TEST_F(WindowTest, DrawsBetweenFramesWhileSomethingMoves) {
  struct Painted : Container {
    void paint(Canvas&, const Matrix&, double) const override { ++times; }
    mutable int times = 0;
  };
  Window window(runtime, "test");
  auto box = make<Painted>();
  runtime.stage().add(box);
  int frames = 0, moving = 0, rested = 0;
  runtime.frameStart.listen(scope, [&] { ++frames; });
  runtime.tweens().to(scope, box, 1000, {{prop::x, 500}}, {.ease = Ease::Linear});
  runtime.timers().after(scope, 1100, [&] { moving = box->times; });
  runtime.timers().after(scope, 1200, [&] { rested = box->times; });
  runtime.timers().after(scope, 1500, [&] { runtime.quit(); });
  window.run();
  EXPECT_GT(moving, 18);
  EXPECT_LT(moving, 40);
  EXPECT_EQ(box->times, rested) << "nothing moves any more";
  EXPECT_NEAR(frames, 18, 4) << "the game goes on as ever";
}

// The child inherits the fixture's driver setting through the fork.
TEST_F(WindowTest, WhereNothingDrawsThereIsNoCard) {
  EXPECT_FALSE(GraphicsTrial().passed());
}

// Each key comes once fresh and three times as a repeat. Escape and Return are heard once,
// Backspace and Left four times. Four times Backspace from the end leaves "12" of "123456", and
// Left only moves the caret. Escape is heard as SDLK_AC_BACK.
TEST_F(WindowTest, AHeldKeyCountsOnceUnlessItWritesOrMoves) {
  Window window(runtime, "test");
  auto field = make<InputField>();
  runtime.stage().add(field);
  runtime.stage().setFocus(field.get());
  field->setText("123456");
  field->select(6, 6);
  std::map<int, int> heard;
  runtime.stage().on(scope, KeyEvent::Down, [&](KeyEvent& event) { ++heard[event.key]; });
  for (const SDL_Keycode key : {SDLK_ESCAPE, SDLK_RETURN, SDLK_BACKSPACE, SDLK_LEFT}) {
    for (int i = 0; i < 4; ++i) {
      SDL_Event event{};
      event.type = SDL_KEYDOWN;
      event.key.keysym.sym = key;
      event.key.repeat = i > 0;
      SDL_PushEvent(&event);
    }
  }
  runtime.timers().after(scope, 200, [&] { runtime.quit(); });
  window.run();
  EXPECT_EQ(heard,
            (std::map<int, int>{{SDLK_AC_BACK, 1}, {SDLK_RETURN, 1}, {SDLK_BACKSPACE, 4}, {SDLK_LEFT, 4}}));
  EXPECT_EQ(field->text(), "12");
}

TEST_F(WindowTest, LongCompositionsArriveWhole) {
  Window window(runtime, "test");
  auto field = make<InputField>();
  runtime.stage().add(field);
  runtime.stage().setFocus(field.get());
  std::string composed;
  field->on(scope, TextEvent::Compose, [&](TextEvent& event) { composed = event.text; });
  std::string text;
  // 30 characters of 3 bytes each in UTF-8 are 90 bytes, more than the 32 that an ordinary
  // SDL_TEXTEDITING event holds.
  for (int i = 0; i < 30; ++i) text += "酒";
  SDL_Event event{};
  event.type = SDL_TEXTEDITING_EXT;
  // The window frees this text with SDL_free, so it has to come from SDL's own allocator.
  event.editExt.text = SDL_strdup(text.c_str());
  SDL_PushEvent(&event);
  // The frame in which this timer quits still runs to its end, and delivers input after the
  // timers.
  runtime.timers().after(scope, 1, [&] { runtime.quit(); });
  window.run();
  EXPECT_EQ(composed, text);
}

}  // namespace
}  // namespace velora::rt
