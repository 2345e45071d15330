#pragma once

// Something on the club's map that has buttons. It stands on its origin, and stays as large as a finger needs
// when the club is shown smaller.

#include "runtime/display/Container.h"

namespace velora {

class MapSign : public rt::Container {
 private:
  void onStage() override;
  void offStage() override { shown_.end(); }
  Scope shown_;
};

}  // namespace velora
