// Opens every screen that the game has, and closes it while a tap, a timer and a picture are still to come.
// Nothing may be left over, and nothing may be called for a screen that has gone.

#include <gtest/gtest.h>

#include "base/Log.h"
#include "gallery/Gallery.h"
#include "runtime/TestRuntime.h"
#include "runtime/display/Clip.h"
#include "tests/Deaf.h"
#include "ui/RewardBoxUI.h"
#include "ui/trelis/AllLayouts.h"
#include "ui/trelis/App.h"
#include "ui/trelis/Image.h"
#include "ui/trelis/Screens.h"

namespace velora {
namespace {

using trelis::App;

// Makes each entry of trelis::allLayouts() in turn, shows it on an 800 by 480 stage, and lets it
// go with work still pending. The constructor first loads the symbols of each resource pack that
// opens, since the screens are built from them. A screen is shown and closed as its type asks:
// windows and dialogs by their own calls, anything else by going on the stage. Afterwards a weak
// reference, a counter and the caught trace lines tell what was left. Looks stands apart and
// checks one layout's sizes.
class Screens : public testing::TestWithParam<trelis::LayoutClass>, protected rt::TestRuntime {
 protected:
  Screens() {
    runtime.stage().fit(800, 480);
    App::init();
    for (const auto& file : std::filesystem::directory_iterator(VELORA_APP "/resource")) {
      if (auto pack = rt::Pack::open(file.path().string())) rt::Symbols::shared().add(pack);
    }
  }
};

TEST_P(Screens, OpensAndLeavesNothingBehind) {
  std::string missing;
  // The former sink is kept and put back before this function ends, because the collector writes
  // to the local string `missing`.
  const auto before = std::exchange(traceTo(), [&](const std::string& line) {
    if (line.find("Miss Asset") != std::string::npos) missing += line + "\n";
  });
  WeakRef<trelis::Component> seen;
  int late = 0;
  {
    Ref<trelis::Component> screen = GetParam().make();
    seen = screen;
    if (const auto window = screen.as<trelis::NitekoWindow>()) {
      window->show();
    } else if (const auto dialog = screen.as<trelis::Dialog>()) {
      dialog->show();
    } else {
      App::stage().add(screen);
    }
    frames(2);
    EXPECT_GT(screen->count(), 0);
    EXPECT_EQ(deafIn(runtime.stage()), "") << "has listeners for a pointer that never comes";

    auto picture = make<trelis::Image>("res/never/there.png");
    screen->add(picture);
    // The scope ends with this block, and pass(3000) then runs far beyond the timer's 50. So
    // `late` stays 0 only if the timer goes with its scope.
    Scope ofScreen;
    runtime.timers().after(ofScreen, 50, [&] { ++late; });
    // Nine presses in a row across the stage, at x = 20, 117, 214 and so on up to 796.
    for (double x = 20; x < 800; x += 97) runtime.input().press({x, 240});
    if (const auto window = screen.as<trelis::NitekoWindow>()) {
      window->close();
    } else if (const auto dialog = screen.as<trelis::Dialog>()) {
      dialog->close();
    }
    screen->remove();
  }
  pass(3000);
  traceTo() = before;
  EXPECT_TRUE(seen.expired()) << "something still holds the screen";
  EXPECT_EQ(late, 0);
  EXPECT_EQ(missing, "");
}

INSTANTIATE_TEST_SUITE_P(All, Screens,
                         testing::ValuesIn(trelis::allLayouts().begin(), trelis::allLayouts().end()),
                         [](const auto& screen) { return std::string(screen.param.name); });

class Looks : protected rt::TestRuntime, public testing::Test {};

TEST_F(Looks, LeaveAnElementWhatItSaysItself) {
  const auto box = make<RewardBoxUI>();  // <Button look="main" width="160"/>, where the look says 120x44
  EXPECT_EQ(box->button_ok->width(), 160);
  EXPECT_EQ(box->button_ok->height(), 44);
}

}  // namespace
}  // namespace velora
