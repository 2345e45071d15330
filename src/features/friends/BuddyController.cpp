/*
 * Runs the bar of friends and the small window for invitations. onCompCreated() ties the bar to
 * what can change it: a changed friend list goes to updatePage(), which fills the cards anew,
 * while gifts and moves go to redraw(), which keeps the rows. A tap on a card ends in visit(),
 * which hands over to g_visits. Turned lives apart from the bar and so keeps the place when that
 * is closed. updatePage() divides by the repeatX that fit() sets, so fit() comes first.
 */
#include "features/friends/BuddyController.h"

#include "app/GameUser.h"
#include "app/OrvaneAne.h"
#include "core/EventCenter.h"
#include "features/friends/BuddyHome.h"
#include "features/friends/BuddyInfoCtrl.h"
#include "features/friends/BuddyTiers.h"
#include "features/friends/IVisits.h"
#include "features/friends/VisitGifts.h"
#include "features/profile/codes.schema.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/OpenWindows.h"
#include "ui/trelis/App.h"
#include "ui/trelis/Rows.h"
#include "ui/trelis/WindowStack.h"

namespace velora {

namespace {

const HudButton friends("button_friend", HudButton::window<BuddyController>());
const GameScreen bar("BuddyController", GameScreen::window<BuddyController>());
const GameScreen invitation("BuddyInvateWindow", GameScreen::window<BuddyInvateWindow>());

/// To whose page the player has turned. It is there again when the bar is opened anew or has another width.
struct Turned {
  // An index among the friends and not a page number, since pages differ in length: friend 12 is
  // on page 3 with 4 cards a page, but on page 2 with 6.
  int first = 0;  // the friend with whom the page began
};

void visit(std::uint32_t uin, const std::string& portrait) {
  if (uin == InterfaceMgr::g_user->userid) {
    g_visits->returnHome();
  } else {
    g_visits->enterBuddyHome(uin, portrait);
  }
}

}  // namespace

void BuddyController::onCompCreated() {
  button_invite->setClickHandler([] { InterfaceMgr::g_nuiDialog->showNUI<BuddyInvateWindow>(); });
  button_returnHome->setClickHandler([] { g_visits->returnHome(); });
  tab_friends->setSelectHandler([this] { showTab(static_cast<Tab>(tab_friends->selectedIndex())); });
  tab_gender->setSelectHandler([this] { updatePage(); });
  list->on(scope, rt::Event::Change, [this] {
    int& first = rt::the<Turned>().first;
    // Moves the mark only when the page really is another one. With 4 cards and first = 5, page 1
    // keeps the 5, while page 2 makes it 8. So a change of width and back returns to the same
    // friend.
    if (first / list->repeatX != list->curPageIndex()) first = list->curPageIndex() * list->repeatX;
  });
  rt::the<BuddyInfoCtrl>().changed.listen(scope, [this] { updatePage(); });
  rt::the<VisitGifts>().changed.listen(scope, [this] { redraw(); });
  rt::the<BuddyHome>().moved.listen(scope, [this] { redraw(); });
  trelis::App::windowStack().opened.listen(scope, [this](trelis::NitekoWindow& window) {
    // The bar is a window too and would otherwise close itself on opening.
    if (&window != this) makeWay();
  });
  listen(scope, EventDef::UI_SHOW, [this](const std::string& id) {
    const auto screen = InterfaceMgr::g_ui->getUI(id);
    // Older screens are told by name; only what counts as a window makes the bar go.
    if (screen && isWindow(*screen)) makeWay();
  });
  fit();
  trelis::App::stage().on(scope, rt::Event::Resize, [this] {
    fit();
    updatePage();
  });
  on(scope, rt::Event::AddedToStage, [this] {
    rt::the<BuddyTiers>().sendGetVipInfo();
    rt::the<BuddyTiers>().sendGetFriendPartyInfo();
    updatePage();
    // Needed besides updatePage(), which doesn't touch the button for going home.
    redraw();
  });
}

void BuddyController::makeWay() {
  if (InterfaceMgr::g_buddy->isAtHome()) close();
}

void BuddyController::fit() {
  constexpr double kOthers = 192, kCard = 118;  // what stands beside the list
  const int step = static_cast<int>(kCard) + list->spaceX;
  const double width = std::max(trelis::App::stage().stageWidth(), kWidth);  // narrower ones show it smaller
  // The last card needs no gap after it, so one gap is added to the room. With a gap of 2 and a
  // width of 800, (800 - 192 + 2) / 120 gives 5 cards, which take 598 of the 608.
  const int cards = static_cast<int>((width - kOthers + list->spaceX) / step);
  if (cards == list->repeatX) return;
  list->repeatX = cards;
  // A page turns by whole steps, the last gap included, while the visible width leaves that gap
  // out.
  list->setOnePageSize(cards * step);
  list->setWidth(cards * step - list->spaceX);
  list->setRenderClass<haoyouxinxiUI>();
}

void BuddyController::showTab(Tab tab) {
  const bool isLocked =
      InterfaceMgr::g_task->getNewbieTaskID() != 0 || InterfaceMgr::g_user->clubLevel < CLOSEFRD_LIMIT_LV;
  // Returns before anything is changed, so the list stays as it was.
  if (tab == CLOSE_FRIENDS && isLocked) return;
  constexpr double kAlone = 19, kBesideGenders = 48;  // from the left edge of that choice
  // Set before updatePage(), which takes the visibility of this choice as the sign to sift by
  // gender.
  tab_gender->setVisible(tab == NEAR_FRIENDS);
  list->setX(tab_gender->x() + (tab == NEAR_FRIENDS ? kBesideGenders : kAlone));
  updatePage();
  if (tab != ALL_FRIENDS) GameUtil::showUIOK("功能暂未开放！");
}

void BuddyController::updatePage() {
  // A copy, so sifting it below leaves the controller's own list whole.
  auto friends = rt::the<BuddyInfoCtrl>().getSearchBuddiesInfo();
  label_empty->setVisible(friends.empty() && list->listData().empty());
  if (friends.empty()) return rt::the<BuddyInfoCtrl>().findAgain();  // the cards stay until there are others
  if (tab_gender->visible() && tab_gender->selectedIndex() > 0) {
    // Index 0 leaves everybody in, 1 keeps the women, and any other keeps all who are not marked
    // female, those without a gender included.
    const bool women = tab_gender->selectedIndex() == 1;
    std::erase_if(friends, [women](const auto& buddy) {
      return (buddy->gender == cspkg::CS_PERSONAL_INFO_GENDER_FEMALE) != women;
    });
  }
  // Put aside because filling the list may fire Change, whose handler would write another friend
  // into Turned.
  const int first = rt::the<Turned>().first;
  trelis::showRows<haoyouxinxiUI>(
      *list, friends, [](haoyouxinxiUI& card, const Ref<BuddyInfo>& buddy) { draw(card, *buddy); });
  rt::the<Turned>().first = first;  // nobody has turned the page
  list->setCurPageIndex(first / list->repeatX);
}

/// Leaves the finger that is turning a page its hold.
void BuddyController::redraw() {
  list->setCurPageIndex(list->curPageIndex());
  button_returnHome->setVisible(!InterfaceMgr::g_buddy->isAtHome());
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
  // Levels 1 to 5 use frames 0 to 4; for 0 or anything above 5 the clip is hidden.
  if (isMember) card.clip_level->setFrame(static_cast<int>(buddy.nVipLv) - 1);
  card.pic_tili->setVisible(gift != VisitGifts::None);
  // A first gift shows both pictures, since First is not None either.
  card.pic_newtili->setVisible(gift == VisitGifts::First);
  card.pic_bg->setVisible(buddy.uinKX == g_visits->clubUinKX());
  // Holds copies of number and portrait, as the tap comes long after this call and its reference
  // to the buddy.
  card.setClickHandler([uin = buddy.uinKX, portrait = buddy.urlPortrait] { visit(uin, portrait); });
}

void BuddyInvateWindow::onCompCreated() {
  // The handlers copy the scene and the window's pointer, so they don't depend on this local
  // helper once onCompCreated() is over.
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
