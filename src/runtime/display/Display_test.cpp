// The display tree as its users meet it: order, measures, masks, events. Drawing is checked by reading
// pixels.

#include <gtest/gtest.h>

#include "runtime/display/Picture.h"
#include "runtime/display/Seen.h"
#include "runtime/display/Shape.h"
#include "runtime/display/Stage.h"
#include "runtime/text/TextField.h"

namespace velora::rt {
namespace {

constexpr Pixel kRed = 0xFFFF0000, kGreen = 0xFF00FF00, kBlue = 0xFF0000FF;

// An alpha of 0 makes a shape that shows nothing yet keeps its width and height, which the mask
// and pointer tests rely on.
Ref<Shape> block(double width, double height, std::uint32_t colour, double alpha = 1) {
  auto shape = make<Shape>();
  shape->rect({0, 0, width, height}, {.fill = colour, .fillAlpha = alpha});
  return shape;
}

class DisplayTest : public testing::Test {
 protected:
  DisplayTest() {
    stage->fit(200, 120);  // 4 units a pixel
    // The second size puts 480 units on 480 pixels, so one number serves as design unit and as
    // pixel in the tests below.
    stage->fit(800, 480);
    stage->background = 0xFF000000;
  }
  Ref<PictureData> shot() {
    // Without clearing, what an earlier shot left on the canvas could show through in the next
    // one.
    canvas->clear(0);
    stage->draw(*canvas);
    return canvas->read();
  }
  // Draws the whole stage anew on each call, so a test can change something and read the result at
  // once, but afterwards the stage no longer counts as waiting to be drawn.
  Pixel seen(double x, double y) { return shot()->at(x, y); }

