// Velora. Hands the outside world to the game and runs it.
//
//   velora                              the game
//   velora --open NAME                  one screen of it, see gallery/Gallery.h
//   velora --open NAME --shot FILE      saves a picture of that screen and ends; --size 1280x720 for another
//   window
//   velora --serve FOLDER               the servers that the game brings along; the first game starts them

#include <cstdio>
#include <cstring>
#include <iostream>
#include <random>
#include <thread>

#include "gallery/Gallery.h"
#include "runtime/Window.h"
#include "runtime/display/Clip.h"
#include "runtime/native/DesktopNative.h"
#include "sandbox/SharedSandbox.h"
#include "start/VantorMobile.h"
#include "ui/trelis/App.h"

namespace {

using namespace velora;

struct Options {
  std::string open, shot, serve;
  int width = 1280, height = 720;
};

std::optional<Options> read(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; i += 2) {
    const std::string_view name = arguments[i];
    if (i + 1 == count) return std::nullopt;
    const char* value = arguments[i + 1];
    if (name == "--open") {
      options.open = value;
    } else if (name == "--shot") {
      options.shot = value;
    } else if (name == "--serve") {
      options.serve = value;
    } else if (name != "--size" || std::sscanf(value, "%dx%d", &options.width, &options.height) != 2) {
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

/// A picture of what the stage shows after it has settled.
int takeShot(rt::Runtime& runtime, rt::ManualClock& clock, const Options& options) {
  const auto canvas = rt::Canvas::inMemory(options.width, options.height);
  for (int i = 0; i < 12; ++i) {
    clock.advance(runtime.frameLength());
    runtime.frame();
    std::this_thread::sleep_for(std::chrono::milliseconds(10));  // files are read meanwhile
  }
  runtime.stage().draw(*canvas);
  canvas->present();
  return canvas->read()->savePng(options.shot) ? 0 : 1;
}

int run(const Options& options) {
  if (!options.serve.empty()) {
    sandbox::serve(applicationFolder(), options.serve);
    return 0;
  }
  rt::SystemClock systemClock;
  rt::ManualClock stillClock;
  rt::DesktopNative native;
  const bool shot = !options.shot.empty();
  rt::Runtime runtime({.clock = shot ? static_cast<const rt::Clock&>(stillClock) : systemClock,
                       .seed = std::random_device()(),
                       .folders = rt::Folders::ofUser(applicationFolder()),
                       .native = native});
  std::unique_ptr<rt::Window> window;
  if (shot) {
    runtime.stage().fit(options.width, options.height);
  } else {
    window = std::make_unique<rt::Window>(runtime, "Velora", options.width, options.height);
  }
  if (options.open.empty()) {
    std::optional<sandbox::SharedSandbox> shared;
    VantorMobile game([&] {
      return shared.emplace(runtime.files().path(rt::Place::Player, "world"), program()).servers();
    });
    window->run();
    return 0;
  }
  trelis::App::init();
  loadPacks();
  if (!openScreen(options.open)) {
    std::cerr << "no screen is called " << options.open << "; there are:\n";
    for (const std::string& name : screenNames()) std::cerr << "  " << name << "\n";
    return 2;
  }
  if (shot) return takeShot(runtime, stillClock, options);
  window->run();
  return 0;
}

}  // namespace

int main(int count, char** arguments) {
  const auto options = read(count, arguments);
  if (!options || (options->open.empty() && !options->shot.empty())) {
    std::cerr << "usage: velora [--open NAME [--shot FILE]] [--size WIDTHxHEIGHT]\n";
    return 2;
  }
  try {
    return run(*options);
  } catch (const std::exception& error) {
    std::cerr << "Velora cannot run: " << error.what() << "\n";
    return 1;
  }
}
