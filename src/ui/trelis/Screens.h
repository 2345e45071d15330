#pragma once

// The bases of whole screens: a window, a head-up display, a step of the guide for new players, a pop-up
// dialog.
//
// Each is shown by its own layer (App::windowStack, hud, dialog) and fits itself to the stage whenever that
// changes.

#include "ui/trelis/Adapt.h"

namespace velora::trelis {

/// Where a screen has to stand for what is drawn of it to be in the middle of the stage.
rt::Point centred(Component& screen);

/// What windows and guide steps share: those that are not full-screen are only scaled and stand in the
/// middle.
class FittedScreen : public AdaptView {
 public:
  static constexpr double kWidth = 800, kHeight = 480;  // for which screens are designed
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  bool fullScreen() const { return fullScreen_; }
  void setFullScreen(bool fullScreen) { fullScreen_ = fullScreen; }
  void setSize(double width, double height) override;

 protected:
  void createChildren() override { setAdaptType("scaleThenAdapt"); }
  void adoptComps() override { keepSize(kWidth, kHeight); }

 private:
  bool fullScreen_ = true;
};

/// A screen of the window stack. A button named "btn_close" among its children closes it.
class NitekoWindow : public FittedScreen {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  void show();
  void close();

  /// Whether it hides the club behind it.
  bool coveredBackground() const { return coveredBackground_; }
  void setCoveredBackground(bool covered) { coveredBackground_ = covered; }
  void setAppearEffectDirection(const std::string& direction) { appearEffectDirection_ = direction; }
  /// Where it flies to when it is closed: none, top, bottom, left, right, inside or outside.
  const std::string& disappearEffectDirection() const { return disappearEffectDirection_; }
  void setDisappearEffectDirection(const std::string& direction) { disappearEffectDirection_ = direction; }

 protected:
  void adoptComps() override;

 private:
  bool coveredBackground_ = true;
  std::string appearEffectDirection_ = "inside", disappearEffectDirection_ = "none";
};

/// Lies over the club all the time. One is shown at a time.
class Hud : public AdaptView {
 public:
  /// Each time it becomes the current one.
  virtual void onShow() {}
  /// Each time another one takes its place.
  virtual void onHide() {}

 protected:
  void createChildren() override;
};

class GuideBase : public FittedScreen {
 public:
  /// Fits the step to the stage and places it there.
  void setPos();
  virtual void onShow() {}
  /// Skips the guide; none when the layout has none.
  Ref<Component> btn;

 protected:
  void adoptComps() override;
};

/// Pops up over everything and dims it. It closes only when its own code says so; closing it twice does no
/// harm.
class Dialog : public View {
 public:
  void show();
  void popup();
  void close();

 private:
  friend class DialogManageProxy;
  std::optional<rt::Point> centre_;  // where it was put to be in the middle; elsewhere it was placed
};

}  // namespace velora::trelis
