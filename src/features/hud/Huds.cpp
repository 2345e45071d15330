// Shows one of the two displays over the club.

#include "app/JoinsGame.h"
#include "features/hud/FriendHomeHud.h"
#include "features/hud/IHuds.h"
#include "features/hud/MobileMainHud.h"
#include "ui/trelis/App.h"
#include "ui/trelis/HudManager.h"

namespace velora {

namespace {

// Keeps no state of its own: each call goes to the HUD manager. What is meant for a display that
// getHud does not find is dropped silently.
class Huds : public IHuds {
 public:
  void showMain() override { show(false); }
  void showParty() override { show(true); }
  void showFriend() override { trelis::App::hud().setCurHud<FriendHomeHud>(); }
  void friendCame(const std::string& portrait, int level, int comfort) override {
    // Mind the order: Init takes comfort, level and portrait, the reverse of friendCame, and the
    // compiler would not notice the two numbers being swapped.
    if (auto* hud = trelis::App::hud().getHud<FriendHomeHud>()) hud->Init(comfort, level, portrait);
  }
  void showVisitPrize(const VisitPrizeInfo& prize) override {
    if (auto* hud = trelis::App::hud().getHud<FriendHomeHud>()) hud->setPriseTips(prize);
  }
  void showMenu(bool open) override {
    if (auto* hud = trelis::App::hud().getHud<MobileMainHud>()) hud->showMenu(open);
  }

 private:
  static void show(bool inParty) {
    auto* hud = trelis::App::hud().getHud<MobileMainHud>();
    // Set before the display becomes the current one, so that it comes up in the right form.
    if (hud) hud->setInParty(inParty);
    trelis::App::hud().setCurHud<MobileMainHud>();
  }
};

const JoinsGame<Huds> joins(g_huds);

}  // namespace

}  // namespace velora
