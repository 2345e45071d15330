#pragma once

// Spotlights along the tops of the club's two back walls. They are dark but for a moment after something to
// celebrate, when they flicker in all colours: a new level of the club, or a vampire that has been welcomed.

#include <vector>

#include "club/GameMap.h"
#include "runtime/display/Clip.h"

namespace velora {

class LightEffect : public ILightEffect {
 public:
  static constexpr int kTick = 150, kTicks = 15;  // ms, and how many a show has

  LightEffect();
  ~LightEffect() override;
  void create() override;
  /// A show that runs already begins to count anew.
  void beginColorDance(int ticks) override;

 private:
  void hang();
  void colorDance();

  bool loaded_ = false;
  std::vector<Ref<rt::Clip>> lights_;  // along the left wall, then along the right one
  Scope load_, show_, scope_;
};

}  // namespace velora
