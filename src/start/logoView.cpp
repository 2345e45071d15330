/*
 * Fades two pictures in one after the other in the same box, each over a third of kTime (333 ms),
 * and calls start as soon as the second fade has begun.
 */
#include "start/logoView.h"

#include "runtime/Runtime.h"

namespace velora {

void logoView::playZenviaLogo(std::function<void()> start) {
  rt::Runtime& game = rt::Runtime::current();
  const auto fadeIn = [this, &game](const char* picture) {
    box_adpt->setUrl(picture);
    box_adpt->setAlpha(0);
    game.tweens().to(scope, box_adpt, kTime / 3, {{rt::prop::alpha, 1}}, {.ease = rt::Ease::Linear});
  };
  fadeIn("zenviaGameLogo/zenviaGame.png");
  game.timers().after(scope, kTime, [fadeIn, start = std::move(start)] {
    fadeIn("zenviaGameLogo/kv_logo.png");
    start();
  });
}

}  // namespace velora
