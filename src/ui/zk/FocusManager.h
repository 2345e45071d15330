#pragma once

// Which component the keys go to, below one container.
//
// A press gives the focus to the component that was pressed, and takes it from one when nothing that wants
// keys was. Tab and Shift+Tab move it on from there; only then is the focus to be seen. Whatever else on the
// stage has the focus, such as a text being written, keeps it.

#include <vector>

#include "runtime/display/Container.h"

namespace velora::zk {

class Component;

class FocusManager {
 public:
  explicit FocusManager(rt::Container& root);
  /// The one of the running game's stage, made for the first component on it.
  static FocusManager& ofStage();

  /// Whether the component with the focus shows it.
  bool showFocusIndicator() const { return indicator_; }

 private:
  void pressed(const rt::PointerEvent& event);
  void moveOn(bool back);
  void collect(const rt::Container& inside, std::vector<Component*>& found) const;

  rt::Container& root_;
  bool indicator_ = false;
  Scope scope_;
};

}  // namespace velora::zk
