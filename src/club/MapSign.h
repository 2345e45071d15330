#pragma once

// Something on the club's map that has buttons. It stands on its origin, and stays as large as a finger needs
// when the club is shown smaller.

#include "runtime/display/Container.h"

namespace velora {

class MapSign : public rt::Container {
 public:
  /// One that only tells something is left out where the club is so small that it would cover others.
  void setOnlyNear() { onlyNear_ = true; }

 private:
  void onStage() override;
  void offStage() override { shown_.end(); }
  bool onlyNear_ = false;
  Scope shown_;
};

}  // namespace velora
