#pragma once

// The base of the older screens: a controller over a skin, whose named children are the screen's controls.
//
//   class UIVisitFriend : public IUIModule {
//     void show(Ref<rt::DisplayObject> skin) override {
//       IUIModule::show(std::move(skin));          // takes it, and lets it pop up
//       dim();
//       text("label_name").setText(name_);
//       closingButton("btn_queding", [this] { close(); });
//     }
//   };
//
// UIManager makes one for each showing; it is gone when its skin is. The box of a screen is what its skin
// draws when it is taken; the screen stands where its box is put, and pops up and away around the middle of
// it.

#include <functional>
#include <string>

#include "runtime/display/Container.h"
#include "runtime/text/TextField.h"
#include "ui/zk/BaseButton.h"

namespace velora {

class IUIModule : public Counted {
 public:
  // Coming and going. Overrides call the base.
  virtual void show(Ref<rt::DisplayObject> skin);
  /// Without popping up.
  virtual void showNoTween(Ref<rt::DisplayObject> skin);
  /// For a screen that its caller puts somewhere and ends by hideAlone(), see UIManager::createUI().
  virtual void showAlone(Ref<rt::DisplayObject> skin) { showNoTween(std::move(skin)); }
  /// The screen stands in its place now.
  virtual void postShow() {}
  virtual void hide();
  virtual void hideNoTween() { hideOver(); }
  virtual void hideAlone() { release(); }
  bool isHiding() const { return isHiding_; }

  // Place and size.
  /// As large as it is drawn, or smaller as all screens are on a narrow stage, or as its height asks. It is put
  /// again afterwards.
  void fit();
  virtual void setPos(int x, int y);
  /// Stretches the skin.
  virtual void setSize(double width, double height);
  /// The box's size.
  rt::Rect getRect() const { return {0, 0, width_, height_}; }
  /// The same as a part of what is drawn.
  double scale() const { return fit_; }

  /// The stage fills the whole screen, or no more; told to the party's bars. `screenChange`: just now.
  virtual void setScreenState(bool /*full*/, bool /*screenChange*/ = true) {}
  virtual void setTips(const std::string& /*text*/) {}

  rt::DisplayObject* getRes() const { return skin_.get(); }
  /// The part of this name, wherever it is in a skin, or none.
  static rt::DisplayObject* find(rt::DisplayObject* skin, std::string_view name);
  /// The one under which UIManager shows it.
  const std::string& id() const { return id_; }

 protected:
  /// Closes the newest screen of this id, which a tap can only have met here.
  void close();
  /// Darkens what lies behind, until the screen hides.
  void dim();
  /// The last thing before the skin goes.
  virtual void release() {}
  virtual void hideOver();

  // Controls, wherever they are in the skin; "group/name" is one inside of another. One that it lacks is said
  // in the trace, and its stand-in is not seen.
  rt::DisplayObject& control(std::string_view name);
  rt::TextField& text(std::string_view name);
  /// Makes a button of a control. A tap while the screen is going does nothing.
  Ref<zk::BaseButton> button(std::string_view name, std::function<void()> tapped);
  /// The one that closes the screen, or cancels. Escape and the back key press it, too.
  Ref<zk::BaseButton> closingButton(std::string_view name, std::function<void()> tapped);

  Scope scope;

 private:
  friend class UIManager;
  void take(Ref<rt::DisplayObject> skin);
  void place();
  void giveKeysBack();
  void tween(double size, double alpha, bool out);

  std::string id_;
  Ref<rt::DisplayObject> skin_;
  rt::Rect drawn_;                 // by the skin, when it was taken
  double width_ = 0, height_ = 0;  // of the box
  int baseX_ = 0, baseY_ = 0;
  double fit_ = 1;
  double smallest_ = 1, popped_ = 1;  // what it pops up from, and how far it is, as parts of the box
  Subscription popping_;
  bool isHiding_ = false, dimmed_ = false;
  std::vector<Ref<rt::DisplayObject>> standIns_;
  Scope back_;  // while the back key is for this screen
};

}  // namespace velora
