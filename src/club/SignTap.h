#pragma once

// A tap on what floats over the club's people and furniture. Signs are small and overlap, so those that
// answer taps offer themselves, and one gets it:
//
//   rt::the<SignTaps>().listen(scope_, [this](SignTap& tap) {
//     tap.offer(*sign_, [this] { collect(); });
//   });

#include <functional>

#include "base/Signal.h"
#include "runtime/display/DisplayObject.h"

namespace velora {

class SignTap {
 public:
  explicit SignTap(rt::Point stage) : at(stage) {}

  const rt::Point at;  // of the stage
  /// A sign right under the finger comes before one beside it, then the front-most one counts. One that the
  /// finger does not reach, or that nobody sees, is none.
  void offer(const rt::DisplayObject& sign, std::function<void()> answer);
  /// The ground, where no sign answers.
  void offerGround(std::function<void()> answer) { ground_ = std::move(answer); }
  /// False when nothing answers.
  bool answer() const;

 private:
  const rt::DisplayObject* front_ = nullptr;  // the sign that answers
  bool hit_ = false;                          // it lies right under the finger
  std::function<void()> answer_, ground_;
};

/// Of the whole game.
struct SignTaps : Signal<SignTap&> {};

}  // namespace velora
