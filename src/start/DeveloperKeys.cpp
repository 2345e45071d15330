#include "start/DeveloperKeys.h"

#include <SDL_keycode.h>

#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/GuestScore.h"
#include "app/InterfaceMgr.h"
#include "core/MobileLoaderManager.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"

namespace velora {

namespace {

struct Collecting {
  Scope scope;
};

void collectStars() {
  collectScore(rt::the<Collecting>().scope, [](std::optional<bool> won) {
    const int stamina = InterfaceMgr::g_user->actorHP;
    if (!won) {
      GameUtil::showUIOK("error");
    } else if (!*won && stamina > 3 && stamina < 250) {
      collectStars();
    }
  });
}

}  // namespace

void developerKey(const rt::KeyEvent& event) {
  if (event.key == SDLK_INSERT || event.key == SDLK_MENU) {
    EventCenter::instance().fireAction({}, EventDef::UI_UPDATE_GM_SHOW);
  }
  if (!event.control) return;
  switch (event.key) {
    case SDLK_UP:
      if (InterfaceMgr::g_user->actorHP > 3) collectStars();
      break;
    case SDLK_KP_PERIOD: InterfaceMgr::g_hire->sendInnerAllHire(); break;
    case SDLK_HOME: MsgBox::ShowMsgBox("当前版本：" + GDef::VERSION); break;
    case SDLK_DELETE:
      MobileLoaderManager::clearCache();
      MsgBox::ShowMsgBox("本地缓存已清除");
      break;
    default: break;
  }
}

}  // namespace velora
