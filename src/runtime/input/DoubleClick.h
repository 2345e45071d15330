#pragma once

// For a button whose second tap undoes or repeats the first: it opens and shuts something, or uses up a thing.
// A double click on it is one tap.

#include <optional>

#include "runtime/Runtime.h"

namespace velora::rt {

class DoubleClick {
 public:
  /// Whether what comes now, a press or a click, is the second half. To be asked once for each.
  bool isSecond() {
    constexpr int kBetween = 350;  // ms, from press to press
    const std::int64_t now = Runtime::current().clock().now();
    if (first_ && now - *first_ < kBetween) return true;
    first_ = now;
    return false;
  }

 private:
  std::optional<std::int64_t> first_;
};

}  // namespace velora::rt
