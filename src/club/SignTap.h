#pragma once

// A tap on what floats over the club's people and furniture. Signs are small and overlap, so those that
// answer taps offer themselves, and one gets it:
//
//   rt::the<SignTaps>().listen(scope_, [this](SignTap& tap) {
//     tap.offer(*sign_, [this] { collect(); });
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
  /// A sign right under the finger comes before one beside it, then the front-most one counts. One that the
  /// finger does not reach, or that nobody sees, is none.
  void offer(const rt::DisplayObject& sign, std::function<void()> answer);
  /// The ground, where no sign answers.
  void offerGround(std::function<void()> answer) { ground_ = std::move(answer); }
  /// False when nothing answers.
  bool answer() const;

 private:
  struct Place {
    bool hit = false;
    std::vector<int> path;  // the numbers of the containers' children that lead to the sign
    auto operator<=>(const Place&) const = default;
  };
  Place front_;
  std::function<void()> answer_, ground_;
};

/// Of the whole game.
struct SignTaps : Signal<SignTap&> {};

}  // namespace velora
