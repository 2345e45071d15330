/*
 * Keeps the ordered children of a display object and passes drawing, measuring, pointer search and
 * stage changes down to them. The vector holds counted references, while a child points back with
 * a plain parent_, so both must change together. Adding and removing send events whose listeners
 * may alter the tree at once, which is why those methods look again at parents and indices after
 * each such call. Changes of order go through changed(), which drops kept compositions and asks
 * for a new frame.
 */
#include "runtime/display/Container.h"

#include <cairo.h>

#include <algorithm>

namespace velora::rt {

// Children may outlive the container through other references, so their plain back pointers are
// cleared first.
Container::~Container() {
  for (const auto& child : children_) {
    child->parent_ = nullptr;
    child->setStage(nullptr);
  }
}

void Container::addAt(Ref<DisplayObject> child, int index) {
  // The second test prevents a cycle: an object cannot go into itself or into something it holds.
  if (!child || child->holds(this)) return;
  if (child->parent_ == this) {
    setIndex(child.get(), index);
    return;
  }
  child->remove();
  if (child->parent_) return;  // somebody put it elsewhere while it left
  children_.insert(children_.begin() + std::clamp(index, 0, count()), child);
  child->parent_ = this;
  changed();
  child->send(Event(Event::Added.name));
  // A listener to Added may already have moved the child, and then the stage is no longer this
  // container's to give.
  if (child->parent_ == this) child->setStage(stage());
}

void Container::removeChild(DisplayObject* child) {
  const int index = indexOf(child);
  if (index < 0) return;
  const Ref<DisplayObject> held(child);
  // The child is still in the tree here, so bubbling events sent while it leaves the stage reach
  // its old ancestors. Removed, sent below after parent_ is cleared, stops at the child.
  child->setStage(nullptr);
  const int now = indexOf(child);
  if (now < 0) return;  // a listener was faster
  children_.erase(children_.begin() + now);
  child->parent_ = nullptr;
  changed();
  child->send(Event(Event::Removed.name));
}

void Container::removeChildAt(int index) {
  // An index out of range gives null, which indexOf does not find, as addAt lets no null in.
  removeChild(childAt(index));
}

void Container::removeChildren() {
  while (!children_.empty()) {
    DisplayObject* last = children_.back().get();
    removeChild(last);
    if (!children_.empty() && children_.back() == last) break;  // it does not want to go
  }
}

DisplayObject* Container::childAt(int index) const {
  return index >= 0 && index < count() ? children_[index].get() : nullptr;
}

int Container::indexOf(const DisplayObject* child) const {
  const auto found =
      std::find_if(children_.begin(), children_.end(), [&](const auto& c) { return c == child; });
  return found == children_.end() ? -1 : static_cast<int>(found - children_.begin());
}

DisplayObject* Container::child(std::string_view name) const {
  for (const auto& child : children_) {
    if (child->name() == name) return child.get();
  }
  return nullptr;
}

void Container::setIndex(DisplayObject* child, int index) {
  const int from = indexOf(child);
  const int to = std::clamp(index, 0, std::max(0, count() - 1));
  if (from < 0 || from == to) return;
  const auto begin = children_.begin();
  if (from < to) {
    // Rotating shifts the children in between by one and keeps their order. Moving index 0 to 2
    // turns A B C D into B C A D.
    std::rotate(begin + from, begin + from + 1, begin + to + 1);
  } else {
    std::rotate(begin + to, begin + from, begin + from + 1);
  }
  changed();
}

void Container::swap(DisplayObject* one, DisplayObject* other) {
  const int a = indexOf(one), b = indexOf(other);
  if (a < 0 || b < 0 || a == b) return;
  std::swap(children_[a], children_[b]);
  changed();
}

void Container::sort(const std::function<bool(const DisplayObject&, const DisplayObject&)>& less) {
  const auto before = [&](const auto& a, const auto& b) { return less(*a, *b); };
  // Sorting on every frame costs no redraw while the order already holds.
  if (std::is_sorted(children_.begin(), children_.end(), before)) return;
  std::stable_sort(children_.begin(), children_.end(), before);
  changed();
}

void Container::paint(Canvas& canvas, const Matrix& matrix, double alpha) const {
  for (const auto& child : children_) child->render(canvas, matrix, alpha);
}

Rect Container::contentBounds() const {
  Rect all;
  for (const auto& child : children_) {
    if (child->visible_ && !child->masked_) all = all.unite(child->bounds());
  }
  return all;
}

bool Container::contentCovers(Point local, bool exactly) const {
  // Children's covers() takes a stage point, since masks may sit elsewhere in the tree.
  const Point stage = toStage(local);
  return std::any_of(children_.begin(), children_.end(), [&](const auto& child) {
    return child->visible_ && !child->masked_ && child->covers(stage, exactly);
  });
}

void Container::outline(cairo_t* path) const {
  for (const auto& child : children_) {
    if (!child->visible_) continue;
    const Matrix& m = child->matrix();
    const cairo_matrix_t place{m.a, m.b, m.c, m.d, m.tx, m.ty};
    // Saving confines the transform to one child. Cairo's path is not part of the saved state, so
    // the shapes gather into one path.
    cairo_save(path);
    cairo_transform(path, &place);
    child->outline(path);
    cairo_restore(path);
  }
}

bool Container::coversItsBounds() const {
  // Several children could leave gaps between them, and a turned child would not fill its upright
  // bounds.
  return children_.size() == 1 && children_[0]->visible_ && children_[0]->coversItsBounds() &&
         children_[0]->matrix().upright();
}

// Searches from the front child backwards. A child that answers wins; a solid one that cannot
// answer ends the search with this container, if it takes the pointer. What lets the pointer
// through is only noted, so that children behind get their chance before the container answers. If
// the container does not take the pointer, the outer one learns of the cover through `cover`.
DisplayObject* Container::hitInside(Point local, Point stage, Cover& cover) {
  if (!shows(stage)) return nullptr;
  bool through = !childrenTakePointer_ && contentCovers(local, false);
  for (auto i = childrenTakePointer_ ? children_.size() : 0; i-- > 0;) {
    DisplayObject& child = *children_[i];
    // A flat matrix has no inverse to bring the point into the child.
    if (!child.visible_ || child.masked_ || child.matrix().flat()) continue;
    Cover there = Cover::None;
    if (DisplayObject* found = child.hitInside(child.matrix().inverse() * local, stage, there)) return found;
    if (there == Cover::Solid && takesPointer()) return this;
    through = through || there != Cover::None;
  }
  if (through && takesPointer()) return this;
  cover = through ? Cover::Through : Cover::None;
  return nullptr;
}

void Container::noticeEdits() {
  for (const auto& child : children_) child->noticeEdits();
}

void Container::setStage(Stage* stage) {
  if (this->stage() == stage) return;
  const Ref<DisplayObject> self(this);
  const auto tell = [&](Stage* now) {
    // The copy keeps the loop valid and the children alive when listeners change the list; those
    // that have left meanwhile are passed over.
    for (const auto copy = children_; const auto& child : copy) {
      if (child->parent() == this) child->setStage(now);
    }
  };
  // Children leave before their parent and come after it. The second test is needed because a
  // listener may have taken this container off the stage again.
  if (this->stage()) tell(nullptr);
  DisplayObject::setStage(stage);
  if (stage && this->stage() == stage) tell(stage);
}

}  // namespace velora::rt
