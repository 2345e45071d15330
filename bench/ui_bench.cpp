// The component framework: the frames of a flung list of 200 entries with pictures, beside the bare cost of
// drawing the same pictures; and the opening of a window of 60 controls on three stretched panels, which is
// to take under 30 ms.

#include <benchmark/benchmark.h>

#include "runtime/TestRuntime.h"
#include "ui/trelis/App.h"
#include "ui/trelis/Button.h"
#include "ui/trelis/FlingList.h"
#include "ui/trelis/Image.h"
#include "ui/trelis/LogManager.h"
#include "ui/trelis/WindowStack.h"

namespace {

using namespace velora;
using namespace velora::trelis;

struct Framework : rt::TestRuntime {
  std::unique_ptr<rt::Canvas> canvas = rt::Canvas::inMemory(800, 480);
  Framework() {
    runtime.stage().fit(800, 480);
    App::init();
    // Twenty shades that differ only in the lowest byte: the last has 0x66 + 152 = 0xFE there, so
    // nothing carries into the next colour.
    for (int i = 0; i < 20; ++i) {
      App::asset().cacheBitmapData("card" + std::to_string(i),
                                   rt::PictureData::create(140, 140, 0xFF224466u + i * 8, 2));
    }
    App::asset().cacheBitmapData("skin", rt::PictureData::create(100, 80, 0xFF3388CC, 2));
  }
  void frame() {
    clock.advance(runtime.frameLength());
    runtime.frame();
    if (runtime.stage().needsDrawing()) {
      runtime.stage().draw(*canvas);
      canvas->present();
    }
  }
};

struct Card : Box {
  Ref<Image> picture = velora::make<Image>();
  void createChildren() override {
    // The names of the two children are the keys of the records in FlingFrame. Whoever changes one
    // has to change the other.
    picture->setName("picture");
    add(picture);
    auto label = velora::make<Label>();
    label->setName("label");
    label->setSize(16);
    label->setSize(140, 24);
    label->setY(112);
    add(label);
  }
};

void FlingFrame(benchmark::State& state) {
  Framework game;
  auto list = velora::make<FlingList>();
  list->repeatX = 5;
  list->repeatY = 3;
  list->spaceX = list->spaceY = 5;
  list->setDirection("horizon");
  // Five columns of 140 with a gap of 5 after each make 725, and three such rows make 435.
  list->setOnePageSize(725);
  list->setSize(725, 435);
  list->setRenderClass<Card>();
  Value::List entries;
  for (int i = 0; i < 200; ++i) {
    entries.push_back(
        Value::Record{{"picture", Value::of(App::asset().getBitmapData("card" + std::to_string(i % 20)))},
                      {"label", std::to_string(i)}});
  }
  list->setDataSource(entries);
  App::stage().add(list);
  game.frame();
  // The press is not released before the loop, so the moves there drag the list.
  game.runtime.input().press({700, 200});
  game.frame();
  int x = 700;
  for (auto _ : state) {
    // Drags left by 40 a frame and jumps back to 640 once x is 100 or less: 700, 660 and so on to
    // 100, then 640, 600 and so on to 80, then 640 again.
    x = x > 100 ? x - 40 : 640;
    game.runtime.input().move({static_cast<double>(x), 200});
    game.frame();
  }
}
BENCHMARK(FlingFrame)->Unit(benchmark::kMillisecond);

void SamePicturesBare(benchmark::State& state) {
  Framework game;
  int x = 0;
  for (auto _ : state) {
    // Shifts the grid as a moving list would: 40, 80, 120, then 160 % 145 = 15. While it is
    // shifted, part of a sixth column comes in at the right, hence 18 pictures and not 15.
    x = (x + 40) % 145;
    game.canvas->clear(0xFF000000);
    for (int i = 0; i < 18; ++i) {
      const auto picture = App::asset().getBitmapData("card" + std::to_string(i));
      game.canvas->picture(*picture, picture->rect(), rt::Matrix::move(i % 6 * 145 - x, i / 6 * 145), 1);
    }
    game.canvas->present();
  }
}
BENCHMARK(SamePicturesBare)->Unit(benchmark::kMillisecond);

struct Window : NitekoWindow {
  void createChildren() override {
    NitekoWindow::createChildren();
    // Each panel starts 10 further in and is 20 smaller both ways, so the three lie centred inside
    // one another: 780 by 460, 760 by 440, 740 by 420.
    for (int i = 0; i < 3; ++i) {
      auto panel = velora::make<Image>();
      addElement(panel, i * 10, i * 10);
      panel->setBitmapData(App::asset().getBitmapData("skin"));
      panel->setSizeGrid("20,20,20,20");
      panel->setSize(780 - i * 20, 460 - i * 20);
    }
    for (int i = 0; i < 60; ++i) {
      auto button = velora::make<Button>("skin", "按钮" + std::to_string(i));
      button->setLabelSize(14);
      addElement(button, i % 8 * 98, i / 8 * 55);
    }
    onCompCreated();
  }
};

// The time covers building the window, showing it, one frame and closing it.
void OpenWindowOf60Controls(benchmark::State& state) {
  Framework game;
  for (auto _ : state) {
    auto window = velora::make<Window>();
    window->show();
    game.frame();
    window->close();
  }
}
BENCHMARK(OpenWindowOf60Controls)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
