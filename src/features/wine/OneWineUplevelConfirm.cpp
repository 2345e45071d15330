/*
 * Sets a drink's present level beside its next one and raises it on submit. setContext() keeps the
 * id, and update() looks the drink up by it each time bag, money, comfort or mixing timer change.
 * Missing materials can be bought from here, while submit() asks mayLevelUp() before it upgrades
 * and closes.
 */
#include "features/wine/OneWineUplevelConfirm.h"

#include "app/GameUser.h"
#include "features/wine/UpgradeMaterials.h"
#include "shell/GameScreen.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

void OneWineUplevelConfirm::onCompCreated() {
  button_back->setClickHandler([this] { close(); });
  button_submit->setClickHandler([this] { submit(); });
  button_buyall->setClickHandler([this] {
    if (const auto* drink = rt::the<ClubWine>().getWineStoreInfoByID(wineID_)) {
      askToBuyMissing(scope, ClubWine::materialsOf(drink->row()));
    }
  });
  for (const auto change : {EventDef::UI_UPDATE_BAG, EventDef::UI_UPDATE_MONEY, EventDef::UI_UPDATE_COMFORT,
                            EventDef::UI_WINE_MIX_TIMER}) {
    listen(scope, change, [this] { update(); });
  }
}

void OneWineUplevelConfirm::setContext(int wineID) {
  wineID_ = wineID;
  update();
}

void OneWineUplevelConfirm::update() {
  const auto* drink = rt::the<ClubWine>().getWineStoreInfoByID(wineID_);
  if (!drink) return;
  const auto& row = drink->row();
  // There is no such row above the highest level; income() then gives an empty text.
  const auto* next = ResManager::row<cspkg::CSResWine>(wineID_, drink->level + 1);
  const auto income = [](const cspkg::CSResWine* of) {
    // Widened before the multiplication, so that a high price times a big batch does not wrap in
    // 32 bits.
    return of ? std::to_string(std::uint64_t{of->sellPriceOfPerUnitWine} * of->numberPerUnitWine) : "";
  };
  label_winename->setText(row.name);
  pic_item->setDataSource("res/wine/" + std::to_string(row.resId1) + ".png");
  int star = 0;
  for (const auto& each : group_stars->children()) {
    // Children that are not clips are passed over without being counted as stars.
    if (auto* clip = dynamic_cast<trelis::Clip*>(each.get())) clip->setFrame(star++ < drink->level ? 0 : 1);
  }
  label_income1->setText(income(&row));
  label_income2->setText(income(next));
  label_she->setMarkup(needed(row.upgradeWineComfort, InterfaceMgr::g_user->clubComfort));
  label_money->setMarkup(needed(row.upgradeWinePaperMoney, InterfaceMgr::g_user->clubMoney));
  const bool allThere = showMaterials(*part_material, ClubWine::materialsOf(row));
  group_buqi->setVisible(!allThere);
  group_summit->setVisible(allThere);
  // Materials decide which group shows, comfort whether its button works. A lack of money only
  // turns the number red here.
  button_submit->setDisabled(InterfaceMgr::g_user->clubComfort < static_cast<int>(row.upgradeWineComfort));
}

void OneWineUplevelConfirm::submit() {
  ClubWine& wine = rt::the<ClubWine>();
  if (const Obstacle obstacle = wine.mayLevelUp(wineID_)) return obstacle.tell();
  wine.upLvlWine(wineID_);
  close();
}

namespace {
const GameScreen screen("WineUplevel",
                        [] { InterfaceMgr::g_nuiDialog->showNUI<OneWineUplevelConfirm>()->setContext(1); });
}  // namespace

}  // namespace velora
