#pragma once

// What is seen at a place of the stage answers there: the front-most thing with a solid pixel or shape, never
// the empty corner of a picture that lies before it.
//
//   rt::SeenAt<Ref<Furniture>> seen(stage);      // of several things, which a tap means
//   for (const auto& piece : pieces) seen.offer(piece.get(), piece);
//   return seen.found();
//
//   const auto flower = make<rt::Shaped>();      // or let the pointer itself go by what is seen

#include <utility>

#include "runtime/display/Container.h"

namespace velora::rt {

/// Whether an object is on the stage, and visible with all that holds it.
bool isShown(const DisplayObject& object);

/// Whether it is drawn later than another one of its tree.
bool isInFrontOf(const DisplayObject& object, const DisplayObject& other);

template <class T>
class SeenAt {
 public:
  explicit SeenAt(Point stage) : at_(stage) {}

  /// `looks` is what stands for `thing` on the stage, or none.
  void offer(const DisplayObject* looks, T thing) {
    if (!looks || !isShown(*looks) || !looks->covers(at_, true)) return;
    if (front_ && !isInFrontOf(*looks, *front_)) return;
    front_ = looks;
    found_ = std::move(thing);
  }
  /// An empty one when nothing shows there.
  const T& found() const { return found_; }

 private:
  const Point at_;
  const DisplayObject* front_ = nullptr;
  T found_{};
};

/// The pointer meets it and what is in it only where something solid shows. Elsewhere it goes on to what lies
/// behind.
class Shaped : public Container {
 protected:
  DisplayObject* hitInside(Point local, Point stage, Cover& cover) override {
    return contentCovers(local, true) ? Container::hitInside(local, stage, cover) : nullptr;
  }
};

}  // namespace velora::rt
