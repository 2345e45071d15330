/*
 * Draws the cells of the candy shelves and handles their buttons. initView() builds the skin
 * through begin(), and updateView() fills it from the exchange row that the cell holds. A tap on
 * the exchange button sends the row's id to the ExchangeManager, whose busy state greys the
 * button; a costume that is owned offers dress() instead, which leads to Costumes::putOn().
 */
#include "features/shop/masquerade/MaskItems.h"

#include "app/Amount.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/Rented.h"
#include "app/TimeUtil.h"
#include "club/Pictures.h"
#include "features/shop/codes.schema.h"
#include "features/shop/dressUp.h"
#include "features/shop/masquerade/Costumes.h"
#include "shell/GameUtil.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/figures.schema.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

namespace {

constexpr std::uint32_t kPartyCredit = 5;  // the material that is no thing

std::string marked(std::uint32_t value) {
  return "<font color='#00ff6c'>" + std::to_string(value) + "</font>";
}

}  // namespace

// Comes before any use of part(), which looks in the skin created here and needs the named child
// to exist.
void MaskItem::begin(const char* skin) {
  createSkin(skin);
  tip_.useHtml = true;
  tip_.addTip(Ref<rt::DisplayObject>(this));
  exchange_ = zk::ButtonUtil::toButton(&part("btn_duihuan"));
  exchange_->on(scope, rt::PointerEvent::Click, [this] {
    // The row is read at the tap, so a cell that has been given another value exchanges the one it
    // holds now.
    if (row()) rt::the<ExchangeManager>().sendExchange(row()->id);
  });
  exchange_->greyWhile(rt::the<ExchangeManager>().busy());
}

const ExchangeManager::Row* MaskItem::row() const {
  // The value is itself a pointer, so as() gives a pointer to a pointer, and null when the cell
  // holds no row.
  const auto* held = value().as<const ExchangeManager::Row*>();
  return held ? *held : nullptr;
}

// Needs a row, as it dereferences it; both updateView() methods return early without one. The grey
// state is set along with the price and so is renewed at each update.
void MaskItem::showPrice(const std::string& price) {
  dynamic_cast<rt::TextField&>(part("label_wupinjiage")).setText(price);
  GameUtil::dislayObjToGray(Ref<rt::DisplayObject>(exchange_),
                            bool(rt::the<ExchangeManager>().mayExchange(*row())));
}

// --- furniture ---

void UIItemMaskFrn::updateView() {
  if (!row()) return;
  showPrice(std::to_string(row()->exchangeMaterial[0].count) + "个糖果");
  const auto* piece = ResManager::row<cspkg::CSResDecoration>(row()->prizeValue);
  picture_.show(part("RECT_ICON"), piece ? pictureOf(*piece) : "");
  if (!piece) return;
  tip_.msg = piece->Name + "<br/>------------<br/>奢华度提高： " + marked(piece->ComfortAddition);
  // The limit is mentioned only to those below it: a piece for level 12 shows it at club level 11,
  // not at 12.
  if (static_cast<int>(piece->useLv) > InterfaceMgr::g_user->clubLevel) {
    tip_.msg += "<br/>使用等级限制：" + std::to_string(piece->useLv);
  }
}

// --- costumes ---

void UIItemMaskAvatar::initView() {
  begin("item_fuzhuangduihuan");
  dress_ = zk::ButtonUtil::toButton(&part("btn_huashen"));
  dress_->on(scope, rt::PointerEvent::Click, [this] { dress(); });
}

// One exchange holds an outfit for each sex: prizeValue for male, prizeValue2 otherwise. Callers
// check row() first.
std::uint32_t UIItemMaskAvatar::outfit() const {
  const bool male = rt::the<dressUp>().getSex() == cspkg::CS_CHARACTER_SEX_MALE;
  return male ? row()->prizeValue : row()->prizeValue2;
}

void UIItemMaskAvatar::updateView() {
  if (!row()) return;
  const auto& price = row()->exchangeMaterial[0];
  // The price is in party credit or in candies, and just one of the two pictures is visible.
  const bool forCredit = price.id == kPartyCredit;
  showPrice(forCredit ? shortAmount(price.count, 10'000, 4) : std::to_string(price.count) + "个");
  part("pic_tangguo").setVisible(!forCredit);
  part("pic_jifen").setVisible(forCredit);

  const bool owned = rt::the<dressUp>().getAvatarInfo(outfit()) != nullptr;
  exchange_->setVisible(!owned);
  // An owned costume has no exchange button, and this one shows only in a party while the costume
  // window is found. Elsewhere the cell has neither.
  dress_->setVisible(owned && InterfaceMgr::g_partyState->isInParty() &&
                     InterfaceMgr::g_ui->getUI(UIDefines::UIID_MASKDRESS));
  const auto* costume = ResManager::row<cspkg::CSResAvatar>(static_cast<int>(outfit()));
  if (!costume) return;
  tip_.msg = costume->name + "<br/>+" + std::to_string(costume->increaseCharm) + "派对魅力";
  const auto* figure = ResManager::row<cspkg::CSResNPCAction>(costume->actionId);
  // The picture is found in two steps, from the outfit's row to its figure by actionId. Without a
  // figure the name is empty.
  picture_.show(part("rect_fuzhuang"), figure ? pictureOf(*figure) : "");
}

void UIItemMaskAvatar::dress() {
  // Looked up again at the tap, since the outfit may have gone since the cell was drawn.
  const auto* owned = row() ? rt::the<dressUp>().getAvatarInfo(outfit()) : nullptr;
  if (!owned) return;
  // The server time is in milliseconds and is divided to match the seconds of endUseTime:
  // 1,350,000,000,500 becomes 1,350,000,000.5.
  if (Rented::isOver(owned->endUseTime, TimeUtil::getServerTime() / 1000.0)) {
    return GameUtil::showUIOK("该时装已经过期");
  }
  rt::the<Costumes>().putOn(owned->avatarId);
}

}  // namespace velora
