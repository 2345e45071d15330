/*
 * Fills the list of drinks in a xiaoshouUI from ClubWine's stock records, one row for each.
 * updateData writes the rows; the list's own Change event runs onPageChange, which hands its page
 * index and page count to the pager. The view must outlive this part, which keeps a reference to
 * it.
 */
#include "features/wine/WineMixingInfoPart.h"

#include "app/TimeUtil.h"
#include "features/wine/ClubWine.h"
#include "runtime/Runtime.h"
#include "ui/trelis/Rows.h"

namespace velora {

WineMixingInfoPart::WineMixingInfoPart(xiaoshouUI& view) : view_(view) {
  view_.list_mixingWineInfo->on(scope_, rt::Event::Change, [this](rt::Event&) { onPageChange(); });
}

void WineMixingInfoPart::onPageChange() {
  view_.pager->updatePage(view_.list_mixingWineInfo->curPageIndex(), view_.list_mixingWineInfo->totalPage());
}

void WineMixingInfoPart::updateData() {
  trelis::showRows<xiaoshouitemUI>(
      *view_.list_mixingWineInfo, rt::the<ClubWine>().getWineStoreInfo(),
      [](xiaoshouitemUI& line, const WineStoreInfo& drink) {
        const auto& row = drink.row();
        // A batch of 10 portions at 5 each shows 50. The time to sell is kept in whole minutes and
        // shown from seconds, so 0 reads as sold out.
        const std::pair<trelis::Label*, std::string> texts[] = {
            {line.label_name.get(), row.name},
            {line.label_meitongshouru.get(),
             std::to_string(row.sellPriceOfPerUnitWine * row.numberPerUnitWine)},
            {line.label_shuliang.get(), std::to_string(row.numberPerUnitWine)},
            {line.label_dangqianshengyu.get(), std::to_string(drink.curStoreNum)},
            {line.label_kucunshangxian.get(), std::to_string(drink.maxStoreNum())},
            {line.label_time.get(),
             drink.timeForSale > 0 ? TimeUtil::getFormatedCountDown(drink.timeForSale * 60.0) : "售完"}};
        for (const auto& [label, text] : texts) label->setText(drink.isLocked ? "" : text);
        line.pic_item->setDataSource(drink.isLocked ? "" : "res/wine/" + std::to_string(row.resId1) + ".png");
        int star = 0;
        // Level 3 lights children 0, 1 and 2. A locked drink fails the first test each time and
        // lights none.
        for (const auto& each : line.group_level->children()) {
          each->setVisible(!drink.isLocked && star++ < drink.level);
        }
        line.label_unlock->setVisible(drink.isLocked);
      });
}

}  // namespace velora
