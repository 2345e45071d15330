#pragma once

// Tells what new levels of the club have brought. The player has it already.

#include "features/guests/LevelUpMessageBoxUI.h"

namespace velora {

class LevelUpMessageBox : public LevelUpMessageBoxUI {
 public:
  void update(int before, int now);

 private:
  void onCompCreated() override;
  void closed() const;
  int before_ = 0, now_ = 0;
};

}  // namespace velora
