// A canvas without a graphics card draws only what has changed. Whatever happens to a scene, its picture is
// the one that a new canvas makes of it.

#include "runtime/display/Canvas.h"

#include <gtest/gtest.h>

#include <random>

#include "runtime/display/Picture.h"
#include "runtime/display/Shape.h"
#include "runtime/display/Stage.h"

namespace velora::rt {
namespace {

// Makes a random scene of four containers and seven shared pictures, and changes it one step at a
// time. The scene draws its random numbers from one generator, so a seed named in a failure brings
// the same scene and changes back.
class Scenery {
 public:
  explicit Scenery(unsigned seed) : chance_(seed) {
    for (int i = 0; i < 6; ++i) {
      auto data = PictureData::create(below(90) + 10, below(90) + 10, 0, i % 2 + 1);
      dye(*data);
      pictures_.push_back(data);
    }
    pictures_.push_back(PictureData::create(700, 500, 0, 2));  // drawn in several pieces
    dye(*pictures_.back());
    for (int i = 0; i < 4; ++i) boxes_.push_back(make<Container>());
    for (const auto& box : boxes_) stage->add(box);
    stage->fit(400, 240);
  }

  /// Some change that a game could make, to the boxes from `lowest` on.
  void change(int lowest = 0) {
    // `lowest` must be below 4, since below(0) would divide by zero. With 2, box 2 or 3 is picked,
    // and the lower two keep their children and settings.
    auto& box = *boxes_[lowest + below(4 - lowest)];
    const int many = box.count();
    DisplayObject* one = many ? box.childAt(below(many)) : nullptr;
    // Cases 0 to 2 add a child and only case 3 removes one, so boxes tend to fill up. 12, 13 and
    // 14 fall to the default, which nudges a child by -10 to 10 either way.
    switch (below(15)) {
      case 0:
      case 1:
      case 2:
        return box.addAt(thing(), below(many + 1));
      case 3:
        return box.removeChild(one);
      case 4:
        if (many) box.setIndex(one, below(many));
        return;
      case 5:
        return box.setPosition(below(100) - 50, below(60) - 30);
      case 6:
        return box.setScale(0.4 + below(20) / 10.0);
      case 7:
        return box.setAlpha(below(4) / 3.0);
      case 8:
        // The pictures are shared between the boxes, so this can change what a box below `lowest`
        // shows, although that box itself is left alone.
        return dye(*pictures_[below(static_cast<int>(pictures_.size()))]);
      case 9:
        return box.setScrollRect(below(2) ? std::optional(Rect{0, 0, 150.0 + below(300), 200})
                                          : std::nullopt);
      case 10:
        return box.setFilters(below(3) ? std::vector<Filter>{}
                                       : std::vector<Filter>{Glow{.colour = 0x00FFFF}});
      case 11:
        return box.setMask(below(2) ? thing() : nullptr);
      default:
        if (one) one->setPosition(one->x() + below(21) - 10, one->y() + below(21) - 10);
    }
  }

  // From 0 to limit - 1; `limit` must be above zero.
  int below(int limit) { return static_cast<int>(chance_() % static_cast<unsigned>(limit)); }

  Ref<Stage> stage = make<Stage>();

 private:
  // Neighbouring pixels get different values, so that a picture drawn one pixel off shows up in a
  // comparison. Half the time the alpha is forced to opaque, otherwise it varies with the rest.
  // changed() has to follow the writing, because textures already made are kept until then.
  void dye(PictureData& data) {
    auto& pixels = data.edit();
    const unsigned colour = chance_(), alpha = below(2) ? 0xFF000000 : 0;
    for (std::size_t i = 0; i < pixels.size(); ++i) {
      pixels[i] = (colour + static_cast<unsigned>(i) * 0x01030507u) | alpha;
    }
    data.changed();
  }

