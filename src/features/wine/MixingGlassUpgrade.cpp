/*
 * Shows what the next glass costs and adds it on submit. setContext() reads nextGlass() anew on
 * each change of bag, money or mixing timer, so the window follows the player's means while it is
 * up.
 */
#include "features/wine/MixingGlassUpgrade.h"

#include "app/GameUser.h"
#include "features/wine/UpgradeMaterials.h"
#include "shell/GameScreen.h"

namespace velora {

void MixingGlassUpgrade::onCompCreated() {
  button_back->setClickHandler([this] { close(); });
  button_submit->setClickHandler([this] { submit(); });
  button_buyall->setClickHandler([this] {
    if (const auto* row = rt::the<ClubWine>().nextGlass())
      askToBuyMissing(scope, ClubWine::materialsOf(*row));
  });
  for (const auto change :
       {EventDef::UI_UPDATE_BAG, EventDef::UI_UPDATE_MONEY, EventDef::UI_WINE_MIX_TIMER}) {
    listen(scope, change, [this] { setContext(); });
  }
}

void MixingGlassUpgrade::setContext() {
  const auto* row = rt::the<ClubWine>().nextGlass();
  // Without a next glass the window keeps what it showed last.
  if (!row) return;
  const auto materials = ClubWine::materialsOf(*row);
  constexpr double kMiddle = 193;
  part_centre->setX(materials.empty() ? kMiddle : 0);
  label_money->setMarkup(needed(row->unlockPaperMoney, InterfaceMgr::g_user->clubMoney));
  const bool allThere = showMaterials(*part_material, materials);
  // Just one of the two groups shows: the one for missing materials, or the one for the upgrade
  // itself.
  group_buqi->setVisible(!allThere);
  group_shengji->setVisible(allThere);
}

void MixingGlassUpgrade::submit() {
  ClubWine& wine = rt::the<ClubWine>();
  // An obstacle is told and leaves the window open.
  if (const Obstacle obstacle = wine.mayAddGlass()) return obstacle.tell();
  wine.upLvlWineMixGlass();
  close();
}

namespace {
const GameScreen screen("WineGlass",
                        [] { InterfaceMgr::g_nuiDialog->showNUI<MixingGlassUpgrade>()->setContext(); });
}  // namespace

}  // namespace velora
