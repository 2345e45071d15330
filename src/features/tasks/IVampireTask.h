#pragma once

// The tutorial of the spying vampires, in steps from 2 to 6. The first one only asks whether the player is
// willing. From the next one on getNewbieTaskID() is VampireTaskID, and the buttons that rest during a guide
// rest.
//
// Whoever brings a step to its end says which one:
//
//   fire(EventDef::TASK_VAMPIRE_FINISH, 3);
//
// Only the present step's end leads on, so whatever happens out of turn may be told all the same.

#include "app/InterfaceMgr.h"

namespace velora {

struct IVampireTask {
  static constexpr int VampireTaskID = 999;
  static constexpr int kFirstStep = 2, maxTaskNum = 6;

  virtual ~IVampireTask() = default;
  /// Begins, from the first step on.
  virtual void startListen() {}
  /// 0 while the tutorial does not run.
  virtual int getCurStep() const { return 0; }
  /// Whether the player has agreed, and is led.
  bool leads() const { return getCurStep() > kFirstStep; }
  /// What the player had done already has to be done again from this step on.
  virtual void goBack(int /*step*/) {}
};

inline Slot<IVampireTask> g_vampireTask;

}  // namespace velora
