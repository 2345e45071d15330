#include "club/SignTap.h"

#include <algorithm>

#include "runtime/display/Container.h"
#include "runtime/input/Touch.h"

namespace velora {

void SignTap::offer(const rt::DisplayObject& sign, std::function<void()> answer) {
  if (!sign.stage() || !sign.visible()) return;
  const rt::Rect box = sign.boundsIn(*sign.stage());
  if (box.empty() || !rt::forFinger(box).contains(at)) return;
  Place place{.hit = box.contains(at)};
  for (const rt::DisplayObject* object = &sign; object->parent(); object = object->parent()) {
    place.path.push_back(object->parent()->indexOf(object));
  }
  std::ranges::reverse(place.path);
  if (answer_ && place < front_) return;
  front_ = std::move(place);
  answer_ = std::move(answer);
}

bool SignTap::answer() const {
  const auto& call = answer_ ? answer_ : ground_;
  if (call) call();
  return static_cast<bool>(call);
}

}  // namespace velora
