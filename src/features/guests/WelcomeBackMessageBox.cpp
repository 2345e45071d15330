/*
 * Shows the money earned in the player's absence and hands it over when the box goes. setContext()
 * stores the sum, and throwMoney() either splits it into bundles on the floor of the own club or
 * credits it at once elsewhere.
 */
#include "features/guests/WelcomeBackMessageBox.h"

#include "app/Amount.h"
#include "app/GameUser.h"
#include "club/GameMap.h"
#include "core/Containers.h"
#include "runtime/Runtime.h"
#include "shell/Drops.h"
#include "shell/Rewards.h"

namespace velora {

void WelcomeBackMessageBox::onCompCreated() {
  box->pic_title->setUrl("png.dialogbgs.welcome");
  box->label_text->setText("外出期间您的夜店获得");
  box->button_ok->setLabel("确 定");
  box->button_ok->setClickHandler([this] { close(); });
  // Tied to the removal and not to the button, so the money is paid out whichever way the box is
  // taken away.
  on(scope, rt::Event::Removed, [this] { throwMoney(); });
}

void WelcomeBackMessageBox::setContext(std::uint32_t money) {
  money_ = money;
  constexpr std::uint32_t kLimit = 10'000'000;  // more has no room
  showRewards(*box, {{"res/icon/item/10002.png", "+" + shortAmount(money, kLimit)}});
}

void WelcomeBackMessageBox::throwMoney() {
  // Sets the sum to zero as it is read, so a second removal cannot pay it out again.
  const std::uint32_t all = std::exchange(money_, 0);
  if (!GameMap::isOwnClub()) return InterfaceMgr::g_user->collectMoney(all);
  const GameMap& map = *InterfaceMgr::g_map;
  const rt::Point pointer = rt::Runtime::current().input().pointer();
  for (const std::uint32_t money : bundlesOf(all)) {
    Drop drop = dropBundle(money, {});
    drop.thrownFrom = pointer;
    drop.staysUntilTouched = true;
    // A bundle is larger than a tile.
    rt::the<Drops>().add({Random::getIntRandom(1, map.sizeX() - 2), Random::getIntRandom(1, map.sizeY() - 2)},
                         std::move(drop));
  }
}

}  // namespace velora
