#pragma once

// For a button whose second tap undoes or repeats the first: it opens and shuts something, or uses up a thing.
// A double click on it is one tap.

#include <memory>
#include <optional>

#include "runtime/Runtime.h"

namespace velora::rt {

class DoubleClick {
 public:
  /// Whether what comes now, a press or a click, is the second half. To be asked once for each.
  bool isSecond() {
    constexpr int kBetween = 350;  // ms, from press to press
    const Input::Moment press = Runtime::current().input().pressTime();
    if (first_ && press.earliest - *first_ < kBetween) return true;
    first_ = press.latest;
    return false;
  }

 private:
  std::optional<std::int64_t> first_;
};

/// A handler that a double click calls once:
///
///   button("btn_zan", rt::oncePerDoubleClick([] { PartyTreats::sendGreat(); }));
template <class Handler>
auto oncePerDoubleClick(Handler handler) {
  return [handler = std::move(handler), doubled = std::make_shared<DoubleClick>()] {
    if (!doubled->isSecond()) handler();
  };
}

}  // namespace velora::rt
