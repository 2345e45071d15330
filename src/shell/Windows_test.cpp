// One screen of each class, and the loading bar that windows wait for.

#include <gmock/gmock.h>

#include "runtime/TestRuntime.h"
#include "shell/EzDialogController.h"
#include "shell/LoadWndProcessWindow.h"
#include "ui/trelis/App.h"
#include "ui/trelis/DialogLayer.h"
#include "ui/trelis/WindowStack.h"

namespace velora {
namespace {

using testing::ElementsAre;

// Two window classes, so that one can cover the other; the controller tells screens apart by
// class.
struct FirstWindow : trelis::NitekoWindow {};
struct SecondWindow : trelis::NitekoWindow {};
struct SomeDialog : trelis::Dialog {};

class WindowsTest : public testing::Test, protected rt::TestRuntime {
 protected:
  WindowsTest() { trelis::App::init(); }
  EzDialogController screens;
};

TEST_F(WindowsTest, AScreenLivesWhileItIsShownOrHeld) {
  EXPECT_TRUE(screens.inUIinCache<SomeDialog>());
  // Getting a screen makes it without showing it: it counts as cached while the test holds it, but
  // not yet as shown.
  auto dialog = screens.getNUI<SomeDialog>();
  EXPECT_FALSE(screens.inUIinCache<SomeDialog>());
  EXPECT_FALSE(screens.isShowNUI<SomeDialog>());
  EXPECT_EQ(screens.showNUI<SomeDialog>(), dialog);
  // From here on, being shown is what keeps the dialog alive.
  dialog = nullptr;
  EXPECT_TRUE(screens.isShowNUI<SomeDialog>());
  screens.hideNUI<SomeDialog>();
  // Hiding it a second time must do no harm.
  screens.hideNUI<SomeDialog>();
  frames(1);
  EXPECT_TRUE(screens.inUIinCache<SomeDialog>());
  EXPECT_FALSE(screens.isShowNUI<SomeDialog>());
}

TEST_F(WindowsTest, ACoveredWindowIsNotShown) {
  screens.showNUI<FirstWindow>();
  screens.showNUI<SecondWindow>();
  pass(2000);
  EXPECT_FALSE(screens.isShowNUI<FirstWindow>());
  // Hiding the covered window leaves it in the stack, so it comes back once the upper one has
  // gone.
  screens.hideNUI<FirstWindow>();
  screens.hideNUI<SecondWindow>();
  pass(2000);
  EXPECT_TRUE(screens.isShowNUI<FirstWindow>());
}

TEST_F(WindowsTest, ChangesWaitForTheBarAndAllHappen) {
  std::string heard;
  const auto note = [&](char what) { return [&heard, what] { heard += what; }; };
  LoadWndProcessWindow loading;
  // With no bar on show there is nothing to wait for, and the call comes at once.
  loading.closeDlg(note('a'));
  EXPECT_EQ(heard, "a");
  loading.showDlg();
  clock.advance(300);
  for (int i = 0; i < 3; ++i) runtime.frame();
  loading.showDlg();  // it goes on filling
  loading.closeDlg(note('b'));
  loading.closeDlg([&] {
    heard += 'c';
    // Asked for from inside a waiting call, this one runs right there: the result expects d before
    // e, though e was handed over earlier.
    loading.closeDlg(note('d'));
  });
  loading.closeDlg(note('e'));
  screens.showNUI<FirstWindow>();
  screens.showNUI<SecondWindow>();
  EXPECT_EQ(heard, "a");
  EXPECT_EQ(trelis::App::dialog().shown().size(), 1u);
  // Both windows were asked for while the bar was up, so the stack is still empty.
  EXPECT_EQ(trelis::App::windowStack().top(), nullptr);
  clock.advance(200);
  for (int i = 0; i < 2; ++i) runtime.frame();
  EXPECT_EQ(heard, "abcde");
  EXPECT_TRUE(trelis::App::dialog().shown().empty());
  // Neither request was lost or replaced the other.
  EXPECT_EQ(trelis::App::windowStack().windows().size(), 2u);
}

}  // namespace
}  // namespace velora
