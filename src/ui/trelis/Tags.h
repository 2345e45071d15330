#pragma once

// The components that layouts can name: each tag with its class and where that is declared.

#include <span>

#include "ui/trelis/Component.h"

namespace velora::trelis {

struct Tag {
  std::string_view name;    // also the class's name, in namespace trelis
  std::string_view header;  // what a layout's class includes for a member of it
  Ref<Component> (*make)();
  const Properties& (*properties)();
};

std::span<const Tag> tags();
const Tag* findTag(std::string_view name);
/// The classes from which a layout's class can derive: what its root element may be.
std::span<const Tag> roots();

}  // namespace velora::trelis
