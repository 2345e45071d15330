/*
 * Brings the player from a task to the control that does it. guide() picks a way by the row's
 * guide number, lets the task window go, opens a screen or presses a button, and for some ways
 * points at a control. pointAt() looks for that control at intervals until it rests, then
 * showArrow() puts a swinging arrow over it. The arrow's timers and listeners hang on pointing_,
 * so ending that scope stops search and arrow together; the delay before opening hangs on leading_
 * instead.
 */
#include "features/tasks/TaskGuideController.h"

#include <algorithm>

#include "app/EventDef.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/tasks/FindControl.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/tasks.schema.h"
#include "ui/trelis/App.h"

namespace velora {

namespace {

constexpr int kWindowGoes = 500;               // ms until the task's own window is away
constexpr int kLook = 100, kLooks = 40;        // ms between two looks for the control, and how many
constexpr int kSwing = 300, kSwingWidth = 15;  // ms and units

/// What a guide number opens. Without a screen or a button it is the club itself.
struct Way {
  std::uint32_t guideId;
  const char* screen;     // a named one, or empty
  const char* hudButton;  // else what this button opens
};
constexpr Way kWays[] = {
    {1, "", "button_guyong"}, {2, "", "button_friend"},     {5, "WineMain", ""},
    {6, "WineUpgrade", ""},   {7, "WineMain", ""},          {8, "WineUpgrade", ""},
    {9, "WineMain", ""},      {11, "", "button_zhuangxiu"}, {12, "", ""},
    {15, "WineMain", ""},
};
constexpr std::uint32_t kHire = 1, kFriends = 2, kFurnish = 11, kExpand = 12;

}  // namespace

TaskGuideController::TaskGuideController() {
  listen(scope_, EventDef::ENTER_BUDDY_HOME, [this] { leading_.end(); });  // the way began in another club
}

void TaskGuideController::guide(std::uint32_t taskID) {
  const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(taskID));
  if (!row) return;
  const auto way = std::ranges::find(kWays, row->guideId, &Way::guideId);
  if (way == std::end(kWays)) return;
  const std::uint32_t target = row->finishCondition[0].objId;
  // `way` points into kWays, which lasts as long as the program, and `target` is a copy, so both
  // outlive this call.
  rt::Runtime::current().timers().after(leading_, kWindowGoes, [this, way, target] {
    if (way->hudButton[0] != '\0') {
      HudButton::press(way->hudButton);
    } else if (const auto screen = GameScreen::all().find(way->screen); screen != GameScreen::all().end()) {
      screen->second();
    }
    // Hire targets count from 1 and the list from 0: target 3 leads to item2. The test for 0 keeps
    // the unsigned subtraction from wrapping round.
    if (way->guideId == kHire && target > 0) pointAt("item" + std::to_string(target - 1) + "/button_guyong");
    if (way->guideId == kFriends) pointAt("list/item0");
    if (way->guideId == kFurnish) {
      fire(EventDef::MOBOLE_BUILD_BUG, static_cast<int>(target));
      pointAt("item" + std::to_string(target));
    }
    if (way->guideId == kExpand) showExpansion();
  });
}

/// The club comes into the middle with the corner where its room can grow.
void TaskGuideController::showExpansion() {
  constexpr rt::Point kStays{308, 275};  // of the stage, while the club is brought to its usual size
  GameMap& map = *InterfaceMgr::g_map;
  const rt::Stage& stage = trelis::App::stage();
  map.zoom(kStays, 1 / map.scale());
  for (const char* corner : {"button_kuojianleft", "button_kuojianright"}) {
    rt::DisplayObject* button = findControl(map.layerObj(), corner);
    if (!button) continue;
    const rt::Point middle = button->boundsIn(stage).centre();
    map.moveView(stage.stageWidth() / 2 - middle.x, stage.stageHeight() / 2 - middle.y);
    removeTaskGuide();
    // Measured anew, since moveView() has shifted the button. The left corner is tried first, and
    // the first one found ends the search.
    return showArrow(button->boundsIn(stage), *button);
  }
}

void TaskGuideController::pointAt(const std::string& control) {
  pointing_.end();
  removeTaskGuide();
  look(control, kLooks, {});
}

// Two looks in a row must find the control at the same spot, so a window still sliding in gets no
// arrow yet: with x at 40, 60, 60 the third look shows it. A miss passes on an empty place, and
// after 40 looks it gives up quietly.
void TaskGuideController::look(const std::string& control, int attempts, rt::Rect before) {
  if (attempts == 0) return;
  rt::Runtime::current().timers().after(pointing_, kLook, [this, control, attempts, before] {
    rt::Container* screen = frontScreen();
    const rt::DisplayObject* found = screen ? findControl(*screen, control) : nullptr;
    const rt::Rect place = found ? found->boundsIn(trelis::App::stage()) : rt::Rect{};
    if (!found || place.x != before.x || place.y != before.y) return look(control, attempts - 1, place);
    showArrow(place, *screen);
  });
}

void TaskGuideController::showArrow(const rt::Rect& place, rt::DisplayObject& screen) {
  arrow_ = make<trelis::Image>("png.xinshou.jiantou_shang");
  arrow_->setName("arrow");
  arrow_->setScaleY(-1);
  arrow_->setTakesPointer(false);
  trelis::App::stage().add(arrow_);
  const double x = place.x + place.width / 2 - arrow_->width() / 2, y = place.y;
  arrow_->setPosition(x, y);
  // Both ends are reckoned from the captured y, so the arrow cannot drift: with y at 200 it goes
  // to 185, then back to 200, each way taking as long as the timer's interval.
  rt::Runtime::current().timers().every(pointing_, kSwing, [this, y, up = false]() mutable {
    up = !up;
    rt::Runtime::current().tweens().to(pointing_, arrow_, kSwing, {{rt::prop::y, up ? y - kSwingWidth : y}});
  });
  screen.on(pointing_, rt::Event::RemovedFromStage, [this] { removeTaskGuide(); });
  rt::Runtime::current().frameEnd.listen(pointing_, [this, front = frontScreen()] {
    // Older screens that ask something dim what lies behind them.
    const bool isDimmed = InterfaceMgr::g_ui->getUI(UIDefines::UIID_MBTOP_BG) != nullptr;
    if (isDimmed || frontScreen() != front) removeTaskGuide();
  });
  trelis::App::stage().pointer.listen(pointing_, [this](const rt::PointerEvent& event) {
    if (event.type() == rt::PointerEvent::Press.name) removeTaskGuide();
  });
}

// May run with no arrow up, as at the start of pointAt(); then it just ends what hangs on
// pointing_.
void TaskGuideController::removeTaskGuide() {
  pointing_.end();
  if (arrow_) arrow_->remove();
  arrow_ = nullptr;
}

}  // namespace velora
