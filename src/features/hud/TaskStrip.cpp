/*
 * Keeps the strip of running tasks in step with g_taskList and slides it between its resting and
 * its open place. update() fetches and orders the tasks, fills the slots and, if the strip is
 * open, slides it again to fit the new number. Arrows, swipes and touches outside all end in
 * slide(), which sets open_ and the arrows. A tapped slot is an index into tasks_, so what is
 * shown and that list must keep the same order.
 */
#include "features/hud/TaskStrip.h"

#include <algorithm>

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "features/hud/HudBubble.h"
#include "features/hud/Item_TaskUI.h"

namespace velora {

using Finger = trelis::DragBehavior_Util;

// rest_ takes the strip's x before any slide has moved it, and both places are reckoned from it.
// It reads strip_, which therefore has to be declared earlier in the class.
TaskStrip::TaskStrip(MainHudTop1UI& ui) : strip_(*ui.group_task), guide_(*ui.task_guide), rest_(strip_.x()) {
  hud::say(*ui.task_guide_text,
           "<font color='#ff0000'>任务奖励</font>多多！<br/><font color='#ff0000'>点这里</font>做任务！");
  listen(scope_, EventDef::UI_TASK_UPDATE, [this] { update(); });
  listen(scope_, EventDef::UI_UPDATE_ALL, [this] { update(); });
  listen(scope_, EventDef::MOBILE_TASK_GUIDE_FANIL, [this] { guideHere(); });
  trelis::App::stage().pointer.listen(scope_, [this](const rt::PointerEvent& event) {
    const bool pressed = event.type() == rt::PointerEvent::Press.name;
    // A press on the strip itself is left to its buttons and items; one elsewhere closes it if it
    // is open.
    if (open_ && pressed && !strip_.holds(trelis::App::stage().hit(event.stage))) slide(false);
  });
  const auto press = [this](bool open) {
    fire(EventDef::MOUSE_DOWN);
    slide(open);
  };
  strip_.button_open->setClickHandler([press] { press(true); });
  strip_.button_close->setClickHandler([press] { press(false); });

  swipe_ = std::make_unique<Finger>(strip_, Finger::LEFT | Finger::RIGHT, 0.5);
  swipe_->draged_callback = [this, press](const Finger::Report& report) {
    // The strip springs back to where the swipe began, and slides from there.
    rt::Runtime::current().timers().after(
        scope_, 0, [press, right = report.direction == Finger::RIGHT] { press(right); });
    return true;
  };
  for (int slot = 0; slot < kShown; ++slot) {
    auto& item = static_cast<Item_TaskUI&>(*strip_.child<trelis::Component>("item" + std::to_string(slot)));
    item.btn_task->setClickHandler([this, slot] { select(slot); });
  }
  update();
}

void TaskStrip::update() {
  // Finished ones first, then the others from the last to the first.
  tasks_ = g_taskList->runningTasks();
  // Both groups keep their order in the partition, then the unfinished part is turned round. With
  // 2 and 4 finished, 1 2 3 4 5 becomes 2 4 1 3 5 and then 2 4 5 3 1.
  const auto open =
      std::stable_partition(tasks_.begin(), tasks_.end(), [](const auto& t) { return t.finished; });
  std::reverse(open, tasks_.end());

  strip_.setVisible(!tasks_.empty());
  for (int slot = 0; slot < kShown; ++slot) {
    auto& item = static_cast<Item_TaskUI&>(*strip_.child<trelis::Component>("item" + std::to_string(slot)));
    const bool used = slot < static_cast<int>(tasks_.size());
    item.setVisible(used);
    // Slots past the last task are hidden and must be left before tasks_ is indexed. Tasks beyond
    // the fifth have no slot.
    if (!used) continue;
    item.pic_icon->setUrl("res/icon/task/" + std::to_string(tasks_[slot].icon) + ".png");
    item.pic_V->setVisible(tasks_[slot].finished);
    item.pic_newtask->setVisible(tasks_[slot].isNew);
  }
  if (open_) slide(true);
}

void TaskStrip::guideHere() {
  constexpr int kStays = 10'000;  // ms
  guide_.setVisible(strip_.visible());
  // An earlier countdown is ended first, or it would hide the guide before its new ten seconds are
  // over.
  guideEnd_.end();
  guideEnd_ = rt::Runtime::current().timers().after(scope_, kStays, [this] { guide_.setVisible(false); });
}

// The first task already shows at rest, so one fewer counts. Three tasks move the strip 2 * 61 =
// 122 to the right of rest_, eight are held to 4 * 61 = 244, and none gives rest_ itself.
double TaskStrip::openPosition() const {
  const int more = std::clamp(static_cast<int>(tasks_.size()) - 1, 0, kShown - 1);
  return rest_ + more * ONETASKWIDTH;
}

void TaskStrip::slide(bool open) {
  open_ = open;
  const double place = open ? openPosition() : rest_;
  rt::Runtime::current().tweens().to(scope_, Ref<rt::DisplayObject>(&strip_), 600, {{rt::prop::x, place}});
  strip_.button_open->setVisible(!open);
  strip_.button_close->setVisible(open);
  if (open) guide_.setVisible(false);
}

void TaskStrip::select(int slot) {
  constexpr int kVampireTutorial = 999;
  if (slot >= static_cast<int>(tasks_.size())) return;
  if (InterfaceMgr::g_task->getNewbieTaskID() == kVampireTutorial) return;
  guide_.setVisible(false);
  g_taskList->openTask(tasks_[slot].id);
  // Fetches the list again after the task was opened, so that changed marks or a changed order
  // show at once.
  update();
}

}  // namespace velora
