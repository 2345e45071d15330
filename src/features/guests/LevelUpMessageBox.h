#pragma once

// Tells what a new level of the club has brought. The player has it already.

#include "features/guests/LevelUpMessageBoxUI.h"

namespace velora {

class LevelUpMessageBox : public LevelUpMessageBoxUI {
 public:
  void update(int level);

 private:
  void onCompCreated() override;
  void closed() const;
  int level_ = 0;
};

}  // namespace velora
