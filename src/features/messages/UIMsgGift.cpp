/*
 * Runs a window with two panes, a list of notices and the choice of gifts. Both ways of showing it
 * end in fill(), which builds the panes, connects the buttons and opens the gift pane. The notices
 * are copied from MsgGiftMgr again after each event that can change them. Tapping one closes the
 * window, goes to the friend's club and then deletes the notice.
 */
#include "features/messages/UIMsgGift.h"

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "features/friends/IFriendList.h"
#include "features/friends/IVisits.h"
#include "features/messages/MessageBoard.h"
#include "features/messages/MessageTexts.h"
#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"
#include "shell/GameScreen.h"
#include "shell/MsgBox.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {

namespace {
// Serves both for connecting the tabs in fill() and for drawing them in setUIState().
constexpr std::pair<const char*, UIMsgGift::State> kTabs[] = {{"btn_xiaoxizhongxin", UIMsgGift::UI_STATE_MSG},
                                                              {"btn_songli", UIMsgGift::UI_STATE_GIFT}};
}

void UIItemMsg::updateView() {
  const auto* notice = value().as<cspkg::CSMessage>();
  if (!notice) return;
  const MessageTexts texts = MessageTexts::of(*notice);
  view().child<rt::TextField>("label_mingzihebiaoti")->setText(texts.title);
  portrait_.show(*view().child("pic_touxiang"), texts.portrait);
}

void UIMsgGift::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  fill();
}

void UIMsgGift::showNoTween(Ref<rt::DisplayObject> skin) {
  IUIModule::showNoTween(std::move(skin));
  fill();
}

void UIMsgGift::fill() {
  dim();
  gifts_.emplace(dynamic_cast<rt::Container&>(control("group_songli")));
  auto& list = dynamic_cast<rt::Container&>(control("group_xiaoxizhongxin"));
  notices_.emplace(list, "rect_songlineirong", *list.child<rt::Container>("item_liebiaoneirong"),
                   "label_fenye");
  notices_->tapped = [this](int index) { visit(notices_->rows[index]); };
  for (const auto& [name, state] : kTabs) {
    control(name).on(scope, rt::PointerEvent::Click, [this, state] { setUIState(state); });
  }
  closingButton("btn_quxiao", [this] { close(); });
  button("btn_yijianchuli", [] { rt::the<MsgGiftMgr>().delMsg(MsgGiftMgr::kAllNotices); });
  for (const auto change : {EventDef::MOBILE_UPDATE_MSGCOUNT, EventDef::BUDDY_INFO_LOADED}) {
    listen(scope, change, [this] { updateNotices(); });
  }
  updateNotices();
  // state_ begins as UI_STATE_INIT, which is neither pane, so this call passes the check for an
  // unchanged state and hides the other pane.
  setUIState(UI_STATE_GIFT);
}

void UIMsgGift::setUIState(State state) {
  if (state == state_) return;
  state_ = state;
  control("group_xiaoxizhongxin").setVisible(state == UI_STATE_MSG);
  control("group_songli").setVisible(state == UI_STATE_GIFT);
  for (const auto& [name, tab] : kTabs) {
    dynamic_cast<rt::Clip&>(control(name)).gotoAndStop(tab == state ? 2 : 1);
  }
}

void UIMsgGift::updateNotices() {
  notices_->rows = rt::the<MsgGiftMgr>().msgBoardMsg();
  notices_->reset();
  text("label_kong").setText(notices_->rows.empty() ? "好友的留言板上还没有新的回复" : "");
  control("btn_yijianchuli").setVisible(!notices_->rows.empty());
}

// Takes a copy, so that the notice doesn't depend on the list's row once close() has run.
void UIMsgGift::visit(const cspkg::CSMessage notice) {
  const std::uint32_t uin = notice.opUin.low();
  close();
  const auto friendly = g_friendList->getBuddyInfo(uin);
  if (friendly) {
    // Asked before enterBuddyHome(), which can change where the player is. A refusal counts as a
    // failure only if the player wasn't at this friend's club already.
    const bool isThere = g_visits->clubUinKX() == uin;
    rt::the<MessageBoard>().setOpenFlag(true);
    if (!g_visits->enterBuddyHome(uin, friendly->urlPortrait) && !isThere) {
      return MsgBox::ShowMsgBox("现在不能离开，请稍后再试");  // it keeps waiting
    }
  }
  // Also reached for somebody who is no longer a friend: there is no visit, but the notice goes.
  rt::the<MsgGiftMgr>().delMsg(notice.itemId);
}

// gifts_ is made in fill(), so the window must have been shown before this is called.
void UIMsgGift::setWantGift(const cspkg::CSResPackage& gift) {
  gifts_->setWantGift(gift);
}

namespace {
const OlderScreen<UIMsgGift> window(UIDefines::UIID_MSG_GIFT);
}

}  // namespace velora
