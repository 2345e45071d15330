#pragma once

// Whether something is under way, such as a request to the server. Buttons follow it: greyWhile(busy).

#include <utility>

#include "base/Signal.h"

namespace velora {

class Busy {
 public:
  explicit operator bool() const { return is_; }
  void set(bool is) {
    if (std::exchange(is_, is) != is) changed.send();
  }
  mutable Signal<> changed;

 private:
  bool is_ = false;
};

}  // namespace velora