  Ref<DisplayObject> thing() {
    Ref<DisplayObject> made;
    const auto& data = pictures_[below(static_cast<int>(pictures_.size()))];
    // Kinds 0 to 2 are pictures, 0 through a window onto a part; 3 is a stretched picture, 4 a
    // rectangle and 5 an ellipse.
    if (const int kind = below(6); kind < 3) {
      auto picture = make<Picture>(data);
      if (kind == 0) picture->setWindow(Rect{3, 5, data->width() / 2, data->height() / 2});
      made = picture;
    } else if (kind == 3) {
      made = make<Picture>(PictureData::stretched(data, {4, 4, 4, 4}, 120, 70));
    } else {
      auto shape = make<Shape>();
      const Shape::Paint paint{.fill = chance_() & 0xFFFFFF, .fillAlpha = below(4) / 3.0};
      kind == 4 ? shape->rect({0, 0, 80, 50}, paint) : shape->ellipse({0, 0, 60, 90}, paint);
      made = shape;
    }
    made->setPosition(below(800), below(480));
    // One in three is mirrored, at -1 or -1.5 times its width.
    if (below(3) == 0) made->setScaleX(-1 - below(2) / 2.0);
    if (below(5) == 0) made->setScaleY(-0.7);
    if (below(5) == 0) made->setRotation(below(360));
    return made;
  }

