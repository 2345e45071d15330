/*
 * Fills the corner's texts and pictures from the current room when the screen is shown, then lets
 * events refresh what can change: the head count, the praise and the time left. The host's picture
 * arrives later through a loader bound to scope. The time display has a second task, as the
 * refresh that finds no time left also asks for the room to be ended.
 */
#include "features/party/UIPartyTop1.h"

#include "app/EventDef.h"
#include "app/PartyRules.h"
#include "app/TimeUtil.h"
#include "core/EventCenter.h"
#include "core/MobileLoaderManager.h"
#include "features/party/IPartyTrial.h"
#include "features/party/PartySession.h"
#include "features/party/PartyTreats.h"
#include "features/profile/IPlayerCards.h"
#include "runtime/display/Picture.h"
#include "runtime/input/DoubleClick.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"
#include "shell/legacy/Medals.h"

namespace velora {

namespace {

const OlderScreen<UIPartyTop1> screen(UIDefines::UIID_PARTYTOP1, PartyTrial::room());

// Fetched through the manager at every use instead of being kept, so the listeners below read the
// values of their own moment.
const rtppkg::CSRoomInfo& room() {
  return g_partyManager->room();
}

}  // namespace

void UIPartyTop1::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  text("label_fangzumingzi").setText(room().masterName);
  text("label_paiduiming").setText(room().name);
  text("label_fanghao").setText(std::to_string(room().id));
  text("label_zan").setText(std::to_string(room().praise));
  showHead();
  showMedal(control("group_vipp"), room().vipLevel);
  control("pic_jiamianhuhui").setVisible(room().themePartyID == PartyRules::kMasquerade);
  // Unlike the mask picture above, which needs kMasquerade, this button shows for any theme other
  // than 0.
  button("btn_qunmoluanwu", [] {
    HudButton::press("club_fangzhudiban/btn_qunmoluanwu");
  })->setVisible(room().themePartyID != 0);
  button("btn_zan", rt::oncePerDoubleClick([] { PartyTreats::sendGreat(); }))
      ->add(Ref<rt::DisplayObject>(&text("label_zan")));  // it lies on the button

  const std::pair<const char*, const char*> tips[] = {{"btn_zan", "觉得这个派对真不错？给主人赞一个吧"},
                                                      {"label_fanghao", "房间号码"},
                                                      {"label_fangzumingzi", "房主昵称"},
                                                      {"label_paiduiming", "派对名字"}};
  // The loop is bounded by tips_ in the header, so both arrays must have the same length, now 4; a
  // larger tips_ would read past the end of the table.
  for (std::size_t i = 0; i < tips_.size(); ++i) {
    tips_[i].msg = tips[i].second;
    tips_[i].addTip(Ref<rt::DisplayObject>(&control(tips[i].first)));
  }

  showPeople();
  listen(scope, EventDef::UI_UPDATE_PARTY_ACTOR_NUM, [this] { showPeople(); });
  listen(scope, EventDef::UPDATE_PARTY_GREAT,
         [this] { text("label_zan").setText(std::to_string(room().praise)); });
  // Called once directly, as the label would otherwise stay unfilled until the next tick.
  showTime();
  listen(scope, EventDef::CLIENT_SECOND_TIMER, [this] { showTime(); });
}

// Without an address the frame is hidden and nothing is loaded. The loader's callback holds the
// frame by reference, so it must not run after the skin is gone; passing scope ties it to this
// screen.
void UIPartyTop1::showHead() {
  rt::DisplayObject& frame = control("pic_touxiang");
  const auto button = this->button("pic_touxiang", [] { showHost(); });
  frame.setVisible(!room().masterHeadUrl.empty());
  if (room().masterHeadUrl.empty()) return;
  MobileLoaderManager::getBitmapLoader(scope, room().masterHeadUrl,
                                       [button, &frame](const Ref<rt::PictureData>& data) {
                                         constexpr double kEdge = 4;
                                         const auto head = make<rt::Picture>(data);
                                         // Leaves a rim of kEdge on all four sides: in a frame 60
                                         // wide the picture is 52 wide and starts 4 further in.
                                         head->setPosition(frame.x() + kEdge, frame.y() + kEdge);
                                         head->setWidth(frame.width() - 2 * kEdge);
                                         head->setHeight(frame.height() - 2 * kEdge);
                                         button->add(head);
                                       });
}

void UIPartyTop1::showPeople() {
  text("label_renshu")
      .setText(std::to_string(g_partyManager->getNumActors()) + "/" + std::to_string(room().maxMemberCount));
}

// An empty value means no limit, which is different from 0. With time left, the positive number is
// safe to cast to unsigned for formatting. At 0 or below the closing text appears and
// sendDestroyParty() is called, again on every tick that still finds no time left.
void UIPartyTop1::showTime() {
  const auto left = rt::the<PartySession>().getPartyTimeLeft();
  if (!left) return text("label_time").setText("  不限时");
  if (*left > 0) return text("label_time").setText(TimeUtil::UintToTime(static_cast<std::uint32_t>(*left)));
  text("label_time").setText("派对即将结束");
  rt::the<PartySession>().sendDestroyParty();
}

// Does nothing while a newbie task is under way. The owner gets the own card; others get the
// host's card, looked up by the low part of creatorUin.
void UIPartyTop1::showHost() {
  if (InterfaceMgr::g_task->getNewbieTaskID() != 0) return;
  if (g_partyManager->isPartyOwner()) {
    g_playerCards->showOwnCard();
  } else {
    g_playerCards->showCard(room().creatorUin.low());
  }
}

}  // namespace velora
