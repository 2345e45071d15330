/*
 * Lays out an upgrade's materials, prices the missing ones and colours numbers the player falls
 * short of. The upgrade windows share these functions, and choose between buying and upgrading by
 * what showMaterials() returns.
 */
#include "features/wine/UpgradeMaterials.h"

#include "app/GameUser.h"
#include "club/Pictures.h"
#include "features/wine/Item_UpgradeConfirmUI.h"
#include "shell/GameUtil.h"
#include "shell/Needs.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

namespace {

/// In two columns, in the middle of where four have room.
rt::Point placeOf(int cell, int cells) {
  // Of three cells the last stands alone at x 93, y 177; one or two cells make a single row at y
  // 88.5.
  constexpr double kAcross = 186, kDown = 177;
  const bool aloneInRow = cell == cells - 1 && cells % 2 == 1;
  return {aloneInRow ? kAcross / 2 : cell % 2 * kAcross, cells <= 2 ? kDown / 2 : cell / 2 * kDown};
}

}  // namespace

bool showMaterials(trelis::Box& cells, const std::vector<WineMixGlassInfo>& materials) {
  bool all = true;
  // Ends at the first item the box does not have. A material without a cell would not count in the
  // result, and an empty list gives true.
  for (int i = 0; auto* cell = cells.child<Item_UpgradeConfirmUI>("item" + std::to_string(i)); ++i) {
    const bool used = i < static_cast<int>(materials.size());
    cell->setVisible(used);
    if (!used) continue;
    const WineMixGlassInfo& material = materials[i];
    const auto* row = ResManager::row<cspkg::CSResPackage>(material.unlockMaterialID);
    const bool enough = material.missing() == 0;
    all = all && enough;
    const rt::Point place = placeOf(i, static_cast<int>(materials.size()));
    cell->setPosition(place.x, place.y);
    cell->label_name->setText(row ? row->name : "");
    cell->label_count->setText(std::to_string(material.held()) + "/" +
                               std::to_string(material.unlockMaterialCount));
    cell->pic_item->setDataSource(row ? pictureOf(*row) : "");
    cell->pic_ok->setVisible(enough);
  }
  return all;
}

void askToBuyMissing(Scope& scope, const std::vector<WineMixGlassInfo>& materials) {
  const int price = ClubWine::priceOfMissing(materials);
  if (const Obstacle obstacle = needsGold(price)) return obstacle.tell();
  // The handler keeps its own copy of the list, as the answer comes after this function has
  // returned. The cost is passed as a negative amount.
  GameUtil::showMoneyUIYesNo(
      scope, "花费金币", -price, [materials] { rt::the<ClubWine>().buyMissing(materials); }, false);
}

trelis::Markup needed(std::int64_t value, std::int64_t has) {
  const std::string text = std::to_string(value);
  // Having exactly the value is enough: 100 of 100 stays plain, 99 of 100 turns red.
  return {has < value ? "<font color='#ff0011'>" + text + "</font>" : text};
}

}  // namespace velora
