/*
 * Shows one piece of furniture with its comfort and price, and on OK runs the sale that
 * setSellItemID() was given, or else sellStored(). The window is opened first and then given its
 * item, whose id and end of use together pick the stack in the storage.
 */
#include "features/building/SellItemWindow.h"

#include "app/GameUser.h"
#include "club/Pictures.h"
#include "features/building/FurnitureDeals.h"
#include "features/building/FurnitureLists.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

void SellItemWindow::onCompCreated() {
  button_close->setClickHandler([this] { close(); });
  button_OK->setClickHandler([this] {
    sellFun_ ? sellFun_() : sellStored();
    close();
  });
}

void SellItemWindow::setSellItemID(std::uint32_t itemID, std::uint32_t endUseTime,
                                   std::function<void()> sell) {
  const auto* row = ResManager::row<cspkg::CSResDecoration>(itemID);
  // An id without a row in the table closes the window before any field is changed.
  if (!row) return close();
  m_itemID_ = itemID;
  m_sellEndUseTime_ = endUseTime;
  sellFun_ = std::move(sell);
  label_name->setText(row->Name);
  label_she->setText(std::to_string(row->ComfortAddition));
  label_money->setText(std::to_string(row->SellPriceInPaperMoney));
  pic_item->setDataSource(pictureOf(*row));
}

void SellItemWindow::sellStored() const {
  GameUser& user = *InterfaceMgr::g_user;
  const auto stack = std::ranges::find_if(user.buildItems, [this](const auto& item) {
    return item.id == m_itemID_ && item.endUseTime == m_sellEndUseTime_;
  });
  // The stack may have gone since the window was filled; then nothing is sold.
  if (stack == user.buildItems.end()) return;
  if (!rt::the<FurnitureDeals>().sellFrn(m_itemID_, m_sellEndUseTime_)) {
    return GameUtil::showUIOK("超过单次装修最大出售家具数量限制\n本次操作只卖出了0个");
  }
  // Comes after sellFrn() has accepted the sale, so a refused one leaves the storage as it was.
  user.useStorageFrn(m_itemID_, m_sellEndUseTime_);
}

namespace {
const GameScreen screen("SellItem", [] {
  InterfaceMgr::g_nuiDialog->showNUI<SellItemWindow>()->setSellItemID(23005, 0);
});
}

}  // namespace velora
