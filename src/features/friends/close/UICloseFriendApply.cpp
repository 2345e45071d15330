/*
 * Draws the friends that BuddyInfoCtrl has found as pages of rows, each with a tick, and sends the
 * request for those that are ticked. The ticks live in CloseFriendsMgr's apply list and not in the
 * rows, so they outlast a page turn. fill() copies one page into rows_, which the list's model was
 * made over, and then has the list draw again; it runs on opening, on each change of the buddies
 * and after each turn.
 */
#include "features/friends/close/UICloseFriendApply.h"

#include "app/GDef.h"
#include "app/GameUser.h"
#include "features/friends/BuddyInfoCtrl.h"
#include "features/friends/close/CloseFriendsMgr.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "ui/trelis/Wheel.h"

namespace velora {

namespace {

const OlderScreen<UICloseFriendApply> screen(UIDefines::UIID_CLOSEFRIENDS_APPLY);

CloseFriendsMgr& closeOnes() {
  return rt::the<CloseFriendsMgr>();
}

}  // namespace

// --- a friend ---

void UIItemCloseFriendsApply::initView() {
  constexpr double kSize = 50;
  createSkin("item_shenqingduixiang");
  portrait_ = make<trelis::Image>();
  portrait_->setSize(kSize, kSize);
  portrait_->setTakesPointer(false);
  // The skin's picture only marks the place: the portrait takes over its position, and the mark is
  // hidden.
  if (auto* place = view().child("pic_touxiang")) {
    portrait_->setPosition(place->x(), place->y());
    place->setVisible(false);
  }
  view().add(portrait_);
  if (auto* box = view().child("btn_duoxuankuang")) {
    box->on(scope, rt::PointerEvent::Click, [this] { toggle(); });
  }
}

void UIItemCloseFriendsApply::updateView() {
  const BuddyInfo& buddy = **value().as<Ref<BuddyInfo>>();
  uin_ = buddy.uinKX;
  // Set in both cases, so that without details no portrait of a friend shown earlier remains.
  portrait_->setDataSource(buddy.hasDetail() ? buddy.urlPortrait : "");
  if (auto* name = view().child<rt::TextField>("label_mingzi")) name->setText(buddy.name());
  showTick();
}

void UIItemCloseFriendsApply::showTick() {
  auto* box = view().child<rt::Clip>("btn_duoxuankuang");
  if (!box) return;
  // Neither the account TECHER_MIREL nor the player can be picked, so their rows have no box.
  box->setVisible(uin_ != GDef::TECHER_MIREL && uin_ != InterfaceMgr::g_user->userid);
  box->gotoAndStop(closeOnes().inApplyList(uin_) ? 2 : 1);
}

// The tick is read back from the manager and not flipped here, so a friend refused because the
// list is full stays unticked.
void UIItemCloseFriendsApply::toggle() {
  if (closeOnes().inApplyList(uin_)) {
    closeOnes().rmvFromApplyList(uin_);
  } else if (!closeOnes().addIntoApplyList(uin_)) {
    GameUtil::showUIOK("您当前只能选择" + std::to_string(closeOnes().getMaxFriendsNum()) + "位亲密好友");
  }
  showTick();
}

// --- the window ---

void UICloseFriendApply::show(Ref<rt::DisplayObject> skin) {
  dim();
  IUIModule::show(std::move(skin));
  list_ = make<zk::SimpleTileList>(-5, 0);
  list_->setModel(make<zk::DefaultListModel>(scope, rows_));
  list_->setCellRenderer<UIItemCloseFriendsApply>();
  list_->setRectTarget(&control("rect_qinmihaoyou"));
  button("btn_xiayiye", [this] { turn(1); });
  button("btn_shangyiye", [this] { turn(-1); });
  trelis::onWheel(scope, *getRes(), [this](int notches) { turn(notches); });
  closingButton("btn_quxiao", [this] { close(); });
  button("btn_fasongshenqin", [this] {
    closeOnes().reqBecomeCloseFriend();
    close();
  });
  rt::the<BuddyInfoCtrl>().changed.listen(scope, [this] { fill(); });
  fill();
}

// Counted from 0: 15 friends give 14 / 15 = 0, 16 give 15 / 15 = 1, and none gives 0.
int UICloseFriendApply::lastPage() const {
  return std::max(static_cast<int>(rt::the<BuddyInfoCtrl>().getSearchBuddiesInfo().size()) - 1, 0) / kOfPage;
}

void UICloseFriendApply::fill() {
  const auto& friends = rt::the<BuddyInfoCtrl>().getSearchBuddiesInfo();
  // The list may have become shorter since the last call. The page has to be limited before the
  // iterator is moved, or it would point past the end. With 20 friends page 1 starts at 15 and
  // takes the 5 that are left.
  page_ = std::min(page_, lastPage());
  const auto first = friends.begin() + page_ * kOfPage;
  rows_.assign(first, first + std::min<std::ptrdiff_t>(kOfPage, friends.end() - first));
  list_->updateItem(false);
  text("label_num")
      .setText(std::to_string(closeOnes().getFriendsNum()) + "/" +
               std::to_string(closeOnes().getMaxFriendsNum()));
  text("label_fenye").setText(std::to_string(page_ + 1) + "/" + std::to_string(lastPage() + 1));
}

void UICloseFriendApply::turn(int pages) {
  // While a newbie task is on, neither the buttons nor the wheel turn pages.
  if (InterfaceMgr::g_task->getNewbieTaskID() != 0) return;
  page_ = std::clamp(page_ + pages, 0, lastPage());
  fill();
}

}  // namespace velora