  std::mt19937 chance_;
  std::vector<Ref<PictureData>> pictures_;
  std::vector<Ref<Container>> boxes_;
};

TEST(Canvas, DrawingOnlyWhatChangedLeavesNothingStale) {
  for (unsigned seed = 1; seed <= 12; ++seed) {
    Scenery scene(seed);
    const auto canvas = Canvas::inMemory(400, 240);
    for (int frame = 0; frame < 60; ++frame) {
      // Three frames in four get a single change, the others eight at once, so both small and
      // scattered differences occur.
      for (int changes = scene.below(4) ? 1 : 8; changes > 0; --changes) scene.change();
      do {  // what was kept at another scale is made anew once that has settled
        scene.stage->draw(*canvas);
        canvas->present();
      } while (scene.stage->needsDrawing());
      // This canvas remembers no earlier picture, so it has to draw everything. read() draws what
      // is still outstanding, which is why present() isn't needed here.
      const auto anew = Canvas::inMemory(400, 240);
      scene.stage->draw(*anew);
      ASSERT_TRUE(canvas->read()->pixels() == anew->read()->pixels())
          << "seed " << seed << ", frame " << frame;
    }
  }
}

TEST(Canvas, WhatLiesLowestMayRestForLongAndChangeAgain) {
  for (unsigned seed = 1; seed <= 3; ++seed) {
    Scenery scene(seed);
    for (int i = 0; i < 30; ++i) scene.change();
    const auto canvas = Canvas::inMemory(400, 240);
    for (int frame = 0; frame < 400; ++frame) {
      // Boxes 0 and 1 are left alone except in frames 149 and 299, when any box may be picked.
      scene.change(frame % 150 == 149 ? 0 : 2);
      do {
        scene.stage->draw(*canvas);
        canvas->present();
      } while (scene.stage->needsDrawing());
      // Compares the first five frames of each 150 and otherwise every tenth. The change in frame
      // 149 is thus checked from 150 to 154, right after the long rest ends.
      if (frame % 150 > 4 && frame % 10) continue;
      const auto anew = Canvas::inMemory(400, 240);
      scene.stage->draw(*anew);
      ASSERT_TRUE(canvas->read()->pixels() == anew->read()->pixels())
          << "seed " << seed << ", frame " << frame;
    }
  }
}

/// In a window, where SDL draws later.
TEST(Canvas, ACoverDarkensOnceWhereTwoChangesCross) {
  // The 0 keeps a driver that the environment already names. It must be set before SDL starts its
  // video part, which reads it.
  setenv("SDL_VIDEODRIVER", "dummy", 0);
  ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_VIDEO), 0);
  SDL_Window* window = SDL_CreateWindow("test", 0, 0, 400, 400, 0);
  const auto ground = PictureData::create(400, 400, 0xFFFFFFFF, 1);
  const auto draw = [&](Canvas& canvas, int step) {
    canvas.clear(0xFF000000);
    canvas.picture(*ground, ground->rect(), {}, 1);
    canvas.rectangle({50.0 + step, 200, 200, 5}, {}, 0x20FF0000);
    canvas.rectangle({200, 50.0 + step, 5, 200}, {}, 0x2000FF00);
    // A half transparent cover shows whether an area is drawn twice: white 255 becomes about 127
    // under it, but about 63 if it is laid on again. The two strips cross at (200, 200), where the
    // areas they change overlap.
    canvas.rectangle({0, 0, 400, 400}, {}, 0x80000000);
    return canvas.read();
  };
  auto canvas = std::make_unique<Canvas>(SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE));
  for (int picture = 0; picture < 200; ++picture) {  // the ground comes to rest below what moves
    // The step runs from 0 to 19 and then jumps back, so the strips move both by one pixel and by
    // nineteen.
    const auto shown = draw(*canvas, picture % 20), anew = draw(*Canvas::inMemory(400, 400), picture % 20);
    EXPECT_TRUE(shown->pixels() == anew->pixels()) << picture;
  }
  // The canvas owns the renderer that draws into the window, so it has to go before the window
  // does.
  canvas = nullptr;
  SDL_DestroyWindow(window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

TEST(Canvas, AMovingPictureIsScaledOnce) {
  const auto canvas = Canvas::inMemory(100, 20);
  const auto data = PictureData::create(11, 11, 0, 1);
  for (std::size_t i = 0; i < data->edit().size(); ++i) data->edit()[i] = 0xFF000000 | Pixel(i * 0x1234567);
  std::vector<Pixel> first;
  // Rounding both edges would give different widths: from 0 to 15.4 is 15 pixels, but from 20.2 to
  // 35.6 is 20 to 36, so 16. The 15 by 15 pixels compared lie within either size and must not
  // depend on the position.
  for (const double x : {0.0, 20.2, 40.4, 60.6, 80.8}) {  // 15.4 pixels are 15 or 16
    canvas->clear(0xFF000000);
    canvas->picture(*data, data->rect(), Matrix::move(x, 0) * Matrix::scale(1.4, 1.4), 1);
    const auto shown = canvas->read()->cut({std::round(x), 0, 15, 15})->pixels();
    if (first.empty()) first = shown;
    EXPECT_EQ(shown, first) << x;
  }
}

TEST(Canvas, DrawsNothingTwiceAndWhatWasDrawnBesidesItAgain) {
  const auto canvas = Canvas::inMemory(40, 30);
  const auto draw = [&](double x) {
    canvas->clear(0xFF000000);
    canvas->rectangle({x, 0, 10, 10}, {}, 0xFFFF0000);
    canvas->present();
  };
  draw(0);
  const SDL_Rect all{0, 0, 40, 30};
  SDL_SetRenderDrawColor(canvas->renderer(), 0, 0, 255, 255);
  SDL_RenderFillRect(canvas->renderer(), &all);  // behind its back: what it leaves alone stays blue
  // Only the old square at 0 and the new one at 20 differ from the last picture. So (5, 5) turns
  // black and (25, 5) red, while (5, 25) belongs to neither and keeps the blue.
  draw(20);
  EXPECT_EQ(canvas->read()->at(5, 5), 0xFF000000);
  EXPECT_EQ(canvas->read()->at(25, 5), 0xFFFF0000);
  EXPECT_EQ(canvas->read()->at(5, 25), 0xFF0000FF);
  // Without a clear() this adds to the picture already presented. The next draw(20) has to remove
  // the green everywhere, not just around its square.
  canvas->rectangle({0, 0, 40, 30}, {}, 0xFF00FF00);  // after the picture was there
  EXPECT_EQ(canvas->read()->at(5, 25), 0xFF00FF00);
  draw(20);
  EXPECT_EQ(canvas->read()->at(5, 25), 0xFF000000);
  // The next picture equals the last one, so by comparison alone nothing would be drawn and the
  // fill would stay. resize() must make the canvas forget what it showed, even at the same size.
  canvas->resize(40, 30);  // the window has a new surface
  SDL_RenderFillRect(canvas->renderer(), &all);
  draw(20);
  EXPECT_EQ(canvas->read()->at(5, 25), 0xFF000000);
}

/// What SDL's own scaling would draw, without keeping anything.
TEST(Canvas, LeavesNoGapBetweenNeighbours) {
  constexpr double kSize = 20;
  const auto tile = PictureData::create(kSize, kSize, 0xFFFFFFFF);
  for (const double scale : {1.5, 2.25, 1080 / 480.0, 0.7}) {
    for (int step = 0; step < 60; ++step) {
      const auto canvas = Canvas::inMemory(90, 90);
      canvas->clear(0xFF000000);
      for (int i = 0; i < 100; ++i) {
        // Ten by ten tiles, starting 40 units outside the corner and shifted by sixths and
        // sevenths of a unit, so that edges fall on many fractions of a pixel. Even at scale 0.7
        // and the last step they reach past pixel 105, so the 90 by 90 target is covered.
        const Point at{-kSize * 2 - step / 6.0 + i % 10 * kSize, -kSize * 2 - step / 7.0 + i / 10 * kSize};
        canvas->picture(*tile, tile->rect(), Matrix::scale(scale, scale) * Matrix::move(at.x, at.y), 1);
      }
      const auto seen = canvas->read();
      EXPECT_EQ(std::ranges::count(seen->pixels(), 0xFFFFFFFF), 90 * 90) << scale << ", " << step;
    }
  }
}

TEST(Canvas, KeepsPicturesAsTheRendererWouldScaleThem) {
  std::mt19937 chance(7);
  for (int round = 0; round < 60; ++round) {
    const int width = static_cast<int>(chance() % 700) + 2, height = static_cast<int>(chance() % 90) + 2;
    // Stays above half the size, for instance at least 352 for a width of 701, because a much
    // smaller picture would get a halved texture and differ from SDL's plain scaling. At most 951
    // by 136, it fits the canvas.
    const int toWidth = width / 2 + 2 + static_cast<int>(chance() % 600),
              toHeight = height / 2 + 2 + static_cast<int>(chance() % 90);
    std::vector<Pixel> pixels(static_cast<std::size_t>(width) * height);
    for (std::size_t i = 0; i < pixels.size(); ++i) {  // some clear and some opaque ones side by side
      const unsigned kind = static_cast<unsigned>(i / 16 % 3);
      // The clear pixels keep a random colour, which linear scaling mixes into their neighbours.
      pixels[i] = kind == 0 ? chance() : kind == 1 ? chance() | 0xFF000000 : chance() & 0xFFFFFF;
    }
    const Pixel ground = chance();
    const auto data = PictureData::take(width, height, pixels, 1);
    const auto canvas = Canvas::inMemory(1000, 200);
    canvas->clear(ground);
    canvas->picture(*data, data->rect(), Matrix::scale(1.0 * toWidth / width, 1.0 * toHeight / height), 1);
    const auto shown = canvas->read();

    const auto plain = Canvas::inMemory(1000, 200);
    plain->clear(ground);
    // Carries out the clear now. Left until read(), it would be painted over the texture that is
    // copied behind the canvas's back.
    plain->present();
    SDL_Texture* texture = SDL_CreateTexture(plain->renderer(), SDL_PIXELFORMAT_ARGB8888,
                                             SDL_TEXTUREACCESS_STATIC, width, height);
    SDL_UpdateTexture(texture, nullptr, pixels.data(), width * 4);
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    const SDL_Rect to{0, 0, toWidth, toHeight};
    SDL_RenderCopy(plain->renderer(), texture, nullptr, &to);
    ASSERT_TRUE(shown->pixels() == plain->read()->pixels())
        << width << "x" << height << " as " << toWidth << "x" << toHeight;
  }
}

}  // namespace
}  // namespace velora::rt
