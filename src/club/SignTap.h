#pragma once

// A tap on what floats over the club's people and furniture. Signs overlap, so those that answer taps offer
// themselves, and only the front-most one gets it:
//
//   rt::the<SignTaps>().listen(scope_, [this](SignTap& tap) {
//     if (sign_->covers(tap.at, true)) tap.offer(*sign_, [this] { collect(); });
//   });

#include <functional>
#include <vector>

#include "base/Signal.h"
#include "runtime/display/DisplayObject.h"

namespace velora {

class SignTap {
 public:
  explicit SignTap(rt::Point stage) : at(stage) {}

  const rt::Point at;  // of the stage
  void offer(const rt::DisplayObject& sign, std::function<void()> answer);
  /// False when nothing answers.
  bool answer() const;

 private:
  std::vector<int> front_;  // the numbers of the containers' children that lead to the sign
  std::function<void()> answer_;
};

/// Of the whole game.
struct SignTaps : Signal<SignTap&> {};

}  // namespace velora
