/*
 * Places the boxes of an id when UI_SHOW names it, and those of all ids when the stage is resized.
 * place() looks up the area and put() turns it into a position. Changing to the whole screen takes
 * two steps: ScreenChange() only asks the stage, and the FullScreen event later leads to
 * onScreenChg(), which passes the new state on to the two bars.
 */
#include "shell/legacy/ScreenCtrl.h"

#include <algorithm>

#include "app/EventDef.h"
#include "app/InterfaceMgr.h"
#include "runtime/Runtime.h"
#include "shell/legacy/UIManager.h"

namespace velora {

namespace {

/// Where a box stands in the room that it leaves free, from 0 to 1 in both directions.
struct Area {
  double across, down;
};
constexpr Area kCentre{0.5, 0.5}, kTopLeft{0, 0}, kTopCentre{0.5, 0}, kTopRight{1, 0}, kMidRight{1, 0.5},
    kDownLeft{0, 1}, kDownCentre{0.5, 1}, kDownRight{1, 1};
constexpr double kBelow = 4.5;  // by which boxes at the lower edge reach over it

/// All others stand in the centre.
constexpr std::pair<std::string_view, Area> kAreas[] = {
    {UIDefines::UIID_ACT_ENTER, kMidRight},
    {UIDefines::UIID_BAG, kDownCentre},
    {UIDefines::UIID_BUILD, kDownCentre},
    {UIDefines::UIID_BUILD_COMFORT, kTopCentre},
    {UIDefines::UIID_CHAT, kDownLeft},
    {UIDefines::UIID_CLOSEFRIEND_HOME, kTopCentre},
    {UIDefines::UIID_EXCHANGE_TIP, kDownRight},
    {UIDefines::UIID_FRIEND_SPY_BTN, kMidRight},
    {UIDefines::UIID_HALLOWEEN_GAME_TIME, kTopCentre},
    {UIDefines::UIID_PARTYTOP1, kTopRight},
    {UIDefines::UIID_PARTY_HOT, kMidRight},
    {UIDefines::UIID_PARTY_INFO, kTopLeft},
    {UIDefines::UIID_PARTY_ROOM_SELECT, kTopRight},
    {UIDefines::UIID_PARTY_TOOL, kDownRight},
    {UIDefines::UIID_VWAR_TIMER, kTopCentre},
};

rt::Stage& stage() {
  return rt::Runtime::current().stage();
}

// fit() comes first, as it may change the rectangle that is measured next. A box 200 wide on a
// stage 800 wide stands at 300 for 0.5 and at 600 for 1. The height is the constant kHeight, only
// the width is read from the stage, and the casts cut off fractions.
void put(IUIModule& module, Area area) {
  module.fit();
  const rt::Rect box = module.getRect();
  const double width = stage().stageWidth(), height = rt::Stage::kHeight;
  module.setPos(static_cast<int>((width - box.width) * area.across),
                static_cast<int>((height - box.height) * area.down + (area.down == 1 ? kBelow : 0)));
}

}  // namespace

ScreenCtrl::ScreenCtrl(UIManager& screens) : screens_(screens) {
  EventCenter::instance().addActionListener(this, EventDef::UI_SHOW);
  stage().on(scope_, rt::Event::Resize, [this] {
    for (const std::string& id : screens_.getAllUIName()) place(id);
  });
  stage().on(scope_, rt::Event::FullScreen, [this] { onScreenChg(); });
}

// An event without an id is ignored. The bars are told after every showing, since the box that has
// just come up may be one of them.
void ScreenCtrl::onAction(const IEvent& event) {
  const auto* id = event.context(EventDef::UI_SHOW);
  if (!id) return;
  place(*id);
  tellState(false);
}

void ScreenCtrl::centre(IUIModule& module) {
  put(module, kCentre);
}

// --- the whole screen ---

bool ScreenCtrl::bFullScreen() {
  return stage().fullScreen();
}

void ScreenCtrl::ScreenChange() {
  stage().askFullScreen(!bFullScreen());
}

// The result tells the caller whether the key was used up here.
bool ScreenCtrl::onScreenEsc() {
  if (!bFullScreen()) return false;
  ScreenChange();
  return true;
}

/// The screens themselves have followed the stage's new size.
void ScreenCtrl::onScreenChg() {
  // By now fullScreen() gives the new state, so this runs only on the way back to the window.
  if (!bFullScreen()) screens_.removeTaskGuide();
  InterfaceMgr::g_scene->moveCenter();
  tellState(true);
}

// A bar that isn't shown is passed over; it learns the state from onAction() when it comes up.
void ScreenCtrl::tellState(bool screenChange) {
  for (const auto id : {UIDefines::UIID_PARTY_TOOL, UIDefines::UIID_CHAT}) {
    if (const auto bar = screens_.getUI(id)) bar->setScreenState(bFullScreen(), screenChange);
  }
}

void ScreenCtrl::place(std::string_view id) {
  const auto* own =
      std::find_if(std::begin(kAreas), std::end(kAreas), [&](const auto& row) { return row.first == id; });
  for (const auto& module : screens_.getAllUI(id)) {
    // This one is stretched over the stage instead of being placed, so it needs the new size after
    // each resize.
    if (id == UIDefines::UIID_MBTOP_BG) {
      module->setSize(stage().stageWidth(), rt::Stage::kHeight);
    } else {
      put(*module, own == std::end(kAreas) ? kCentre : own->second);
    }
  }
}

}  // namespace velora
