/*
 * Works out how a component and its children fill a new outer size, and places containers within
 * their parents. Fitting first settles the scale, then shares out the room left over, in the
 * owner's unscaled units, among the children that have a posBehavior. It remembers each child's
 * exact place from one fitting to the next. A Container instead computes its place afresh from its
 * parent's size whenever a setting or that size changes.
 */
#include "ui/trelis/Adapt.h"

#include <cmath>

namespace velora::trelis {

void Fitting::setAdaptType(const std::string& type) {
  std::string lower;
  for (char c : type) lower += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  if (lower == "nothing") type_ = FST_NO;
  if (lower == "scale") type_ = FST_SCALE;
  if (lower == "adapt") type_ = FST_ADAPT;
  if (lower == "scalethenadapt") type_ = FST_MIXED;
}

double Fitting::fit(Component& owner, double explicitWidth, double explicitHeight, double width,
                    double height) {
  // Taken once, from the first size that is not 0, and kept as the base for every later scale.
  if (designWidth_ == 0) designWidth_ = explicitWidth / owner.scale();
  if (designHeight_ == 0) designHeight_ = explicitHeight / owner.scale();
  // One without a size of its own has been as large as what is in it.
  const double oldWidth = (explicitWidth != 0 ? explicitWidth : owner.width()) / owner.scale(),
               oldHeight = (explicitHeight != 0 ? explicitHeight : owner.height()) / owner.scale();
  double scale = owner.scale();
  if (type_ & FST_SCALE && (designWidth_ != 0 || designHeight_ != 0)) {
    // The smaller ratio wins, so that all of it fits: 800×480 in 1200×600 gives min(1.5, 1.25) =
    // 1.25. A side without a design size counts as infinite and leaves the choice to the other.
    scale = std::min(designWidth_ != 0 ? width / designWidth_ : INFINITY,
                     designHeight_ != 0 ? height / designHeight_ : INFINITY);
  }
  if (type_ & FST_ADAPT) {
    // In the same example 1200 / 1.25 - 800 leaves 160 across and 600 / 1.25 - 480 leaves 0 down.
    const double gainX = width / scale - oldWidth, gainY = height / scale - oldHeight;
    // Runs over a copy, so that moving a child may change the list.
    for (const auto copy = owner.children(); const auto& child : copy) {
      if (auto component = child.as<Component>(); component && !component->posBehavior().empty()) {
        adapt(*component, gainX, gainY);
      }
    }
  }
  return scale;
}

void Fitting::adapt(Component& child, double gainX, double gainY) {
  std::string letters;
  for (char c : child.posBehavior())
    letters += static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
  const auto has = [&](const char* text) { return letters.find(text) != std::string::npos; };

  rt::Rect now{child.x(), child.y(), child.width(), child.height()};
  // Halves that were cut off last time still count, unless somebody has moved the child since.
  if (const auto last = places_.find(&child); last != places_.end()) {
    // Say a centred child stands at 10 and the room grows by 1 twice: 10.5 is cut to 10, but the
    // second time 10.5 + 0.5 gives 11. Counting from the cut 10 it would never move. A part that
    // no longer equals what was set has been changed elsewhere, and the new value holds.
    const auto& [set, exact] = last->second;
    for (double rt::Rect::*part : {&rt::Rect::x, &rt::Rect::y, &rt::Rect::width, &rt::Rect::height}) {
      if (now.*part == set.*part) now.*part = exact.*part;
    }
  }

  // HM outranks L and R, and VM outranks T and B, so a child kept in the middle is not stretched
  // that way.
  const bool across = !has("HM") && has("L") && has("R"), down = !has("VM") && has("T") && has("B");
  if (across) {
    now.width += gainX;
  } else if (has("HM")) {
    now.x += gainX / 2;
  } else if (has("R")) {
    now.x += gainX;
  }
  if (down) {
    now.height += gainY;
  } else if (has("VM")) {
    now.y += gainY / 2;
  } else if (has("B")) {
    now.y += gainY;
  }
  if (across || down) {
    // Places and sizes are whole; what is stretched reaches its edge all the same.
    constexpr double kRounding = 1e-6;
    // Sizes are rounded up, 100.3 to 101; the small deduction keeps a rounding error just above
    // 100 from becoming 101.
    child.setBorder(now.x, now.y, std::ceil(now.width - kRounding), std::ceil(now.height - kRounding));
  } else {
    child.setPosition(std::trunc(now.x), std::trunc(now.y));
  }
  places_[&child] = {{child.x(), child.y(), child.width(), child.height()}, now};
}

// ---- Container

const Properties& Container::properties() {
  static const Properties table(
      &Box::properties(),
      {property("layoutMode", &Container::setLayoutMode), property("left", &Container::setLeft),
       property("right", &Container::setRight), property("top", &Container::setTop),
       property("bottom", &Container::setBottom), property("attachPoint", &Container::setAttachPoint),
       property("apoffsetX", &Container::setApoffsetX), property("apoffsetY", &Container::setApoffsetY)});
  return table;
}

void Container::createChildren() {
  on(scope, rt::Event::Added, [this] {
    // Lets go of an earlier parent first, so that only the present one's resizing moves the
    // container.
    parentScope_.end();
    parent()->on(parentScope_, rt::Event::Resize, [this] { moved(); });
    moved();
  });
  on(scope, rt::Event::Removed, [this] { parentScope_.end(); });
}

void Container::setAttachPoint(const std::string& letters) {
  attachPoint_ = "nn";
  if (letters.size() >= 2) {
    const auto letter = [](char c, std::string_view known) {
      const char lower = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
      return known.find(lower) == std::string_view::npos ? 'n' : lower;
    };
    // Each letter is checked for its own direction: "RB" becomes "rb", "Lx" becomes "ln".
    attachPoint_ = {letter(letters[0], "lmr"), letter(letters[1], "tmb")};
  }
  moved();
}

void Container::place() {
  if (!parent()) return;
  const double parentWidth = parent()->width(), parentHeight = parent()->height();
  if (layoutMode_ == "distance_to_border") {
    if (left_) {
      setX(*left_);
      // With both edges given the width follows: 400 less 10 and 20 is 370. With right alone the
      // width stays and x gives way.
      if (right_) setWidth(parentWidth - *left_ - *right_);
    } else if (right_) {
      setX(parentWidth - width() - *right_);
    }
    if (top_) {
      setY(*top_);
      if (bottom_) setHeight(parentHeight - *top_ - *bottom_);
    } else if (bottom_) {
      setY(parentHeight - height() - *bottom_);
    }
  } else if (layoutMode_ == "attach_points") {
    // In a room of 400, a width of 100 with m and offset 5 comes to 155. With n the present place
    // stays and the offset is not used.
    const auto at = [](char letter, double room, double own, double now, double offset) {
      return letter == 'n' ? now
                           : offset + (letter == 'm'                    ? (room - own) / 2
                                       : letter == 'r' || letter == 'b' ? room - own
                                                                        : 0);
    };
    setX(at(attachPoint_[0], parentWidth, width(), x(), offsetX_));
    setY(at(attachPoint_[1], parentHeight, height(), y(), offsetY_));
  }
}

}  // namespace velora::trelis
