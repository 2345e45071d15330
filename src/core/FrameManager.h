#pragma once

// Spreads the work that comes back every few frames, so that one frame's work fits into a share of its time.
//
// A task is registered with an interval, an importance (lower runs earlier) and a first guess of what one run
// costs. In each frame the tasks that are due are run, cheap and important ones first, until the next one no
// longer fits into the time left; the others wait and gain ground with every frame. Costs are measured and
// remembered.
//
// lockFrame() gives somebody the whole frame: nothing runs until a few frames later. People in the club stand
// still meanwhile, so it is nothing for drags and zooms.

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Scope.h"
#include "runtime/time/Clock.h"

namespace velora {

class Itask {
 public:
  explicit Itask(int importance = 0, int timeInterval = -1, int frameInterval = -1);
  virtual ~Itask() = default;

  int intervalFrame() const { return frame_interval; }
  void setIntervalFrame(int frames);
  int intervalTime() const { return time_interval; }
  void setIntervalTime(int milliseconds);
  int importance() const { return importance_; }
  void setImportance(int importance);

  std::string tsk_name;
  int timecost = 0;      // ms, a running average of what one run takes
  int powerForSort = 0;  // timecost + 10 × importance, taken when the importance was last set

 protected:
  friend class FrameManager;
  virtual void doTheTask(const rt::Clock&) {}
  void onFpsChange();
  void remember(std::int64_t milliseconds);

 private:
  int time_interval = -1;
  int frame_interval = -1;
  int importance_ = 0;
  int baseImportance = 0;
  std::uint32_t lastRun_ = 0;  // the frame
};

class SimpleTask : public Itask {
 public:
  SimpleTask(std::function<void()> taskHandle, int importance, int timeInterval, int frameInterval)
      : Itask(importance, timeInterval, frameInterval), taskHandle(std::move(taskHandle)) {}

 protected:
  void doTheTask(const rt::Clock& clock) override;

 private:
  std::function<void()> taskHandle;
};

/// Moves every living bitmap animation on.
class AnimationFrameTask : public Itask {
 public:
  AnimationFrameTask() : Itask(0, 0, 1) { tsk_name = "animation"; }

 protected:
  void doTheTask(const rt::Clock& clock) override;
};

class FrameManager {
 public:
  FrameManager();

  void registTaskByFrame(std::function<void()> handler, int frameSkip, int baseImportance,
                         int baseTimeCost = 50, std::string name = {});
  void registTaskByTime(std::function<void()> handler, int timeInterval, int baseImportance,
                        int baseTimeCost = 50, std::string name = {});
  /// Holds everything for the next four frames. Each call moves the end of the pause.
  void lockFrame() { lockdFrame_ = curFrameNo_ + 5; }

  /// The share of a frame that tasks may use, 0.3 to 0.7.
  double asRate() const { return asRate_; }

 private:
  void regist(std::shared_ptr<Itask> task, int timeCost, std::string name);
  void onFrameStart();
  void tick();

  int frameLength_;
  std::int64_t curTickSt_, curTickEd_ = 0;
  std::uint32_t curFrameNo_ = 0, lockdFrame_ = 0;
  double asRate_ = 0.5;
  std::vector<std::shared_ptr<Itask>> registedTasks_;
  std::vector<std::shared_ptr<Itask>> curFrameTask_;  // due, and not run yet
  Scope scope_;
};

}  // namespace velora
