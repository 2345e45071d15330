/*
 * Shows the player's five vampires in a visited club and lets them be sent out as spies or
 * followed to where they work. showFor() puts the panel up or refreshes it for another owner, and
 * showList() slides the list in and out. slotOf() works out how each vampire stands from its table
 * row and the state in SpyVampireMgr; update() draws pictures, buttons and tips from that, and
 * visit() tests it again on a click. While the tutorial runs, the first vampire can be called
 * whatever its state, and clicks go to the tutorial instead of the server.
 */
#include "features/vampires/UIFriendSpyBtn.h"

#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/GameUser.h"
#include "core/EventCenter.h"
#include "features/friends/IFriendList.h"
#include "features/friends/IVisitedClub.h"
#include "features/friends/IVisits.h"
#include "features/vampires/SpyVampireMgr.h"
#include "features/vampires/VampireGuests.h"
#include "features/vampires/VampireTutorial.h"
#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

namespace {

void showWithList() {
  UIFriendSpyBtn::showFor(g_visits->clubUinKX());
  const auto tool = InterfaceMgr::g_ui->getUI(UIDefines::UIID_FRIEND_SPY_BTN).as<UIFriendSpyBtn>();
  // showFor() may have hidden the panel instead of showing it, so it can be missing here.
  if (tool) tool->showList(true);
}

/// In the club that is visited, or that of the player's first friend.
void openList() {
  struct Opening {
    Scope scope;
  };
  if (!InterfaceMgr::g_buddy->isAtHome()) return showWithList();
  Scope& scope = rt::the<Opening>().scope;
  // Drops the listener of an earlier call, so that asking twice doesn't open the list twice.
  scope.end();
  // The timer of 0 lets the other listeners to the same event finish first, among them
  // SpyVampireMgr, which loads the club's spies.
  rt::the<VisitedClub>().entered.listen(
      scope, [&scope](const auto&) { rt::Runtime::current().timers().after(scope, 0, showWithList); });
  for (const auto& buddy : g_friendList->getBuddiesInfo()) {
    // Passes over the player's own entry and TECHER_MIREL; the first friend left who may get a spy
    // is visited.
    const bool isMeant = buddy->uinKX != InterfaceMgr::g_user->userid && buddy->uinKX != GDef::TECHER_MIREL;
    if (isMeant && g_friendList->canSetSpyInKing(buddy->uinKX)) {
      return void(g_visits->enterBuddyHome(buddy->uinKX, buddy->urlPortrait));
    }
  }
}

const OlderScreen<UIFriendSpyBtn> screen(UIDefines::UIID_FRIEND_SPY_BTN, openList);

// Kinds count from 0, the pictures from 1: kind 0 is pic_xinvampire1.
std::string slot(int type) {
  return "pic_xinvampire" + std::to_string(type + 1);
}

const cspkg::CSResNeutralVampireAttr* rowOf(int type) {
  return ResManager::row<cspkg::CSResNeutralVampireAttr>(rt::the<VampireGuests>().neutralVampire[type].id);
}

}  // namespace

void UIFriendSpyBtn::showFor(std::uint32_t owner) {
  const bool tutorial = rt::the<VampireTutorial>().isRunning();
  if (owner == GDef::TECHER_MIREL && !tutorial) {
    return InterfaceMgr::g_ui->hideUI(UIDefines::UIID_FRIEND_SPY_BTN);
  }
  const bool isUp = static_cast<bool>(InterfaceMgr::g_ui->getUI(UIDefines::UIID_FRIEND_SPY_BTN));
  if (!isUp) InterfaceMgr::g_ui->showUI(UIDefines::UIID_FRIEND_SPY_BTN);
  // Sent also when the panel was up already, since it then still shows the state for the previous
  // club.
  fire(EventDef::UI_UPDATE_SPY_TOOL);
}

void UIFriendSpyBtn::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  control("btn_spyVampire").setVisible(false);
  for (int type = 0; type < GDef::MAX_NEUTRAL_VAMPIRE; ++type) {
    rt::DisplayObject& picture = control(slot(type));
    if (auto* clip = dynamic_cast<rt::Clip*>(&picture)) clip->gotoAndStop(1);
    button(slot(type) + "/btn_zhaohuan", [this, type] { call(type); });
    picture.on(scope, rt::PointerEvent::Click, [this, type] { visit(type); });
    tips_.vampires[type].addTip(Ref<rt::DisplayObject>(&picture));
  }
  tips_.holyWater.msg = "好友使用了圣水，回收吸血鬼时可能被抓";
  tips_.holyWater.addTip(Ref<rt::DisplayObject>(&control("pic_sengshui")));
  listen(scope, EventDef::UI_UPDATE_SPY_TOOL, [this] { update(); });
  control("group_tanchu").setVisible(false);
  update();
  if (rt::the<VampireTutorial>().isRunning()) showList(true);
}

