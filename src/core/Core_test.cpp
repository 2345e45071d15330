// The small services of the core library: events, containers, scheduler, animation, colours, shake.

#include <gtest/gtest.h>

#include "base/Log.h"
#include "core/Animation.h"
#include "core/ColorChange.h"
#include "core/Containers.h"
#include "core/EventCenter.h"
#include "core/FrameManager.h"
#include "core/GameShake.h"
#include "runtime/TestRuntime.h"

namespace velora {
namespace {

// Google Test builds a new fixture for each test, so each one starts with a TestRuntime of its
// own.
struct CoreTest : testing::Test, rt::TestRuntime {};

// Writes its name into a text shared by several hearers, followed by the number if the context
// holds an int. The text thus shows who was called, in which order and with what.
struct Hearer : IActionListener {
  explicit Hearer(std::string& heard, std::string name) : heard(heard), name(std::move(name)) {}
  void onAction(const IEvent& event) override {
    heard += name;
    if (const int* number = std::any_cast<int>(&event.getContext())) heard += std::to_string(*number);
    // Runs after the name is written, so a test can change the listeners in the middle of an
    // action.
    if (then) then();
  }
  std::string& heard;
  std::string name;
  std::function<void()> then;
};

TEST_F(CoreTest, ActionsReachEveryListenerInOrderAndByACopy) {
  EventCenter& centre = EventCenter::instance();
  std::string heard;
  Hearer a(heard, "a"), b(heard, "b"), late(heard, "c");
  auto gone = std::make_unique<Hearer>(heard, "d");
  // The same listener is taken once for an action, and null not at all; both refusals are answered
  // with false.
  EXPECT_TRUE(centre.addActionListener(&a, 7));
  EXPECT_FALSE(centre.addActionListener(&a, 7));
  EXPECT_FALSE(centre.addActionListener(nullptr, 7));
  centre.addActionListener(&b, 7);
  centre.addActionListener(gone.get(), 7);
  centre.addActionListenerToWeakDispatcher(&a, 7);
  a.then = [&] {
    centre.removeActionListener(&b, 7);  // still called this time
    centre.addActionListener(&late, 7);  // not yet
    gone.reset();                        // can never be called again
    a.then = {};
  };
  centre.fireAction(5, 7);
  // b was removed during this action and is still heard, c was added and is not, and d is gone.
  // The second a comes from the weak dispatcher, after the ordinary listeners.
  EXPECT_EQ(heard, "a5b5a5");
  heard.clear();
  centre.fireAction({}, 7);
  // Now the changes count. c comes before the second a although it was added later, as the weak
  // dispatcher has its turn last. An empty context adds no number.
  EXPECT_EQ(heard, "aca");
  heard.clear();
  centre.fireAction({}, 7, 3);  // another source
  EXPECT_EQ(heard, "");
  EXPECT_FALSE(centre.removeActionListener(&b, 7));
}

TEST_F(CoreTest, OneRefusalEndsAVote) {
  struct Voter : IVoteListener {
    bool agrees;
    int asked = 0;
    explicit Voter(bool agrees) : agrees(agrees) {}
    // Counts the question first and then answers, so asked also tells whether the vote came this
    // far.
    bool onVote(const IEvent&) override { return ++asked, agrees; }
  } yes(true), no(false);
  EventCenter& centre = EventCenter::instance();
  // A vote without listeners passes.
  EXPECT_TRUE(centre.fireVote({}, 1));
  centre.addVoteListener(&no, 1);
  centre.addVoteListener(&yes, 1);
  EXPECT_FALSE(centre.fireVote({}, 1));
  // The refusal came from the first listener, so the second was not even asked.
  EXPECT_EQ(yes.asked, 0);
  centre.removeVoteListener(&no, 1);
  EXPECT_TRUE(centre.fireVote({}, 1));
}

TEST_F(CoreTest, ContainersKeepTheirEdges) {
  auto one = std::make_shared<int>(1), two = std::make_shared<int>(2);
  HashMap<std::string, std::shared_ptr<int>> map;
  // put() answers the value before: none at first, then the one that was replaced.
  EXPECT_EQ(map.put("k", one), nullptr);
  EXPECT_EQ(map.put("k", two), one);
  EXPECT_EQ(map.size(), 1);
  EXPECT_EQ(map.put("k", nullptr), two);  // removes
  EXPECT_TRUE(map.isEmpty());
  HashMap<std::shared_ptr<int>, int> byPointer;
  EXPECT_THROW(byPointer.put(nullptr, 1), std::invalid_argument);
  byPointer.put(one, 0);
  EXPECT_TRUE(byPointer.containsKey(one));  // 0 is a value

  MultiMap<int, std::string> many;
  // Unlike the HashMap above, a MultiMap ignores 0 and empty texts, both as key and as value. Only
  // "a" and "b" get in.
  many.put(0, "ignored");
  many.put(1, "");
  many.put(1, "a");
  many.put(1, "b");
  EXPECT_EQ(many.get(1), "b");
  EXPECT_TRUE(many.remove(1, "b"));
  EXPECT_EQ(many.get(1), "a");
  EXPECT_TRUE(many.remove(1, "a"));
  // With its last value the key goes too.
  EXPECT_TRUE(many.keys().empty());

  const std::vector<int> sorted{10, 20, 30, 40, 50};
  const auto compare = [](int key, int element) { return key - element; };
  for (int key : sorted) EXPECT_EQ(*Algorithm::bSearch(sorted, 5, key, compare), key);
  // The search looks at 30, then at 40, and then the range is empty. The lengths below fail
  // earlier: 6 is more than the vector has, 0 is nothing to search.
  EXPECT_EQ(Algorithm::bSearch(sorted, 5, 35, compare), nullptr);
  EXPECT_EQ(Algorithm::bSearch(sorted, 6, 10, compare), nullptr);
  EXPECT_EQ(Algorithm::bSearch(sorted, 0, 10, compare), nullptr);

  WeakCache<std::string, rt::PictureData> cache;
  auto picture = rt::PictureData::create(1, 1);
  cache.addResource("p", picture);
  EXPECT_EQ(cache.getResource("p"), picture);
  // The cache holds no share of its own, so letting go of this reference ends the picture.
  picture = nullptr;
  EXPECT_EQ(cache.getResource("p"), nullptr);

  int counts[3] = {};
  for (int i = 0; i < 4000; ++i) ++counts[Random::getIntRandom(0, 2)];
  // Of 4000 draws 2000 are expected in the middle and 1000 at each end. The standard deviation is
  // about 32 and 27, so 150 leaves ample room for chance.
  EXPECT_NEAR(counts[1], 2000, 150);  // the ends come half as often
  EXPECT_NEAR(counts[0], 1000, 150);
}

TEST_F(CoreTest, TheSchedulerRunsWhatIsDueAndFits) {
  FrameManager manager;
  int often = 0, seldom = 0, costly = 0;
  manager.registTaskByFrame([&] { ++often; }, 1, 0, 0);
  manager.registTaskByFrame([&] { ++seldom; }, 4, 0, 0);
  manager.registTaskByFrame([&] { ++costly; }, 1, 0, 70);  // its guess does not fit at first
  frames(1);
  EXPECT_EQ(often, 1);
  EXPECT_EQ(costly, 0);
  frames(7);
  EXPECT_EQ(often, 8);
  // An interval of 4 gives two runs in the 8 frames so far.
  EXPECT_EQ(seldom, 2);
  EXPECT_GT(costly, 0);
  manager.lockFrame();
  const int before = often;
  frames(4);
  // The lock holds for four frames; the fifth runs the tasks again.
  EXPECT_EQ(often, before);
  frames(1);
  EXPECT_EQ(often, before + 1);
  pass(1);
  clock.advance(5000);  // the game was in the background
  runtime.frame();
  // However long the gap, here five seconds, the rate is expected at exactly 0.3.
  EXPECT_DOUBLE_EQ(manager.asRate(), 0.3);
}

TEST_F(CoreTest, AFailingTaskDoesNotStopTheOthers) {
  FrameManager manager;
  int runs = 0;
  manager.registTaskByFrame([&] { throw std::runtime_error("broken"); }, 1, -5, 0, "bad");
  manager.registTaskByFrame([&] { ++runs; }, 1, 0, 0);
  std::string traced;
  // The listener writes into a local text, so the earlier one has to be put back before the test
  // ends.
  auto before = std::exchange(traceTo(), [&](const std::string& line) { traced = line; });
  frames(3);
  traceTo() = before;
  // The task that throws is registered beside this one and fails in the same frames, yet none of
  // the three runs is lost.
  EXPECT_EQ(runs, 3);
  EXPECT_EQ(traced, "frame task bad failed: broken");
}

// Frames of 10 × 10 side by side in a sheet, at 0, 10, 20 and so on. Each also moves the figure
// one unit further right, so that a test can tell offset and window apart.
Animation::Frames strip(int count) {
  auto frames = std::make_shared<std::vector<AnimationFrameData>>();
  for (int i = 0; i < count; ++i) {
    frames->push_back({.delay = 100, .offsetX = i, .width = 10, .height = 10, .posX = 10 * i});
  }
  return frames;
}

TEST_F(CoreTest, AnimationsPlayOnceOrForEver) {
  FrameManager manager;
  auto sheet = rt::PictureData::create(30, 10);
  auto animation = make<Animation>(50, 60);
  runtime.stage().add(animation);
  int over = 0;
  animation->play(false, [&] { ++over; });  // before there is anything to play
  animation->setDataLoaded({5, 8}, 3, strip(3), sheet);
  // The hot point (5, 8) stands at (50, 60), so the corner lies at 45 and 52, while x() still
  // answers 50. With the second frame's offset the corner moves to 46.
  EXPECT_EQ(animation->bounds(), (rt::Rect{45, 52, 10, 10}));
  EXPECT_EQ(animation->x(), 50);
  frames(2);
  EXPECT_EQ(animation->currentFrame(), 1);
  EXPECT_EQ(animation->window()->x, 10);
  EXPECT_EQ(animation->bounds().x, 46);
  frames(8);
  EXPECT_EQ(over, 1);
  EXPECT_EQ(animation->window()->x, 20);  // the last frame stays
  // The counter is back at the start for the next play, although the window still shows the third
  // frame.
  EXPECT_EQ(animation->currentFrame(), 0);
  animation->play(true);
  frames(6);
  EXPECT_TRUE(animation->playing());
  animation->setVisible(false);
  const int stood = animation->currentFrame();
  frames(5);
  EXPECT_EQ(animation->currentFrame(), stood);
  // There are frames 0 to 2 only; a wrong number is ignored and does not even stop the playing.
  animation->stopAtFrame(3);
  EXPECT_TRUE(animation->playing());
  animation->stopAtFrame(2);
  EXPECT_EQ(animation->currentFrame(), 2);
}

TEST_F(CoreTest, AMaskHidesTheSamePlaceOfEachFrame) {
  constexpr rt::Pixel kFirst = 0xFF00FF00, kSecond = 0xFF0000FF, kNothing = 0xFF000000;
  auto sheet = rt::PictureData::create(20, 10, kFirst);
  sheet->fill({10, 0, 10, 10}, kSecond);
  auto animation = make<Animation>(50, 60);
  animation->setDataLoaded({}, 2, strip(2), sheet);  // the second frame lies one to the right
  runtime.stage().background = kNothing;
  runtime.stage().add(animation);
  const auto canvas = rt::Canvas::inMemory(800, 480);
  runtime.stage().fit(800, 480);
  const auto seen = [&](double x) {
    // Without this the pixels of the drawing before would show through.
    canvas->clear(0);
    runtime.stage().draw(*canvas);
    return canvas->read()->at(x, 65);
  };
  const auto cover = rt::PictureData::create(20, 20, 0);
  // Opaque in columns 0 to 4 only. Its colour must not appear anywhere; only its alpha counts.
  cover->fill({0, 0, 5, 20}, 0xFF123456);
  auto mask = make<rt::Picture>(cover);
  mask->setPosition(50, 60);
  auto mirrored = make<rt::Picture>(cover);
  mirrored->setPosition(60, 60);
  // Mirrored around x = 60, the opaque columns cover 55 to 60 instead of 50 to 54.
  mirrored->setScaleX(-1);
  for (int round = 0; round < 2; ++round) {  // the second time they are at hand
    animation->setAlphaMask(mask);
    animation->stopAtFrame(0);
    EXPECT_EQ(seen(54), kFirst);
    EXPECT_EQ(seen(55), kNothing);
    animation->stopAtFrame(1);
    // The frame has moved one to the right but the mask has not, so the edge stays between 54 and
    // 55.
    EXPECT_EQ(seen(54), kSecond);
    EXPECT_EQ(seen(55), kNothing);
    animation->setAlphaMask(mirrored);
    EXPECT_EQ(seen(54), kNothing);
    EXPECT_EQ(seen(55), kSecond);
  }
  animation->setAlphaMask(nullptr);
  EXPECT_EQ(seen(54), kSecond);
}

TEST_F(CoreTest, ColoursAreAdjustedWithinTheirLimits) {
  struct Case {
    const char* what;
    double brightness, contrast, saturation, hue;
    int index;
    double value;
  };
  // Each row changes one value and looks at one entry. Index 4 is the offset of red, 14 that of
  // blue, and 11 the share of green in blue. A hue of 270 is cut to 180, where the cosine is -1.
  const Case cases[] = {{"nothing", 0, 0, 0, 0, 0, 1},
                        {"no number", std::nan(""), 0, 0, 0, 4, 0},
                        {"brightness is limited", 250, 0, 0, 0, 4, 100},
                        {"no contrast", 0, -100, 0, 0, 4, 63.5},
                        {"contrast between two steps", 0, 50.5, 0, 0, 0, 2.03},
                        {"full contrast", 0, 100, 0, 0, 14, -635},
                        {"grey", 0, 0, -100, 0, 11, 0.6094},
                        {"half a turn", 0, 0, 0, 270, 0, 0.213 - 0.787}};
  for (const Case& c : cases) {
    ColorChange change;
    change.adjustColor(c.brightness, c.contrast, c.saturation, c.hue);
    EXPECT_NEAR(change[c.index], c.value, 1e-9) << c.what;
  }
  // Twenty values fill the first four rows; the last entry still comes from the identity.
  EXPECT_EQ(ColorChange(std::vector<double>(20, 2))[24], 1);
}

TEST_F(CoreTest, AShakenObjectComesBackToItsPlace) {
  auto box = make<rt::Picture>(), other = make<rt::Picture>();
  box->setPosition(100, 50);
  GameShake::go(box, 10, 1);
  frames(3);
  // A strength of 10 means at most 5 to either side.
  EXPECT_NEAR(box->x(), 100, 5);
  GameShake::go(other, 10, 0.5);
  // Starting to shake another object puts the first one back at once.
  EXPECT_EQ(box->x(), 100);
  pass(600);
  EXPECT_FALSE(GameShake::running()) << "however few frames there are";
  EXPECT_EQ(other->x(), 0);
  // So short a time starts no shaking at all.
  GameShake::go(box, 10, 0.01);
  EXPECT_FALSE(GameShake::running());
}

}  // namespace
}  // namespace velora
