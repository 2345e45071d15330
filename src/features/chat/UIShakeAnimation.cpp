// What is seen while the game looks for people: a telephone that shakes, until they are found, but no longer
// than two seconds.

#include "runtime/Runtime.h"
#include "shell/GameScreen.h"

namespace velora {

namespace {

class UIShakeAnimation : public IUIModule {
 public:
  static constexpr int DELAY = 2000;  // ms

  void show(Ref<rt::DisplayObject> skin) override {
    IUIModule::show(std::move(skin));
    dim();
    rt::Runtime::current().timers().after(scope, DELAY, [this] { close(); });
  }
};

const OlderScreen<UIShakeAnimation> screen(UIDefines::UIID_SHAKE_ANIMATION);

}  // namespace

}  // namespace velora
