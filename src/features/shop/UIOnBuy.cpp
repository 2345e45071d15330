/*
 * Lets the player choose how many of one item to deal in and sends the deal. set looks up the row,
 * settles currency and unit price and ends in count, through which the buttons also go, so the
 * stored count, the texts and the total stay in step. onOK then sends a sale or, if DealCount
 * finds no obstacle, a purchase.
 */
#include "features/shop/UIOnBuy.h"

#include <algorithm>

#include "app/GameUser.h"
#include "club/Pictures.h"
#include "features/shop/BagRules.h"
#include "features/shop/BuyItemWindow.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/legacy/ModuleLoader.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"

namespace velora {

namespace {
const OlderScreen<UIOnBuy> screen(UIDefines::UIID_ONBUY, [] { UIOnBuy::buy(12014); });
}

void UIOnBuy::buy(std::uint32_t item) {
  InterfaceMgr::g_mdLoader->load(InterfaceMgr::g_ui->scope, "res/ui/ui_bagshop", [item](const Ref<Counted>&) {
    const auto box = InterfaceMgr::g_ui->showUI(UIDefines::UIID_ONBUY).as<UIOnBuy>();
    if (box) box->setBuyItemID(item);
  });
}

void UIOnBuy::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  dim();
  for (const char* note : {"group_calix", "group_vermo", "group_kxhuiyuan", "group_huishoutips"}) {
    control(note).setVisible(false);  // of memberships that this edition doesn't have
  }
  button("btn_jiayi", [this] { count(count_ + 1); });
  button("btn_jianyi", [this] { count(count_ - 1); });
  button("btn_zuida", [this] { count(most()); });
  button("btn_zuixiao", [this] { count(1); });
  button("btn_queding", [this] { onOK(); });
  closingButton("btn_quxiao", [this] { close(); });
  button("btn_chongzhi", [this] {
    HudButton::press(HudButton::kRecharge);
    close();
  });
}

void UIOnBuy::setBuyItemID(std::uint32_t item) {
  set(item, false);
}
void UIOnBuy::setSellItemID(std::uint32_t item) {
  set(item, true);
}

void UIOnBuy::set(std::uint32_t item, bool selling) {
  // An id without a row leaves item_ null; count then does nothing and onOK merely closes.
  item_ = ResManager::row<cspkg::CSResPackage>(item);
  if (!item_) return;
  selling_ = selling;
  // Gold is used only for buying what can't be had for paper money; a sale is always reckoned in
  // paper money.
  const bool gold = !selling && !item_->canBuyInPaperMoney;
  with_ = gold ? BuyWith::Gold : BuyWith::PaperMoney;
  price_ = selling ? item_->recyclePrice : gold ? item_->priceInGold : item_->priceInPaperMoney;
  text("label_name").setText(item_->name);
  text("label_wupin").setText(selling ? "输入出售数量" : "输入购买数量");
  text("label_danjia").setText(std::to_string(price_));
  for (const char* sign : {"pic_jinbi", "pic_jinbi_s"}) control(sign).setVisible(gold);
  for (const char* sign : {"pic_chaopiaoxiao", "pic_chaopiaoxiao_s"}) control(sign).setVisible(!gold);
  picture_.show(control("pic_item"), pictureOf(*item_));
  // Comes last, since the limit and the total depend on the mode, currency and price set above.
  count(1);
}

int UIOnBuy::held() const {
  const auto* item = InterfaceMgr::g_user->getBagItem(item_->id);
  return item ? static_cast<int>(item->number) : 0;
}

std::uint32_t UIOnBuy::purse() const {
  return with_ == BuyWith::Gold ? InterfaceMgr::g_user->clubGold : InterfaceMgr::g_user->clubMoney;
}

int UIOnBuy::most() const {
  if (selling_) return std::clamp(held(), 1, kMostInADeal);
  const std::uint32_t paid = price_ > 0 ? std::min<std::uint32_t>(purse() / price_, kMostInADeal) : 1;
  // With 950 in the purse and a price of 30, paid is 31; if the bag has room for 20 more, the
  // answer is 20. The floor of 1 holds even with an empty purse or a full bag, which keeps the
  // range valid for the clamp in count.
  return std::max(1, std::min(static_cast<int>(paid), BagRules::kMostOfAKind - held()));
}

void UIOnBuy::count(int count) {
  if (!item_) return;
  count_ = std::clamp(count, 1, most());
  text("label_shuliang").setText(std::to_string(count_));
  const std::uint64_t total = std::uint64_t{price_} * static_cast<std::uint64_t>(count_);
  text("label_zongjia").setText(std::to_string(total));
  // Red appears only when not even one can be paid for, as most keeps larger counts within the
  // purse.
  text("label_zongjia").setColour(!selling_ && total > purse() ? 0xFF0000 : 0xFEEB9E);
}

void UIOnBuy::onOK() {
  if (!item_) return close();
  // The box closes right after sending, so the request runs under the manager's scope instead of
  // its own.
  Scope& lasting = InterfaceMgr::g_ui->scope;
  const ItemToBuy deal{item_->id, count_};
  const std::int64_t total = std::int64_t{price_} * count_;
  if (selling_) {
    sendSellItem(lasting, deal);
  } else if (const Obstacle obstacle = DealCount::mayBuy(total, with_, held())) {
    return obstacle.tell();
  } else {
    sendBuyItemsVec(lasting, {deal}, with_);
  }
  close();
}

}  // namespace velora
