#pragma once

// A display object with children. They are drawn in order, the last one in front.

#include "runtime/display/DisplayObject.h"

namespace velora::rt {

class Container : public DisplayObject {
 public:
  ~Container() override;

  /// Puts a child in front of the others. A child that has a parent leaves it first; one that is already here
  /// moves. Adding an object to itself or to something in it does nothing.
  void add(Ref<DisplayObject> child) { addAt(std::move(child), count()); }
  /// The same at an index; what stands there and behind it in the order moves up. An index out of range is
  /// clamped.
  void addAt(Ref<DisplayObject> child, int index);
  /// Takes a child out. One that is not here stays where it is.
  void removeChild(DisplayObject* child);
  void removeChild(const Ref<DisplayObject>& child) { removeChild(child.get()); }
  void removeChildAt(int index);
  void removeChildren();

  int count() const { return static_cast<int>(children_.size()); }
  /// None when out of range.
  DisplayObject* childAt(int index) const;
  /// -1 when it is not here.
  int indexOf(const DisplayObject* child) const;
  /// The first child of this name, or none.
  DisplayObject* child(std::string_view name) const;
  /// The same as a class of its own; none when it is not one.
  template <class T>
  T* child(std::string_view name) const {
    return dynamic_cast<T*>(child(name));
  }
  const std::vector<Ref<DisplayObject>>& children() const { return children_; }

  void setIndex(DisplayObject* child, int index);
  void swap(DisplayObject* one, DisplayObject* other);
  /// Puts the children into the order given by `less`, equal ones as they stand.
  void sort(const std::function<bool(const DisplayObject&, const DisplayObject&)>& less);

  /// Whether children are told of the pointer. When not, the container is told in their place.
  bool childrenTakePointer() const { return childrenTakePointer_; }
  void setChildrenTakePointer(bool take) { childrenTakePointer_ = take; }
  /// Whether things come and go here by themselves. Then a tap is for whoever lies there now, however quickly it
  /// follows another.
  bool lively() const { return lively_; }
  void setLively(bool lively) { lively_ = lively; }

 protected:
  void paint(Canvas& canvas, const Matrix& matrix, double alpha) const override;
  Rect contentBounds() const override;
  bool contentCovers(Point local, bool exactly) const override;
  void outline(cairo_t* path) const override;
  bool coversItsBounds() const override;
  DisplayObject* hitInside(Point local, Point stage, Cover& cover) override;
  void noticeEdits() override;
  void setStage(Stage* stage) override;

 private:
  std::vector<Ref<DisplayObject>> children_;
  bool childrenTakePointer_ = true;
  bool lively_ = false;
};

}  // namespace velora::rt
