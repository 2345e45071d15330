#pragma once

// Leads the player through sending out the first spy, once the first vampire has grown. The steps are counted
// by IVampireTask.h; this shows each: the vampire's speech, and an arrow on the control that is meant. Its
// spy is the game's own, the server knows nothing of it.
//
// Who goes home before the end begins again with the choice of a friend.

#include <functional>

#include "features/tasks/IVampireTask.h"
#include "runtime/display/Clip.h"

namespace velora {

class VampireTutorial {
 public:
  static constexpr std::uint32_t kMoney = 1000;  // that the spy tells of
  enum Step { Asked = 2, Choosing, Calling, Told, Recalling };

  VampireTutorial();
  static bool isRunning() { return g_vampireTask->getCurStep() != 0; }

  void begin();
  /// The player agrees, or has read what there is to read.
  void goOn();
  /// The vampire in the spy tool was tapped.
  void call();
  /// The button over the spy was tapped.
  void recall();

 private:
  void arrived();
  void end(Step step);
  void show();
  static rt::DisplayObject* meant();
  void point();
  void follow();
  void frame(double width);

  Ref<rt::Clip> arrow_;
  bool wide_ = false;  // the arrow's frame
  Subscription pointing_;
  Scope scope_;
};

}  // namespace velora
