#pragma once

// Names within sentences.

#include <string>

#include "base/Text.h"

namespace velora {

/// A long name leaves room for what is said of the player.
inline std::string shortName(const std::string& name) {
  constexpr std::size_t kRoom = 8;
  return utf16Length(name) > kRoom ? std::string(cutToUtf16(name, kRoom - 1)) + "…" : name;
}

}  // namespace velora
