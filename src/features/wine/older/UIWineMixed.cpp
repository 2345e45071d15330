/*
 * Shows what ClubWine knows about drinks and mixing places, and sends the player's orders back to
 * it. show() builds both lists over drinks_ and places_ and wires the controls; after that, wine
 * events and page turns lead to update(), which fetches the data anew and redraws. While a newbie
 * task runs, guiding() blocks closing, paging and finishing, and the mix button reports to the
 * task instead of mixing.
 */
#include "features/wine/older/UIWineMixed.h"

#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "features/tasks/INewbieTask.h"
#include "features/wine/older/UIItemWineMixed.h"
#include "features/wine/older/UIItemWineMixing.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "ui/trelis/Wheel.h"

namespace velora {

namespace {

ClubWine& wine() {
  return rt::the<ClubWine>();
}

bool guiding() {
  return InterfaceMgr::g_task->getNewbieTaskID() != 0;
}

// The division drops a remainder, so kDrinks has to be a multiple of kOfPage for the last drinks
// to get a page.
constexpr int kOfPage = 8, kPages = WineRules::kDrinks / kOfPage;

const OlderScreen<UIWineMixed> screen(UIDefines::UIID_WINE_MIXED);

}  // namespace

void UIWineMixed::show(Ref<rt::DisplayObject> skin) {
  dim();
  IUIModule::show(std::move(skin));
  drinks_ = wine().getWineStoreInfo();
  places_ = wine().getWinesMixingInfo();
  drinkList_ = make<zk::SimpleTileList>();
  placeList_ = make<zk::SimpleTileList>();
  fillList<UIItemWineMixed>(*drinkList_, scope, drinks_, control("rect_jiushui"));
  fillList<UIItemWineMixing>(*placeList_, scope, places_, control("rect_jiuchao"));

  closingButton("btn_quxiao", [this] {
    if (!guiding()) close();
  });
  button("btn_shangyiye", [this] { turn(-1); });
  button("btn_xiayiye", [this] { turn(1); });
  trelis::onWheel(scope, *getRes(), [this](int notches) { turn(notches); });
  listen(scope, EventDef::UI_WINE_PAGE, [this] { turn(1); });
  mix_ = button("btn_tiaojiu", [] {
    if (guiding()) {
      g_newbieTask->newbieTaskFinish(INewbieTask::BTN_CLICK_BEGIN_MIX_WINE);
    } else {
      wine().mixWaiting();
    }
  });
  finishAll_ = button("btn_zhijiewancheng", [this] {
    if (guiding()) return;
    finish_.ask([] { return wine().getAllWineMixFshGold(); },
                [](int gold) { wine().finishAllWineMixing(gold); });
  });
  for (std::size_t i = 0; i < colourTips_.size(); ++i) {
    colourTips_[i].addTip(Ref<rt::DisplayObject>(&control("tips_" + std::to_string(i + 1))));
  }

  for (const auto change : {EventDef::UI_WINE_MIX_TIMER, EventDef::UPDATE_WINE_TIME}) {
    listen(scope, change, [this] { update(); });
  }
  update();
}

// Relies on show() having run, which makes both lists.
void UIWineMixed::release() {
  drinkList_->dispose();
  placeList_->dispose();
}

void UIWineMixed::update() {
  // The lists were given these very members in show(), so new data goes into them before
  // updateItem() is called.
  drinks_ = wine().getWineStoreInfo();
  places_ = wine().getWinesMixingInfo();
  drinkList_->updateItem(false);
  placeList_->updateItem(false);
  text("label_fenye").setText(std::to_string(page_ + 1) + "/" + std::to_string(kPages));
  text("label_name").setText(std::to_string(wine().getPreMixCost()));
  text("label_timespend").setText(TimeUtil::UintToTime(wine().getPreMixTime()));
  // A single place in MIX_STATE_PREPARE is enough to keep the button from going grey.
  GameUtil::dislayObjToGray(mix_, std::ranges::find(places_, WineMixingInfo::MIX_STATE_PREPARE,
                                                    &WineMixingInfo::mixState) == places_.end());
  const double left = wine().getMixWineTime();
  text("label_timezhijiewancheng").setText(TimeUtil::UintToTime(static_cast<std::uint32_t>(left)));
  // The cast gives the three entries one type, which a braced list in such a loop needs.
  for (rt::DisplayObject* part :
       {&control("label_timezhijiewancheng"), &control("pic_time"), (rt::DisplayObject*)finishAll_.get()}) {
    part->setVisible(left > 0);
  }
  showColours();
}

// One index ties the parts together: open[2] decides over pic_jiuchaosuo3 and whether
// colourTips_[2] gets kTexts[2] or the comfort required by kComfort[2].
void UIWineMixed::showColours() {
  static constexpr const char* kTexts[] = {
      "该格酒水调制完成后立刻售完并获得所有收益", "立刻完成", "额外增加一份该酒水",
      "调制出指定等级的指定酒水，就能获得1000*夜店等级的奖励\n每天最多出现10次"};
  const auto& open = wine().getUnlockInfoOfSpecial();
  for (std::size_t i = 0; i < open.size(); ++i) {
    control("pic_jiuchaosuo" + std::to_string(i + 1)).setVisible(!open[i]);
    colourTips_[i].msg = open[i] ? kTexts[i] : "奢华度到达" + std::to_string(WineRules::kComfort[i]) + "解锁";
  }
}

// A step past either end is refused whole, not shortened. With two pages, turn(1) from page_ 0
// makes drink 8 the first and the label 2/2; another turn(1) changes nothing.
void UIWineMixed::turn(int pages) {
  if (guiding() || page_ + pages < 0 || page_ + pages >= kPages) return;
  page_ += pages;
  drinkList_->setFirstindex(page_ * kOfPage);
  update();
}

}  // namespace velora
