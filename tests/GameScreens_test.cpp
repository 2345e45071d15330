// Opens every screen that a feature has named (shell/GameScreen.h) in the running game, taps all that is in
// it and closes it, while what it has asked for is still to come. It has to be gone then, and nobody may call
// it any more. All texts have to have room.

#include <SDL_keycode.h>
#include <gtest/gtest.h>

#include <set>

#include "app/InterfaceMgr.h"
#include "runtime/text/TextField.h"
#include "sandbox/People.h"
#include "shell/GameScreen.h"
#include "tests/Deaf.h"
#include "tests/Fence.h"
#include "tests/Playing.h"
#include "ui/trelis/DialogLayer.h"
#include "ui/trelis/FlingList.h"
#include "ui/trelis/WindowStack.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

/// All that stand open, of whatever kind.
std::vector<Ref<Counted>> shown() {
  std::vector<Ref<Counted>> all;
  for (const auto& window : trelis::App::windowStack().windows()) all.push_back(window);
  for (const auto& dialog : trelis::App::dialog().shown()) all.push_back(dialog);
  for (const std::string& id : InterfaceMgr::g_ui->getAllUIName()) {
    for (const auto& module : InterfaceMgr::g_ui->getAllUI(id)) all.push_back(module);
  }
  return all;
}

void closeAll() {
  for (const auto& window : std::vector(trelis::App::windowStack().windows())) window->close();
  for (const auto& dialog : std::vector(trelis::App::dialog().shown())) dialog->close();
  for (const std::string& id : InterfaceMgr::g_ui->getAllUIName()) {
    while (InterfaceMgr::g_ui->getUI(id)) InterfaceMgr::g_ui->hideUI(id);
  }
}

/// What a tap does something to, in all that stands open. The rows of a list are alike: what they have in
/// common is there once.
std::vector<Ref<rt::DisplayObject>> controls() {
  std::vector<Ref<rt::DisplayObject>> all;
  std::set<std::string> ofRows;  // names, from the list down, without numbers
  const std::function<void(const rt::Container&, std::string)> collect = [&](const rt::Container& in,
                                                                             std::string row) {
    if (dynamic_cast<const trelis::PagedList*>(&in)) row += in.name() + "/";
    int place = 0;
    for (const auto& child : in.children()) {
      ++place;
      if (!child->visible()) continue;
      std::string path = row;
      if (!row.empty()) {
        const std::string& name = child->name();
        path +=
            name.empty() ? std::to_string(place) : name.substr(0, name.find_last_not_of("0123456789") + 1);
        path += "/";
      }
      if (child->hears(rt::PointerEvent::Click.name) || child->hears(rt::PointerEvent::Press.name)) {
        if (row.empty() || ofRows.insert(path).second) all.push_back(child);
      }
      if (const auto* container = dynamic_cast<const rt::Container*>(child.get())) collect(*container, path);
    }
  };
  collect(trelis::App::windowStack(), "");
  collect(trelis::App::dialog(), "");
  collect(*InterfaceMgr::g_ui, "");
  return all;
}

/// The texts for which there is too little room, but for players' names.
std::string cutTexts(const rt::Container& in) {
  std::string all;
  for (const auto& child : in.children()) {
    if (!child->visible()) continue;
    if (const auto* container = dynamic_cast<const rt::Container*>(child.get())) all += cutTexts(*container);
    auto* field = dynamic_cast<rt::TextField*>(child.get());
    if (!field || !field->endsEarly()) continue;
    const double width = field->textWidth();
    const int lines = field->lineCount();
    field->setEndsEarly(false);
    const bool isCut = field->lineCount() > lines || (!field->wordWrap() && field->textWidth() > width);
    field->setEndsEarly(true);
    const bool isName = std::ranges::any_of(sandbox::people(), [field](const sandbox::Person& person) {
      return field->text().find(person.name) != std::string::npos;
    });
    if (isCut && !isName) all += field->text() + "\n";
  }
  return all;
}

void tap(rt::DisplayObject& control) {
  const rt::Rect place = control.boundsIn(*control.stage());
  const rt::Point middle{place.x + place.width / 2, place.y + place.height / 2};
  control.send(rt::PointerEvent(rt::PointerEvent::Press, middle, true));
  control.send(rt::PointerEvent(rt::PointerEvent::Release, middle, false));
  control.send(rt::PointerEvent(rt::PointerEvent::Click, middle, false));
}

