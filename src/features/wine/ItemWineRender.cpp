/*
 * Fills a drink's card from its store record and the page it stands on. show() first sets what
 * hangs on the drink being locked, growing or on the upgrade page, and is done there with a locked
 * one. For an open drink it goes on to texts, stars and buttons, and has showStock() draw the
 * barrels. shake() stands apart from this and runs on a timer scope of its own.
 */
#include "features/wine/ItemWineRender.h"

#include <algorithm>

#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "features/wine/ClubWine.h"
#include "runtime/Runtime.h"

namespace velora {

namespace {

const trelis::StandsFor<ItemWineRenderUI, ItemWineRender> standsFor;

/// So many barrels, in two columns of four.
void fill(trelis::ProgressBar& first, trelis::ProgressBar& second, double barrels) {
  // With 5.5 barrels the first bar gets 1 and the second 5.5 / 4 - 1 = 0.375.
  constexpr double kColumn = 4;
  first.setValue(std::clamp(barrels / kColumn, 0.0, 1.0));
  second.setValue(std::clamp(barrels / kColumn - 1, 0.0, 1.0));
}

}  // namespace

void ItemWineRender::show(const WineStoreInfo& drink, Page page, bool growing) {
  const bool open = !drink.isLocked, upgrading = page == Upgrading;
  const auto& row = drink.row();
  pic_frame->setHeight(upgrading ? kUpgradeHeight : kHeight);
  group_stars->setVisible(open);
  group_container->setVisible(open);
  constexpr double kToCome = .5;
  pic_icon->setAlpha(open ? 1 : kToCome);
  pic_icon->setDataSource("res/wine/" + std::to_string(row.resId1) + ".png");
  group_unlock->setVisible(!open);
  group_tong->setVisible(open && !drink.isStockUp);
  group_upstorage->setVisible(drink.isStockUp);
  group_buttons->setVisible(open && upgrading);

  // The groups that an open drink needs are hidden by now, so what they last showed may stay as it
  // is.
  if (!open) {
    const int level = static_cast<int>(row.unlockRequireClubLevel);
    const bool tooEarly = InterfaceMgr::g_user->clubLevel < level;
    label_wineNeedLevel->setText(tooEarly ? "需要" + std::to_string(level) + "级" : "");
    button_unlock->setVisible(drink.canUnlock);
    label_wineName->setText(row.name);
    return;
  }
  // mayLevelUp() gives an obstacle, which counts as true when something stands in the way; hence
  // the negation.
  const bool canLevelUp = ClubWine::canLevelUp(drink), canPay = !rt::the<ClubWine>().mayLevelUp(drink.id);
  label_wineName->setMarkup({rt::escapeMarkup(row.name) +
                             (canPay ? "  <font color='#ffc94d' size='14'><b>可升级</b></font>" : "")});
  label_wineMoney->setText(std::to_string(row.costPerUnitWine));
  label_wineTime->setText(TimeUtil::getFormatedCountDown(row.produceTimeInSecondPerUnitWine));
  int star = 0;
  for (const auto& each : group_stars->children()) each->setVisible(star++ < drink.level);
  showStock(drink);
  if (drink.isStockUp) {
    label_up->setText("升级库存中\n" + TimeUtil::getFormatedCountDown(drink.stockUpTime()));
  }
  button_shengji->setVisible(canLevelUp);
  pic_start->setVisible(canLevelUp);
  const bool canGrow = drink.stockCount < WineRules::kMostUnits && !growing;
  button_shengjikucun->setVisible(canGrow);
  pic_tong->setVisible(canGrow);
  button_cancle->setVisible(drink.isStockUp);
}

void ItemWineRender::showStock(const WineStoreInfo& drink) {
  const double batch = std::max(drink.row().numberPerUnitWine, 1u);
  fill(*group_tong->bar_kong1, *group_tong->bar_kong2, drink.stockCount);
  // Red reaches to the stock plus addStoreNum, but not past maxStoreNum(); green reaches to the
  // stock alone.
  fill(*group_tong->bar_red1, *group_tong->bar_red2,
       std::min(drink.curStoreNum + drink.addStoreNum, drink.maxStoreNum()) / batch);
  fill(*group_tong->bar_green1, *group_tong->bar_green2, drink.curStoreNum / batch);
}

void ItemWineRender::shake() {
  constexpr int kStep = 50, kSteps = 20;  // ms, for a second
  constexpr double kWidth = 2;
  // A second shake during the first would take a shifted x for the middle and leave the card
  // there.
  if (!shaking_.idle()) return;
  const double middle = group_item->x();
  rt::Runtime::current().timers().every(shaking_, kStep, [this, middle, step = 0]() mutable {
    // Odd steps go right and even ones left; the 20th puts the card back exactly where it was.
    const bool over = ++step >= kSteps;
    group_item->setX(over ? middle : middle + (step % 2 ? kWidth : -kWidth));
    if (over) shaking_.end();
  });
}

}  // namespace velora
