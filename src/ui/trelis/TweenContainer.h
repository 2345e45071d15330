#pragma once

// A box that comes, goes and changes with an effect. Its contents are drawn into a picture once, and only
// that picture moves, grows and fades; the contents themselves stay hidden meanwhile.
//
// Showing and hiding it (setVisible) plays the effects, unless autoTriggerEffect is off. A new effect ends
// the one before; the box is left in the state of the last one started. One that is shown while it goes, or
// hidden while it comes, turns round where it is.
//
// Its children hold on to its edges by their posBehavior when it is stretched.

#include "ui/trelis/Adapt.h"
#include "ui/trelis/App.h"

namespace velora::trelis {

/// Where an effect comes from or goes to.
inline std::vector<std::string_view> effectDirections() {
  return {"none", "top", "bottom", "left", "right", "inside", "outside"};
}

class TweenContainer : public Adaptive<Box> {
 public:
  TweenContainer() { setAdaptType("adapt"); }
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  /// One of the occasions for an effect.
  struct Effect {
    std::string direction = "none";    // none, top, bottom, left, right, inside, outside
    std::string ease = "ease_smooth";  // also ease_backin, ease_backout, ease_backinout
    double seconds = 1;
  };
  Effect appear, disappear, refresh, custom;
  bool autoTriggerEffect = true;
  /// Draws the moving picture with that many times fewer pixels each way.
  int qualityLevel = 1;

  void setVisible(bool visible) override;
  void playAppearEffect();
  void playDisappearEffect();
  /// Keeps a picture of the present contents, over which the new ones will come.
  void refreshEffectLock();
  void playRefreshEffect();
  /// Plays, then calls.
  void playCustomEffect(const Handler& callback);

  /// New contents, with the refresh effect. They go to the child "innerView" if there is one.
  void setDataSource(const Value& data) override;
  void setSize(double width, double height) override;

 private:
  class Moving;
  enum class Effects { None, Coming, Leaving, Refresh, Custom };

  Ref<rt::DisplayObject> snapshot();
  void play(const Effect& effect, Effects kind, std::function<void()> end);
  void dispose();
  void dropHeld();
  void showPlainly(bool visible) { Box::setVisible(visible); }

  Ref<rt::DisplayObject> moving_, held_;
  Effects playing_ = Effects::None;
  Scope effect_;
};

}  // namespace velora::trelis
