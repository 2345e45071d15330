/*
 * Runs recurring tasks at the end of a frame, within a time budget set at its start.
 * onFrameStart() adapts the budget to how late the frame came and moves due tasks into
 * curFrameTask_; tick() sorts these and runs them while they fit. What does not fit stays in the
 * list with a better rank for the next frame. Measured costs flow back through remember() and
 * count in the ranking once the importance is next set.
 */
#include "core/FrameManager.h"

#include <algorithm>

#include "base/Attempt.h"
#include "core/Animation.h"
#include "runtime/Runtime.h"

namespace velora {

Itask::Itask(int importance, int timeInterval, int frameInterval) : baseImportance(importance) {
  // The order matters: setIntervalFrame() resets the time interval to -1, so it must come first. A
  // time of -1 then leaves the frame interval as it is, and any other time replaces it.
  setIntervalFrame(frameInterval);
  setIntervalTime(timeInterval);
}

void Itask::setIntervalFrame(int frames) {
  frame_interval = frames;
  time_interval = -1;
}

void Itask::setIntervalTime(int milliseconds) {
  time_interval = milliseconds;
  onFpsChange();
}

void Itask::onFpsChange() {
  if (time_interval == -1) return;
  // At 30 frames a second 1000 ms give 30 frames. 20 ms give 0, which makes the task due in every
  // frame.
  frame_interval = static_cast<int>(std::int64_t{time_interval} * rt::Runtime::current().frameRate() / 1000);
}

void Itask::setImportance(int importance) {
  importance_ = importance;
  powerForSort = timecost + 10 * importance;
}

void Itask::remember(std::int64_t milliseconds) {
  // The new run weighs a quarter: a cost of 50 and a run of 10 ms give (10 + 150) / 4 = 40. The
  // cap of 1000 keeps one very long run from holding the task back for too long.
  timecost = static_cast<int>(std::min<std::int64_t>((milliseconds + 3 * std::int64_t{timecost}) / 4, 1000));
}

void SimpleTask::doTheTask(const rt::Clock& clock) {
  const std::int64_t start = clock.now();
  if (taskHandle) taskHandle();
  remember(clock.now() - start);
}

void AnimationFrameTask::doTheTask(const rt::Clock& clock) {
  const std::int64_t start = clock.now();
  // The walk goes over a local list, and an animation's state is checked just before its turn,
  // since an earlier one may have changed it.
  const auto animations = Animation::all_animations().getData();
  for (const auto& reference : animations) {
    const Ref<Animation> animation = reference.get();
    if (animation && animation->stage() && animation->visible()) animation->onEnterFrame();
  }
  remember(clock.now() - start);
}

FrameManager::FrameManager() {
  rt::Runtime& runtime = rt::Runtime::current();
  frameLength_ = static_cast<int>(runtime.frameLength());
  curTickSt_ = runtime.clock().now();
  runtime.frameStart.listen(scope_, [this] { onFrameStart(); });
  runtime.frameEnd.listen(scope_, [this] { tick(); });
  registedTasks_.push_back(std::make_shared<AnimationFrameTask>());
}

void FrameManager::registTaskByFrame(std::function<void()> handler, int frameSkip, int baseImportance,
                                     int baseTimeCost, std::string name) {
  regist(std::make_shared<SimpleTask>(std::move(handler), baseImportance, -1, frameSkip), baseTimeCost,
         std::move(name));
}

void FrameManager::registTaskByTime(std::function<void()> handler, int timeInterval, int baseImportance,
                                    int baseTimeCost, std::string name) {
  regist(std::make_shared<SimpleTask>(std::move(handler), baseImportance, timeInterval, -1), baseTimeCost,
         std::move(name));
}

void FrameManager::regist(std::shared_ptr<Itask> task, int timeCost, std::string name) {
  task->timecost = timeCost;
  task->tsk_name = std::move(name);
  // Counting from the current frame makes the first run wait a whole interval.
  task->lastRun_ = curFrameNo_;
  registedTasks_.push_back(std::move(task));
}

void FrameManager::onFrameStart() {
  const std::int64_t now = rt::Runtime::current().clock().now();
  const std::int64_t late = now - (curTickSt_ + frameLength_);
  // With frames of 32 ms, one that comes 32 ms late lowers the share by 1/8, from 0.5 to 0.375,
  // which leaves 12 ms. Early frames raise it again.
  asRate_ = std::clamp(asRate_ - static_cast<double>(late) / frameLength_ / 8, 0.3, 0.7);
  curTickSt_ = now;
  curTickEd_ = now + static_cast<std::int64_t>(frameLength_ * asRate_);
  ++curFrameNo_;
  if (lockdFrame_ > curFrameNo_) return;
  for (const auto& task : registedTasks_) {
    const std::int64_t due = std::int64_t{task->lastRun_} + task->frame_interval;
    // A task still waiting from an earlier frame is not added twice, and keeps the rank it has
    // gained instead of falling back to its base importance.
    if (due > curFrameNo_ || std::count(curFrameTask_.begin(), curFrameTask_.end(), task) > 0) continue;
    curFrameTask_.push_back(task);
    task->setImportance(task->baseImportance);
  }
}

void FrameManager::tick() {
  if (lockdFrame_ > curFrameNo_) return;
  const rt::Clock& clock = rt::Runtime::current().clock();
  std::stable_sort(curFrameTask_.begin(), curFrameTask_.end(),
                   [](const auto& a, const auto& b) { return a->powerForSort < b->powerForSort; });
  while (!curFrameTask_.empty()) {
    const std::int64_t remaining = curTickEd_ - clock.now();
    // The rank is compared with the time left, not the cost alone. A cost of 50 with importance 2
    // ranks 70; with 12 ms left it loses 10 per frame and fits after six, at 10. So even a task
    // that costs more than the budget gets its turn.
    if (curFrameTask_[0]->powerForSort >= remaining) {
      for (const auto& task : curFrameTask_) task->setImportance(task->importance() - 1);
      return;
    }
    // Of two that fit, the costlier one runs now: the other still finds room later.
    if (curFrameTask_.size() > 1 && curFrameTask_[1]->powerForSort < remaining &&
        curFrameTask_[1]->timecost > curFrameTask_[0]->timecost) {
      std::swap(curFrameTask_[0], curFrameTask_[1]);
    }
    const auto task = curFrameTask_.front();
    attempt("frame task " + task->tsk_name, [&] { task->doTheTask(clock); });
    curFrameTask_.erase(std::find(curFrameTask_.begin(), curFrameTask_.end(), task));
    // The interval starts at the actual run: a task with interval 3, due in frame 13 but run in
    // 15, is due again in 18.
    task->lastRun_ = curFrameNo_;
  }
}

}  // namespace velora
