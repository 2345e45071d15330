#pragma once

// One of the day's tasks in a bubble over a member of the staff: the first over the player behind the
// counter, the second over the hired DJ, the third over the hired lead dancer. A tap on it opens the task.
//
// It also answers whether the task is still open, for those who are about to exchange the day's tasks.

#include <optional>

#include "actors/Actor.h"
#include "app/EventDef.h"
#include "club/SignTap.h"
#include "runtime/display/Clip.h"
#include "shell/legacy/UITooltip.h"

namespace velora {

class DairyTask_Worker {
 public:
  /// Over whom the bubble of a post hangs; none for the other posts.
  struct Place {
    int task;  // from 1
    VoteEventDef::Id vote;
  };
  static std::optional<Place> placeOf(int post);

  DairyTask_Worker(const Ref<Actor>& worker, const Place& place);
  ~DairyTask_Worker();
  DairyTask_Worker(const DairyTask_Worker&) = delete;
  DairyTask_Worker& operator=(const DairyTask_Worker&) = delete;

  bool canFinishTask() const { return bubble_ && bubble_->visible(); }

 private:
  void update();
  void build();
  void showIcon(std::uint32_t icon);
  void onTap(SignTap& tap);

  const Ref<Actor> worker_;
  const Place place_;
  Ref<rt::Clip> bubble_;
  Ref<rt::DisplayObject> icon_;
  std::uint32_t shownIcon_ = 0;
  UITooltip taskTip_;
  Scope loading_, scope_;
};

}  // namespace velora
