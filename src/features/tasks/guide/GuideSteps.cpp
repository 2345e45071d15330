/*
 * Holds the table of the guide's steps: where each is shown, what it points at, how to get there
 * and what a tap does. The functions before the table are what its entries call. Those that open a
 * screen may be called several times until the step comes up, so they have to bear repeating;
 * those that act run after the tap and do the work of the real control, which lies under the
 * guide's layer.
 */
#include "features/tasks/guide/GuideSteps.h"

#include <algorithm>

#include "app/GameUser.h"
#include "club/GameMap.h"
#include "features/building/IBuilding.h"
#include "features/hud/IHuds.h"
#include "features/tasks/FindControl.h"
#include "features/tasks/guide/DanceFloor.h"
#include "features/wine/IClubWine.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"
#include "tables/ResManager.h"
#include "tables/items.schema.h"
#include "ui/trelis/DialogLayer.h"
#include "ui/trelis/HudManager.h"
#include "ui/trelis/WindowStack.h"

namespace velora {

namespace {

// Controls by which a screen is known: it counts as open when the one named here is found in it.
constexpr const char *kClub = "folder_special", *kCellar = "list_mixingWineInfo", *kMoreRoom = "barPreStock",
                     *kFurnishing = "tabs_level2";

bool cellarIsOpen() {
  const auto* window = trelis::App::windowStack().top();
  return window && findControl(*window, kCellar);
}

/// Does what the real control does.
void press(const char* screen, const char* control) {
  // Does nothing when the front screen is another one or lacks the control, so a late call presses
  // nothing elsewhere.
  const auto* shown = frontScreen();
  rt::DisplayObject* found = shown && findControl(*shown, screen) ? findControl(*shown, control) : nullptr;
  if (found) found->send(rt::PointerEvent(rt::PointerEvent::Click, {}, true));
}

// --- the ways to where the steps are shown ---

void club() {
  // Walks a copy, since closing a dialog can change the list. Dialogs other than the stock one
  // stay for the player to answer.
  for (const auto& dialog : std::vector(trelis::App::dialog().shown())) {
    if (findControl(*dialog, kMoreRoom)) dialog->close();
  }
  if (cellarIsOpen()) trelis::App::windowStack().top()->close();
  if (InterfaceMgr::g_controller->isBuilding()) g_building->discard();
  g_huds->showMenu(false);
}

void menu() {
  g_huds->showMenu(true);
}

void cellar() {
  if (!cellarIsOpen()) HudButton::press("button_jiushui");
}

// Completes the control's name in step 536: place 2 makes list_tiaojiu/item2. Below 0 there is
// nothing to cancel.
int lastDrink() {
  return g_clubWine->lastPlace();
}

/// Who reads slowly may find that all has been mixed. Then there is nothing to cancel or to hurry.
void mixing() {
  cellar();
  if (lastDrink() < 0) InterfaceMgr::g_task->finishCurrTask();
}

void upgrades() {
  GameScreen::all().at("WineUpgrade")();
}

void moreRoom() {
  // From a closed cellar this takes two calls: the first opens it, the next one asks for the
  // dialog.
  cellarIsOpen() ? fire(EventDef::MOBILE_WINE_UPDATESTORE) : cellar();
}

/// Once. The game may have ended before the step did, and the player may have spent the money.
void raiseStock() {
  constexpr int kMelon = 1, kFirstUnits = 2;
  const auto* drink = ResManager::row<cspkg::CSResWine>(kMelon, 1);
  // With 100 to a unit this is 200, and a higher limit means that the raise has happened. Then, or
  // when the money is short, the dialog just closes and the step still ends.
  const int first = drink ? kFirstUnits * static_cast<int>(drink->numberPerUnitWine) : 0;
  const bool raised = g_clubWine->getMaxWineStockByID(kMelon) > first;
  const bool payable = drink && InterfaceMgr::g_user->clubMoney >= drink->upgradeStockNeed[0].papaerMoney;
  if (!raised && payable) return press(kMoreRoom, "button_ok");
  for (const auto& dialog : std::vector(trelis::App::dialog().shown())) {
    if (findControl(*dialog, kMoreRoom)) dialog->close();
  }
}

void furnish() {
  g_building->enter();
  // floorAlone() may have hidden it.
  if (auto* hud = trelis::App::hud().getCurHud()) hud->setVisible(true);
}

void offer() {
  furnish();
  fire(EventDef::MOBOLE_BUILD_BUG, DanceFloor::kDecoration);
}

void floorAlone() {
  g_building->enter();
  trelis::App::hud().getCurHud()->setVisible(false);
}

void placeFloor() {
  furnish();
  // The test keeps a repeated call from buying a second floor. Step 546 has no effect of its own,
  // so the dragged piece is really bought here.
  if (!DanceFloor::isThere()) DanceFloor::buy();
}

/// The game may have ended before the piece was saved.
void floorToSave() {
  furnish();
  // A floor that is already there needs nothing more, and when none could be bought there is
  // nothing to confirm.
  if (DanceFloor::isThere() || !DanceFloor::buy()) return;
  press(kFurnishing, "group_follow/button_ok");
}

// --- the steps ---

#define RED(text) "<font color='#ff0000'>" text "</font>"

constexpr int kLanding = 1000;  // ms that a drink flies to its place

// The numbers run from 531 to 550 without a gap. A null control makes a step that points at
// nothing, and one without an effect just ends with the tap. After the praise come the wait in ms
// before the step ends and the function that numbers the control.
const GuideStep kSteps[] = {
    {531, GuideStep::Girl, kClub, nullptr,
     "老板，您的夜店开张啦！<br/>跟我来" RED("学一学怎么经营") "，<br/>很快就能客满！", club},
    {532, GuideStep::Ring, kClub, "bottom/button_open",
     "吧台里一杯酒都没有！<br/>" RED("打开菜单") "，去调几杯吧。", club, menu},
    {533, GuideStep::Ring, kClub, "button_jiushui", "调酒从这里开始，<br/>" RED("点一下酒水") "。", menu,
     [] {
       g_huds->showMenu(false);
       cellar();
     }},
    {534, GuideStep::Frame, kCellar, "list_wines/list_wines/item0",
     "点一下" RED("西瓜汁") "，<br/>就开始调制了。", cellar, [] { fire(EventDef::MOBILE_WINE_MAKE, 0); },
     nullptr, kLanding},
    {535, GuideStep::Frame, kCellar, "list_wines/list_wines/item1",
     "再来一种！<br/>点一下" RED("朗姆可乐") "。", cellar, [] { fire(EventDef::MOBILE_WINE_MAKE, 1); },
     nullptr, kLanding},
    {536, GuideStep::Frame, kCellar, "list_tiaojiu/item",
     "点错了也不要紧：<br/>" RED("点一下正在调的酒") "就能取消。", mixing,
     [] { g_clubWine->cancelMixing(lastDrink()); }, "学得真快！取消的酒会退回钞票。", 0, lastDrink},
    {537, GuideStep::Frame, kCellar, "button_Complete",
     "客人等不及了？<br/>" RED("直接完成") "，马上就能喝！", mixing},
    {538, GuideStep::Hostess, kCellar, nullptr, "直接完成需要花费金币", mixing},
    {539, GuideStep::Frame, kCellar, "tab/item1", "酒水还可以升级，<br/>" RED("点开升级") "看看。", cellar},
    {540, GuideStep::Frame, kCellar, "list_wines/list_wines/item0/button_shengjikucun",
     RED("提高上限") "，能存更多的酒，<br/>卖得更久。", upgrades, moreRoom},
    {541, GuideStep::Frame, kMoreRoom, "button_ok", RED("确认") "一下，<br/>西瓜汁就能多存一批了。", moreRoom,
     raiseStock, "太棒了！出门也不怕断货啦。"},
    {542, GuideStep::Frame, kCellar, "btn_close", "酒水准备好了，<br/>" RED("回夜店") "看看吧。", cellar,
     [] { trelis::App::windowStack().top()->close(); }},
    {543, GuideStep::Ring, kClub, "bottom/button_open", "夜店还缺一个大舞池！<br/>" RED("打开菜单") "。",
     club, menu},
    {544, GuideStep::Ring, kClub, "button_zhuangxiu", "家具和舞池都在这里买，<br/>" RED("点一下装修") "。",
     menu},
    {545, GuideStep::Frame, kFurnishing, "item20001",
     "喜欢哪件就点哪件。<br/>" RED("点一下繁星舞池") "试试。", offer},
    {546, GuideStep::Drag, kFurnishing, nullptr, "按住舞池，<br/>" RED("拖到亮着的位置") "上。", floorAlone},
    {547, GuideStep::Ring, kFurnishing, "group_follow", "位置正好！<br/>" RED("点勾") "，舞池就放在这里。",
     placeFloor, [] { press(kFurnishing, "group_follow/button_ok"); }, "放得真好，客人一定喜欢！"},
    {548, GuideStep::Ring, kFurnishing, "button_ok", RED("点保存") "，<br/>装修才会生效。", floorToSave,
     [] { press(kFurnishing, "part_Bottom/button_ok"); }},
    {549, GuideStep::Ring, kFurnishing, "button_calcel", "装修好了，<br/>" RED("点退出") "回到夜店。",
     furnish, [] { press(kFurnishing, "button_calcel"); }},
    {550, GuideStep::Girl, kClub, nullptr,
     "您已经学会经营夜店啦！<br/>" RED("点确定") "，<br/>我们开门迎客吧！", club},
};

}  // namespace

std::span<const GuideStep> GuideStep::all() {
  return kSteps;
}

const GuideStep* GuideStep::of(int task) {
  // A number outside the table, such as 530, gives null.
  const auto step = std::ranges::find(kSteps, task, &GuideStep::task);
  return step == std::end(kSteps) ? nullptr : &*step;
}

rt::DisplayObject* GuideStep::controlIn(const rt::Container& front) const {
  if (!control) return nullptr;
  // The number is asked for at each call, so the name follows the list while drinks come and go.
  return findControl(front, number ? control + std::to_string(number()) : control);
}

}  // namespace velora
