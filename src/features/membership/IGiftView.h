#pragma once

// A page of the gift centre.

#include "ui/trelis/Button.h"

namespace velora {

struct IGiftView {
  virtual ~IGiftView() = default;
  /// Its gift has been collected: the mark on the tab says so.
  virtual bool isDone() const = 0;
  /// There is nothing to collect, so it is left out when the window opens.
  virtual bool isHide() const = 0;
  /// Its tab, which goes into the window's column. The child "clip" is the mark.
  virtual const Ref<trelis::Button>& getButton() const = 0;
  /// Some gift has changed, or another tab was chosen.
  virtual void onClick() {}
};

}  // namespace velora
