// From presses and moves to the events of the tree.

#include <gmock/gmock.h>

#include "base/Log.h"
#include "runtime/Glide.h"
#include "runtime/KeptPicture.h"
#include "runtime/TestRuntime.h"
#include "runtime/display/Shape.h"
#include "runtime/input/DoubleClick.h"
#include "runtime/input/LastLook.h"

namespace velora::rt {
namespace {

// Queues reports at a runtime whose clock the tests move by hand, runs frames, and compares the
// text that listeners have gathered. Buttons write each event they hear into one shared string,
// and taking that string runs a frame and empties it, so an expectation covers what was told since
// the last take. Whatever changes the stage between two reports has to stand on the right side of
// a frame, because a press finds its target when it is told and not when it is queued. Runs that
// share a stage move the clock on between them, or a tap would pair with the one before it.
class InputTest : public testing::Test, protected TestRuntime {
 protected:
  // The shape lies at the box's own origin and the box at the area's corner, so the area is in
  // units of the box's parent. An event is written as name:type, with an exclamation mark while
  // the pointer is held. Moves are not written; a test that needs them listens for itself.
  Ref<Container> button(std::string name, Rect area) {
    auto shape = make<Shape>();
    shape->rect({0, 0, area.width, area.height}, {});
    auto box = make<Container>();
    box->setName(name);
    box->setPosition(area.x, area.y);
    box->add(shape);
    for (const auto& type :
         {PointerEvent::Press, PointerEvent::Release, PointerEvent::Click, PointerEvent::DoubleClick,
          PointerEvent::RollOver, PointerEvent::RollOut, PointerEvent::Over, PointerEvent::Out}) {
      // The name is copied into the listener, which goes on after this call has returned.
      box->on(scope, type, [this, name](PointerEvent& e) {
        heard += name + ":" + std::string(e.type()) + (e.held ? "! " : " ");
      });
    }
    return box;
  }
  // Runs one frame before it reads, so it also sets off whatever else is due in that frame. Where
  // a test must see what was told without a frame, it reads the string directly.
  std::string take() {
    runtime.frame();
    return std::exchange(heard, "");
  }

