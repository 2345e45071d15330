// The boxes for a new level and for a player who comes back.

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/JoinsGame.h"
#include "features/guests/LevelUpMessageBox.h"
#include "features/guests/WelcomeBackMessageBox.h"
#include "shell/GameScreen.h"
#include "shell/showList.h"

namespace velora {

namespace {

class Announcements : public IShowList {
  void levelUp(int now) override {
    // The user may hold the new level already, so the old one is capped just below it: with 12 in
    // both, the box goes from 11 to 12.
    const int before = std::min(InterfaceMgr::g_user->clubLevel, now - 1);
    // The box is made only when the list calls this, so the numbers are captured by value and
    // outlive the call.
    rt::the<showList>().setUIInArray(
        [before, now] {
          const auto box = InterfaceMgr::g_nuiDialog->showNUI<LevelUpMessageBox>();
          box->update(before, now);
          return box;
        },
        showList::Briefly);
  }

  void welcomeBack(std::uint32_t money, std::uint32_t) override {
    GameUser& user = *InterfaceMgr::g_user;
    user.holdMoney(money);
    // Widened before the sign is changed: negated as an unsigned 32-bit number, 23456 would become
    // 4294943840 and be added.
    user.addMoney(-std::int64_t{money});
    rt::the<showList>().setUIInArray([money] {
      const auto box = InterfaceMgr::g_nuiDialog->showNUI<WelcomeBackMessageBox>();
      box->setContext(money);
      return box;
    });
  }
};

const JoinsGame<Announcements> joins(InterfaceMgr::g_showlist);

const GameScreen level("LevelUp", [] { InterfaceMgr::g_showlist->levelUp(12); });
const GameScreen welcome("WelcomeBack", [] { InterfaceMgr::g_showlist->welcomeBack(23'456, 0); });

}  // namespace

}  // namespace velora
