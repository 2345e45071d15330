#include "club/SignTap.h"

#include <algorithm>

#include "runtime/display/Container.h"

namespace velora {

void SignTap::offer(const rt::DisplayObject& sign, std::function<void()> answer) {
  std::vector<int> place;
  for (const rt::DisplayObject* object = &sign; object->parent(); object = object->parent()) {
    place.push_back(object->parent()->indexOf(object));
  }
  std::ranges::reverse(place);
  if (answer_ && place < front_) return;
  front_ = std::move(place);
  answer_ = std::move(answer);
}

bool SignTap::answer() const {
  if (answer_) answer_();
  return static_cast<bool>(answer_);
}

}  // namespace velora
