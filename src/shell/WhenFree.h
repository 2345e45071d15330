#pragma once

// For what waits its turn where act() would refuse a second press: the last outfit that was bought is worn in
// the end.

#include <functional>

#include "base/Busy.h"
#include "runtime/Runtime.h"

namespace velora {

/// Calls when nothing is under way there, at once if that is now. Who comes first has the first turn.
inline void whenFree(Scope& scope, const Busy& busy, std::function<void()> call) {
  if (!busy) return call();
  rt::Runtime::current().timers().after(
      scope, 0, [&scope, &busy, call = std::move(call)] { whenFree(scope, busy, call); });
}

}  // namespace velora
