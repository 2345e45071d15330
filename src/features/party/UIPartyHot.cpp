/*
 * Draws the heat of the room, the guests and the game buttons, and plays the emptying of the heat
 * bar. show() wires it all up once; after that, events and a timer call the same small refresh
 * methods, which read the party manager afresh each time. A burst holds its state in stepsLeft_
 * and credit_: while steps are left, heat updates are ignored, and the last step draws the true
 * heat again.
 */
#include "features/party/UIPartyHot.h"

#include <algorithm>

#include "app/EventDef.h"
#include "app/GDef.h"
#include "app/PartyRules.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/dice/IDiceMgr.h"
#include "features/masquerade/IPumpkinSpy.h"
#include "features/party/IPartyManager.h"
#include "features/party/IPartyTrial.h"
#include "features/party/PartyTreats.h"
#include "features/party/UIItemPlayer.h"
#include "features/turntable/ITurntable.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

const OlderScreen<UIPartyHot> screen(UIDefines::UIID_PARTY_HOT, PartyTrial::room());

constexpr int kSteps = 20, kStepTime = 100;    // ms; the bar empties in this
constexpr int kSlide = 160, kSlideTime = 500;  // of the guest list

const rtppkg::CSRoomInfo& room() {
  return g_partyManager->room();
}

// 0 when the table has no row for the room's expansion.
std::uint32_t mostHeat() {
  const auto* size = ResManager::row<cspkg::CSResExpansion>(static_cast<std::int32_t>(room().expansionId));
  return size ? size->MaxHotDegree : 0;
}

}  // namespace

void UIPartyHot::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  control("label_redu").setVisible(false);
  bar_.emplace(Ref<rt::DisplayObject>(&control("jdt_redu")), UIBarview::Mode_Up);
  tip_.addTip(Ref<rt::DisplayObject>(&control("tips_1")));
  showHeat();
  // An update during a burst would make the bar jump. Skipping it loses nothing, as the last step
  // calls showHeat() itself.
  listen(scope, EventDef::UI_UPDATE_PARTY_HOT, [this] {
    if (stepsLeft_ == 0) showHeat();
  });
  setUpGuests();
  setUpGames();
}

// --- the heat ---

void UIPartyHot::showHeat() {
  bar_->update(room().hotDegree, mostHeat());
  tip_.msg = "当前派对热度：" + std::to_string(room().hotDegree) + "/" + std::to_string(mostHeat()) +
             "\n当前派对累计热度:" + std::to_string(room().totalHotDegree) +
             "\n热度条储满时将按您的贡献度返回积分奖励";
}

// A second call during a burst is fine: addRest() stops the old timer and books what it had left,
// which must happen before credit_ is overwritten.
void UIPartyHot::startHotDegreeDown(std::uint32_t credit) {
  addRest();
  fire(EventDef::CLUB_LIGHT_SHOW);
  credit_ = credit;
  stepsLeft_ = kSteps;
  rt::Runtime::current().timers().every(
      burst_, kStepTime, [this] { hotDegreeDownUpdate(); }, kSteps);
}

void UIPartyHot::hotDegreeDownUpdate() {
  constexpr std::uint32_t kCard = 20;
  constexpr int kMostCards = 5;
  constexpr double kHeight = 200;
  const auto left = static_cast<std::uint32_t>(stepsLeft_);
  // Rounded up, so that the credit is spread evenly and runs out by the last step, where left is
  // 1. Of 50, ten steps throw 3 and ten throw 2; of 5, the first five throw 1 and the others
  // nothing.
  std::uint32_t thrown = credit_ / left + (credit_ % left != 0 ? 1 : 0);
  credit_ -= thrown;
  --stepsLeft_;
  const double full = static_cast<double>(stepsLeft_) / kSteps;
  // The cards start at the level to which the bar has sunk: after the first step full is 0.95,
  // which is 10 below its top.
  const rt::Point from = getRes()->toStage({0, kHeight * (1 - full)});
  for (int card = 1; thrown > 0; ++card) {
    // The fifth card takes whatever remains, so a step never drops more than five: 130 becomes 20,
    // 20, 20, 20 and 50.
    const std::uint32_t worth = card < kMostCards ? std::min(thrown, kCard) : thrown;
    PartyTreats::dropCredit(worth, from);
    thrown -= worth;
  }
  stepsLeft_ > 0 ? bar_->update(full, 1) : showHeat();
}