  Input& input = runtime.input();
  Scope scope;
  std::string heard;
  Ref<Container> opens;  // by the next tap that opens something
};

// A press brings the pointer along, so rolling over is told first, and already as held. In the
// second round the release goes to b, which lies under it, but neither a nor b gets a click.
TEST_F(InputTest, AClickIsPressAndReleaseOnTheSameObject) {
  auto a = button("a", {0, 0, 100, 100}), b = button("b", {200, 0, 100, 100});
  runtime.stage().add(a);
  runtime.stage().add(b);
  runtime.stage().on(scope, PointerEvent::Press, [&] { heard += "stage "; });
  input.press({10, 10});
  EXPECT_EQ(heard, "");  // told with the frame
  input.release({20, 20});
  EXPECT_EQ(take(), "a:rollOver! a:over! a:press! stage a:release a:click ");
  input.press({10, 10});
  input.release({250, 20});
  EXPECT_EQ(take(), "a:press! stage b:release ");
}

TEST_F(InputTest, ABoxTakesNoTapAwayThatHadBegunBelowIt) {
  auto a = button("a", {0, 0, 100, 100}), box = button("box", {0, 0, 400, 400});
  runtime.stage().add(a);
  // Each run starts with only a on the stage, a second after the last one, so that no tap counts
  // as the second half of a double click.
  const auto clicks = [&](auto comes) {
    clock.advance(1000);
    a->setVisible(true);
    box->remove();
    input.press({10, 10});
    // The press must be told while a still lies on top; without this frame the box would already
    // be there when its target is looked up.
    runtime.frame();
    comes();
    input.release({10, 10});
    return take();
  };
  EXPECT_THAT(clicks([&] { runtime.stage().add(box); }), testing::EndsWith("box:release a:click "));
  // Taken out of sight before the release, a loses its click, and the box does not get it instead.
  EXPECT_THAT(clicks([&] {
                runtime.stage().add(box);
                a->setVisible(false);
              }),
              testing::EndsWith("box:release "));
}

TEST_F(InputTest, ADragIsNeverATap) {
  auto a = button("a", {0, 0, 200, 200});
  runtime.stage().add(a);
  // One frame for each move lets every place on the way count by itself. A slip from (100, 100) to
  // (110, 95) is about 11 units and still taps; 20 units are too far. The last way ends where it
  // began, so comparing press and release alone would wrongly find a click.
  const auto clicks = [&](std::vector<Point> way) {
    clock.advance(1000);
    input.press({100, 100});
    for (const Point& at : way) {
      input.move(at);
      runtime.frame();
    }
    input.release(way.back());
    return take().find("click") != std::string::npos;
  };
  EXPECT_TRUE(clicks({{110, 95}})) << "a finger slips a little";
  EXPECT_FALSE(clicks({{120, 100}}));
  EXPECT_FALSE(clicks({{150, 100}, {100, 100}})) << "also one that comes back";
}

TEST_F(InputTest, WhatIsHeldFollowsTheFingerBetweenFrames) {
  auto a = button("a", {0, 0, 200, 200});
  runtime.stage().add(a);
  a->on(scope, PointerEvent::Move, [&] { heard += "move "; });
  // Runs the glide without a frame, so what it returns was told between frames.
  const auto glide = [&] {
    the<Glide>().run();
    return std::exchange(heard, "");
  };
  input.move({10, 10});
  EXPECT_EQ(glide(), "") << "nothing is held";
  // Press and move are both still waiting. Telling the move now would put it ahead of its own
  // press, so the glide leaves both to the frame.
  input.press({20, 10});
  input.move({30, 10});
  EXPECT_EQ(glide(), "") << "the press comes first";
  EXPECT_EQ(take(), "a:rollOver a:over move a:press! move ");
  input.move({40, 10});
  EXPECT_EQ(glide(), "move ");
  // The glide may tell the waiting moves up to the release and no further: the move to 50 comes at
  // once, the one to 60 after the release. The frame then tells a single move, so the first is not
  // repeated.
  input.move({50, 10});
  input.release({50, 10});
  input.move({60, 10});
  EXPECT_EQ(glide(), "move ");
  EXPECT_EQ(take(), "a:release move ");
}

TEST_F(InputTest, TwoQuickClicksAreADoubleClick) {
  auto a = button("a", {0, 0, 100, 100});
  runtime.stage().add(a);
  // Looks for the double click alone; the plain click is spelled with a small letter and does not
  // match.
  const auto click = [&] {
    input.press({10, 10});
    input.release({10, 10});
    return take().find("doubleClick") != std::string::npos;
  };
  EXPECT_FALSE(click());
  EXPECT_TRUE(click());
  // The third click is a first half again. The fourth would complete it, but comes 600 ms later.
  EXPECT_FALSE(click());  // the third begins anew
  clock.advance(600);
  EXPECT_FALSE(click());
}

TEST_F(InputTest, TheSecondHalfOfADoubleClickIsForWhatTookTheFirst) {
  auto club = make<Container>(), window = button("window", {0, 0, 400, 400});
  auto a = button("a", {0, 0, 100, 100}), b = button("b", {100, 0, 100, 100}),
       box = button("box", {0, 0, 400, 400});
  // A lively container is one where newcomers are expected: a guest who walks in takes the second
  // tap at once, where a box that opens would not.
  club->setLively(true);
  club->add(button("floor", {0, 200, 400, 200}));
  auto guest = button("guest", {0, 200, 100, 100});
  // The border between a and b is at x = 100, so onA and onB are 10 units apart, near enough for a
  // slip, yet on different buttons. The point {50, 50} used below is 45 units from onA and counts
  // as elsewhere. The guest covers onClub, and onNothing lies outside the window.
  const Point onA{95, 50}, onB{105, 50}, onClub{50, 250}, onNothing{450, 450};
  const auto boxComes = [&] { runtime.stage().add(box); };
  const auto boxGoes = [&] { box->remove(); };
  // The step before happens ahead of the first press, the one between right after its release; an
  // empty one is skipped. An empty name in the last column means that the second tap is told to
  // nobody. The same box is refused after 100 ms and accepted after 300, when the person has had
  // time to see it.
  const struct {
    const char* what;
    Point first, second;
    int pause;  // ms
    std::function<void()> before, between;
    const char* counts;  // for whom the second press does
  } cases[] = {
      {"the same button", onA, onA, 100, {}, {}, "a"},
      {"a box has opened", onA, onA, 100, {}, boxComes, ""},
      {"a finger that slips a little", onA, onB, 100, {}, boxComes, ""},
      {"what the box covered", onA, onA, 100, boxComes, boxGoes, ""},
      {"a button that went, and what it lay on", onA, onA, 100, {}, [&] { a->remove(); }, ""},
      {"one who has looked", onA, onA, 300, {}, boxComes, "box"},
      {"elsewhere", onA, {50, 50}, 100, {}, boxComes, "box"},
      {"a neighbour", onA, onB, 100, {}, {}, "b"},
      {"nothing took the first",
       onNothing,
       onNothing,
       100,
       {},
       [&] {
         boxComes();
         box->setPosition(100, 100);
       },
       "box"},
      {"a grey button has woken up", onA, onA, 100, [&] { a->setTakesPointer(false); },
       [&] { a->setTakesPointer(true); }, "a"},
      {"somebody walks in the club", onClub, onClub, 100, {}, [&] { club->add(guest); }, "guest"},
      {"a box over the club", onClub, onClub, 100, {}, boxComes, ""},
      {"the club under a box", onClub, onClub, 100, boxComes, boxGoes, ""},
  };
  for (const auto& each : cases) {
    clock.advance(1000);
    runtime.stage().removeChildren();
    // Clearing the stage takes the club off but leaves the guest inside it, so he is sent out
    // separately. Likewise the box is put back and a is added again, since single cases move or
    // remove them.
    guest->remove();
    box->setPosition(0, 0);
    window->add(a);
    window->add(b);
    runtime.stage().add(club);
    // The window covers the whole club, so it stays away when the club is to be tapped.
    if (each.first != onClub) runtime.stage().add(window);
    if (each.before) each.before();
    input.press(each.first);
    runtime.frame();
    input.release(each.first);
    // Tells the release and drops all that the first tap caused, before the stage changes for the
    // second.
    take();
    if (each.between) each.between();
    clock.advance(each.pause);
    input.press(each.second);
    runtime.frame();
    input.release(each.second);
    std::string told = take();
    const std::string who = each.counts;
    if (who.empty()) {
      // Not even a roll over or a release may come through, hence the comparison with the empty
      // string.
      EXPECT_EQ(told, "") << each.what;
    } else {
      EXPECT_THAT(told, testing::HasSubstr(who + ":press! ")) << each.what;
      EXPECT_THAT(told, testing::HasSubstr(who + ":click ")) << each.what;
    }
  }
}

// The taps are 200 ms apart. The first opens the box, the second falls on it too early and is
// swallowed, the third is 400 ms after the first and reaches it. If the swallowed tap counted as a
// new first half, the third would be only 200 ms late and be lost as well, and so on for as long
// as somebody taps.
TEST_F(InputTest, APressThatWasMeantForAnotherDoesNotPutOffTheNext) {
  auto a = button("a", {0, 0, 100, 100}), box = button("box", {0, 0, 400, 400});
  runtime.stage().add(a);
  a->on(scope, PointerEvent::Click, [&] { runtime.stage().add(box); });
  std::string told;
  for (int tap = 0; tap < 3; ++tap, clock.advance(200)) {
    input.press({10, 10});
    input.release({10, 10});
    told += take() + "| ";
  }
  EXPECT_EQ(told,
            "a:rollOver! a:over! a:press! a:release a:click | | "
            "a:out! a:rollOut! box:rollOver! box:over! box:press! box:release box:click | ");
}

TEST_F(InputTest, APressMadeDuringALongFrameIsForWhatCouldBeSeenThen) {
  auto a = button("a", {0, 0, 100, 100}), box = button("box", {0, 0, 400, 400});
  runtime.stage().add(a);
  // Pretends that nobody looked for reports for so many milliseconds before the press came to
  // light, so it may have been made at any time within them.
  const auto tap = [&](std::int64_t unseen) {
    LastLook::at = clock.now();
    clock.advance(unseen);
    input.press({10, 10});
    input.release({10, 10});
    return take();
  };
  EXPECT_THAT(tap(0), testing::HasSubstr("a:click"));
  runtime.stage().add(box);
  // Reported 400 ms after the tap on a, but perhaps made right after it, when the box could not
  // have been noticed. The next tap has no such doubt and reaches the box.
  EXPECT_EQ(tap(400), "");
  EXPECT_THAT(tap(0), testing::HasSubstr("box:click"));
  // The last look is shared beyond this fixture and would otherwise distort the press times of
  // later tests.
  LastLook::at.reset();
}

TEST_F(InputTest, ADoubleClickGoesByWhenItsPressesWereMade) {
  auto a = button("a", {0, 0, 100, 100});
  runtime.stage().add(a);
  int calls = 0;
  a->on(scope, PointerEvent::Click, oncePerDoubleClick([&] { ++calls; }));
  // Each time but the last: how long nobody looked before a press came to light.
  const struct {
    // The smallest gap that is possible between the presses decides. With 0, 50, 600 the second
    // was made 50 to 650 ms after the first, so both may be one double click and the call comes
    // once. With 500, 200, 0 the gap is 200 to 700 ms, again one call; with 500, 400, 0 it is at
    // least 400, so two.
    int firstUnseen, pause, secondUnseen, calls;
  } cases[] = {{0, 200, 0, 1}, {0, 400, 0, 2}, {0, 50, 600, 1}, {500, 200, 0, 1}, {500, 400, 0, 2}};
  for (const auto& each : cases) {
    clock.advance(2000);
    calls = 0;
    for (const int unseen : {each.firstUnseen, each.secondUnseen}) {
      LastLook::at = clock.now();
      clock.advance(unseen);
      input.press({10, 10});
      input.release({10, 10});
      take();
      clock.advance(each.pause);
    }
    EXPECT_EQ(calls, each.calls) << each.firstUnseen << " " << each.pause << " " << each.secondUnseen;
  }
  LastLook::at.reset();
}

TEST_F(InputTest, NothingIsPressedThatTheWindowDoesNotShowYet) {
  auto a = button("a", {0, 0, 100, 100});
  // A reference, so that the assignment below sets the subscription that the picture itself holds.
  Subscription& kept = the<KeptPicture>().until;
  const auto tap = [&] {
    input.press({10, 10});
    input.release({10, 10});
  };
  tap();
  runtime.timers().after(scope, 1, [&] {  // the scene changes just before the press is told
    runtime.stage().add(a);
    kept = runtime.timers().after(scope, 500, [] {});
  });
  frames(2);
  EXPECT_EQ(std::exchange(heard, ""), "");
  // Lasts until the timer of 500 ms has run out, with a tap before every frame, the last one
  // included.
  while (kept) {
    tap();
    frames(1);
  }
  EXPECT_EQ(heard, "") << "nor in the frame after which it is drawn";
  // A press made in the very millisecond in which the window was last marked as not showing the
  // stage still counts as unseen, so the clock has to move on by one.
  clock.advance(1);
  tap();
  EXPECT_THAT(take(), testing::HasSubstr("a:click"));
}

TEST_F(InputTest, WhatIsPickedUpTakesNoPressAlong) {
  auto floor = button("floor", {0, 0, 400, 400});
  runtime.stage().add(floor);
  DisplayObject* on = nullptr;
  runtime.stage().pointer.listen(scope, [&](const PointerEvent& e) { on = e.target(); });
  // Coins that go when rolled over make way one after another until the floor is reached, which
  // keeps just its shape: a count of 1. Coins that go when pressed lose only the top one, which
  // leaves the shape and two coins: 3. Either way the stage hears of the floor last.
  for (const auto& type : {PointerEvent::RollOver, PointerEvent::Press}) {
    std::vector<Ref<Container>> pile;
    for (int i = 0; i < 3; ++i) {
      pile.push_back(button("coin", {0, 0, 50, 50}));
      // A plain pointer, since a counted one would let the coin keep itself alive through its own
      // listener. The pile holds the coins for the round.
      pile.back()->on(scope, type, [coin = pile.back().get()] { coin->remove(); });
      floor->add(pile.back());
    }
    input.press({10, 10});
    runtime.frame();
    EXPECT_EQ(on, floor.get()) << type.name;
    EXPECT_EQ(floor->count(), type.name == PointerEvent::Press.name ? 3 : 1) << type.name;
    input.release({300, 10});
    runtime.frame();
  }
}

TEST_F(InputTest, WhatLandsUnderARestingMouseCanFeelIt) {
  auto coin = button("coin", {0, 0, 50, 50});
  input.press({10, 10}, 5);
  input.release({10, 10}, 5);
  runtime.frame();
  runtime.stage().add(coin);
  input.lookAgain(*coin);
  EXPECT_EQ(heard, "") << "a lifted finger is nowhere";
  // Taken off again so that it can land a second time, now under a mouse that has a place.
  coin->remove();
  input.move({10, 10});
  runtime.frame();
  runtime.stage().add(coin);
  input.lookAgain(*coin);
  EXPECT_EQ(std::exchange(heard, ""), "coin:rollOver coin:over ");
  // It is already marked as under the mouse, so it is first told that the mouse has left and then
  // that it has come back.
  input.lookAgain(*coin);
  EXPECT_EQ(heard, "coin:out coin:rollOut coin:rollOver coin:over ") << "it met the mouse on its way";
}

TEST_F(InputTest, WhatIsHeldCanBeLetGo) {
  auto a = button("a", {0, 0, 100, 100});
  runtime.stage().add(a);
  input.press({10, 10});
  take();
  // The press ends with a release but without a click. The real release that follows finds nothing
  // held and is told to nobody.
  input.letGo();
  EXPECT_EQ(take(), "a:release ");
  input.release({10, 10});
  EXPECT_EQ(take(), "");
}

TEST_F(InputTest, RollingSeesAContainerAsAWhole) {
  auto outer = button("o", {0, 0, 200, 200}), inner = button("i", {50, 50, 50, 50});
  outer->add(inner);
  runtime.stage().add(outer);
  input.move({10, 10});
  EXPECT_EQ(take(), "o:rollOver o:over ");
  // Over and out rise to the container, rolling does not: going from o to i tells o of an out and
  // an over, but o has not been rolled out of. That comes when the pointer leaves both.
  input.move({60, 60});
  EXPECT_EQ(take(), "o:out i:rollOver i:over o:over ");
  input.move({300, 300});
  EXPECT_EQ(take(), "i:out o:out i:rollOut o:rollOut ");
}

TEST_F(InputTest, ALiftedFingerIsNowhere) {
  auto a = button("a", {0, 0, 100, 100});
  runtime.stage().add(a);
  input.press({10, 10}, 5);
  input.release({10, 10}, 5);
  EXPECT_EQ(take(), "a:rollOver! a:over! a:press! a:release a:click a:out a:rollOut ");
}

TEST_F(InputTest, FingersThatOverlapTapEachForItself) {
  auto a = button("a", {0, 0, 100, 100}), b = button("b", {200, 0, 100, 100}),
       box = button("box", {0, 0, 400, 400});
  a->on(scope, PointerEvent::Click, [&] { heard += "[a]"; });
  b->on(scope, PointerEvent::Click, [&] { heard += "[b]"; });
  box->on(scope, PointerEvent::Click, [&] { heard += "[box]"; });
  const Point onA{50, 50}, onB{250, 50};
  // The steps run long after these helpers have returned, so place and finger are copied into
  // them.
  const auto down = [&](Point at, int finger) { return [=, this] { input.press(at, finger); }; };
  const auto move = [&](Point at, int finger) { return [=, this] { input.move(at, finger); }; };
  const auto up = [&](Point at, int finger) { return [=, this] { input.release(at, finger); }; };
  const struct {
    const char* what;
    std::vector<std::function<void()>> steps;
    const char* taps;
  } cases[] = {
      {"in turn",
       {down(onA, 1), down(onB, 2), up(onA, 1), down(onA, 3), up(onB, 2), down(onB, 4), up(onA, 3),
        up(onB, 4)},
       "[a][b][a][b]"},
      {"one rests",
       {down(onA, 1), down(onB, 2), up(onB, 2), down(onB, 3), up(onB, 3), up(onA, 1)},
       "[b][b][a]"},
      {"they tremble",
       {down(onA, 1), down(onB, 2), move({55, 50}, 1), move({250, 60}, 2), up({55, 50}, 1), up({250, 60}, 2)},
       "[a][b]"},
      {"one drags before the other taps",
       {down(onA, 1), move({50, 90}, 1), down(onB, 2), up(onB, 2), move({50, 95}, 1), up({50, 95}, 1)},
       "[b]"},
      {"one drags after the other has tapped",
       {down(onA, 1), down(onB, 2), up(onB, 2), move({50, 90}, 1), up({50, 90}, 1)},
       "[b]"},
      {"they pinch", {down(onA, 1), down(onB, 2), move({280, 50}, 2), up({280, 50}, 2), up(onA, 1)}, ""},
      {"a third one",
       {down(onA, 1), down(onB, 2), down({350, 350}, 3), up({350, 350}, 3), up(onA, 1), up(onB, 2)},
       "[a][b]"},
      {"what the first tap opens over the second",
       {down(onA, 1), down(onB, 2), [&] { opens = box; }, up(onA, 1), up(onB, 2)},
       "[a]"},
  };
  // Emptying the variable while reading it lets just one tap open the box, though a may be tapped
  // several times in a case. The second finger then lifts over the box, and neither b nor the box
  // gets a click.
  a->on(scope, PointerEvent::Click, [&] {
    if (const auto opened = std::exchange(opens, nullptr)) runtime.stage().add(opened);
  });
  // Every case runs with a frame after each step and again with all steps in one frame; the taps
  // must come out the same.
  for (const bool atOnce : {false, true}) {
    for (const auto& each : cases) {
      clock.advance(1000);
      runtime.stage().removeChildren();
      runtime.stage().add(a);
      runtime.stage().add(b);
      take();
      for (const auto& step : each.steps) {
        step();
        if (!atOnce) frames(1);
      }
      frames(1);
      std::string taps;
      // Gathers the bracketed marks alone, in the order of the clicks, and passes over the other
      // events.
      for (std::size_t at = 0; (at = heard.find('[', at)) != std::string::npos; ++at)
        taps += heard.substr(at, heard.find(']', at) - at + 1);
      EXPECT_EQ(taps, each.taps) << each.what;
      // Fingers leave nothing behind when lifted, so every roll over needs its roll out by the end
      // of the case.
      const auto rolls = [&](const std::string& type) {
        int times = 0;
        for (std::size_t at = 0; (at = heard.find(type, at)) != std::string::npos; ++at) ++times;
        return times;
      };
      EXPECT_EQ(rolls(":rollOver"), rolls(":rollOut")) << each.what << ": nobody stays marked";
    }
  }
}

TEST_F(InputTest, ASecondFingerPinchesAndEndsThePressWithoutAClick) {
  auto a = button("a", {0, 0, 400, 400});
  runtime.stage().add(a);
  std::vector<double> factors;
  a->on(scope, PinchEvent::Pinch, [&](PinchEvent& e) {
    factors.push_back(e.scaleX);
    EXPECT_EQ(e.stage.y, 100);
  });
  input.press({100, 100}, 1);
  input.press({200, 100}, 2);
  EXPECT_EQ(take(), "a:rollOver! a:over! a:press! ") << "they may still tap";
  input.press({0, 0}, 0);  // a third one does nothing
  input.move({90, 300}, 0);
  input.release({90, 300}, 0);
  // The fingers were 100 units apart and are now 200, so the one factor is 2. The press ends here,
  // with a release and no click.
  input.move({300, 100}, 2);
  input.release({300, 100}, 2);
  input.release({100, 100}, 1);
  EXPECT_EQ(take(), "a:release a:out a:rollOut ") << "nobody stays marked";
  ASSERT_EQ(factors.size(), 1u);
  EXPECT_DOUBLE_EQ(factors[0], 2);
  input.setModifiers(true, false, false);
  // No notches means that nothing is queued. The next wheel, turned while control is held, adds
  // the second factor.
  input.wheel({50, 100}, 0);  // sideways
  input.wheel({50, 100}, 1);
  take();
  EXPECT_GT(factors.at(1), 1);
}

TEST_F(InputTest, AMouseThatMovesWhileAFingerIsDownIsNoFinger) {
  auto a = button("a", {0, 0, 100, 100});
  runtime.stage().add(a);
  // The mouse neither drags the finger's tap away nor takes its place. The second round shows that
  // it leaves nothing behind either; without the second in between it would add a double click.
  for (int i = 0; i < 2; ++i) {
    clock.advance(1000);
    input.press({10, 10}, 5);
    input.move({300, 300});
    input.release({10, 10}, 5);
    EXPECT_EQ(take(), "a:rollOver! a:over! a:press! a:release a:click a:out a:rollOut ");
  }
}

TEST_F(InputTest, AnObjectThatGoesDuringItsEventsDoesNoHarm) {
  auto a = button("a", {0, 0, 100, 100});
  runtime.stage().add(a);
  a->on(scope, PointerEvent::Press, [&] { a->remove(); });
  input.press({10, 10});
  input.release({10, 10});
  take();
  // Gives up the test's own hold on the button, so the next move comes after the pressed and
  // hovered object has gone.
  a = nullptr;
  input.move({10, 10});
  EXPECT_EQ(take(), "");
}

TEST_F(InputTest, TimersRunOnceAFrameInTheOrderInWhichTheyAreDue) {
  std::string ran;
  Timers& timers = runtime.timers();
  timers.after(scope, 50, [&] { ran += "b"; });
  timers.after(scope, 10, [&] { ran += "a"; });
  auto often = timers.every(scope, 30, [&] { ran += "."; });
  frames(1);
  // The timer of 10 ms runs before the one of 50 although it was set later, and the repeating one
  // falls between them at 30. After that it runs once in each frame.
  EXPECT_EQ(ran, "a.b");
  frames(2);
  EXPECT_EQ(ran, "a.b..");
  often.end();
  Scope gone;
  timers.after(gone, 1, [&] { ran += "!"; });
  // Ending the scope takes its timer away before it is due, so no mark is written and the count
  // falls to zero.
  gone.end();
  frames(1);
  EXPECT_EQ(ran, "a.b..");
  EXPECT_EQ(timers.count(), 0u);
}

TEST_F(InputTest, AfterAStandstillLongTimersMakeNothingUp) {
  int seconds = 0, minutes = 0;
  runtime.timers().every(scope, 1000, [&] { ++seconds; });
  runtime.timers().every(scope, 60'000, [&] { ++minutes; });
  // An hour passes at once. The timer of one second runs once in each of the five frames, not 3600
  // times; the one of a minute runs a single time and then waits for its next full minute.
  clock.advance(3600'000);
  frames(5);
  EXPECT_EQ(seconds, 5) << "one a frame";
  EXPECT_EQ(minutes, 1);
  clock.advance(60'000);
  frames(1);
  EXPECT_EQ(minutes, 2);
}

TEST_F(InputTest, OneThatFailsStopsNobodyElse) {
  std::string traced, ran;
  // Trace lines go into a local string, so the former receiver has to be back before that string
  // is gone.
  const auto before = std::exchange(traceTo(), [&](const std::string& line) { traced += line + "\n"; });
  const auto fail = [] { throw std::runtime_error("broken"); };
  const auto note = [&](char what) { return [&ran, what] { ran += what; }; };
  auto a = button("a", {0, 0, 100, 100});
  runtime.stage().add(a);
  a->on(scope, PointerEvent::Press, fail);
  a->on(scope, PointerEvent::Press, note('p'));
  runtime.timers().after(scope, 1, fail);
  runtime.timers().after(scope, 2, note('t'));
  // Throws something that is no standard exception and has no message, so its line in the trace
  // ends without a reason.
  runtime.frameEnd.listen(scope, [&] { throw 1; });
  runtime.frameEnd.listen(scope, note('f'));
  runtime.tweens().to(scope, a, 1, {{prop::x, 1}}, {.onStep = fail, .onEnd = note('e')});
  runtime.files().write(scope, Place::Player, "file", {}, [&](bool) { fail(); });
  runtime.files().write(scope, Place::Player, "other", {}, [&](bool) { ran += 'w'; });
  runtime.files().finish();
  input.press({10, 10});
  frames(1);
  traceTo() = before;
  // Also fixes the order within a frame: timers, tweens, written files, input, the end of the
  // frame. The file's answer comes after the tween although writing was finished before the frame
  // began.
  EXPECT_EQ(ran, "tewpf");
  EXPECT_EQ(traced,
            "a timer failed: broken\na tween failed: broken\na written file failed: broken\n"
            "press failed: broken\na listener failed\n");
}

TEST_F(InputTest, ANewTweenOfAPropertyTakesOver) {
  auto box = make<Container>();
  Tweens& tweens = runtime.tweens();
  int ends = 0;
  tweens.to(scope, box, 1000, {{prop::x, 100}, {prop::y, 100}},
            {.ease = Ease::Linear, .onEnd = [&] { ++ends; }});
  pass(500);
  EXPECT_DOUBLE_EQ(box->x(), 50);
  // Takes over x alone and starts from the 50 it has reached. The first tween goes on with y and
  // still reports its end, so two ends are counted.
  tweens.to(scope, box, 500, {{prop::x, 0}}, {.ease = Ease::Linear, .onEnd = [&] { ++ends; }});
  pass(83);
  EXPECT_LT(box->x(), 50);
  pass(1000);
  EXPECT_EQ(box->x(), 0);
  EXPECT_EQ(box->y(), 100);
  EXPECT_EQ(ends, 2);
  // Starts and ends at 100 and bends towards 0 without reaching it: halfway, a quadratic curve
  // gives 0.25 * 100 + 0.5 * 0 + 0.25 * 100 = 50.
  tweens.to(scope, box, 1000, {{.property = prop::y, .to = 100, .through = 0}}, {.ease = Ease::Linear});
  pass(500);
  EXPECT_NEAR(box->y(), 50, 1);  // halfway towards the bend
  // These curves leave the range from 0 to 1, so a tweened value may pass its goal or first move
  // backwards.
  EXPECT_GT(ease(Ease::BackOut, 0.7), 1);
  EXPECT_LT(ease(Ease::BackIn, 0.3), 0);
}

}  // namespace
}  // namespace velora::rt
