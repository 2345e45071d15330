#include "features/friends/BuddyController.h"

#include "app/GameUser.h"
#include "app/OrvaneAne.h"
#include "features/friends/BuddyInfoCtrl.h"
#include "features/friends/BuddyTiers.h"
#include "features/friends/VisitGifts.h"
#include "features/messages/IVisits.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "ui/trelis/Rows.h"

namespace velora {

namespace {

const HudButton friends("friends", HudButton::window<BuddyController>());
const GameScreen bar("BuddyController", GameScreen::window<BuddyController>());
const GameScreen invitation("BuddyInvateWindow", GameScreen::window<BuddyInvateWindow>());

void visit(std::uint32_t uin, const std::string& portrait) {
  if (uin == InterfaceMgr::g_user->userid) {
    InterfaceMgr::g_buddy->returnHome();
  } else {
    g_visits->enterBuddyHome(uin, portrait);
  }
}

}  // namespace

void BuddyController::onCompCreated() {
  button_invite->setClickHandler([] { InterfaceMgr::g_nuiDialog->showNUI<BuddyInvateWindow>(); });
  button_add->setClickHandler([] { GameUtil::showUIOK("功能占未开放，敬请期待"); });
  rt::the<BuddyInfoCtrl>().changed.listen(scope, [this] { updatePage(); });
  rt::the<VisitGifts>().changed.listen(scope, [this] { list->resetToIdle(); });
  listen(scope, EventDef::ENTER_BUDDY_HOME, [this] { list->resetToIdle(); });
  updatePage();
}

void BuddyController::updatePage() {
  const auto& friends = friendList->getBuddiesInfo();
  label_empty->setVisible(friends.empty());
  if (friends.empty()) {
    again_ = rt::Runtime::current().timers().after(
        scope, kFindAgain, [] { EventCenter::instance().fireAction({}, EventDef::UI_REFRESH_FRIENDS); });
    return;
  }
  trelis::showRows<haoyouxinxiUI>(
      *list, friends, [](haoyouxinxiUI& card, const Ref<BuddyInfo>& buddy) { draw(card, *buddy); });
  rt::the<BuddyTiers>().sendGetVipInfo();
  rt::the<BuddyTiers>().sendGetFriendPartyInfo();
}

void BuddyController::draw(haoyouxinxiUI& card, const BuddyInfo& buddy) {
  const auto gift = rt::the<VisitGifts>().giftOf(buddy.uinKX);
  constexpr std::uint32_t kHighestLevel = 5;
  const bool isMember = buddy.nVipLv >= 1 && buddy.nVipLv <= kHighestLevel;
  card.pic_icon->setDataSource(buddy.urlPortrait);
  card.label_name->setText(buddy.name());
  card.label_Luxury->setText(std::to_string(buddy.comfort));
  card.pic_isking->setVisible(buddy.seqNum == 1);
  card.clip_level->setVisible(isMember);
  if (isMember) card.clip_level->setFrame(static_cast<int>(buddy.nVipLv) - 1);
  card.pic_tili->setVisible(gift != VisitGifts::None);
  card.pic_newtili->setVisible(gift == VisitGifts::First);
  card.pic_bg->setVisible(buddy.uinKX == g_visits->clubUinKX());
  card.setClickHandler([uin = buddy.uinKX, portrait = buddy.urlPortrait] { visit(uin, portrait); });
}

void BuddyInvateWindow::onCompCreated() {
  const auto sends = [this](trelis::Button& button, OrvaneAne::Scene scene) {
    button.setClickHandler([this, scene] {
      OrvaneAne::invateFriend(scene);
      close();
    });
  };
  sends(*button_friend, OrvaneAne::YvSceneTimeLine);
  sends(*button_yv, OrvaneAne::YvSceneSession);
  button_close->setClickHandler([this] { close(); });
}

}  // namespace velora
