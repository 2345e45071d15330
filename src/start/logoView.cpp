#include "start/logoView.h"

#include "runtime/Runtime.h"

namespace velora {

void logoView::playZenviaLogo(std::function<void()> start) {
  box_adpt->setUrl("zenviaGameLogo/kv_logo.png");
  box_adpt->setAlpha(0);
  rt::Runtime& game = rt::Runtime::current();
  game.tweens().to(scope, box_adpt, kTime / 2, {{rt::prop::alpha, 1}}, {.ease = rt::Ease::Linear});
  game.timers().after(scope, kTime, std::move(start));
}

}  // namespace velora
