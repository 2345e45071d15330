/*
 * Carries a component from a change to its drawing. Changes of size, skin or state set a flag
 * through invalidate() and queue drawNow(), which waits for the stage's render signal. Without a
 * stage the queue is kept until onStage(). Skins come from styles, symbols or existing display
 * objects, and the focus manager is looked up through the parents.
 */
#include "ui/zk/Component.h"

#include <cxxabi.h>

#include <algorithm>
#include <cmath>

#include "base/Log.h"
#include "ui/zk/FocusManager.h"
#include "ui/zk/Global.h"

namespace velora::zk {

namespace {

/// The name of an object's class, without the places that it is in.
std::string classNameOf(const Component& component) {
  int status = 0;
  // The demangled name is allocated with malloc, so it is freed with std::free and not deleted.
  const std::unique_ptr<char, void (*)(void*)> full(
      abi::__cxa_demangle(typeid(component).name(), nullptr, nullptr, &status), std::free);
  const std::string name = status == 0 ? full.get() : "";
  const std::size_t last = name.rfind("::");
  return last == std::string::npos ? name : name.substr(last + 2);
}

}  // namespace

void Component::created() {
  rt::Container::created();
  tabEnabled_ = focusManaged();
  if (tabEnabled_) {
    on(scope, rt::Event::FocusIn, [this] {
      const FocusManager* manager = focusManager();
      if (manager && manager->showFocusIndicator()) drawFocus(true);
    });
    on(scope, rt::Event::FocusOut, [this] { drawFocus(false); });
    on(scope, rt::KeyEvent::Down, [this](rt::KeyEvent& event) { keyDown(event); });
    on(scope, rt::KeyEvent::Up, [this](rt::KeyEvent& event) { keyUp(event); });
  }
  // Comes last, so that overrides find tabEnabled_ set and the key listeners in place.
  configUI();
}

// ---- Place and size

void Component::move(double x, double y) {
  // Rounds halves upwards for negative numbers too: 10.5 becomes 11 and -10.5 becomes -10.
  setPosition(std::floor(x + 0.5), std::floor(y + 0.5));
  send(rt::Event(Moved.name));
}

void Component::resize(std::optional<double> width, std::optional<double> height) {
  width_ = width;
  height_ = height;
  invalidate(Size);
  send(rt::Event(rt::Event::Resize.name));
}

void Component::setWidth(double width) {
  if (width_ == width) return;
  // The virtual setSize() needs both numbers. While the other one is unset it stays so, and the
  // skin keeps its own size in that direction.
  height_ ? setSize(width, *height_) : resize(width, {});
}

void Component::setHeight(double height) {
  if (height_ == height) return;
  width_ ? setSize(*width_, height) : resize({}, height);
}

void Component::setRectTarget(rt::DisplayObject* placeholder) {
  if (!placeholder) return trace("no place for ", classNameOf(*this));
  const Ref<rt::DisplayObject> held(placeholder);
  const double rotation = placeholder->rotation();
  // Taken off before measuring, so that the size is that of the upright placeholder; the component
  // gets the rotation afterwards.
  placeholder->setRotation(0);
  move(placeholder->x(), placeholder->y());
  setSize(placeholder->width(), placeholder->height());
  if (rotation != 0) setRotation(rotation);
  if (rt::Container* parent = placeholder->parent()) {
    // The component goes in below the placeholder, which then leaves, so the depths of the other
    // children stay as they were.
    parent->addAt(Ref<rt::DisplayObject>(this), parent->indexOf(placeholder));
    placeholder->remove();
  }
}

void Component::setEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  invalidate(State);
}

// ---- Looks

void Component::setStyle(const Value& style) {
  if (!style.record()) return;
  style_ = style;
  configStyle();
}

Value Component::getDefaultStyle() const {
  return Global::instance().getStyle(classNameOf(*this));
}

void Component::configStyle() {
  const Value::Record& style = *style_.record();
  const auto symbol = style.find("skinClass");
  if (symbol == style.end()) return;
  const auto* found = symbol->second.as<SymbolClass>();
  setSkinClass(found ? *found : SymbolClass());
}

void Component::setSkinClass(const SymbolClass& symbol) {
  skinClass_ = symbol;
  removeChild(skin_);
  skin_ = symbol.create();
  if (skin_) addAt(skin_, 0);
  invalidate(Size);
}

void Component::setSkin(Ref<rt::DisplayObject> skin) {
  if (!skin) return;
  if (skin != skin_) removeChild(skin_);
  skin_ = std::move(skin);
  addAt(skin_, 0);
  invalidate(Size);
}

// ---- Drawing

void Component::invalidate(Flag flag, bool queue) {
  // What is asked for in the middle of a drawing is not part of it any more.
  (drawing_ && queue ? nextFlags_ : flags_) |= flag;
  if (queue) callLater(&Component::drawNow);
}

void Component::validateNow() {
  invalidate(All, false);
  drawNow();
}

void Component::drawNow() {
  if (drawing_) return;
  drawing_ = true;
  draw();
  drawing_ = false;
  // What was queued during draw() becomes the work of the next drawing. Flags raised without
  // queueing went into flags_ and end here with the finished ones.
  flags_ = std::exchange(nextFlags_, 0);
}

void Component::draw() {
  if (isInvalid(State)) {
    drawBackground();
    // Not queued, so it lands in flags_ and the check below sees it: a change of state also renews
    // the layout in the same drawing.
    invalidate(Size, false);
  }
  if (isInvalid(Size)) drawLayout();
}

void Component::drawLayout() {
  if (!skin_) return;
  if (width_) skin_->setWidth(*width_);
  if (height_) skin_->setHeight(*height_);
}

void Component::queue(Method method) {
  if (std::find(deferred_.begin(), deferred_.end(), method) == deferred_.end()) deferred_.push_back(method);
  awaitRender();
}

void Component::awaitRender() {
  if (!stage() || render_.active()) return;  // onStage() comes back to it
  stage()->askRender();
  render_ = stage()->render.listen(scope, [this] { runDeferred(); });
}

void Component::runDeferred() {
  // One of the deferred calls may drop the last other reference to the component.
  const Ref<Component> self(this);
  // Ended before the calls, so that a method queued by one of them can listen for the next render.
  // The list is emptied first for the same reason, and is not changed while it is walked.
  render_.end();
  for (const Method method : std::exchange(deferred_, {})) (this->*method)();
}

void Component::onStage() {
  rt::Container::onStage();
  FocusManager::ofStage();
  if (!deferred_.empty()) awaitRender();
}

void Component::offStage() {
  // Stops waiting for the stage being left. The deferred methods stay queued for the next one.
  render_.end();
  rt::Container::offStage();
}

// ---- The keyboard

void Component::setFocus() {
  if (stage()) stage()->setFocus(this);
}

rt::DisplayObject* Component::getFocus() const {
  return stage() ? stage()->focus() : nullptr;
}

void Component::drawFocus(bool focused) {
  focused_ = focused;
  const auto* skin = dynamic_cast<rt::Container*>(skin_.get());
  if (rt::DisplayObject* mark = skin ? skin->child("focus") : nullptr) mark->setVisible(focused);
}

FocusManager* Component::focusManager() const {
  for (const rt::DisplayObject* o = this; o; o = o->parent()) {
    const auto* component = dynamic_cast<const Component*>(o);
    if (component && component->focusManager_) return component->focusManager_.get();
  }
  return stage() ? &FocusManager::ofStage() : nullptr;
}

}  // namespace velora::zk
