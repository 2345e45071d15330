// Velora. Hands the outside world to the game and runs it.
//
//   velora                  the game
//   velora --as ACCOUNT     stands in this account's club at once, on the game's own servers
//   velora --open NAME      the game, and one screen of it as soon as the player's club stands there. What
//                           needs no club opens by itself, see gallery/Gallery.h
//   velora --as ACCOUNT --open NAME       the screen in that club
//   velora ... --shot FILE  saves a picture of that and ends; --size 1280x720 for another window. Without an
//                           account it is the club of 66666, who owns something of everything
//   velora --serve FOLDER   the servers that the game brings along; the first game starts them. With
//                           debugMode that is --serve-developers, and they obey developers' commands
//
// Only the game itself uses the player's files. What is opened to be looked at has files of its own, a
// picture also a world of its own.

#include <cstdio>
#include <cstring>
#include <iostream>
#include <random>

#include "app/GameConfig.h"
#include "app/InterfaceMgr.h"
#include "gallery/Gallery.h"
#include "gallery/Steering.h"
#include "runtime/GraphicsTrial.h"
#include "runtime/Window.h"
#include "runtime/display/Clip.h"
#include "runtime/files/TemporaryFolder.h"
#include "runtime/native/DesktopNative.h"
#include "sandbox/Answers.h"
#include "sandbox/Sandbox.h"
#include "sandbox/SharedSandbox.h"
#include "sandbox/TaskBook.h"
#include "start/VantorMobile.h"
#include "ui/trelis/App.h"

namespace {

using namespace velora;

struct Options {
  std::string as, open, shot, serve;
  bool obeys = false;
  int width = 1280, height = 720;
};

bool readSize(const char* text, Options& options) {
  constexpr int kLargest = 8192;
  const auto fits = [](int length) { return length > 0 && length <= kLargest; };
  return std::sscanf(text, "%dx%d", &options.width, &options.height) == 2 && fits(options.width) &&
         fits(options.height);
}

std::optional<Options> read(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; i += 2) {
    const std::string_view name = arguments[i];
    if (i + 1 == count) return std::nullopt;
    const char* value = arguments[i + 1];
    if (name == "--as") {
      options.as = value;
    } else if (name == "--open") {
      options.open = value;
    } else if (name == "--shot") {
      options.shot = value;
    } else if (name == "--serve" || name == "--serve-developers") {
      options.serve = value;
      options.obeys = name != "--serve";
    } else if (name != "--size" || !readSize(value, options)) {
      return std::nullopt;
    }
  }
  return options;
}

std::filesystem::path program() {
  return std::filesystem::read_symlink("/proc/self/exe");
}

std::filesystem::path applicationFolder() {
  return program().parent_path() / "app";
}

void loadPacks() {
  rt::Files& files = rt::Runtime::current().files();
  for (const std::string folder : {"resource/", "res/ui/"}) {
    for (const std::string& name : files.list(rt::Place::Application, folder)) {
      if (auto pack = rt::Pack::open(files.path(rt::Place::Application, folder + name).string())) {
        rt::Symbols::shared().add(pack);
      }
    }
  }
}

std::filesystem::path worldFolder() {
  return rt::Folders::ofUser(applicationFolder()).player / "world";
}

Servers join(std::optional<sandbox::SharedSandbox>& shared) {
  return shared.emplace(worldFolder(), program(), InterfaceMgr::g_config->config.debugMode).servers();
}

/// The real time, and what has been skipped of it.
class SkippingClock : public rt::SystemClock {
 public:
  std::int64_t now() const override { return SystemClock::now() + skipped_; }
  void skip(std::int64_t milliseconds) { skipped_ += milliseconds; }

 private:
  std::int64_t skipped_ = 0;
};

void savePicture(rt::Runtime& runtime, const Options& options) {
  const auto canvas = rt::Canvas::inMemory(options.width, options.height);
  runtime.stage().draw(*canvas);
  canvas->present();
  if (!canvas->read()->savePng(options.shot)) throw std::runtime_error("cannot write " + options.shot);
}

