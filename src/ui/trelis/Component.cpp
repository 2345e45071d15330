/*
 * Gives components properties that can be set by name, sizes that can be left to the content, and
 * work that is put off until it is needed. Calling a Later marks its work and enters the component
 * in the one LaterQueue, which flushes it before drawing or at the start of a frame. Asking for an
 * unknown width or height does the pending work inside that component at once, so the answer is up
 * to date. Box adds placed children, click handlers and data that is handed out to children by
 * name.
 */
#include "ui/trelis/Component.h"

#include <cmath>

#include "runtime/Runtime.h"
#include "runtime/display/Shape.h"

namespace velora::trelis {

// The class's own entries are searched before those of its base, so an entry of the same name in a
// derived class wins.
const Property* Properties::find(std::string_view name) const {
  for (const Property& property : own_) {
    if (property.name == name) return &property;
  }
  return base_ ? base_->find(name) : nullptr;
}

std::vector<std::string_view> Properties::names() const {
  std::vector<std::string_view> all;
  for (const Property& property : own_) all.push_back(property.name);
  if (base_) {
    for (std::string_view name : base_->names()) all.push_back(name);
  }
  return all;
}

/// The components with something pending. It is done before the next drawing, or at the next frame's start.
class LaterQueue {
 public:
  LaterQueue() {
    rt::Runtime& runtime = rt::Runtime::current();
    runtime.stage().render.listen(scope_, [this] { run(); });
    runtime.frameStart.listen(scope_, [this] { run(); });
  }
  void add(const Component* component) {
    waiting_.emplace_back(component);
    // Without this request a still stage might not draw, and the work would wait for the next
    // frame.
    rt::Runtime::current().stage().askRender();
  }
  /// Does what is pending in a component and everything in it, so that it can be measured.
  void settle(const Component& inside) {
    // Work done in one round may mark more, so up to five rounds follow, ending early when nothing
    // is left. The entries stay in waiting_; when run() meets them later, nothing is pending and
    // the flush has no effect.
    for (int round = 0; round < 5; ++round) {
      // Collected first, because a flush may add to waiting_ while it would still be looped over.
      // The strong references keep the components alive meanwhile.
      std::vector<Ref<Component>> now;
      for (const auto& reference : waiting_) {
        const Ref<Component> component = reference.get();
        if (component && component->queued_ && inside.holds(component.get())) now.push_back(component);
      }
      if (now.empty()) return;
      for (const auto& component : now) component->flush();
    }
  }

