#pragma once

// For tests: finds pictures, shapes and texts that somebody listens to, and that don't feel the pointer.

#include <algorithm>
#include <string>

#include "runtime/display/Container.h"

namespace velora {

inline bool hearsPointer(const rt::DisplayObject& object) {
  using Pointer = rt::PointerEvent;
  return std::ranges::any_of(
      std::initializer_list{Pointer::Press, Pointer::Release, Pointer::Move, Pointer::Click, Pointer::Wheel,
                            Pointer::Over, Pointer::Out, Pointer::RollOver, Pointer::RollOut},
      [&](const auto& type) { return object.hears(type.name); });
}

/// Their names, with those of the containers around them.
inline std::string deafIn(const rt::Container& in, const std::string& path = {}) {
  std::string all;
  for (const auto& child : in.children()) {
    if (!child->visible()) continue;
    const std::string name = path + "/" + child->name();
    if (const auto* box = dynamic_cast<const rt::Container*>(child.get())) {
      all += deafIn(*box, name);
    } else if (const rt::Rect drawn = child->localBounds(); hearsPointer(*child) && !drawn.empty()) {
      if (child->hit(child->toStage(drawn.centre())) != child.get()) all += name + "\n";
    }
  }
  return all;
}

}  // namespace velora
