#pragma once

// Every layout of the game by name, for whoever wants to see or test them all. The layout compiler writes the
// list.

#include <span>

#include "ui/trelis/Component.h"

namespace velora::trelis {

struct LayoutClass {
  std::string_view name;
  Ref<Component> (*make)();
};

std::span<const LayoutClass> allLayouts();

}  // namespace velora::trelis
