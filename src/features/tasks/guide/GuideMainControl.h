#pragma once

// The layer on which the steps of the guide are shown, over everything else. It dims the screen and keeps
// every touch from the game.
//
// A step comes up once its screen is open and the control that it points at stands still; from then on its
// copy stays over the control. Where something else has come up, a question or a box, the layer is away until
// the player has answered it. Between two steps it takes the touches, and the screen stays dim.

#include "features/tasks/guide/GuideSteps.h"
#include "features/tasks/guide/xinshou14UI.h"
#include "ui/trelis/Clip.h"

namespace velora {

class GuideMainControl : public trelis::Box {
 public:
  /// The player has done what the step asks for. Told again by each further tap.
  std::function<void()> finish;
  /// The player wants to skip the rest.
  std::function<void()> skip;

  void show(const GuideStep& step);
  void leave();

 private:
  void createChildren() override;
  void onFrame();
  /// Whether nothing else has to be answered first.
  bool isFree() const;
  void takePlace();
  void clear();

  // The step on show
  void build();
  void buildPointer();
  void buildDrag();
  void point(const rt::Matrix& control);
  void keepMark();
  void placeDrag();
  void drag(const rt::PointerEvent& event);
  void onTap();
  void act();

  const GuideStep* step_ = nullptr;
  int frames_ = 0;                    // for which the step has been looked for
  bool acts_ = false;                 // its effect is under way
  bool done_ = false;                 // and has happened
  std::optional<rt::Matrix> seen_;    // where the real control stood a frame ago
  std::optional<rt::Matrix> placed_;  // and where it was when its copy was put there
  Ref<trelis::GuideBase> view_;
  Ref<trelis::Component> copy_;
  Ref<trelis::Clip> light_;
  std::optional<rt::Point> held_;  // where the dance floor is held, on the stage
  Ref<rt::DisplayObject> dim_;
  Scope acting_;
};

}  // namespace velora
