// A frame of 400 moving sprites, 60 of them with children, drawn through the display tree and by bare SDL
// calls for the same textures at the same places. The tree may cost at most 1.3 times as much.

#include <benchmark/benchmark.h>

#include "runtime/display/Picture.h"
#include "runtime/display/Stage.h"

namespace {

using namespace velora;
using namespace velora::rt;

constexpr int kSprites = 400, kWithChildren = 60, kKinds = 20, kSize = 48;

struct Scene {
  std::unique_ptr<Canvas> canvas = Canvas::inMemory(800, 480);
  Ref<Stage> stage = make<Stage>();
  std::vector<Ref<PictureData>> pictures;
  std::vector<Ref<DisplayObject>> movers;

  Scene() {
    stage->fit(800, 480);
    for (int i = 0; i < kKinds; ++i) {
      auto picture = PictureData::create(kSize, kSize, 0, 2);
      // The largest value ORed in is 19 * 12345 + 47 * 4 = 234743, below 2^24, so the alpha byte
      // stays 0xC0 and the sprites are translucent.
      for (int y = 0; y < kSize; ++y) picture->fill({0, y * 1.0, kSize, 1}, 0xC0000000 | (i * 12345 + y * 4));
      pictures.push_back(picture);
    }
    for (int i = 0; i < kSprites; ++i) {
      Ref<DisplayObject> mover = make<Picture>(pictures[i % kKinds]);
      if (i < kWithChildren) {
        auto box = make<Container>();
        box->add(mover);
        auto badge = make<Picture>(pictures[(i + 1) % kKinds]);
        badge->setPosition(10, -20);
        box->add(badge);
        // From here on the box stands for the sprite, so one setPosition moves both pictures and
        // the badge needs no move of its own.
        mover = box;
      }
      stage->add(mover);
      movers.push_back(mover);
    }
  }

  // Depends on nothing but sprite and frame, and both benchmarks call it, so they draw at the same
  // places. Sprite 10 in frame 100 goes to x = (370 + 300) % 750 = 670 and y = (610 + 200) % 430 =
  // 380.
  static Point place(int sprite, int frame) {
    return {static_cast<double>((sprite * 37 + frame * 3) % 750),
            static_cast<double>((sprite * 61 + frame * 2) % 430)};
  }
};

void DisplayTree(benchmark::State& state) {
  Scene scene;
  int frame = 0;
  for (auto _ : state) {
    ++frame;
    for (int i = 0; i < kSprites; ++i) {
      const Point at = Scene::place(i, frame);
      scene.movers[i]->setPosition(at.x, at.y);
    }
    scene.stage->draw(*scene.canvas);
    scene.canvas->present();
  }
}
BENCHMARK(DisplayTree)->Unit(benchmark::kMillisecond)->Repetitions(5)->ReportAggregatesOnly();

void BareSdl(benchmark::State& state) {
  auto canvas = Canvas::inMemory(800, 480);
  SDL_Renderer* renderer = canvas->renderer();
  std::vector<SDL_Texture*> textures;
  for (int i = 0; i < kKinds; ++i) {  // as large as they are shown, like those of the tree
    std::vector<Pixel> pixels(kSize * kSize);
    // p / kSize is the row, so this gives the same stripes as the fill calls in Scene: p = 100
    // lies in row 2 and adds 8.
    for (int p = 0; p < kSize * kSize; ++p) pixels[p] = 0xC0000000 | (i * 12345 + p / kSize * 4);
    SDL_Texture* texture =
        SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, kSize, kSize);
    SDL_UpdateTexture(texture, nullptr, pixels.data(), kSize * 4);
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    textures.push_back(texture);
  }
  int frame = 0;
  for (auto _ : state) {
    ++frame;
    SDL_SetRenderDrawColor(renderer, 27, 15, 46, 255);
    SDL_RenderClear(renderer);
    for (int i = 0; i < kSprites; ++i) {
      const Point at = Scene::place(i, frame);
      const SDL_Rect to{static_cast<int>(at.x), static_cast<int>(at.y), kSize, kSize};
      SDL_RenderCopy(renderer, textures[i % kKinds], nullptr, &to);
      if (i < kWithChildren) {
        // The same offset as the badge in Scene. It is drawn right after its own sprite, so that
        // overlapping pictures cover each other in the order of the tree.
        const SDL_Rect badge{to.x + 10, to.y - 20, kSize, kSize};
        SDL_RenderCopy(renderer, textures[(i + 1) % kKinds], nullptr, &badge);
      }
    }
    SDL_RenderPresent(renderer);
  }
}
BENCHMARK(BareSdl)->Unit(benchmark::kMillisecond)->Repetitions(5)->ReportAggregatesOnly();

// Draws once, then only asks whether another drawing is due. The counter holds the number of
// iterations in which it was, so 0 means that an unchanged stage asks for none.
void StillScreen(benchmark::State& state) {
  Scene scene;
  scene.stage->draw(*scene.canvas);
  int drawn = 0;
  for (auto _ : state) {
    if (scene.stage->needsDrawing()) ++drawn;
  }
  state.counters["drawn"] = drawn;
}
BENCHMARK(StillScreen);

}  // namespace

BENCHMARK_MAIN();
