/*
 * Keeps the best sign offered so far for one tap, so answer() only has to call what was stored
 * with it.
 */
#include "club/SignTap.h"

#include "runtime/display/Seen.h"
#include "runtime/input/Touch.h"

namespace velora {

void SignTap::offer(const rt::DisplayObject& sign, std::function<void()> answer) {
  if (!rt::isShown(sign)) return;
  const rt::Rect box = sign.boundsIn(*sign.stage());
  if (box.empty() || !rt::forFinger(box).contains(at)) return;
  const bool hit = box.contains(at);
  if (front_ && (hit != hit_ ? hit_ : rt::isInFrontOf(*front_, sign))) return;
  front_ = &sign;
  hit_ = hit;
  answer_ = std::move(answer);
}

bool SignTap::answer() const {
  // ground_ is also used when the chosen sign came with an empty function.
  const auto& call = answer_ ? answer_ : ground_;
  if (call) call();
  return static_cast<bool>(call);
}

}  // namespace velora
