/*
 * Hangs a bubble for one of the day's tasks over a worker and keeps it in step with the task list.
 * update() runs at construction and at each task update; it builds the bubble once there is a
 * task, then shows or hides it, sets the tick and swaps the icon. Whether the bubble is visible is
 * also the state that canFinishTask() reports, so the vote and the taps follow from what update()
 * did last.
 */
#include "features/staff/DairyTask_Worker.h"

#include "app/InterfaceMgr.h"
#include "app/StaffRules.h"
#include "core/EventCenter.h"
#include "core/MobileLoaderManager.h"
#include "features/tasks/ITaskList.h"
#include "runtime/Runtime.h"

namespace velora {

std::optional<DairyTask_Worker::Place> DairyTask_Worker::placeOf(int post) {
  switch (post) {
    case StaffRules::Bartender:
      return Place{1, VoteEventDef::VOTE_CAN_FINISH_DAIRY_TASK_ME};
    case StaffRules::Dj:
      return Place{2, VoteEventDef::VOTE_CAN_FINISH_DAIRY_TASK_DJ};
    case StaffRules::LeadDancer:
      return Place{3, VoteEventDef::VOTE_CAN_FINISH_DAIRY_TASK_DANCER};
    default:
      return {};
  }
}

DairyTask_Worker::DairyTask_Worker(const Ref<Actor>& worker, const Place& place)
    : worker_(worker), place_(place) {
  listen(scope_, EventDef::UI_TASK_UPDATE, [this] { update(); });
  rt::the<SignTaps>().listen(scope_, [this](SignTap& tap) { onTap(tap); });
  answerVote(scope_, place_.vote, [this] { return canFinishTask(); });
  // The task may be there already, so the bubble doesn't wait for the next event.
  update();
}

// The worker outlives this object in FrnWork::removeWorker(), so the bubble has to be taken off it
// here.
DairyTask_Worker::~DairyTask_Worker() {
  taskTip_.removeTip();
  worker_->delWrapper(bubble_);
}

void DairyTask_Worker::update() {
  const auto task = g_taskList->getFireDairyTask(place_.task);
  // Built on the first task and kept from then on. If the clip can't be created, the next update
  // tries again.
  if (task && !bubble_) build();
  if (!bubble_) return;
  // A task that has reached its goal keeps its bubble, now with the tick, until it counts as
  // finished today: at 3 of 3 the tick shows, at 2 of 3 it doesn't.
  bubble_->setVisible(task && !task->finishedToday);
  if (!task) return;
  if (rt::DisplayObject* tick = bubble_->child("pic_good")) tick->setVisible(task->done >= task->needed);
  if (task->icon != shownIcon_) showIcon(task->icon);
}

void DairyTask_Worker::build() {
  bubble_ = rt::Clip::create("item_renwubtn2");
  if (!bubble_) return;
  bubble_->setPosition(-25, -180);
  for (const char* name : {"pic_30X30", "pic_good"}) {
    // Both pictures lie over the button and would otherwise catch the pointer meant for it.
    if (rt::DisplayObject* part = bubble_->child(name)) part->setTakesPointer(false);
  }
  // The frame is never seen; showIcon() uses its index to place the icon.
  if (rt::DisplayObject* frame = bubble_->child("pic_30X30")) frame->setVisible(false);
  if (auto* button = bubble_->child<rt::Clip>("btn_renwutubiao")) button->gotoAndStop(1);
  // The text is put together in the callback from the task as it is then, so the progress in it
  // isn't that of the moment of building.
  taskTip_.addTip(Ref<rt::DisplayObject>(bubble_->child("btn_renwutubiao")), [this] {
    const auto task = g_taskList->getFireDairyTask(place_.task);
    taskTip_.msg =
        task ? task->condition + " " + std::to_string(task->done) + "/" + std::to_string(task->needed) : "";
  });
  worker_->addWrapper(bubble_);
}

void DairyTask_Worker::showIcon(std::uint32_t icon) {
  // Noted before the picture arrives, so that further updates with the same icon don't start the
  // loading over.
  shownIcon_ = icon;
  // Drops a load still under way, whose picture would otherwise land on the bubble of a newer
  // task.
  loading_.end();
  if (const auto old = std::exchange(icon_, nullptr)) old->remove();
  MobileLoaderManager::getBitmapLoader(
      loading_, "res/icon/task/" + std::to_string(icon) + ".png", [this](const Ref<rt::PictureData>& data) {
        constexpr double kSize = 30;
        icon_ = make<rt::Picture>(data);
        // Scaled by width alone: a picture 60 wide gets 0.5, and its height follows.
        icon_->setScale(kSize / data->width());
        icon_->setPosition(9, 8);
        icon_->setTakesPointer(false);
        const rt::DisplayObject* frame = bubble_->child("pic_30X30");
        bubble_->addAt(icon_, frame ? bubble_->indexOf(frame) : bubble_->count());
      });
}

void DairyTask_Worker::onTap(SignTap& tap) {
  const auto task = g_taskList->getFireDairyTask(place_.task);
  // The id is copied, so the tap opens the task it was offered for even if the list has changed by
  // then.
  if (task && canFinishTask()) tap.offer(*bubble_, [id = task->id] { g_taskList->openTask(id); });
}

}  // namespace velora
