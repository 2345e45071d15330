#pragma once

// The boxes by which the game announces something: a new level, a finished task, a new drink. They never
// cover one another: each comes up when the one before has gone.
//
//   rt::the<showList>().setUIInArray([money] {
//     const auto box = InterfaceMgr::g_nuiDialog->showNUI<WelcomeBackMessageBox>();
//     box->setContext(money);
//     return box;
//   });
//
// A feature hands over how its box is shown; what the box has to say stands in the call. Whoever closes a box
// has nothing to do for the next one. None comes up over a question, another dialog or an older screen that
// dims the stage, nor while the club is furnished.
//
// What the player only has to read is shown Briefly: after three seconds its closing button is pressed.

#include <deque>
#include <functional>

#include "runtime/display/DisplayObject.h"

namespace velora {

class showList {
 public:
  /// Shows a box and returns it: a dialog, a window, or the skin of an older screen. None when there is
  /// nothing to say any more; then the next box has its turn. Packs that it needs are loaded before.
  using Show = std::function<Ref<rt::DisplayObject>()>;
  enum Stay { UntilClosed, Briefly };
  /// What a player has earned by tasks comes before all others that wait.
  enum Turn { InTurn, BeforeOthers };

  /// Shows the box now if nothing is in its way, and otherwise when its turn has come.
  void setUIInArray(Show show, Stay stay = UntilClosed, Turn turn = InTurn);
  /// Whether a box would come up at once: for what is not worth waiting for.
  bool checkUI() const { return waiting_.empty() && isFree(); }

 private:
  struct Entry {
    Show show;
    Stay stay;
    Turn turn;
  };
  bool isFree() const;
  void showNext();
  void closeBox();

  std::deque<Entry> waiting_;
  bool showing_ = false;  // the next box is being made
  WeakRef<rt::DisplayObject> box_;
  std::int64_t shownAt_ = 0;
  int seen_ = 0;  // for how many milliseconds the player could read it
  Subscription looking_, closing_;
  Scope scope_;
};

}  // namespace velora
