#pragma once

// The twenty steps by which a new player learns to mix drinks and to furnish the club.
//
// Each is the task of its number. It shows a lit copy of the control that is to be used next, or somebody who
// says something; the tap does what the control would do, and finishes the task.

#include <span>
#include <string>

#include "features/tasks/TaskRules.h"
#include "runtime/display/Container.h"

namespace velora {

struct GuideStep {
  /// How the step is shown. The hostess and the girl speak; a ring or a frame is drawn around a copy.
  enum Look { Girl, Hostess, Ring, Frame, Drag };

  int task;
  Look look;
  /// A control that only the screen has on which the step is shown.
  const char* screen;
  /// The real control below the copy, as findControl() knows it.
  const char* control;
  /// Marked up. What the player has to do is red.
  const char* hint;
  /// Brings the game to where the step is shown. Called again until it is there.
  void (*open)();
  /// What the tap does; none for nothing.
  void (*effect)() = nullptr;
  /// Said after the tap, for a second, before it has its effect.
  const char* praise = nullptr;
  /// ms that the effect takes.
  int lasts = 0;
  /// The number at the end of the control's name, where that is not always the same.
  int (*number)() = nullptr;

  /// The real control, or none.
  rt::DisplayObject* controlIn(const rt::Container& front) const;

  static constexpr int kFirst = TaskRules::kFirstStep, kSave = 548, kLast = TaskRules::kLastStep;
  static std::span<const GuideStep> all();
  /// None for a number without a step.
  static const GuideStep* of(int task);
};

}  // namespace velora
