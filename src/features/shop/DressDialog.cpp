/*
 * Shows the wardrobe as a paged list with a large preview of the chosen outfit. The choice itself
 * lives in dressUp, so list, preview and save button all read the same id from there. Changing the
 * tab or a UI_DRESSUP_UPDATE event rebuilds the list, and tapping a cell goes through choose().
 */
#include "features/shop/DressDialog.h"

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "features/shop/BuySuitItemWindow.h"
#include "features/shop/LookFigure.h"
#include "features/shop/OutfitTexts.h"
#include "features/shop/Pages.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"
#include "ui/trelis/Rows.h"

namespace velora {

namespace {

const HudButton button("button_daban", HudButton::window<DressDialog>(), HudButton::Rests);
const GameScreen screen("Dress", GameScreen::window<DressDialog>());

dressUp& wardrobe() {
  return rt::the<dressUp>();
}

// Held outside the dialog, so that a dialog created later opens on the same tab.
struct Kept {
  int tab = 0;  // the one that was open last
};

}  // namespace

void DressDialog::onCompCreated() {
  pic_bg->on(scope, rt::PointerEvent::Press, [] { mui_ToolTip::hideToolTip(); });
  setUpPages(scope, *list_clothes, *pager);
  tab_main->setSelectHandler([this] {
    rt::the<Kept>().tab = tab_main->selectedIndex();
    mui_ToolTip::hideToolTip();
    // Another tab may have fewer pages, so it starts from the first. The update event calls
    // update() alone and does not ask for page 0.
    list_clothes->setCurPageIndex(0);
    update();
  });
  button_ok->setClickHandler([this] { save(); });
  button_ok->greyWhile(wardrobe().changing());
  button_cancle->setClickHandler([this] { choose(0); });
  listen(scope, EventDef::UI_DRESSUP_UPDATE, [this] { update(); });
  tab_main->setSelectedIndex(rt::the<Kept>().tab);
  update();
}

void DressDialog::show() {
  // Drops a choice that was tried on earlier but not saved, before the window appears.
  choose(0);
  DressDialogUI::show();
}

void DressDialog::offStage() {
  mui_ToolTip::hideToolTip();
  DressDialogUI::offStage();
}

void DressDialog::update() {
  enum { All, Owned, NotOwned };
  const int tab = tab_main->selectedIndex();
  // The tab picks the source: outfits owned, outfits not owned, or all that getResBySex returns.
  trelis::showRows<part_dressUI>(
      *list_clothes,
      tab == Owned      ? wardrobe().getOwnRes()
      : tab == NotOwned ? wardrobe().getNoOwnRes()
                        : wardrobe().getResBySex(),
      [this](part_dressUI& cell, const dressUp::Row* outfit) { draw(cell, *outfit); });
  showPage(*list_clothes, *pager);
  showChoice();
}

void DressDialog::choose(std::uint32_t outfit) {
  // Stored first, because showChoice() and the frame in draw() read the id back from the wardrobe.
  wardrobe().setAvartId(outfit);
  list_clothes->resetToIdle();
  showChoice();
}

void DressDialog::showChoice() {
  const auto* outfit = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(wardrobe().getAvartId()));
  if (!outfit) return;
  LookFigure::show(*figure, outfit->actionId);
  label_clothName->setText(OutfitTexts::nameOf(*outfit));
  label_dangqianmeili->setText(OutfitTexts::charmWith(*outfit));
}

// An outfit the player owns is put on. One not owned leads to the purchase window while it is on
// sale, and to a message that it has expired otherwise.
void DressDialog::save() {
  mui_ToolTip::hideToolTip();
  const auto* outfit = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(wardrobe().getAvartId()));
  if (!outfit) return;
  if (!wardrobe().getAvatarInfo(outfit->id)) {
    if (dressUp::isOnSaleNow(*outfit)) return BuySuitItemWindow::offer(*outfit);
    return GameUtil::showUIOK("该服饰已经过期，无法购买！");
  }
  wardrobe().saveSelect(outfit->id);
}

void DressDialog::draw(part_dressUI& cell, const dressUp::Row& outfit) {
  const bool owned = wardrobe().getAvatarInfo(outfit.id) != nullptr;
  // The buy button needs all three: not owned, isShowInShop other than 1, and on sale now. Without
  // it, an outfit not owned shows gainWay in the label instead.
  const bool forSale = !owned && outfit.isShowInShop != 1 && dressUp::isOnSaleNow(outfit);
  const std::string time = OutfitTexts::timeOf(outfit);
  cell.tag = OutfitTexts::tipOf(outfit);
  cell.bg_caise->setVisible(owned);
  cell.bg_huise->setVisible(!owned);
  LookFigure::show(*cell.figure, outfit.actionId);
  cell.label_meili->setText("魅力 +" + std::to_string(outfit.increaseCharm));
  cell.label_name->setText(OutfitTexts::nameOf(outfit));
  cell.label_owned->setText(owned ? "已拥有" : forSale ? "" : outfit.gainWay);
  cell.img_time->setVisible(!time.empty());
  cell.label_leftTime->setText(time);
  cell.btn_buy->setVisible(forSale);
  // Holds the row by reference until the tap, so draw() must be given a row that outlives the
  // cell, never a temporary. The cell's own handler below copies the id instead.
  cell.btn_buy->setClickHandler([&outfit] { BuySuitItemWindow::offer(outfit); });
  cell.btn_buy->greyWhile(wardrobe().buying());
  cell.pic_kuang->setVisible(outfit.id == wardrobe().getAvartId());
  cell.setClickHandler([this, id = outfit.id] { choose(id); });
}

}  // namespace velora
