// Opens every screen that a feature has named (shell/GameScreen.h) in the running game, taps all that is in
// it and closes it, while what it has asked for is still to come. It has to be gone then, and nobody may call
// it any more.
//
// What such a late call does in memory that has been freed is mostly not seen. Here it is: while a screen is
// made, each object gets pages of its own, which nobody can touch once it is freed.

#include <execinfo.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <cstring>

#include "app/InterfaceMgr.h"
#include "shell/GameScreen.h"
#include "tests/Playing.h"
#include "ui/trelis/DialogLayer.h"
#include "ui/trelis/WindowStack.h"

extern const char __executable_start;

namespace velora {
namespace {

// --- memory that cannot be touched once it is freed ---

constexpr std::size_t kPage = 4096, kSpace = std::size_t{1} << 36,
                      kSmallest = 128;  // bytes; screens are larger
thread_local bool fencing = false;
std::atomic<char*> space = nullptr;
std::size_t used = 0;

bool fenced(const void* memory) {
  const char* begin = space;
  return begin && memory >= begin && memory < begin + kSpace;
}

/// A page before each block keeps its size.
void* allocate(std::size_t size) {
  const std::size_t whole = kPage + (size + kPage - 1) / kPage * kPage;
  if (!fencing || size < kSmallest || used + whole > kSpace) return std::malloc(size ? size : 1);
  char* block = space + used;
  if (mprotect(block, whole, PROT_READ | PROT_WRITE) != 0) return std::malloc(size);
  used += whole;
  std::memcpy(block, &whole, sizeof whole);
  return block + kPage;
}

void release(void* memory) {
  if (!fenced(memory)) return std::free(memory);
  char* block = static_cast<char*>(memory) - kPage;
  std::size_t whole;
  std::memcpy(&whole, block, sizeof whole);
  madvise(block, whole, MADV_DONTNEED);
  mprotect(block, whole, PROT_NONE);
}

/// Says who has touched it, and ends the test.
constexpr int kFrames = 16;
void onFault(int signal, siginfo_t* fault, void*) {
  if (!fenced(fault->si_addr)) {
    ::signal(signal, SIG_DFL);
    return;
  }
  constexpr char kTold[] =
      "\nSomething has touched a screen that has gone. Whatever calls a screen later (a timer, a load, an "
      "answer, an "
      "event) takes the screen's own scope. It was called in:\n";
  (void)!write(STDOUT_FILENO, kTold, sizeof kTold - 1);
  void* frames[kFrames];
  const int count = backtrace(frames, kFrames);
  static char program[32], addresses[kFrames][20];
  std::snprintf(program, sizeof program, "/proc/%d/exe", getpid());
  const char* arguments[kFrames + 4] = {"addr2line", "-Cfps", "-e", program};
  for (int i = 2; i < count; ++i) {
    const auto offset = static_cast<const char*>(frames[i]) - &__executable_start - 1;
    std::snprintf(addresses[i], sizeof addresses[i], "%tx", offset);
    arguments[i + 2] = addresses[i];
  }
  if (fork() == 0) {
    execvp(arguments[0], const_cast<char**>(arguments));
    _exit(1);
  }
  wait(nullptr);
  _exit(1);
}

struct Fence {
  Fence() {
    if (!space) {
      void* reserved = mmap(nullptr, kSpace, PROT_NONE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
      if (reserved != MAP_FAILED) space = static_cast<char*>(reserved);
      struct sigaction action {};
      action.sa_sigaction = onFault;
      action.sa_flags = SA_SIGINFO;
      sigaction(SIGSEGV, &action, nullptr);
    }
    fencing = space != nullptr;
  }
  ~Fence() { fencing = false; }
};

// --- the screens ---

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

/// What a tap does something to, in all that stands open.
std::vector<Ref<rt::DisplayObject>> controls() {
  std::vector<Ref<rt::DisplayObject>> all;
  const std::function<void(const rt::Container&)> collect = [&](const rt::Container& in) {
    for (const auto& child : in.children()) {
      if (!child->visible()) continue;
      if (child->hears(rt::PointerEvent::Click.name) || child->hears(rt::PointerEvent::Press.name)) {
        all.push_back(child);
      }
      if (const auto* container = dynamic_cast<const rt::Container*>(child.get())) collect(*container);
    }
  };
  collect(trelis::App::windowStack());
  collect(trelis::App::dialog());
  collect(*InterfaceMgr::g_ui);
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
      if (inTime) game.settle();
      tapAll(inTime ? game.runtime->frameLength() : 0);
      closeAll();
    }
    game.settle();
    closeAll();  // what has come up meanwhile
    game.pass(70'000);
  }
  for (const auto& screen : seen) EXPECT_TRUE(screen.expired()) << "something still holds a closed screen";
}

std::vector<std::string> names() {
  std::vector<std::string> all;
  for (const auto& [name, open] : GameScreen::all()) all.push_back(name);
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

#ifndef __SANITIZE_ADDRESS__  // which notices it by itself
void* operator new(std::size_t size) {
  if (void* memory = velora::allocate(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
  velora::release(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
  velora::release(memory);
}
#endif
