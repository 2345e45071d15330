#pragma once

// The ring of actions around somebody in the room. There is one; choosing somebody else moves it there.
//
// It goes with the figure, but for while one of its lists is open, and stays whole on the stage, whatever the
// room's zoom. Whoever is chosen comes to the middle of what the bars leave free.

#include "base/Ref.h"
#include "base/Scope.h"
#include "runtime/display/Geometry.h"
#include "runtime/input/DoubleClick.h"

namespace velora {

class Actor;
class IUIModule;

class PartyRing {
 public:
  PartyRing();
  ~PartyRing();

  /// The player's own figure opens the own card instead.
  void choose(std::uint32_t uin);
  void hideRing();
  /// 0 while it is closed.
  std::uint32_t target() const { return target_; }
  /// Where somebody chooses a drink the ring waits, so that nothing moves under the finger.
  void keepStill(bool still) { isStill_ = still; }
  /// A tap on the room: chooses somebody, closes the ring, or leads the own figure there.
  void onClick(rt::Point stage);

 private:
  void follow();

  std::uint32_t target_ = 0;
  rt::DoubleClick chosen_;  // whose second half meets what the view has brought there
  bool isStill_ = false;
  rt::Point feet_;  // around which it is shown
  Ref<IUIModule> ring_;
  Scope open_, scope_;
};

}  // namespace velora
