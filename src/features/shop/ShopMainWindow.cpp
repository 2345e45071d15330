/*
 * Fills the shop's tabs from the tables and leads a press on a card to its purchase. A change of
 * tab goes through onTab to update, which redraws just the pane in view; events for the bag, the
 * outfits and the club level lead there too. Rows of things and of furniture both become a Good,
 * draw puts it on a card, and the card's button hands its own copy to buy. Outfits are left to
 * ShopTabCloth, except the one on the front page, which showHome picks and buyOutfit looks up
 * again by featured_.
 */
#include "features/shop/ShopMainWindow.h"

#include <algorithm>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "club/Pictures.h"
#include "core/EventCenter.h"
#include "features/friends/ICloseFriends.h"
#include "features/garden/IGardenHelp.h"
#include "features/shop/BuyItemWindow.h"
#include "features/shop/LookFigure.h"
#include "features/shop/OutfitTexts.h"
#include "features/shop/Pages.h"
#include "features/shop/codes.schema.h"
#include "runtime/text/Markup.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/MsgBox.h"
#include "shell/legacy/mui_ToolTip.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/figures.schema.h"
#include "tables/items.schema.h"
#include "ui/trelis/Rows.h"

namespace velora {

namespace {

using Good = ShopMainWindow::Good;

const HudButton button("button_shop", HudButton::window<ShopMainWindow>());
// The window has to be shown first, since its tab control is reached through what showNUI answers.
GameScreen::Open openAt(int tab) {
  return [tab] { InterfaceMgr::g_nuiDialog->showNUI<ShopMainWindow>()->tab_main->setSelectedIndex(tab); };
}
const GameScreen home("Shop", openAt(ShopMainWindow::HOME_TAB)),
    things("ShopItems", openAt(ShopMainWindow::ITEM_TAB)),
    outfits("ShopClothes", openAt(ShopMainWindow::CLOTH_TAB)),
    garden("ShopSeeds", openAt(ShopMainWindow::SEED_TAB));

// Held outside the window, so a newly created one can start on the same tab.
struct Kept {
  int tab = ShopMainWindow::HOME_TAB;  // the one that was open last
};

// Ids tell seeds from other things: 13000 up to 13999 are seeds, and items() lists what lies
// below.
constexpr std::uint32_t kSeeds = 13000, kBehindSeeds = 14000;

Good goodOf(const cspkg::CSResPackage& item) {
  // A thing that sells for both kinds of money is shown with its paper price. For furniture it is
  // the other way round: gold goes first.
  const bool paper = item.canBuyInPaperMoney > 0;
  return {.id = item.id,
          .price = paper ? item.priceInPaperMoney : item.priceInGold,
          .level = static_cast<int>(item.needlevel),
          .gold = !paper,
          .name = item.name,
          .description = item.desc,
          .picture = pictureOf(item)};
}

Good goodOf(const cspkg::CSResDecoration& piece) {
  const bool gold = piece.CanBuyInGold > 0;
  return {.id = piece.ID,
          .price = gold ? piece.BuyPriceInGold : piece.BuyPriceInPaperMoney,
          .level = static_cast<int>(piece.requireClubLevel),
          .gold = gold,
          .furniture = true,
          .name = piece.Name,
          .description = piece.Desc,
          .picture = pictureOf(piece)};
}

// Keeps the order of the table. The flag isShowInShop is required here for both lists, so the
// callers test only what differs.
template <class Which>
std::vector<Good> goods(Which which) {
  std::vector<Good> found;
  for (const auto& item : ResManager::rows<cspkg::CSResPackage>()) {
    if (item.isShowInShop && which(item)) found.push_back(goodOf(item));
  }
  return found;
}

// The two conditions for seeds are asked before the purchase window opens: a garden first, then
// closeness. A seed that needs level 5 is refused while the closest friend is at 3, and the
// message names both numbers.
void buy(const Good& good) {
  mui_ToolTip::hideToolTip();
  // Furniture has a table of its own, so its id must not be looked up among the seeds; an equal
  // number there would put a seed's conditions on it.
  const auto* seed = good.furniture ? nullptr : ResManager::row<cspkg::CSResSeed>(static_cast<int>(good.id));
  if (seed && !g_gardenHelp->hasGarden()) return GameUtil::showUIOK("您还没有亲密花园，种子没有地方种");
  // Without a seed this is 0, which a closeness of 0 or more meets.
  const int needed = seed ? static_cast<int>(seed->dearLevel) : 0;
  const int closest = g_closeFriends->getMaxCloseFriendLevel();
  if (needed > closest) {
    return GameUtil::showUIOK("需要最高亲密度等级达到【" + std::to_string(needed) + "】级，当前为【" +
                              std::to_string(closest) + "】级");
  }
  good.furniture ? BuyItemWindow::buyFurniture(good.id) : BuyItemWindow::buy(good.id);
}

/// Both kinds of cards have the same parts.
template <class Card>
void draw(Card& card, const Good& good) {
  // The level itself is enough: a good of level 5 is locked at club level 4 and open at 5. A
  // locked card shows the level in place of the price, and its button is disabled.
  const bool locked = InterfaceMgr::g_user->clubLevel < good.level;
  // bindTip shows the tag as markup, so plain text from the table is escaped first.
  card.tag = rt::escapeMarkup(good.description);
  card.label_name->setText(good.name);
  card.pic_item->setDataSource(good.picture);
  card.vs_priceType->setSelectedIndex(good.gold ? 0 : 1);
  card.vs_priceType->setVisible(!locked);
  card.label_price->setText(std::to_string(good.price));
  card.label_price->setVisible(!locked);
  card.pic_lock->setVisible(locked);
  card.label_lockMessage->setText(std::to_string(good.level) + "级解锁");
  card.label_lockMessage->setVisible(locked);
  card.button_buy->setDisabled(locked);
  // The good is captured by value, because the list it stands in is handed over for this drawing
  // and need not live until the click.
  card.button_buy->setClickHandler([good] { buy(good); });
}

}  // namespace

// --- what is on sale ---

std::vector<Good> ShopMainWindow::items() {
  return goods([](const cspkg::CSResPackage& item) {
    // The gold flag is required even where goodOf then shows the paper price. A thing with neither
    // price is left out.
    return item.id < kSeeds && item.canBuyInGold && (item.priceInGold || item.priceInPaperMoney);
  });
}

std::vector<Good> ShopMainWindow::seeds() {
  return goods([](const cspkg::CSResPackage& item) {
    return item.id >= kSeeds && item.id < kBehindSeeds && (item.canBuyInGold || item.canBuyInPaperMoney);
  });
}

// Each slot names a good and a substitute. The substitute is used when the first is furniture sold
// for a time and that time is not now. A slot whose furniture has no row is skipped whole,
// substitute included; an id without a row adds nothing.
std::vector<Good> ShopMainWindow::boutique() {
  constexpr std::uint32_t kBoutique = 1, kFurniture = 3, kForATime = 3;
  std::vector<Good> found;
  const auto add = [&](std::uint32_t type, std::uint32_t id) {
    const auto* piece = type == kFurniture ? ResManager::row<cspkg::CSResDecoration>(id) : nullptr;
    const auto* item = type == kFurniture ? nullptr : ResManager::row<cspkg::CSResPackage>(id);
    if (piece) found.push_back(goodOf(*piece));
    if (item) found.push_back(goodOf(*item));
  };
  for (const auto& slot : ResManager::rows<cspkg::CSResShopHome>()) {
    if (slot.posType != kBoutique) continue;
    const auto* piece =
        slot.itemType == kFurniture ? ResManager::row<cspkg::CSResDecoration>(slot.itemId) : nullptr;
    if (slot.itemType == kFurniture && !piece) continue;
    // Other goods leave piece null, so they never count as over.
    const bool over = piece && piece->specialType == kForATime &&
                      !TimeUtil::isTimeInDuration(piece->beginSellTime, piece->endSellTime);
    over ? add(slot.itemType2, slot.itemId2) : add(slot.itemType, slot.itemId);
  }
  return found;
}

// --- the window ---

void ShopMainWindow::onCompCreated() {
  // Must exist before the first onTab below: if the outfits were open last, update() calls it at
  // once.
  clothes_ = std::make_unique<ShopTabCloth>(*part_clothes);
  pic_bg->on(scope, rt::PointerEvent::Press, [] { mui_ToolTip::hideToolTip(); });
  button_charge->setClickHandler([] {
    mui_ToolTip::hideToolTip();
    HudButton::press(HudButton::kRecharge);
  });
  part_home->button_actBuy->setClickHandler([this] { buyOutfit(); });
  part_home->button_actBuy->greyWhile(rt::the<dressUp>().buying());
  for (const auto& card : part_home->list_goods->items()) bindTip(scope, *card);
  // The items and seeds pages are alike and share the set-up. The front page has no pager, so its
  // cards get just their tips.
  for (const auto& page : {part_items, part_seeds}) setUpPages(scope, *page->list_items, *page->pager);
  tab_main->setSelectHandler([this](const trelis::Value& index) { onTab(index.integer()); });
  tab_main->setSelectedIndex(rt::the<Kept>().tab);
  // Called directly, so that the pane and its list are filled at creation whether or not setting
  // the index has reported a change.
  onTab(tab_main->selectedIndex());
  for (const auto change :
       {EventDef::UI_UPDATE_BAG, EventDef::UI_DRESSUP_UPDATE, EventDef::UPDATE_CLUB_LEVEL}) {
    listen(scope, change, [this] { update(); });
  }
}

// The window may be shown again with an outfit still tried on; cancel() drops that choice. The
// lists are brought up to date before the window appears.
void ShopMainWindow::show() {
  if (vs_tabs->selectedIndex() == CLOTH_TAB) clothes_->cancel();
  update();
  ShopMainWindowUI::show();
}

void ShopMainWindow::offStage() {
  mui_ToolTip::hideToolTip();
  ShopMainWindowUI::offStage();
}

// The pane is switched before update(), which reads from it what to draw.
void ShopMainWindow::onTab(int tab) {
  mui_ToolTip::hideToolTip();
  rt::the<Kept>().tab = tab;
  vs_tabs->setSelectedIndex(tab);
  update();
}

// Panes out of view are not redrawn; they catch up when onTab brings them forward.
void ShopMainWindow::update() {
  const auto cards = [](part_itemUI& page, std::vector<Good> goods) {
    trelis::showRows<part_cardinfoUI>(*page.list_items, std::move(goods),
                                      [](part_cardinfoUI& card, const Good& good) { draw(card, good); });
    showPage(*page.list_items, *page.pager);
  };
  switch (vs_tabs->selectedIndex()) {
    case HOME_TAB:
      return showHome();
    case ITEM_TAB:
      return cards(*part_items, items());
    case CLOTH_TAB:
      return clothes_->update();
    default:
      return cards(*part_seeds, seeds());
  }
}

// --- the front page ---

void ShopMainWindow::showHome() {
  // The cards come from boutique(). The loop below reads the same table again for the picture and
  // the two figures, which have slot types of their own.
  trelis::showRows<part_goodUI>(*part_home->list_goods, boutique(),
                                [](part_goodUI& card, const Good& good) { draw(card, good); });
  constexpr std::uint32_t kFashion = 2, kAdvertisement = 4;
  const int sex = rt::the<dressUp>().getSex();
  const dressUp::Row* own = nullptr;
  for (const auto& slot : ResManager::rows<cspkg::CSResShopHome>()) {
    if (slot.posType == kAdvertisement) {
      part_home->pic_activity->setDataSource("res/shop_home/" + std::to_string(slot.itemId) + ".jpg");
    }
    if (slot.posType != kFashion) continue;
    const auto* outfit = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(slot.itemId));
    // An outfit that is off sale gives way to the slot's second one; an itemId2 of 0 means there
    // is none, and the figure then stays as it was.
    if (outfit && !dressUp::isOnSaleNow(*outfit)) {
      outfit = slot.itemId2 ? ResManager::row<cspkg::CSResAvatar>(static_cast<int>(slot.itemId2)) : nullptr;
    }
    if (!outfit) continue;
    if (!ResManager::row<cspkg::CSResNPCAction>(outfit->actionId)) MsgBox::ShowMsgBox("缺少资源");
    const bool male = outfit->sex == cspkg::CS_CHARACTER_SEX_MALE;
    LookFigure::show(male ? *part_home->figure_1 : *part_home->figure_2, outfit->actionId);
    // Both sexes get a figure, but only the outfit for the player's sex can be bought here. With
    // several such slots the last one counts.
    if (static_cast<int>(outfit->sex) == sex) own = outfit;
  }
  // Kept as an id, with 0 for none, so that buyOutfit() does nothing when no outfit fits.
  featured_ = own ? own->id : 0;
  part_home->group_actGood->setVisible(own != nullptr);
  if (!own) return;
  // The name is cut at its first full-width bracket: "A（B" gives "【A】系列". Without a bracket find
  // answers npos, and the whole name stays.
  part_home->label_actItemName->setText("【" + own->name.substr(0, own->name.find("（")) + "】系列");
  part_home->label_charmAdd->setText(OutfitTexts::gainOf(*own));
  part_home->label_price->setText(std::to_string(dressUp::priceOf(*own, dressUp::Gold)));
  const bool owned = rt::the<dressUp>().getAvatarInfo(own->id) != nullptr;
  part_home->box_price->setVisible(!owned);
  part_home->button_actBuy->setDisabled(owned);
  part_home->button_actBuy->setLabel(owned ? "已拥有" : "购买");
}

void ShopMainWindow::buyOutfit() {
  const auto* outfit = featured_ ? ResManager::row<cspkg::CSResAvatar>(static_cast<int>(featured_)) : nullptr;
  if (outfit) rt::the<dressUp>().buy(*outfit, dressUp::Gold);
}

}  // namespace velora
