#pragma once

// Tells the two halves of a double click apart where a button has gone on to the next thing in between, as in
// a row of a list whose first entry has just left:
//
//   if (first_.passes()) remove(shown());

#include "runtime/Runtime.h"

namespace velora {

class FirstHalf {
 public:
  /// False for a second one.
  bool passes() {
    if (before_) return false;
    before_ = rt::Runtime::current().timers().after(scope_, kDoubleClick, [] {});
    return true;
  }

 private:
  static constexpr int kDoubleClick = 400;  // ms
  Scope scope_;
  Subscription before_;
};

}  // namespace velora
