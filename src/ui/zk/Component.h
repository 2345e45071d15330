#pragma once

// The base of the components of the older screens. They are drawn over skins: symbols of the packs.
//
// Terms:
//   skin   a display object at the bottom of the component, stretched to its size
//   style  a record of looks, see StyleManager
//
// A component has the size that it was given, whatever it draws, and none before that; its skin then keeps
// its own. A change only notes what it concerns. The component draws once before the next drawing of the
// stage, or when it comes onto one. What a drawing changes itself, here or in other components, follows a
// frame later.

#include <memory>
#include <optional>

#include "runtime/display/Container.h"
#include "ui/zk/Reflection.h"
#include "ui/zk/Value.h"

namespace velora::zk {

class FocusManager;

class Component : public rt::Container {
 public:
  /// move() has been called.
  static constexpr rt::EventType<rt::Event> Moved{"moved"};

  // Place and size. A change of size sends Event::Resize.
  /// Goes to the nearest whole units, halves to the right and down.
  void move(double x, double y);
  /// 0 while it has none.
  double width() const override { return width_.value_or(0); }
  double height() const override { return height_.value_or(0); }
  virtual void setSize(double width, double height) { resize(width, height); }
  void setWidth(double width) override;
  void setHeight(double height) override;
  /// Takes the place, the size, the rotation and the depth of a child of a screen, which leaves it.
  void setRectTarget(rt::DisplayObject* placeholder);

  bool enabled() const { return enabled_; }
  virtual void setEnabled(bool enabled);

  // Looks.
  const Value& style() const { return style_; }
  /// None changes nothing.
  void setStyle(const Value& style);
  /// The style of the component's own class, if there is one.
  void setDefaultStyle() { setStyle(getDefaultStyle()); }
  Value getDefaultStyle() const;
  Value getStyleProp(std::string_view name) const { return style_[name]; }
  /// A skin made of a symbol. None takes the present one away.
  const SymbolClass& skinClass() const { return skinClass_; }
  virtual void setSkinClass(const SymbolClass& symbol);
  rt::DisplayObject* skin() const { return skin_.get(); }
  /// Takes over a display object as the skin, from wherever it is. None changes nothing.
  virtual void setSkin(Ref<rt::DisplayObject> skin);

  // Drawing.
  enum Flag : unsigned { State = 1, Size = 2, Update = 4, All = 8 };
  /// Notes what has changed. When not queued, it waits for a drawing that something else asks for.
  void invalidate(Flag flag = All, bool queue = true);
  /// Whether any of these flags is set, such as State | Size. All stands for each.
  bool isInvalid(unsigned flags) const { return (flags_ & (flags | All)) != 0; }
  /// Draws at once, everything or only what has changed.
  void validateNow();
  void drawNow();

  /// The owner has no more use for the component: it lets go of whatever it holds.
  virtual void dispose() {}

  // The keyboard.
  bool focusEnabled = true;       // Tab reaches the component
  bool mouseFocusEnabled = true;  // a press gives it the focus
  /// Whether it takes keys at all; what only shows something does not.
  bool tabEnabled() const { return tabEnabled_; }
  void setTabEnabled(bool enabled) { tabEnabled_ = enabled; }
  void setFocus();
  /// What has the focus on the component's stage.
  rt::DisplayObject* getFocus() const;
  /// Shows the skin's child "focus", or hides it.
  void drawFocus(bool focused);
  bool focused() const { return focused_; }
  /// The manager of this component, else that of the nearest parent that has one, else the stage's.
  FocusManager* focusManager() const;
  void setFocusManager(std::shared_ptr<FocusManager> manager) { focusManager_ = std::move(manager); }

 protected:
  void created() override;
  /// Makes the children and begins to listen. Overrides call the base first.
  virtual void configUI() {}
  /// Whether components of this class take keys.
  virtual bool focusManaged() const { return false; }
  virtual void keyDown(rt::KeyEvent&) {}
  virtual void keyUp(rt::KeyEvent&) {}
  /// There is a new style.
  virtual void configStyle();

  /// Brings the component up to date. Overrides see the flags by isInvalid() and call the base.
  virtual void draw();
  virtual void drawBackground() {}
  virtual void drawLayout();

  /// Calls a method of this component before the next drawing of its stage, once however often it was asked
  /// for.
  template <class C>
  void callLater(void (C::*method)()) {
    queue(static_cast<Method>(method));
  }

  void onStage() override;
  void offStage() override;

 private:
  using Method = void (Component::*)();

  void resize(std::optional<double> width, std::optional<double> height);
  void queue(Method method);
  void awaitRender();
  void runDeferred();

  std::optional<double> width_, height_;
  bool enabled_ = true;
  Value style_;
  SymbolClass skinClass_;
  Ref<rt::DisplayObject> skin_;
  unsigned flags_ = 0, nextFlags_ = 0;
  bool drawing_ = false;
  std::vector<Method> deferred_;
  Subscription render_;
  bool tabEnabled_ = false, focused_ = false;
  std::shared_ptr<FocusManager> focusManager_;

 protected:
  /// For everything that a component waits for; ends with it.
  Scope scope;
};

}  // namespace velora::zk
