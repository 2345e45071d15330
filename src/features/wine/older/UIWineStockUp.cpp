/*
 * Asks whether to enlarge a drink's stock and passes the answer to callbacks. show() has to come
 * first, because it creates the two bars that updateStockUpInfo() moves; setContext() then
 * supplies price, time and the callbacks. The registered opener follows that order with drink 1,
 * and both of its answers just hide the window.
 */
#include "features/wine/older/UIWineStockUp.h"

#include "app/TimeUtil.h"
#include "features/wine/ClubWine.h"
#include "features/wine/StorageUpdateConfirm.h"
#include "features/wine/older/SkinCell.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"

namespace velora {

namespace {

const OlderScreen<UIWineStockUp> screen(UIDefines::UIID_WINE_STOCK_UP, [] {
  const auto box = InterfaceMgr::g_ui->showUI(UIDefines::UIID_WINE_STOCK_UP).as<UIWineStockUp>();
  const auto* drink = rt::the<ClubWine>().getWineStoreInfoByID(1);
  if (!box || !drink) return;
  const auto close = [] { InterfaceMgr::g_ui->hideUI(UIDefines::UIID_WINE_STOCK_UP); };
  const auto need = drink->stockNeed();
  box->updateStockUpInfo(*drink);
  box->setContext(std::to_string(need.papaerMoney), need.time, close, close);
});

}  // namespace

void UIWineStockUp::show(Ref<rt::DisplayObject> skin) {
  dim();
  IUIModule::show(std::move(skin));
  now_.emplace(Ref<rt::DisplayObject>(&control("jdt_green")), UIBarview::Mode_Right);
  then_.emplace(Ref<rt::DisplayObject>(&control("jdt_red")), UIBarview::Mode_Right);
  button("btn_queding", [this] {
    // Calls a copy, so the function stays alive while it runs even if it replaces yes_ or takes
    // the window down.
    if (const auto yes = yes_) yes();
  });
  closingButton("btn_quxiao", [this] {
    const auto no = no_;
    if (no && InterfaceMgr::g_task->getNewbieTaskID() == 0) no();
  });
}

void UIWineStockUp::updateStockUpInfo(const WineStoreInfo& drink) {
  pictureFor(control("pic_jiushuitubiao"))
      ->setDataSource("res/wine/" + std::to_string(drink.row().resId1) + ".png");
  // Green shows the present stock and red one unit more on the same scale: with a stockCount of 3,
  // they stand at 3 and 4.
  now_->update(drink.stockCount, WineRules::kMostUnits);
  then_->update(drink.stockCount + 1, WineRules::kMostUnits);
}

void UIWineStockUp::setContext(const std::string& money, std::uint32_t seconds, std::function<void()> yes,
                               std::function<void()> no) {
  text("label_money").setText(money);
  // With 0 seconds the label keeps the text it has.
  if (seconds > 0) text("label_usetime").setText(TimeUtil::getFormatedCountDown(seconds));
  yes_ = std::move(yes);
  no_ = std::move(no);
}

}  // namespace velora
