/*
 * Shows one place of the mixing queue: its drink, its progress, a special order if there is one,
 * and the buttons to cancel or to add a glass. updateView() takes the place's number from the row
 * it is given and keeps it in place_. The cancel button and updateBar() go by that number, so a
 * timer event can refresh the bar from ClubWine without a new row.
 */
#include "features/wine/older/UIItemWineMixing.h"

#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "features/wine/ClubWine.h"
#include "features/wine/WineMixingIconsController.h"
#include "features/wine/codes.schema.h"
#include "runtime/Runtime.h"
#include "runtime/input/DoubleClick.h"
#include "runtime/text/Markup.h"
#include "shell/GameUtil.h"

namespace velora {

namespace {

ClubWine& wine() {
  return rt::the<ClubWine>();
}

std::string pictureOf(int wineID, bool small) {
  const auto* drink = wine().getWineStoreInfoByID(wineID);
  if (!drink) return "";
  return "res/wine/" + std::to_string(small ? drink->row().resId2 : drink->row().resId1) + ".png";
}

// The order counts: the first name belongs to mark type 1, the second to type 2 and so on. With
// type 3 showMark() lights the third and hides the rest; type 0 lights none.
constexpr const char* kMarks[] = {"pic_fenhong", "pic_lvse", "pic_huagnse", "pic_chengse"};

}  // namespace

void UIItemWineMixing::initView() {
  SkinCell::initView();
  bar_.emplace(Ref<rt::DisplayObject>(&part("jdt_jiuchaojindutiao")), UIBarview::Mode_Up);
  ordered_ = make<trelis::Image>();
  picture_ = make<trelis::Image>();
  for (const auto& picture : {ordered_, picture_}) {
    picture->setSize(38, 38);
    picture->setPosition(7, 12);
    picture->setTakesPointer(false);
    view().add(picture);
  }
  ordered_->setAlpha(0.5);
  // Does nothing while a newbie task is running. place_ is read at the click, so it means the row
  // shown at that moment.
  cancel_ = button("btn_quxiaoxiao", rt::oncePerDoubleClick([this] {
                     if (InterfaceMgr::g_task->getNewbieTaskID() == 0) wine().cancelMixing(place_);
                   }));
  expand_ = button("btn_kuozhanjiuchao", WineMixingIconsController::expandMixingGlass);
  cancel_->setVisible(false);
  on(scope, rt::PointerEvent::RollOver, [this] {
    const auto* slot = value().as<WineMixingInfo>();
    cancel_->setVisible(slot && slot->id != 0);
  });
  on(scope, rt::PointerEvent::RollOut, [this] { cancel_->setVisible(false); });
  tip_.useHtml = markTip_.useHtml = true;
  tip_.isFollow = false;
  tip_.addTip(Ref<rt::DisplayObject>(this));
  markTip_.addTip(Ref<rt::DisplayObject>(&part("group_teshu")));
  listen(scope, EventDef::UI_WINE_MIX_TIMER, [this] { updateBar(); });
}

void UIItemWineMixing::updateView() {
  const WineMixingInfo& slot = *value().as<WineMixingInfo>();
  place_ = slot.index;
  // OPEN means that this place can be opened next, not that it is in use: it still has the closed
  // picture, but with the expand button. NONE has the picture alone.
  const bool next = slot.mixState == WineMixingInfo::MIX_STATE_OPEN;
  const bool tooEarly = next && InterfaceMgr::g_user->clubLevel < slot.upNeedClubLvl;
  part("pic_weikaiqi").setVisible(next || slot.mixState == WineMixingInfo::MIX_STATE_NONE);
  expand_->setVisible(next);
  expand_->setEnabled(!tooEarly);
  GameUtil::dislayObjToGray(expand_, tooEarly);
  picture_->setDataSource(pictureOf(slot.id, false));
  picture_->setAlpha(slot.mixState == WineMixingInfo::MIX_STATE_PREPARE ? 0.5 : 1);
  const auto* drink = wine().getWineStoreInfoByID(slot.id);
  // tooEarly is asked first because it implies next. With level 12 needed and a club at 10, the
  // button is grey and the tip names 12.
  tip_.msg = tooEarly ? "需要夜店等级 <font color='#FF0000'>" + std::to_string(slot.upNeedClubLvl) + "</font>"
             : next  ? "点击增加调酒杯<br/>让你每次调制更多酒水"
             : drink ? rt::escapeMarkup(drink->row().name) + "<br/>调制时间： " +
                           TimeUtil::UintToTime(slot.totalTime)
                     : "";
  showMark(slot.specialElement);
  updateBar();
}

void UIItemWineMixing::showMark(const cspkg::CSSpecialWineQueueElement& mark) {
  for (unsigned type = 1; const char* name : kMarks) part(name).setVisible(mark.type == type++);
  // Members of one tier get orders of their own on other editions.
  for (const char* name : {"pic_vermooff", "pic_vermoon"}) part(name).setVisible(false);
  const bool order = mark.type == cspkg::CS_MIXING_GLASS_SPECIAL_WINE_ORANGE;
  ordered_->setDataSource(order ? pictureOf(static_cast<int>(mark.targetWineId), true) : "");
  part("group_lvsmall").setVisible(order);
  showFirst(viewObject(), "pic_lv", static_cast<int>(mark.targetWineLevel));
  markTip_.msg = WineMixingIconsController::textOf(mark);
}

void UIItemWineMixing::updateBar() {
  // Read afresh, since the timer event brings no row. The bar shows total less mixTime: 600 and
  // 150 give 450 of 600, and a place that isn't mixing gives 0.
  const WineMixingInfo slot = wine().getWinesMixingInfo()[place_];
  const bool mixing = slot.mixState == WineMixingInfo::MIX_STATE_MIXING;
  bar_->update(mixing ? slot.totalTime - slot.mixTime : 0, slot.totalTime);
}

}  // namespace velora
