#pragma once

// Shows the scenes, what each offers and asks, and moves the club to the next one.

#include "features/building/LoadingHomeUI.h"
#include "features/building/MoveHomeUI.h"

namespace velora {

class MoveHome : public MoveHomeUI {
 public:
  /// Begins with the scene behind the present one.
  void onStage() override;

 private:
  void onCompCreated() override;
  void browse(int scene);
  void updateInfo();
  void go();

  int scene_ = 0;
};

/// The van is on its way; when it is there, the club moves.
class LoadingHome : public LoadingHomeUI {
 public:
  void onStage() override;

 private:
  void step();
  int progress_ = 0;  // ms
};

}  // namespace velora
