/*
 * Passes the calls of IGameBuddy on to BuddyController and BuddyHome and keeps no state of its
 * own. Going home enters the own club first and only then fires MOBLIE_BUDDY_RETURNHOME.
 */
#include "features/friends/GameBuddy.h"

#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "features/friends/BuddyController.h"
#include "features/friends/BuddyHome.h"
#include "shell/EzDialogController.h"

namespace velora {

namespace {
const JoinsGame<GameBuddy> joins(InterfaceMgr::g_buddy);
}  // namespace

void GameBuddy::closeFriendBar() {
  InterfaceMgr::g_nuiDialog->hideNUI<BuddyController>();
}

bool GameBuddy::isAtHome() const {
  return rt::the<BuddyHome>().isAtHome();
}

void GameBuddy::returnHome() {
  rt::the<BuddyHome>().enterOwnHome();
  fire(EventDef::MOBLIE_BUDDY_RETURNHOME, InterfaceMgr::g_user->userid);
}

}  // namespace velora
