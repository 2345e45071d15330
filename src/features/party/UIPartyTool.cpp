/*
 * Runs the tool bar of a party room: leaving, messages, music, screen and photo buttons, and a
 * round of drinks for everybody. show() connects the buttons, and most displays are then redrawn
 * by events rather than by the press itself. Counts of waiting messages are compared with those
 * last shown, in counts_, to tell news from old. A round of drinks is checked, priced and
 * confirmed in treatAll(), which counts the guests again before anything is sent.
 */
#include "features/party/UIPartyTool.h"

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/MemberRights.h"
#include "app/MusicLogic.h"
#include "core/EventCenter.h"
#include "features/party/IPartyManager.h"
#include "features/party/IPartyTrial.h"
#include "features/party/PartyFriends.h"
#include "features/party/PartyRing.h"
#include "features/party/PartyTreats.h"
#include "features/profile/IScreenPrinter.h"
#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"
#include "runtime/input/Back.h"
#include "runtime/text/InputField.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/HudButton.h"
#include "shell/TreatTip.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/PopUp.h"
#include "shell/legacy/ScreenCtrl.h"
#include "tables/ResManager.h"
#include "tables/social.schema.h"

namespace velora {

namespace {

const OlderScreen<UIPartyTool> screen(UIDefines::UIID_PARTY_TOOL, PartyTrial::room());

/// Those of other features.
constexpr const char* kClaimed[] = {"btn_paiduiliebiao", "btn_kuaishuchanjia", "btn_yaoyiyao"};
constexpr const char* kCounted[] = {"group_xiaoxi", "group_chat"};
// Slots 0 to 4 of tips_ belong to the plain buttons in show(), and the drinks follow from 5.
// Another plain tip would need kFirstTip to move up.
constexpr int kDrinks = 5, kFirstTip = 5;

/// Whom a drink for all is for.
int others() {
  // Without the player, who is among the actors too.
  return g_partyManager->getNumActors() - 1;
}

}  // namespace

void UIPartyTool::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  button("btn_likaipaidui", [] { g_partyManager->exitParty(); });
  // Behind all that can be closed, also in the other bars.
  InterfaceMgr::g_ui->on(scope, rt::Back, [] { goBack(); });
  const auto press = [](const std::string& name) {
    // The name is captured by value, since the handler outlives this call.
    return [name] { HudButton::press(std::string(UIDefines::UIID_PARTY_TOOL) + "/" + name); };
  };
  for (const std::string name : kClaimed) button(name, press(name));
  control("group_chat").on(scope, rt::PointerEvent::Click, press("group_chat"));
  control("group_xiaoxi").on(scope, rt::PointerEvent::Click, [] {
    // Nothing to show, or the request window is already open.
    if (rt::the<PartyFriends>().waiting() == 0 ||
        InterfaceMgr::g_ui->getUI(UIDefines::UIID_PARTY_INVITE_FRIEND))
      return;
    InterfaceMgr::g_mdLoader->loadFor(InterfaceMgr::g_ui->scope, UIDefines::UIID_PARTY_INVITE_FRIEND, [] {
      InterfaceMgr::g_ui->showUI(UIDefines::UIID_PARTY_INVITE_FRIEND);
    });
  });
  // The first call only takes down the counts, so that messages from before don't make the signs
  // nod.
  showCounts(false);
  rt::the<PartyCounts>().changed.listen(scope, [this] { showCounts(true); });

  button("btn_jietu", [] { g_screenPrinter->printScreen(); });
  for (const char* name : {"bt_fullscreen", "btn_suoxiao"}) button(name, [] { ScreenCtrl::ScreenChange(); });
  button("btn_shengyin", [] { InterfaceMgr::g_music_mobile->pauseCurrentMusic(); });
  button("btn_musicclosed", [] { InterfaceMgr::g_music_mobile->resumeMusic(); });
  // The music buttons don't swap themselves; they wait for this event, so they also follow changes
  // made elsewhere.
  listen(scope, EventDef::MOBILE_MUSIC_CHANGE, [this] { showMusic(); });
  showMusic();
  setUpTreats();

  constexpr std::pair<const char*, const char*> kTips[] = {{"btn_musicclosed", "播放音乐"},
                                                           {"btn_shengyin", "关闭音乐"},
                                                           {"bt_fullscreen", "全屏"},
                                                           {"btn_suoxiao", "关闭全屏"},
                                                           {"btn_jietu", "拍照分享"}};
  for (std::size_t i = 0; i < std::size(kTips); ++i) {
    tips_[i].msg = kTips[i].second;
    tips_[i].addTip(Ref<rt::DisplayObject>(&control(kTips[i].first)));
  }
}

/// Who writes stops writing first. Then the ring around somebody goes, then the whole screen; then the player
/// leaves.
void UIPartyTool::goBack() {
  rt::Stage& stage = rt::Runtime::current().stage();
  if (dynamic_cast<rt::InputField*>(stage.focus())) return stage.setFocus(nullptr);
  if (rt::the<PartyRing>().target() != 0) return rt::the<PartyRing>().hideRing();
  if (!ScreenCtrl::onScreenEsc()) g_partyManager->exitParty();
}

