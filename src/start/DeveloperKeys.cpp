/*
 * Turns key presses into developer actions: developerKey picks the action, and the helpers above
 * it hold what has to outlast a single press, the scope of a running collection and the clock's
 * label with its timer.
 */
#include "start/DeveloperKeys.h"

#include <SDL_keycode.h>

#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/GuestScore.h"
#include "app/InterfaceMgr.h"
#include "app/TimeUtil.h"
#include "core/MobileLoaderManager.h"
#include "features/staff/IStaff.h"
#include "runtime/text/TextField.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"

namespace velora {

namespace {

struct Collecting {
  Scope scope;
};

void collectStars() {
  // Each answer decides about the next round: none shows an error, true ends the run, and false
  // starts another while stamina is 4 to 249. Stamina is read anew each time, since a round may
  // have changed it.
  collectScore(rt::the<Collecting>().scope, [](std::optional<bool> won) {
    const int stamina = InterfaceMgr::g_user->actorHP;
    if (!won) {
      GameUtil::showUIOK("error");
    } else if (!*won && stamina > 3 && stamina < 250) {
      collectStars();
    }
  });
}

/// The server's time in a corner of the stage.
struct ServerClock {
  ServerClock() {
    label->setFormat({.size = 14, .colour = 0xFF0000, .bold = true});
    label->setAutoSize(rt::TextField::AutoSize::Left);
    label->setTakesPointer(false);
    label->setX(620);
    // Runs on while the label is hidden but leaves its text alone, so a label shown again has its
    // old text until the next tick.
    rt::Runtime::current().timers().every(scope, 1000, [this] {
      if (label->stage()) label->setText("Svr" + TimeUtil::getNowTime());
    });
  }
  void toggle() { label->stage() ? label->remove() : rt::Runtime::current().stage().add(label); }

  Ref<rt::TextField> label = make<rt::TextField>();
  Scope scope;
};

}  // namespace

void developerKey(const rt::KeyEvent& event) {
  // Stands before the test for Ctrl, so these two keys work with or without it.
  if (event.key == SDLK_INSERT || event.key == SDLK_MENU) {
    fire(EventDef::UI_UPDATE_GM_SHOW);
  }
  if (!event.control) return;
  switch (event.key) {
    case SDLK_UP:
      if (InterfaceMgr::g_user->actorHP > 3) collectStars();
      break;
    case SDLK_KP_PERIOD:
      g_staff->sendInnerAllHire();
      break;
    case SDLK_KP_PLUS:
      rt::the<ServerClock>().toggle();
      break;
    case SDLK_HOME:
      MsgBox::ShowMsgBox("当前版本：" + GDef::VERSION);
      break;
    case SDLK_DELETE:
      MobileLoaderManager::clearCache();
      MsgBox::ShowMsgBox("本地缓存已清除");
      break;
    default:
      break;
  }
}

}  // namespace velora
