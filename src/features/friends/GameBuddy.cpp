#include "features/friends/GameBuddy.h"

#include "app/JoinsGame.h"
#include "features/friends/BuddyInfoCtrl.h"

namespace velora {

namespace {
const JoinsGame<GameBuddy> joins(InterfaceMgr::g_buddy);
}  // namespace

void GameBuddy::sendGetAllInfo() {
  rt::the<BuddyInfoCtrl>().sendGetAllInfo();
}

}  // namespace velora
