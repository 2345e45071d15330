/*
 * Keeps a table from control names to what a press opens, and a list of screens that are shown and
 * hidden together. Constructors fill both and press, showAll and hideAll read them. They are
 * statics inside functions, so objects built during static initialization find them ready in
 * whatever order they run.
 */
#include "shell/HudButton.h"

#include <map>

#include "app/EventDef.h"
#include "base/Claims.h"
#include "core/EventCenter.h"
#include "shell/GameUtil.h"
#include "shell/legacy/UIManager.h"

namespace velora {

namespace {

struct Claim {
  HudButton::Call open;
  HudButton::DuringGuide duringGuide;
};

std::map<std::string, Claim>& claims() {
  static std::map<std::string, Claim> all;
  return all;
}

}  // namespace

HudButton::HudButton(const std::string& control, Call open, DuringGuide duringGuide,
                     const std::source_location& from) {
  static Claims buttons("button of the HUD");
  // Comes before the table is written, since a second claim ends the program here and would
  // otherwise replace the first unnoticed.
  buttons.claim(control, from);
  claims()[control] = {std::move(open), duringGuide};
}

bool HudButton::claimed(const std::string& control) {
  return claims().contains(control);
}

std::vector<std::string> HudButton::allClaimed() {
  std::vector<std::string> names;
  for (const auto& [name, claim] : claims()) names.push_back(name);
  return names;
}

void HudButton::press(const std::string& control) {
  fire(EventDef::MOUSE_DOWN);
  const auto claim = claims().find(control);
  if (claim == claims().end()) return GameUtil::showUIOK("敬请期待");
  // A task number other than 0 means that the guide is still running.
  if (claim->second.duringGuide == Rests && InterfaceMgr::g_task->getNewbieTaskID() != 0) return;
  claim->second.open();
}

void HudButton::later(Call call) {
  struct Openings {
    Openings() {
      // Ends the waiting openings only; the listener hangs on `places`, so it outlasts that.
      listen(places, EventDef::ENTER_BUDDY_HOME, [this] { scope.end(); });  // it belonged to the other club
    }
    Scope scope, places;
  };
  constexpr int kBar = LoadWndProcessWindow::kTick * LoadWndProcessWindow::kTicks;
  rt::Runtime::current().timers().after(rt::the<Openings>().scope, kBar, std::move(call));
}

std::vector<std::string>& HudPanel::all() {
  static std::vector<std::string> ids;
  return ids;
}

void HudPanel::showAll() {
  for (const std::string& id : all()) {
    if (!InterfaceMgr::g_ui->getUI(id)) InterfaceMgr::g_ui->showUINoTween(id);
  }
}

void HudPanel::hideAll() {
  for (const std::string& id : all()) InterfaceMgr::g_ui->hideUI(id);
}

}  // namespace velora