  std::unique_ptr<Canvas> canvas = Canvas::inMemory(800, 480);
  Ref<Stage> stage = make<Stage>();
  // Declared last and so destroyed first: the scope the listeners are tied to goes before the
  // stage and the canvas.
  Scope scope;
};

TEST_F(DisplayTest, AddingTakesAnObjectFromItsOldParentAndTellsWhoListens) {
  auto first = make<Container>(), second = make<Container>();
  auto child = block(10, 10, 0xFF0000);
  std::string heard;
  child->on(scope, Event::Added, [&] { heard += "+"; });
  child->on(scope, Event::Removed, [&] { heard += "-"; });
  child->on(scope, Event::AddedToStage, [&] { heard += "S"; });
  child->on(scope, Event::RemovedFromStage, [&] { heard += "s"; });
  first->add(child);
  stage->add(first);
  // The child leaves the stage ("s") before it leaves its parent ("-") and arrives in the new one
  // ("+"). No second "S" follows, because `second` is not on the stage.
  second->add(child);
  EXPECT_EQ(first->count(), 0);
  EXPECT_EQ(child->parent(), second.get());
  EXPECT_EQ(heard, "+Ss-+");
  second->add(second);  // an object cannot hold itself
  EXPECT_EQ(second->parent(), nullptr);
}

TEST_F(DisplayTest, ChildrenKeepTheirOrderThroughMoves) {
  auto box = make<Container>();
  std::vector<Ref<Shape>> shapes;
  for (const char* name : {"a", "b", "c", "d"}) {
    shapes.push_back(block(1, 1, 0));
    shapes.back()->setName(name);
    box->add(shapes.back());
  }
  const auto order = [&] {
    std::string names;
    for (const auto& child : box->children()) names += child->name();
    return names;
  };
  // The index counts in the list without the moved child: taking "a" out leaves "bcd", and place 2
  // in that gives "bcad".
  box->setIndex(shapes[0].get(), 2);
  EXPECT_EQ(order(), "bcad");
  // "d" is in the box already, so this moves it to the front instead of holding it twice.
  box->addAt(shapes[3], 0);
  EXPECT_EQ(order(), "dbca");
  box->swap(shapes[3].get(), shapes[0].get());
  EXPECT_EQ(order(), "abcd");
  box->sort([](const auto& x, const auto& y) { return x.name() > y.name(); });
  EXPECT_EQ(order(), "dcba");
  EXPECT_EQ(box->child("c"), shapes[2].get());
}

TEST_F(DisplayTest, MeasuresWhatIsDrawnAndConvertsBetweenAnyTwoObjects) {
  auto box = make<Container>();
  auto left = block(10, 20, 0), right = block(10, 10, 0);
  left->setPosition(-5, 0);
  right->setPosition(20, 5);
  right->setScaleX(-1);  // mirrors about its own origin: covers 10 to 20
  box->add(left);
  box->add(right);
  box->setPosition(100, 50);
  box->setScale(2);
  // In the box's units `left` covers x from -5 to 5 and `right` from 10 to 20, so together they
  // are 25 wide. Seen from the parent this is doubled and moved: 2 * -5 + 100 = 90 and 2 * 25 =
  // 50.
  EXPECT_EQ(box->localBounds(), (Rect{-5, 0, 25, 20}));
  EXPECT_EQ(box->bounds(), (Rect{90, 50, 50, 40}));
  right->setVisible(false);
  // Hidden children do not count: only the 10 units of `left` remain, times the box's scale of 2.
  EXPECT_EQ(box->width(), 20);
  // By way of the box: x is 20 - 3 = 17 through the mirroring and y is 5 + 1 = 6. From `left`,
  // which begins at -5, that is 17 + 5 = 22 and 6. Being hidden does not keep `right` from
  // converting.
  const Point there = right->convert({3, 1}, *left);
  EXPECT_DOUBLE_EQ(there.x, 22);
  EXPECT_DOUBLE_EQ(there.y, 6);
  // A width is set in the parent's units, so the box's own scale of 2 plays no part: 30 over 10
  // gives 3.
  left->setWidth(30);
  EXPECT_DOUBLE_EQ(left->scaleX(), 3);
}

TEST_F(DisplayTest, DrawsPlacedMirroredAndClearObjects) {
  auto data = PictureData::create(4, 2, kRed, 1);
  data->fill({2, 0, 2, 2}, kBlue);
  auto picture = make<Picture>(data);
  picture->setPosition(100, 100);
  picture->setScale(10);
  stage->add(picture);
  // One pixel of the data covers 10 units: 105 falls into column 0, which is red, and 135 into
  // column 3, which is blue.
  EXPECT_EQ(seen(105, 105), kRed);
  EXPECT_EQ(seen(135, 105), kBlue);
  // The picture now runs from 100 down to 60, so column 0 lies at 95 and column 3 at 65.
  picture->setScaleX(-10);
  EXPECT_EQ(seen(95, 105), kRed);
  EXPECT_EQ(seen(65, 105), kBlue);
  picture->setScaleX(10);
  // The part chosen moves to the object's origin: the blue half covers 100 to 120, and 125 is
  // already background.
  picture->setWindow(Rect{2, 0, 2, 2});
  EXPECT_EQ(seen(105, 105), kBlue);
  EXPECT_EQ(seen(125, 105), 0xFF000000);
  picture->setAlpha(0.5);
  EXPECT_NEAR(static_cast<double>(seen(105, 105) & 255), 128, 2);
  // Only the data is changed here, not the object that shows it, and the stage must still notice.
  // Half of green over black leaves about 128 in the green byte.
  data->fill(data->rect(), kGreen);  // edits show in whatever shares the picture
  EXPECT_TRUE(stage->needsDrawing());
  EXPECT_NEAR(static_cast<double>(seen(105, 105) >> 8 & 255), 128, 2);
}

TEST_F(DisplayTest, AStillStageNeedsNoDrawing) {
  auto shape = block(10, 10, 0xFF0000);
  stage->add(shape);
  // Drawing settles the stage; without it the new child alone would keep needsDrawing() true.
  shot();
  EXPECT_FALSE(stage->needsDrawing());
  shape->setX(0);  // where it is already
  EXPECT_FALSE(stage->needsDrawing());
  shape->setX(1);
  EXPECT_TRUE(stage->needsDrawing());
}

TEST_F(DisplayTest, MasksByAreaEvenWhenTheAreaIsClear) {
  auto box = make<Container>();
  box->add(block(100, 100, 0xFF0000));
  stage->add(box);
  auto window = block(50, 50, 0, 0);
  window->setPosition(25, 25);
  stage->add(window);
  box->setMask(window);
  EXPECT_EQ(seen(10, 10), 0xFF000000);
  EXPECT_EQ(seen(50, 50), kRed);
  // The pointer follows the mask as well: outside it the box does not answer, inside it the box
  // does. The window lies in front there, but a shape does not react to the pointer itself.
  EXPECT_EQ(stage->hit({10, 10}), nullptr);
  EXPECT_EQ(stage->hit({50, 50}), box.get());

  auto round = make<Shape>();  // no upright rectangle: composed
  round->ellipse({0, 0, 100, 100}, {.fill = 0, .fillAlpha = 0});
  // Replaces the first mask. This one has no parent at all and works nevertheless.
  box->setMask(round);
  // The corner is about 66 from the centre at (50, 50), beyond the radius of 50, although it lies
  // in the ellipse's bounds. (50, 95) is 45 away and inside.
  EXPECT_EQ(seen(3, 3), 0xFF000000);
  EXPECT_EQ(seen(50, 50), kRed);
  EXPECT_EQ(seen(50, 95), kRed);
  round->setX(50);  // the mask moves, the picture follows
  EXPECT_EQ(seen(20, 50), 0xFF000000);
  box->setMask(nullptr);
  EXPECT_EQ(seen(10, 10), kRed);
}

TEST_F(DisplayTest, FiltersChangeTheWholeAndGoAgain) {
  auto box = make<Container>();
  box->setPosition(50, 50);
  box->add(block(20, 20, 0x0000FF));
  stage->add(box);
  box->setFilters({Glow{.colour = 0xFFFFFF, .alpha = 1, .blurX = 8, .blurY = 8, .strength = 10}});
  // Three pixels left of the box, where only the glow can bring blue onto the black background.
  EXPECT_GT(seen(47, 60) & 255, 100u);
  EXPECT_EQ(seen(60, 60), kBlue);
  box->setFilters({ColourMatrix::grey()});
  EXPECT_EQ(seen(60, 60), 0xFF151515);  // 0.082 of 255
  box->setFilters({});
  box->setColourOffset({.red = 100});
  // The offset is added to the red byte alone: 0 + 100 is 0x64. That no grey is left shows that
  // the empty list took the filters away.
  EXPECT_EQ(seen(60, 60), 0xFF6400FF);
  box->setColourOffset({});
  EXPECT_EQ(seen(60, 60), kBlue);
}

TEST_F(DisplayTest, LettersThatShineAreSharpAgainAfterAZoom) {
  // Shows the text at the scale `before`, then at 1.4, and returns the last image. Started at 1.4
  // it never zooms, so that run is the measure for the one that does.
  const auto shining = [&](double before) {
    auto text = make<TextField>();
    text->setText("夜店 88");
    text->setFilters({Glow{.colour = 0x00FFFF}});
    auto box = make<Container>();
    box->add(text);
    // The lambda runs twice on one stage; the first run's text must not lie under the second's.
    stage->removeChildren();
    stage->add(box);
    // One shot may leave the stage asking for another, so each scale is drawn until it is still;
    // an earlier image could hold stretched letters.
    for (const double scale : {before, 1.4}) {
      box->setScale(scale);
      while (stage->needsDrawing()) shot();
    }
    return shot()->pixels();
  };
  EXPECT_TRUE(shining(1) == shining(1.4));
}

TEST_F(DisplayTest, AScrollRectangleShowsItsPartAtTheOrigin) {
  auto box = make<Container>();
  box->add(block(50, 50, 0xFF0000));
  auto far = block(50, 50, 0x00FF00);
  far->setPosition(100, 0);
  box->add(far);
  stage->add(box);
  box->setScrollRect(Rect{100, 0, 30, 30});
  // The point at 10 is 110 in the box's own units, where `far` lies. At 40 the window of 30 has
  // ended, although `far` goes on.
  EXPECT_EQ(seen(10, 10), kGreen);
  EXPECT_EQ(seen(40, 10), 0xFF000000);
  EXPECT_EQ(box->bounds(), (Rect{0, 0, 30, 30}));
  // Conversion takes the scrolling into account: 5 in `far` is 105 in the box, less the 100
  // scrolled away.
  EXPECT_EQ(far->toStage({5, 5}), (Point{5, 5}));
}

TEST_F(DisplayTest, APictureOfAHiddenSubtree) {
  auto box = make<Container>();
  box->add(block(10, 10, 0xFF0000));
  box->setPosition(500, 500);
  box->setVisible(false);
  auto picture = PictureData::create(20, 20, kBlue, 2);
  // The box's own position and visibility are left out and the matrix given takes their place, so
  // the block covers 10 to 20 of the picture and not something near 500.
  picture->draw(*box, Matrix::move(10, 10));
  EXPECT_EQ(picture->at(5, 5), kBlue);
  EXPECT_EQ(picture->at(15, 15), kRed);
}

TEST_F(DisplayTest, PicturesCopyRegionsAndChannels) {
  auto from = PictureData::create(10, 10, 0x80204060, 1);
  auto into = PictureData::create(10, 10, 0xFFFFFFFF, 1);
  // The source has only 5 by 5 pixels from (5, 5) on. Put at x = -2 they reach up to 3, so columns
  // 0 to 2 of rows 0 to 4 change and column 3 does not.
  into->copy(*from, {5, 5, 20, 20}, {-2, 0});  // sticks out on both
  EXPECT_EQ(into->at(2, 4), 0x80204060);
  EXPECT_EQ(into->at(3, 4), 0xFFFFFFFF);
  into->copyChannel(*from, {0, 0, 10, 10}, {0, 0}, Channel::Alpha, Channel::Green);
  EXPECT_EQ(into->at(9, 9), 0xFFFF80FF);
  auto dense = PictureData::create(10, 10, 0, 2);
  // Places are units here too, whatever the density: 4 units put at 1 end at 5, between the two
  // points read.
  dense->copy(*from, {0, 0, 4, 4}, {1, 1});
  EXPECT_EQ(dense->at(4.9, 4.9), 0x80204060);
  EXPECT_EQ(dense->at(5.1, 5.1), 0u);
  EXPECT_FALSE(PictureData::decode({1, 2, 3}));
}

TEST_F(DisplayTest, PixelsThatCanBeMadeAgainAreThereWhileTheyAreRead) {
  int made = 0;
  // No pixels are handed over, only the function that makes them, and it is not called before
  // somebody reads.
  const auto picture = PictureData::take(2, 1, {}, 1, [&] { return ++made, std::vector<Pixel>{5, 6}; });
  EXPECT_EQ(made, 0);
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(picture->at(1, 0), 6u);
    // A tidy() that follows a read spares the pixels, so three rounds of reading and tidying need
    // them made once.
    PictureData::tidy();
  }
  EXPECT_EQ(made, 1);
  // The second tidy() in a row with no read between gives the pixels up, and part() has them made
  // again.
  PictureData::tidy();
  EXPECT_EQ(picture->part({1, 0, 1, 1})->at(0, 0), 6u);
  EXPECT_EQ(made, 2);
  // From here on the function would bring back the old 6, so the pixels must outlast two passes
  // that would otherwise drop them.
  picture->edit()[1] = 7;
  for (int i = 0; i < 2; ++i) PictureData::tidy();
  EXPECT_EQ(picture->at(1, 0), 7u) << "what was written cannot be made again";
}

TEST_F(DisplayTest, TheFrontMostThatTakesThePointerAnswers) {
  auto back = make<Container>(), front = make<Container>();
  back->add(block(100, 100, 0));
  front->add(block(50, 50, 0, 0));  // clear, and still in the way
  stage->add(back);
  stage->add(front);
  EXPECT_EQ(stage->hit({10, 10}), front.get());
  EXPECT_EQ(stage->hit({70, 70}), back.get());
  // This takes out the container itself but not what is inside: `inner`, added below, answers in
  // its own name.
  front->setTakesPointer(false);
  EXPECT_EQ(stage->hit({10, 10}), back.get());
  auto inner = make<Container>();
  inner->add(block(20, 20, 0));
  front->add(inner);
  EXPECT_EQ(stage->hit({10, 10}), inner.get());
  front->setTakesPointer(true);
  // The children still give the container its area, but it answers in their place.
  front->setChildrenTakePointer(false);
  EXPECT_EQ(stage->hit({10, 10}), front.get());
  // The inverse of a flat matrix sends every point to the origin, which lies inside the block. So
  // `front` would answer everywhere if flatness were not ruled out.
  front->setWidth(0);  // what has no area lies nowhere
  EXPECT_EQ(stage->hit({10, 10}), back.get());
  EXPECT_FALSE(front->covers({0, 0}));
}

TEST_F(DisplayTest, WhatIsSeenAtAPlaceAnswersThere) {
  // Two plants, the second one before the first; only the left half of one and the right half of the other are
  // solid.
  const auto plant = [this](double solidFrom, double x) {
    auto data = PictureData::create(40, 40, 0, 1);
    data->fill({solidFrom, 0, 20, 40}, kGreen);
    auto pot = make<Shaped>();
    pot->add(make<Picture>(data));
    pot->setX(x);
    stage->add(pot);
    return pot;
  };
  // `behind` is solid from 0 to 20 on the stage. `front` spans 10 to 50 but is solid only from 30
  // to 50.
  const auto behind = plant(0, 0), front = plant(20, 10);
  const auto seen = [&](double x) {
    SeenAt<DisplayObject*> found({x, 5});
    // Offered from front to back, the same order in which the stage lets its children answer.
    for (const auto& each : {front, behind}) found.offer(each.get(), each.get());
    return found.found();
  };
  const struct {
    double x;
    DisplayObject* answers;
  } cases[] = {{5, behind.get()}, {15, behind.get()}, {25, nullptr}, {35, front.get()}, {60, nullptr}};
  for (const auto& c : cases) {
    EXPECT_EQ(seen(c.x), c.answers) << c.x;
    EXPECT_EQ(stage->hit({c.x, 5}), c.answers) << c.x;
  }
  // Now both solid halves cover 20 to 40, and only the order can decide.
  front->setX(0);
  behind->setX(20);
  EXPECT_EQ(seen(25), front.get()) << "both are solid there";
  const auto room = make<Container>();
  stage->add(room);
  room->add(front);
  // `front` is itself still visible; that its parent is hidden is enough to take it out.
  room->setVisible(false);
  EXPECT_EQ(seen(25), behind.get());
}

TEST_F(DisplayTest, ATextOnAButtonLetsItsTapsThroughUntilSomebodyListensToIt) {
  auto panel = make<Container>(), button = make<Container>();
  auto text = make<TextField>();
  text->setText("500");
  button->add(block(100, 50, 0));
  panel->add(block(200, 200, 0));
  panel->add(button);
  panel->add(text);
  stage->add(panel);
  // The text is the button's neighbour and not its child, so the tap goes to whatever lies beneath
  // it and not to its parent, the panel.
  EXPECT_EQ(stage->hit({10, 10}), button.get());
  text->setY(100);
  EXPECT_EQ(stage->hit({10, 110}), panel.get());
  // A listener for any pointer event shown here, even one that does nothing, makes the text answer
  // itself.
  text->on(scope, PointerEvent::RollOver, [] {});
  EXPECT_EQ(stage->hit({10, 110}), text.get());
}

TEST_F(DisplayTest, EventsBubbleByPriorityUntilStopped) {
  auto outer = make<Container>(), inner = make<Container>();
  stage->add(outer);
  outer->add(inner);
  std::string heard;
  inner->on(scope, Event::Change, [&] { heard += "a"; });
  inner->on(
      scope, Event::Change, [&] { heard += "b"; }, 5);
  // Declared ahead of the listener so that the listener can end its own subscription while it
  // runs.
  Subscription once;
  once = outer->on(scope, Event::Change, [&](Event& e) {
    heard += e.target() == inner.get() ? "c" : "?";
    once.end();
    e.stop();
  });
  stage->on(scope, Event::Change, [&] { heard += "d"; });
  inner->send(Event(Event::Change.name, true));
  EXPECT_EQ(heard, "bac");
  // The listener on `outer` has ended and no longer stops the event, so it reaches the stage: "ba"
  // and then "d".
  inner->send(Event(Event::Change.name, true));
  EXPECT_EQ(heard, "bacbad");
  inner->send(Event(Event::Change.name));  // does not bubble
  EXPECT_EQ(heard, "bacbadba");
}

}  // namespace
}  // namespace velora::rt
