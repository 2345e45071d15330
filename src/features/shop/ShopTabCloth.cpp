/*
 * Lists outfits by tab and sex and lets the player try them on before buying or wearing them. The
 * outfit being tried on is held in dressUp, not here: choose sets it, showChoice and the cards'
 * frames read it, save sends it on, and cancel clears it. Cards keep references to table rows in
 * their click handlers, so those rows must outlive the cards.
 */
#include "features/shop/ShopTabCloth.h"

#include <algorithm>
#include "features/shop/LookFigure.h"

#include "features/shop/OutfitTexts.h"
#include "features/shop/Pages.h"
#include "runtime/Runtime.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"
#include "ui/trelis/Rows.h"

namespace velora {

namespace {
dressUp& wardrobe() {
  return rt::the<dressUp>();
}
}  // namespace

ShopTabCloth::ShopTabCloth(part_clothUI& view) : view_(view) {
  setUpPages(scope_, *view_.list_clth, *view_.pager);
  view_.tab_xuanxiang->setSelectHandler([this] {
    // The page goes back first, so that the new tab opens at its beginning and the pager drawn by
    // update() agrees.
    view_.list_clth->setCurPageIndex(0);
    update();
  });
  view_.check_sex->setToggle(true);
  view_.check_sex->setClickHandler([this] { update(); });
  view_.button_baocun->setClickHandler([this] { save(); });
  view_.button_baocun->greyWhile(wardrobe().changing());
  view_.button_cancle->setClickHandler([this] { cancel(); });
}

void ShopTabCloth::update() {
  const auto rows =
      wardrobe().getResByType(view_.tab_xuanxiang->selectedIndex(), view_.check_sex->selected());
  // The rows are pointers into the table, so the reference that draw() keeps does not hang on this
  // local list.
  trelis::showRows<part_clothinfUI>(
      *view_.list_clth, rows,
      [this](part_clothinfUI& card, const dressUp::Row* outfit) { draw(card, *outfit); });
  showPage(*view_.list_clth, *view_.pager);
  showChoice();
}

// Setting 0 gives up the outfit tried on. The list then turns to the page of the worn one, if the
// present tab and sex list it: index 5 with four to a page is page 1, counted from 0. Otherwise
// the page stays.
void ShopTabCloth::cancel() {
  wardrobe().setAvartId(0);
  const auto rows =
      wardrobe().getResByType(view_.tab_xuanxiang->selectedIndex(), view_.check_sex->selected());
  const auto worn = std::ranges::find(rows, wardrobe().avatarId(), &dressUp::Row::id);
  constexpr int kPage = 4;
  if (worn != rows.end()) view_.list_clth->setCurPageIndex(static_cast<int>(worn - rows.begin()) / kPage);
  view_.list_clth->resetToIdle();
  showChoice();
}

void ShopTabCloth::save() const {
  wardrobe().saveSelect(wardrobe().getAvartId());
}

// Changes just the choice; nothing is worn until save() runs.
void ShopTabCloth::choose(const dressUp::Row& outfit) {
  wardrobe().setAvartId(outfit.id);
  view_.list_clth->resetToIdle();
  showChoice();
}

void ShopTabCloth::showChoice() const {
  const auto* outfit = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(wardrobe().getAvartId()));
  // With no row for the choice, the figure and labels keep what they showed.
  if (!outfit) return;
  LookFigure::show(*view_.figure, outfit->actionId);
  view_.label_shangpingmingchen->setText(OutfitTexts::nameOf(*outfit));
  view_.label_dangqianmeili->setText(OutfitTexts::charmWith(*outfit));
  view_.label_sellTime->setVisible(outfit->isLimitTimeToSell != 0);
  view_.label_sellTime->setText("限时销售：" + OutfitTexts::datesOfSale(*outfit));
}

void ShopTabCloth::draw(part_clothinfUI& card, const dressUp::Row& outfit) {
  // An outfit is for sale if it fits the player's sex and is not yet owned. Otherwise the mark
  // covers it, with frame 1 for the other sex and frame 0 for an owned one.
  const bool other = static_cast<int>(outfit.sex) != wardrobe().getSex();
  const bool forSale = !other && !wardrobe().getAvatarInfo(outfit.id);
  const bool gold = dressUp::sells(outfit, dressUp::Gold), credit = dressUp::sells(outfit, dressUp::Credit);
  card.tag = OutfitTexts::tipOf(outfit);
  LookFigure::show(*card.figure, outfit.actionId);
  card.label_name->setText(OutfitTexts::nameOf(outfit));
  card.label_meili->setText(OutfitTexts::gainOf(outfit));
  card.img_kuang->setVisible(outfit.id == wardrobe().getAvartId());
  card.var_xianshigoumai->setVisible(outfit.isLimitTimeToSell == 1 && outfit.limitDays > 0);
  card.ani_cantbuy->setVisible(!forSale);
  card.ani_cantbuy->setFrame(other ? 1 : 0);
  // An outfit sold for both gold and credit shows both boxes.
  card.box_jinbi->setVisible(forSale && gold);
  card.box_meili->setVisible(forSale && credit);
  card.label_jinbi->setText(std::to_string(dressUp::priceOf(outfit, dressUp::Gold)));
  card.label_jifen->setText(std::to_string(dressUp::priceOf(outfit, dressUp::Credit)));
  card.button_jinbi->setClickHandler([&outfit] { wardrobe().buy(outfit, dressUp::Gold); });
  card.button_jifen->setClickHandler([&outfit] { wardrobe().buy(outfit, dressUp::Credit); });
  for (trelis::Button* buy : {card.button_jinbi.get(), card.button_jifen.get()}) {
    buy->greyWhile(wardrobe().buying());
  }
  card.setClickHandler([this, &outfit] { choose(outfit); });
}

}  // namespace velora
