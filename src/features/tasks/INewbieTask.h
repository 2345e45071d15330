#pragma once

// Showing a new player around. The features tell of each press of a button that a task may wait for:
//
//   if (InterfaceMgr::g_task->guiding() && !g_newbieTask->newbieTaskFinish(INewbieTask::BTN_CLICK_BUILD))
//   return;

#include "app/InterfaceMgr.h"

namespace velora {

struct INewbieTask {
  enum Button {
    BTN_CLICK_WINE,
    BTN_CLICK_WINE_MIX,
    BTN_CLICK_ADD_WINE,  // value: the drink
    BTN_CLICK_BEGIN_MIX_WINE,
    BTN_CLICK_QUICK_MIX,
    BTN_CLICK_FINISH_WINE,
    BTN_CLICK_BUILD,
    BTN_CLICK_FRN_DOWN,  // value: the card's place in the list
    BTN_CLICK_FRN_UP,
    BTN_CLICK_FRN_OK,
    BTN_CLICK_WINE_STORE,
    BTN_CLICK_WINESTORE_FINISH,
    BTN_CLICK_WINE_OK
  };
  virtual ~INewbieTask() = default;
  /// Begins to show a new player around.
  virtual void checkNewbieTask() {}
  /// Finishes the task that waits for this button. False when none does.
  virtual bool newbieTaskFinish(Button, int /*value*/ = 0) { return false; }
};

inline Slot<INewbieTask> g_newbieTask;

}  // namespace velora