 private:
  void run() {
    // What is asked for meanwhile joins, within reason: a layout may change its parent's.
    for (int round = 0; round < 20 && !waiting_.empty(); ++round) {
      // The list is swapped for an empty one, so components added during a flush wait for the next
      // round and do not disturb this loop. Those that have died since are skipped.
      for (const auto now = std::exchange(waiting_, {}); const auto& reference : now) {
        if (const Ref<Component> component = reference.get()) component->flush();
      }
    }
  }
  std::vector<WeakRef<Component>> waiting_;
  Scope scope_;
};

void Component::Later::operator()() {
  // Marked even when the component is queued already: queued_ only keeps it from being entered
  // twice, while each Later remembers its own work.
  pending_ = true;
  if (std::exchange(owner_.queued_, true)) return;
  rt::the<LaterQueue>().add(&owner_);
}

void Component::flush() const {
  // Cleared before the work, so that work marked during it enters the queue again. It also keeps
  // settle() from picking this component once more when the work asks for its own width.
  queued_ = false;
  bool any = false;
  for (std::size_t i = 0; i < laters_.size(); ++i) {
    // Read before now() does the work. A later entry that an earlier one marks is still done in
    // this pass; an earlier one marked by a later waits for the next.
    any = any || laters_[i]->pending();
    laters_[i]->now();
  }
  // Nothing was pending if settle() did the work first, and then the event is not sent a second
  // time.
  if (any) const_cast<Component*>(this)->sendEvent(UIEvent::RENDER_COMPLETED.name);
}

const Properties& Component::properties() {
  static const Properties table(
      nullptr, {property("x", &Component::setX),
                property("y", &Component::setY),
                property("width", &Component::setWidth),
                property("height", &Component::setHeight),
                property("scale", &Component::setScale),
                property("scaleX", &Component::setScaleX),
                property("scaleY", &Component::setScaleY),
                property("rotation", &Component::setRotation),
                property("alpha", &Component::setAlpha),
                property("visible", &Component::setVisible),
                property("name", &Component::setName),
                property("mouseEnabled", &Component::setTakesPointer),
                property("mouseChildren", &Component::setMouseChildren),
                property("disabled", &Component::setDisabled),
                property("toolTip", &Component::setToolTip),
                property("posBehavior", &Component::setPosBehavior).as(Property::Kind::Sides),
                property("dataSource", &Component::setDataSource),
                {"tag", [](Component& c, const Value& value) { c.tag = value; }}});
  return table;
}

bool Component::set(std::string_view name, const Value& value) {
  const Property* property = propertyTable().find(name);
  if (property) property->set(*this, value);
  return property != nullptr;
}

// Runs the steps that subclasses override, which a constructor could not do, as virtual calls
// there do not reach the derived class. The pointer default comes first, so each later step can
// change it.
void Component::created() {
  rt::Container::created();
  setMouseChildren(false);
  preinitialize();
  createChildren();
  initialize();
}

void Component::setX(double x) {
  x_ = x;
  // Drawn at the nearest whole position, with halves going up: 10.5 becomes 11 and -2.5 becomes
  // -2. The exact value stays in x_.
  rt::Container::setX(std::floor(x + 0.5));
}

void Component::setY(double y) {
  y_ = y;
  rt::Container::setY(std::floor(y + 0.5));
}

// Zero means not set, so setWidth(0) gives the width back to the content. The set width goes
// first, then the content's, and only without both are pending changes done and the children
// measured.
double Component::width() const {
  if (width_ != 0) return width_;
  if (contentWidth != 0) return contentWidth;
  rt::the<LaterQueue>().settle(*this);
  // Both are looked at again, since the work just done may have set either.
  return width_ != 0 ? width_ : contentWidth != 0 ? contentWidth : bounds().width;
}

double Component::height() const {
  if (height_ != 0) return height_;
  if (contentHeight != 0) return contentHeight;
  rt::the<LaterQueue>().settle(*this);
  return height_ != 0 ? height_ : contentHeight != 0 ? contentHeight : bounds().height;
}

void Component::setWidth(double width) {
  if (width_ == width) return;
  width_ = width;
  sizeChanged();
}

void Component::setHeight(double height) {
  if (height_ == height) return;
  height_ = height;
  sizeChanged();
}

// Cuts fractions off towards zero, so 10.9 becomes 10, where setX() alone would round it to 11.
void Component::setBorder(double x, double y, double width, double height) {
  setPosition(std::trunc(x), std::trunc(y));
  setSize(std::trunc(width), std::trunc(height));
}

void Component::changeSize() {
  send(rt::Event(rt::Event::Resize.name));
}

void Component::setMouseChildren(bool take) {
  mouseChildren_ = take;
  setChildrenTakePointer(take);
}

void Component::setDisabled(bool disabled) {
  if (disabled_ == disabled) return;
  disabled_ = disabled;
  setTakesPointer(!disabled);
  // Enabling restores what setMouseChildren() last asked for, not simply true.
  setChildrenTakePointer(!disabled && mouseChildren_);
}

void Component::setToolTip(const Value& tip) {
  toolTip_ = tip;
  // The listeners of the old tip go first; otherwise each change would add another set of them.
  tipScope_.end();
  if (tip.none()) return;
  on(tipScope_, rt::PointerEvent::RollOver,
     [this] { send(UIEvent(UIEvent::SHOW_TIP.name, toolTip_, true)); });
  for (const auto& end : {rt::PointerEvent::RollOut, rt::PointerEvent::Release}) {  // a finger only lifts
    on(tipScope_, end, [this] { send(UIEvent(UIEvent::HIDE_TIP.name, toolTip_, true)); });
  }
}

void Component::setDataSource(const Value& data) {
  dataSource_ = data;
  const Value::Record* record = data.record();
  if (!record) return;
  // The result of set() is dropped, so names that no property has are passed over silently.
  for (const auto& [name, value] : *record) set(name, value);
}

void Component::validate() {
  rt::the<LaterQueue>().settle(*this);
}

void Component::sendEvent(std::string_view type, Value data) {
  // The event is built only if someone listens for this type.
  if (hears(type)) send(UIEvent(type, std::move(data)));
}

void Component::showBorder(std::uint32_t colour) {
  if (child("border")) return;
  auto border = make<rt::Shape>();
  // The line is 1 wide and centred on its path, so the half keeps it inside: at a width of 100 it
  // runs from 0.5 to 99.5 and covers 0 to 100. It does not follow later changes of size.
  border->rect({0.5, 0.5, width() - 1, height() - 1}, {.fill = {}, .line = 1, .lineColour = colour});
  border->setName("border");
  add(border);
}

// ---- Box

const Properties& Box::properties() {
  static const Properties table(&Component::properties(),
                                {property("clickHandler", &Box::setClickHandler),
                                 property("doubleClickHandler", &Box::setDoubleClickHandler)});
  return table;
}

void Box::preinitialize() {
  setMouseChildren(true);  // before the layout, which may say otherwise
}

void Box::addElement(Ref<rt::DisplayObject> element, double x, double y) {
  element->setPosition(x, y);
  add(std::move(element));
}

void Box::addElementAt(Ref<rt::DisplayObject> element, int index, double x, double y) {
  element->setPosition(x, y);
  addAt(std::move(element), index);
}

void Box::addElements(const std::vector<Ref<rt::DisplayObject>>& elements) {
  for (const auto& element : elements) add(element);
}

// An element that already lies below the reference moves it down by one when taken out. In A, B,
// C, putting A above C uses index 2 and gives B, C, A. If the reference is not a child, nothing is
// added.
void Box::insertAbove(Ref<rt::DisplayObject> element, rt::DisplayObject* reference) {
  const int below = indexOf(reference), now = indexOf(element.get());
  if (below >= 0) addAt(std::move(element), now >= 0 && now < below ? below : below + 1);
}

// The same shift applies here: putting A below C in A, B, C uses index 1 and gives B, A, C.
void Box::insertBelow(Ref<rt::DisplayObject> element, rt::DisplayObject* reference) {
  const int above = indexOf(reference), now = indexOf(element.get());
  if (above >= 0) addAt(std::move(element), now >= 0 && now < above ? above - 1 : above);
}

void Box::setClickHandler(const Handler& handler) {
  clickHandler_ = handler;
  // One listener serves every handler, since it reads clickHandler_ at the time of the click.
  // Setting another replaces the first.
  if (!clicks_)
    clicks_ = on(scope, rt::PointerEvent::Click, [this] { clickHandler_.executeWith(dataSource()); });
}

void Box::setDoubleClickHandler(const Handler& handler) {
  doubleClickHandler_ = handler;
  setMouseChildren(false);
  if (!doubleClicks_) {
    doubleClicks_ =
        on(scope, rt::PointerEvent::DoubleClick, [this] { doubleClickHandler_.executeWith(dataSource()); });
  }
}

// Each entry goes to the child of that name. Of the rest only the four names below reach the box
// itself, so an entry such as "x" does not move it, as it would a plain component.
void Box::setDataSource(const Value& data) {
  keepData(data);
  const Value::Record* record = data.record();
  if (!record) return;
  for (const auto& [name, value] : *record) {
    if (auto* component = child<Component>(name)) {
      component->setDataSource(value);
    } else if (name == "clickHandler" || name == "doubleClickHandler" || name == "toolTip" || name == "tag") {
      set(name, value);
    }
  }
}

}  // namespace velora::trelis
