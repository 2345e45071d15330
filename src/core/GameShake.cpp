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
  shake.end();
  const int steps = static_cast<int>(seconds * 1000 / kStep);
  if (!image || steps < 1) return;
  shake.target = image;
  shake.x = static_cast<int>(image->x());
  shake.y = static_cast<int>(image->y());
  const int reach = static_cast<int>(intensity), half = reach / 2;
  shake.timer = rt::Runtime::current().timers().every(
      shake.scope, kStep, [&shake, reach, half, left = steps]() mutable {
        if (--left == 0) return shake.end();
        const auto about = [&](int rest) {
          return static_cast<int>(rest + Random::getNumberRandom(0, 1) * reach - half);
        };
        shake.target->setPosition(about(shake.x), about(shake.y));
      });
}

}  // namespace velora