class GameScreens : public testing::TestWithParam<std::string> {
 protected:
  void open() {
    GameScreen::all().at(GetParam())();
    ASSERT_TRUE(game.until([] { return !shown().empty(); }, 10)) << "nothing has opened";
    for (const auto& screen : shown()) seen.emplace_back(screen);
  }
  static constexpr std::int64_t kFadingOut = 400;  // ms that an older screen takes to go
  /// One after the other, `pause` milliseconds apart. Where a screen has closed by it, it is opened again.
  void tapAll(std::int64_t pause) {
    auto all = controls();
    for (std::size_t i = 0, count = all.size(); i < count; ++i) {
      if (i < all.size() && !all[i]->stage()) {
        closeAll();
        game.pass(kFadingOut);
        open();
        all = controls();
      }
      if (i < all.size()) tap(*all[i]);
      game.pass(pause);
    }
  }

  Playing game;
  std::vector<WeakRef<Counted>> seen;
};

TEST_P(GameScreens, AreGoneOnceTheyAreClosed) {
  ASSERT_TRUE(game.enterClub("66666"));
  closeAll();
  for (const bool inTime : {false, true}) {
    {
      const Fence fence;
      open();
      if (inTime) {
        game.settle();
        EXPECT_EQ(cutTexts(game.runtime->stage()), "");
        EXPECT_EQ(deafIn(game.runtime->stage()), "") << "has listeners for a pointer that never comes";
      }
      tapAll(inTime ? game.runtime->frameLength() : 0);
      closeAll();
    }
    game.settle();
    closeAll();  // what has come up meanwhile
    game.pass(70'000);
  }
  for (const auto& screen : seen) EXPECT_TRUE(screen.expired()) << "something still holds a closed screen";
}

/// Parts of what lies over the club or a room, and what stays until the player has done something.
bool staysOpen(const std::string& screen) {
  static const std::set<std::string, std::less<>> all{
      "SelectGender",
      std::string(UIDefines::UIID_ACT_ENTER),
      std::string(UIDefines::UIID_BUILD_COMFORT),
      std::string(UIDefines::UIID_CLOSEFRIEND_HOME),
      std::string(UIDefines::UIID_HALLOWEEN_GAME_TIME),
      std::string(UIDefines::UIID_NEWBIE_TIPS_S),
      std::string(UIDefines::UIID_SPY_INFO),
      std::string(UIDefines::UIID_VAMPIRE_NEWTASK),
      std::string(UIDefines::UIID_VISIT_FRIEND),
      std::string(UIDefines::UIID_VWAR_TIMER),
  };
  return all.contains(screen);
}

TEST_P(GameScreens, AreClosedByTheBackKeyWhichDoesNothingElse) {
  ASSERT_TRUE(game.enterClub("66666"));
  closeAll();
  open();
  game.settle();
  const bool asksFirst = GetParam() == UIDefines::UIID_POEM;  // and the key says no
  if (!asksFirst) game.pass(15'000);                          // reels stop; a question's time would run out
  const auto asked = [this] {
    int all = 0;
    for (int command = cspkg::CS_CMD_DECORATION; command < 100; ++command) {
      if (command != cspkg::CS_CMD_ON_TIMER_EVENT) all += game.servers->game.asked(command);
    }
    return all;
  };
  const int before = asked();
  const auto isOpen = [] {
    const auto older = InterfaceMgr::g_ui->getAllUIName();
    return !trelis::App::windowStack().windows().empty() || !trelis::App::dialog().shown().empty() ||
           !std::ranges::all_of(older, staysOpen);
  };
  constexpr int kMost = 4;  // a screen in a party room, the room, and what either tells
  for (int i = 0; i < kMost && isOpen() && !game.sees("退出Velora？"); ++i) {
    game.runtime->input().keyDown(SDLK_AC_BACK);
    game.runtime->input().keyUp(SDLK_AC_BACK);
    game.settle();
  }
  EXPECT_EQ(game.sees("退出Velora？"), GetParam() == "SelectGender");
  EXPECT_EQ(isOpen(), GetParam() == "SelectGender" || asksFirst);
  EXPECT_EQ(asked(), before);
}

std::vector<std::string> names() {
  std::vector<std::string> all;
  for (const auto& [name, open] : GameScreen::all()) {
    if (name != "Garden") all.push_back(name);  // lies in the club, see Garden_test.cpp
  }
  return all;
}
INSTANTIATE_TEST_SUITE_P(All, GameScreens, testing::ValuesIn(names()), [](const auto& screen) {
  std::string name = screen.param;
  std::replace_if(
      name.begin(), name.end(), [](char c) { return !std::isalnum(c); }, '_');
  return name;
});

}  // namespace
}  // namespace velora
