#pragma once

// For tests: finds what somebody listens to for the pointer, and that doesn't feel it: pictures, shapes and
// texts, and what buttons of older screens are made of.

#include <algorithm>
#include <string>

#include "ui/zk/BaseButton.h"

namespace velora {

inline bool hearsPointer(const rt::DisplayObject& object) {
  using Pointer = rt::PointerEvent;
  return std::ranges::any_of(
      std::initializer_list{Pointer::Press, Pointer::Release, Pointer::Move, Pointer::Click, Pointer::Wheel,
                            Pointer::Over, Pointer::Out, Pointer::RollOver, Pointer::RollOut},
      [&](const auto& type) { return object.hears(type.name); });
}

/// Their names, with those of the containers around them. `shown`: whether `in` can be seen.
inline std::string deafIn(const rt::Container& in, const std::string& path = {}, bool shown = true) {
  const bool isButton = dynamic_cast<const zk::BaseButton*>(&in);
  std::string all;
  for (const auto& child : in.children()) {
    const std::string name = path + "/" + child->name();
    const auto* box = dynamic_cast<const rt::Container*>(child.get());
    const bool seen = shown && child->visible();
    if (box) all += deafIn(*box, name, seen);
    if (!hearsPointer(*child)) continue;
    const rt::Rect drawn = child->localBounds();
    const bool isMissed =
        !box && seen && !drawn.empty() && child->hit(child->toStage(drawn.centre())) != child.get();
    if (isButton || isMissed) all += name + "\n";
  }
  return all;
}

}  // namespace velora
