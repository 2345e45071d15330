/*
 * Finds which object a finger means. touched() takes the stage's exact hit, then a Search walks
 * the display tree once and gathers, among what hears clicks, the objects under the finger and the
 * nearest one whose widened box reaches it. That neighbour wins only if found() sees nothing in
 * its way; otherwise the exact hit stands. asleep() makes the same walk, but reads only the list
 * of what lies under the finger.
 */
#include "runtime/input/Touch.h"

#include <algorithm>
#include <cmath>

namespace velora::rt {

namespace {

class Search {
 public:
  Search(Point at, const DisplayObject* exact) : at_(at), exact_(exact) {}

  /// Looks through an object and what is in it, from back to front. `cut` says that what holds it shows nothing
  /// under the finger.
  void visit(DisplayObject& object, bool cut = false) {
    if (!object.visible()) return;
    if (&object == exact_) under_.clear();  // it hides what lies behind it
    if (object.hears(PointerEvent::Click.name)) consider(object, cut);
    auto* container = dynamic_cast<Container*>(&object);
    if (!container || !container->childrenTakePointer()) return;
    const auto part = object.scrollRect();
    // The scroll rectangle cuts off the children, not the object itself, which is why it comes
    // after consider(). Once cut, everything deeper stays cut.
    cut = cut || (part && !part->contains(object.fromStage(at_)));
    for (const auto& child : container->children()) visit(*child, cut);
  }

  DisplayObject* found(Stage& stage) const {
    if (!nearest_) return nullptr;
    for (const DisplayObject* object : under_) {
      if (!object->holds(nearest_)) return nullptr;
    }
    // Clearing under_ at the exact hit also dropped what holds that object, so its parents are
    // asked here, up to the first that holds the neighbour too.
    for (const DisplayObject* o = exact_; o && !o->holds(nearest_); o = o->parent()) {
      if (o->hears(PointerEvent::Click.name) || o->hears(PointerEvent::Press.name)) return nullptr;
    }
    const DisplayObject* seen = stage.hit(edge_);  // or something lies over it
    return nearest_->holds(seen) ? nearest_ : nullptr;
  }

  DisplayObject* asleep() const {
    // under_ runs from back to front, so its end is searched first; objects that do take taps are
    // passed over.
    const auto found = std::find_if(under_.rbegin(), under_.rend(),
                                    [](const DisplayObject* object) { return !object->takesPointer(); });
    return found == under_.rend() ? nullptr : *found;
  }

 private:
  void consider(DisplayObject& object, bool cut) {
    // Kept even if it takes no taps now: asleep() looks for such objects, and found() lets them
    // block a neighbour.
    if (!cut && object.covers(at_)) return under_.push_back(&object);
    const Rect own = object.rootMatrix().bounds(object.localBounds());
    if (own.empty() || own.contains(at_) || !object.takesPointer()) return;
    if (!forFinger(own).contains(at_)) return;
    const auto within = [](double at, double from, double size) {
      // One unit inside the border, or the middle of a box thinner than two. For a box from 100 to
      // 120 and a finger at 90 the place is 101, at distance 11.
      const double inset = std::min(1.0, size / 2);
      return std::clamp(at, from + inset, from + size - inset);
    };
    const Point edge{within(at_.x, own.x, own.width), within(at_.y, own.y, own.height)};
    const double distance = std::hypot(edge.x - at_.x, edge.y - at_.y);
    // At equal distance the later one wins, as it lies further to the front.
    if (nearest_ && distance > distance_) return;
    nearest_ = &object;
    edge_ = edge;
    distance_ = distance;
  }

  Point at_;
  const DisplayObject* exact_;
  std::vector<DisplayObject*> under_;  // what can be tapped and lies under the finger
  DisplayObject* nearest_ = nullptr;
  Point edge_;  // the place in it that is nearest to the finger
  double distance_ = 0;
};

}  // namespace

Rect forFinger(const Rect& box) {
  // A box 20 wide at x 100 grows by 24 and becomes 44 wide at x 88; one wider than kFinger keeps
  // its width.
  const double wider = std::max(0.0, kFinger - box.width), higher = std::max(0.0, kFinger - box.height);
  return {box.x - wider / 2, box.y - higher / 2, box.width + wider, box.height + higher};
}

DisplayObject* touched(Stage& stage, Point at) {
  DisplayObject* exact = stage.hit(at);
  Search search(at, exact);
  search.visit(stage);
  DisplayObject* beside = search.found(stage);
  return beside ? beside : exact;
}

DisplayObject* asleep(Stage& stage, Point at) {
  Search search(at, stage.hit(at));
  search.visit(stage);
  return search.asleep();
}

}  // namespace velora::rt