void UIFriendSpyBtn::hide() {
  // The tips are attached to pictures of the skin, so they come off before the base class hides
  // it.
  for (UITooltip& tip : tips_.vampires) tip.removeTip();
  tips_.holyWater.removeTip();
  IUIModule::hide();
}

void UIFriendSpyBtn::showList(bool out) {
  constexpr double kIn = 298, kOut = -15;
  constexpr int kTime = 500;
  // A call during a slide is dropped, not queued. Opening moves x from 298 to -15 in half a
  // second, closing goes back, and the list stays visible until the end of either.
  if (std::exchange(sliding_, true)) return;
  const Ref<rt::DisplayObject> list(&control("group_tanchu"));
  list->setX(out ? kIn : kOut);
  list->setVisible(true);
  rt::Runtime::current().tweens().to(scope, list, kTime, {{rt::prop::x, out ? kOut : kIn}},
                                     {.onEnd = [this, list, out] {
                                       sliding_ = false;
                                       list->setVisible(out);
                                     }});
}

// --- the five ---

UIFriendSpyBtn::Slot UIFriendSpyBtn::slotOf(int type) {
  const SpyVampireMgr& spies = rt::the<SpyVampireMgr>();
  const auto& own = spies.getMyVampireInfo();
  const auto* row = rowOf(type);
  if (!row) return NeverCame;
  // Before the first poll the player's list is empty and every kind with a row counts as locked.
  // This test also keeps own[type] below within range.
  if (row->earnAbility == 0 || type >= static_cast<int>(own.size())) return Locked;
  if (own[type].setStartTime > 0) return Away;
  return spies.havePlacedVampire(g_visits->clubUinKX()) ? HereAlready : Free;
}

std::string UIFriendSpyBtn::tipOf(int type, Slot slot) {
  switch (slot) {
    case NeverCame:
      return "你还从未召唤该吸血鬼";
    case Locked:
      return "吸血鬼等级2解锁";
    case Away:
      return "点击头像可进入间谍吸血鬼所在夜店";
    case HereAlready:
      return "您已经在该好友家中放置了间谍吸血鬼";
    case Free:
      break;
  }
  // Only Free gets here, and slotOf() gives Free only to a kind that has a row, so the pointer
  // isn't null. earnAbility is in hundredths of a percent: 150 reads as 1.5%.
  const auto& row = *rowOf(type);
  return "【" + row.name + "】等级" + std::to_string(row.level) + "\n每分钟吸取好友家" +
         zk::Value(row.earnAbility / 100.0).text() +
         "%的经营收入\n吸血鬼客人等级越高，吸取经营收入越多\n每日邀请吸血鬼客人可以提高其等级";
}

void UIFriendSpyBtn::update() {
  control("pic_sengshui").setVisible(g_visits->friendClub().holyLeftTime > 0);
  for (int type = 0; type < GDef::MAX_NEUTRAL_VAMPIRE; ++type) {
    const Slot state = slotOf(type);
    const bool meant = type == 0 && rt::the<VampireTutorial>().isRunning();
    if (auto* clip = dynamic_cast<rt::Clip*>(&control(slot(type)))) {
      // Relies on the order of Slot: states from Away on show frame 1, those before it frame 2.
      clip->gotoAndStop(state >= Away || meant ? 1 : 2);
    }
    control(slot(type) + "/btn_zhaohuan").setVisible(state == Free || meant);
    control(slot(type) + "/pic_gongzuozhong").setVisible(state == Away && !meant);
    tips_.vampires[type].msg = tipOf(type, state);
  }
}

void UIFriendSpyBtn::call(int type) {
  if (rt::the<VampireTutorial>().isRunning()) {
    // The other four do nothing during the tutorial.
    if (type == 0) rt::the<VampireTutorial>().call();
  } else if (g_friendList->canSetSpyInKing(g_visits->clubUinKX())) {
    rt::the<SpyVampireMgr>().sendCallVampire(rt::the<VampireGuests>().neutralVampire[type].id);
  } else {
    GameUtil::showUIOK("你和Velora不是好友，不可以在他家放鬼哦");
  }
}

void UIFriendSpyBtn::visit(int type) {
  if (rt::the<VampireTutorial>().isRunning()) return call(type);
  // Away also guarantees that the player's list has an entry for this kind, which the next line
  // reads unchecked.
  if (slotOf(type) != Away) return;
  const std::uint32_t where = rt::the<SpyVampireMgr>().getMyVampireInfo()[type].setUin.low();
  // If the host is no longer on the friend list, the click does nothing.
  if (const auto buddy = g_friendList->getBuddyInfo(where))
    g_visits->enterBuddyHome(where, buddy->urlPortrait);
}

}  // namespace velora