// Also runs on release, so closing the panel in mid-burst keeps the credit. The exchange leaves 0
// behind, so nothing is counted twice.
void UIPartyHot::addRest() {
  burst_.end();
  stepsLeft_ = 0;
  PartyTreats::addCredit(std::exchange(credit_, 0));
}

// --- the guests ---

void UIPartyHot::setUpGuests() {
  auto& list = dynamic_cast<rt::Container&>(control("xw_paiduike"));
  constexpr int kOverlap = -4;
  guests_ = std::make_unique<Pages<UIItemPlayer, rtppkg::CSPlayer>>(list, "pic_quyu", list, "label_fenyeshop",
                                                                    kOverlap);
  list.setVisible(false);
  list.setAlpha(0);
  // Parked to the right of its place, because slideGuests() moves it by the same distance relative
  // to where it is.
  list.setX(list.x() + kSlide);
  button("btn_biaoqian0", [this] { slideGuests(true); });
  button("btn_biaoqian1", [this] { slideGuests(false); });
  showGuests();
  listen(scope, EventDef::UI_UPDATE_PARTY_ACTOR_NUM, [this] { showGuests(); });
}

void UIPartyHot::showGuests() {
  guests_->rows = g_partyManager->getPlayerInfo();
  // Highest charm first; guests of equal level keep their order and don't swap places at each
  // refresh.
  std::ranges::stable_sort(guests_->rows, std::greater(), &rtppkg::CSPlayer::charmLevel);
  guests_->update();
}

void UIPartyHot::slideGuests(bool in) {
  // Presses during a slide are dropped. The target is reckoned from the current x, so a slide
  // begun halfway would leave the list off its place for good.
  if (std::exchange(isSliding_, true)) return;
  const Ref<rt::DisplayObject> list(&control("xw_paiduike"));
  rt::DisplayObject& tab = control("btn_biaoqian0");
  list->setVisible(true);
  if (in) tab.setVisible(false);
  rt::Runtime::current().tweens().to(
      scope, list, kSlideTime,
      {{rt::prop::x, list->x() + (in ? -kSlide : kSlide)}, {rt::prop::alpha, in ? 1.0 : 0.0}},
      {.onEnd = [this, list, &tab, in] {
        isSliding_ = false;
        list->setVisible(in);
        tab.setVisible(!in);
      }});
}

// --- the games ---

void UIPartyHot::setUpGames() {
  const auto press = [this](const std::string& name) {
    button(name, [name] { HudButton::press(std::string(UIDefines::UIID_PARTY_HOT) + "/" + name); });
  };
  for (const char* game : {"btn_saizlidoujiu", "btn_zhuanpan", "btn_nanguajiandie"}) press(game);
  control("btn_saizlidoujiu").setVisible(g_diceMgr->hasTable());
  control("group_zhuanpan").setVisible(g_turntable->isInRoom());
  const bool isMasquerade = room().themePartyID == PartyRules::kMasquerade;
  control("group_nanguajiandie").setVisible(isMasquerade);
  // The tab is what slides the list in, so at a masquerade the guest list stays shut.
  if (isMasquerade) control("btn_biaoqian0").setVisible(false);
  showGames();
  listen(scope, EventDef::CLIENT_SECOND_TIMER, [this] { showGames(); });
}

void UIPartyHot::showGames() {
  text("group_zhuanpan/label_time").setText(g_turntable->countdown());
  text("group_nanguajiandie/label_time").setText(g_partyManager->isPartyOwner() ? g_pumpkinSpy->state() : "");
}

}  // namespace velora