void UIPartyTool::showMusic() {
  const bool sounds = InterfaceMgr::g_music_mobile->sounding();
  control("btn_shengyin").setVisible(sounds);
  control("btn_musicclosed").setVisible(!sounds);
}

void UIPartyTool::showCounts(bool news) {
  for (const std::string name : kCounted) {
    const int waiting = rt::the<PartyCounts>().of(name);
    for (const char* part : {"/label_num", "/pic_num"}) {
      if (auto* mark = find(getRes(), name + part)) mark->setVisible(waiting > 0);
    }
    text(name + "/label_num").setText(std::to_string(waiting));
    auto* sign = dynamic_cast<rt::Clip*>(find(getRes(), name + "/btn_news"));
    if (sign && (!news || waiting == 0)) sign->gotoAndStop(1);
    // Only a growing count is news: from 2 to 3 it nods, from 3 to 2 it doesn't.
    if (sign && news && waiting > counts_[name]) {  // it nods once
      sign->gotoAndPlay(1);
      // Back to the first frame at the end, or the clip would go on playing.
      sign->onFrame(scope, sign->frames(), [sign] { sign->gotoAndStop(1); });
    }
    // Must come after the comparison above, which needs the former count.
    counts_[name] = waiting;
  }
}

// --- a drink for everybody ---

void UIPartyTool::setUpTreats() {
  popUp(scope, button("btn_qingquanchang", {}), control("group_hejiu1"), [this] {
    // Asked in the callback and not once at set-up, since the number of others, on which
    // mayTreat() depends, changes as guests come and go.
    control("group_vipkuozhan").setVisible(memberLevel() > 0);
    for (int i = 0; i < kDrinks; ++i) {
      GameUtil::dislayObjToGray(Ref<rt::DisplayObject>(&control("btn_jiu" + std::to_string(i + 1))),
                                bool(mayTreat(PartyTreats::kFirstDrink + i, others())));
    }
  });
  for (int i = 0; i < kDrinks; ++i) {
    const std::string name = "btn_jiu" + std::to_string(i + 1);
    // Buttons count from 1 and drinks from kFirstDrink, so btn_jiu1 is kFirstDrink itself.
    const int type = PartyTreats::kFirstDrink + i;
    button(name, [this, type] { treatAll(type); });
    showPrice(control(name), type);
    UITooltip& tip = tips_[kFirstTip + i];
    tip.useHtml = true;
    // The callback writes through a reference into tips_, so this element must stay in place as
    // long as the tip is attached.
    tip.addTip(Ref<rt::DisplayObject>(&control(name)), [&tip, type] { tip.msg = treatTip(type, true); });
  }
}

// An empty room is reported first, then whatever else stands in the way. Only after that is the
// player asked.
void UIPartyTool::treatAll(int type) {
  const int guests = others();
  if (guests < 1) return GameUtil::showUIOK("当前场景里没有其他玩家，无法请全场喝酒");
  if (const Obstacle obstacle = mayTreat(type, guests)) return obstacle.tell();
  const auto* row = ResManager::row<cspkg::CSResInteractRewards>(type);
  // A price in ZB goes before one in money, and it is for all guests together: 20 each for 7
  // guests makes 140. Multiplied in 64 bits, so a large price doesn't overflow.
  const std::string price = row->ZB > 0      ? "【金币】" + std::to_string(std::int64_t{row->ZB} * guests)
                            : row->money > 0 ? "【钞票】" + std::to_string(std::int64_t{row->money} * guests)
                                             : "";
  GameUtil::showUIYesNo(scope, "您要请全场喝一杯吗?(" + std::to_string(guests) + "位)\n" + price,
                        [this, type, guests] {
                          // Guests may have come while the question was open. If 7 have become 9,
                          // everything is checked and asked again with the new price; with 7 or
                          // fewer the order goes out at once.
                          if (others() > guests) return treatAll(type);  // it costs more now
                          PartyTreats::sendWineInviteAll(type);
                        });
}

// --- the whole screen ---

void UIPartyTool::setScreenState(bool full, bool screenChange) {
  control("bt_fullscreen").setVisible(!full);
  control("btn_suoxiao").setVisible(full);
  // A timer from an earlier change must not fire into this one. Full at 0 s, left at 1 s and full
  // again at 2 s, it would bring the button back at 4 s instead of 6 s.
  shot_.end();
  rt::DisplayObject& shot = control("btn_jietu");
  shot.setVisible(!full || !screenChange);
  constexpr int kHidden = 4000;  // ms, while the screen changes
  if (full && screenChange)
    shot_ = rt::Runtime::current().timers().after(scope, kHidden, [&shot] { shot.setVisible(true); });
}

}  // namespace velora
