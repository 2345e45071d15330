#pragma once

// While a scene is made anew and is not whole yet, the window can go on showing its last picture:
//
//   rt::the<rt::KeptPicture>().until = timers.after(scope, 1500, [] {});   // at the longest
//   ...
//   rt::the<rt::KeptPicture>().until.end();                                // whole now

#include "base/Scope.h"

namespace velora::rt {

struct KeptPicture {
  Subscription until;
};

}  // namespace velora::rt
