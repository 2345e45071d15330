#pragma once

// Moves components, in seconds and with the four eases that layouts number.

#include "runtime/Runtime.h"

namespace velora::trelis {

class TweenProxy {
 public:
  enum { BACK_EASENONE = 0, BACK_EASEIN = 1, BACK_EASEOUT = 2, BACK_EASEINOUT = 3 };

  Subscription to(Scope& scope, Ref<rt::DisplayObject> target, double seconds,
                  std::vector<rt::TweenTarget> values, int ease = BACK_EASENONE,
                  std::function<void()> onComplete = {});
  Subscription from(Scope& scope, Ref<rt::DisplayObject> target, double seconds,
                    std::vector<rt::TweenTarget> values, int ease = BACK_EASENONE,
                    std::function<void()> onComplete = {});
};

}  // namespace velora::trelis
