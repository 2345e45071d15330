/*
 * Lets the player pick gold or credit for one outfit and then buys it through dressUp. offer()
 * decides whether the window opens at all, setPrice() fills it and selects a way to pay, and the
 * OK button uses the last way chosen.
 */
#include "features/shop/BuySuitItemWindow.h"

#include "features/shop/LookFigure.h"
#include "features/shop/OutfitTexts.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {
const GameScreen screen("BuySuit", [] {
  if (const auto* outfit = ResManager::row<cspkg::CSResAvatar>(12)) BuySuitItemWindow::offer(*outfit);
});
}

void BuySuitItemWindow::offer(const dressUp::Row& outfit) {
  if (!dressUp::sells(outfit, dressUp::Gold) && !dressUp::sells(outfit, dressUp::Credit)) {
    return GameUtil::showUIOK("您当前未拥有此时装");
  }
  // A window that is already up keeps its outfit, and the new offer is dropped.
  if (InterfaceMgr::g_nuiDialog->isShowNUI<BuySuitItemWindow>()) return;
  InterfaceMgr::g_nuiDialog->showNUI<BuySuitItemWindow>()->setPrice(outfit);
}

void BuySuitItemWindow::onCompCreated() {
  button_jinbi->setClickHandler([this] { choose(dressUp::Gold); });
  button_jifen->setClickHandler([this] { choose(dressUp::Credit); });
  button_close->setClickHandler([this] { close(); });
  button_OK->setClickHandler([this] {
    close();
    // Only the id was kept, so the row is looked up again; without one nothing is bought.
    const auto* row = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(outfit_));
    if (row) rt::the<dressUp>().buy(*row, way_, true);
  });
}

void BuySuitItemWindow::setPrice(const dressUp::Row& outfit) {
  outfit_ = outfit.id;
  const auto* figure = ResManager::row<cspkg::CSResNPCAction>(outfit.actionId);
  label_name->setText(figure ? figure->Name : outfit.name);
  label_meili->setText(OutfitTexts::gainOf(outfit));
  LookFigure::show(*this->figure, outfit.actionId);
  const bool gold = dressUp::sells(outfit, dressUp::Gold), credit = dressUp::sells(outfit, dressUp::Credit);
  box_gold->setVisible(gold);
  box_jifen->setVisible(credit);
  // When gold is not offered, the credit box moves up into the place of the hidden gold box.
  box_jifen->setY(gold ? 178 : box_gold->y());
  label_gold->setText("-" + std::to_string(dressUp::priceOf(outfit, dressUp::Gold)));
  label_jifen->setText("-" + std::to_string(dressUp::priceOf(outfit, dressUp::Credit)));
  // Gold is preselected if it is sold for that, and offer() has made sure that otherwise credit
  // is.
  choose(gold ? dressUp::Gold : dressUp::Credit);
}

void BuySuitItemWindow::choose(dressUp::Way way) {
  way_ = way;
  button_jinbi->setSelected(way == dressUp::Gold);
  button_jifen->setSelected(way == dressUp::Credit);
  button_OK->setLabel(way == dressUp::Gold ? "购买" : "兑换");
}

}  // namespace velora
