/*
 * Moves an object about its resting place on a timer and puts it back at the end. A single shared
 * Shake holds the target, its place and the timer, so one shake runs at a time. go() replaces the
 * running shake, and the timer's callback ends it when the time is up.
 */
#include "core/GameShake.h"

#include "core/Containers.h"

namespace velora {

namespace {

constexpr int kStep = 50;  // ms

struct Shake {
  Ref<rt::DisplayObject> target;
  int x = 0, y = 0;
  Subscription timer;
  Scope scope;

  void end() {
    timer.end();
    if (target) target->setPosition(x, y);
    target = nullptr;
  }
};

}  // namespace

bool GameShake::running() {
  return rt::the<Shake>().timer.active();
}

void GameShake::go(Ref<rt::DisplayObject> image, double intensity, double seconds) {
  Shake& shake = rt::the<Shake>();
  // This must come before the position is read: an object that is still shaking would otherwise
  // give a displaced spot as its resting place.
  shake.end();
  if (!image || seconds * 1000 < kStep) return;
  shake.target = image;
  shake.x = static_cast<int>(image->x());
  shake.y = static_cast<int>(image->y());
  const int reach = static_cast<int>(intensity), half = reach / 2;
  const rt::Clock& clock = rt::Runtime::current().clock();
  // Frames can be further apart than steps, so the clock ends it.
  const std::int64_t end = clock.now() + static_cast<std::int64_t>(seconds * 1000);
  shake.timer = rt::Runtime::current().timers().every(shake.scope, kStep, [&shake, &clock, reach, half, end] {
    if (clock.now() >= end) return shake.end();
    const auto about = [&](int rest) {
      // Counted from the resting place, so steps do not add up. With rest 100, reach 10 and a draw
      // of 0.2 this gives 100 + 2 - 5 = 97.
      return static_cast<int>(rest + Random::getNumberRandom(0, 1) * reach - half);
    };
    shake.target->setPosition(about(shake.x), about(shake.y));
  });
}

}  // namespace velora
