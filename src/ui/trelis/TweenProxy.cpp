/*
 * Translates seconds and numbered eases into the milliseconds and rt::Ease values of the runtime's
 * tweens, and hands on the rest as given.
 */
#include "ui/trelis/TweenProxy.h"

#include "ui/trelis/App.h"

namespace velora::trelis {

TweenProxy& App::tween() {
  return rt::the<TweenProxy>();
}

namespace {
rt::TweenOptions options(int ease, std::function<void()> onComplete) {
  // The order must match the enum in TweenProxy, whose numbers index this table: BACK_EASEOUT is 2
  // and picks BackOut. A number outside 0 to 3 gets the default instead of reading past the table.
  constexpr rt::Ease kEases[] = {rt::Ease::Default, rt::Ease::BackIn, rt::Ease::BackOut, rt::Ease::BackInOut};
  return {.ease = ease >= 0 && ease < 4 ? kEases[ease] : rt::Ease::Default, .onEnd = std::move(onComplete)};
}
}  // namespace

Subscription TweenProxy::to(Scope& scope, Ref<rt::DisplayObject> target, double seconds,
                            std::vector<rt::TweenTarget> values, int ease, std::function<void()> onComplete) {
  return rt::Runtime::current().tweens().to(scope, std::move(target),
                                            static_cast<std::int64_t>(seconds * 1000), std::move(values),
                                            options(ease, std::move(onComplete)));
}

Subscription TweenProxy::from(Scope& scope, Ref<rt::DisplayObject> target, double seconds,
                              std::vector<rt::TweenTarget> values, int ease,
                              std::function<void()> onComplete) {
  return rt::Runtime::current().tweens().from(scope, std::move(target),
                                              static_cast<std::int64_t>(seconds * 1000), std::move(values),
                                              options(ease, std::move(onComplete)));
}

}  // namespace velora::trelis
