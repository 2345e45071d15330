/*
 * Keeps one item for each picture of a text, in the same order, so that an index means the same
 * picture in every method. take() sets up the items, measure() reports their sizes for the layout,
 * and place() and hide() then follow its result.
 */
#include "runtime/text/InlinePictures.h"

namespace velora::rt {

// A picture of 200 by 100 with only a width of 50 asked for gets 0.25 for both scales.
void InlinePictures::Item::fit() const {
  const Rect own = object ? object->localBounds() : Rect{};
  if (own.empty() || (asked.width <= 0 && asked.height <= 0)) return;
  const double x = asked.width / own.width, y = asked.height / own.height;
  object->setScaleX(x > 0 ? x : y);  // with one side given, the other follows
  object->setScaleY(y > 0 ? y : x);
}

void InlinePictures::take(const std::vector<MarkedText::Picture>& asked, const Source& source) {
  // Only the common beginning is kept: a change in the middle makes all pictures from there on
  // anew.
  std::size_t kept = 0;
  while (kept < items_.size() && kept < asked.size() && items_[kept].asked == asked[kept]) ++kept;
  while (items_.size() > kept) {
    removeChild(items_.back().object);
    items_.pop_back();
  }
  for (std::size_t i = kept; i < asked.size(); ++i) {
    Ref<DisplayObject> object = source ? source(asked[i].source) : nullptr;
    if (object) add(object);
    items_.push_back({asked[i], std::move(object)});
    items_.back().fit();
  }
}

void InlinePictures::measure(std::vector<MarkedText::Picture>& pictures, double letterSize) const {
  for (std::size_t i = 0; i < pictures.size(); ++i) {
    if (const auto& object = items_[i].object) {
      const Rect size = object->bounds();
      pictures[i].width = size.width;
      pictures[i].height = size.height;
    } else if (pictures[i].width == 0) {
      pictures[i].width = letterSize;
    }
  }
}

void InlinePictures::place(int index, Point middle) {
  const Item& item = items_[index];
  if (!item.object) return;
  item.object->setVisible(true);
  // The bounds needn't begin at the object's position, so it is moved by the difference between
  // where they are and where they should be.
  const Rect now = item.object->bounds();
  item.object->setPosition(item.object->x() + middle.x + item.asked.marginX - now.x,
                           item.object->y() + middle.y - now.height / 2 - now.y);
}

void InlinePictures::hide(int index) {
  if (items_[index].object) items_[index].object->setVisible(false);
}

}  // namespace velora::rt