int play(const Options& options) {
  rt::GraphicsTrial card;
  const rt::SystemClock clock;
  rt::DesktopNative native;
  rt::Runtime runtime({.clock = clock,
                       .seed = std::random_device()(),
                       .folders = rt::Folders::ofUser(applicationFolder()),
                       .native = native});
  rt::Window window(runtime, "Velora", options.width, options.height, card.passed());
  std::optional<sandbox::SharedSandbox> shared;
  std::string open = options.open;
  do {
    VantorMobile game([&] { return join(shared); });
    Scope waiting;
    runtime.frameEnd.listen(waiting, [&open] {
      if (open.empty() || !isInClub() || InterfaceMgr::g_task->guiding()) return;
      openScreen(std::exchange(open, {}));
    });
    window.run();
  } while (runtime.renew());
  return 0;
}

/// A club, a screen, or a screen in a club.
int look(Options options) {
  if (options.as.empty() && needsGame(options.open)) options.as = "66666";
  const bool shot = !options.shot.empty();
  std::optional<rt::GraphicsTrial> card;
  if (!shot) card.emplace();
  const rt::TemporaryFolder folder;
  rt::Folders folders = rt::Folders::below(folder.path());
  folders.application = applicationFolder();
  rt::ManualClock still;
  SkippingClock running;
  std::optional<sandbox::Sandbox> own;  // servers end quickly only once the game has gone
  std::optional<sandbox::SharedSandbox> shared;
  rt::DesktopNative native;
  rt::Runtime runtime({.clock = shot ? static_cast<const rt::Clock&>(still) : running,
                       .seed = std::random_device()(),
                       .folders = folders,
                       .native = native,
                       .networkInterfaces = [] {
                         return std::vector<rt::NetworkInterface>{{"eth0", true}};
                       }});
  runtime.stage().fit(options.width, options.height);
  Steering steering(runtime, [&](std::int64_t time) { shot ? still.advance(time) : running.skip(time); });

  std::optional<VantorMobile> game;
  if (options.as.empty()) {
    trelis::App::init();
    loadPacks();
  } else {
    game.emplace([&] { return shot ? own.emplace(applicationFolder(), still).servers() : join(shared); });
    if (own && !options.open.empty()) {
      // Whoever looks at a screen needs no guide before it.
      own->game.change([&](sandbox::World& world) {
        world.the<sandbox::TaskBook>().passGuide(
            world.player(static_cast<std::uint32_t>(std::stoul(options.as))));
      });
    }
    if (!steering.enterClub(options.as)) {
      throw std::runtime_error("the club of " + options.as + " cannot be entered");
    }
    steering.settle();
  }
  if (!options.open.empty() && !openScreen(options.open)) {
    std::cerr << "no screen is called " << options.open << "; there are:\n";
    for (const std::string& name : screenNames()) std::cerr << "  " << name << "\n";
    return 2;
  }
  if (shot) {
    steering.settle();
    savePicture(runtime, options);
    return 0;
  }
  rt::Window(runtime, "Velora", options.width, options.height, card->passed()).run();
  return 0;
}

int run(const Options& options) {
  if (!options.serve.empty()) {
    sandbox::serve(applicationFolder(), options.serve, options.obeys);
    return 0;
  }
  const bool isGame = options.as.empty() && options.shot.empty();
  return isGame && (options.open.empty() || needsGame(options.open)) ? play(options) : look(options);
}

}  // namespace

int main(int count, char** arguments) {
  const auto options = read(count, arguments);
  if (!options || (options->open.empty() && options->as.empty() && !options->shot.empty())) {
    std::cerr << "usage: velora [--as ACCOUNT] [--open NAME] [--shot FILE] [--size WIDTHxHEIGHT]\n";
    return 2;
  }
  try {
    return run(*options);
  } catch (const std::exception& error) {
    std::cerr << "Velora cannot run: " << error.what() << "\n";
    return 1;
  }
}
