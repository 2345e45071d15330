/*
 * Gives objects in the display tree their place, looks, drawing, pointer search and events.
 * Setters end in placed() or changed(), which mark the matrix stale, drop kept compositions and
 * ask the stage for a frame. In that frame render() goes down the tree and paints directly, under
 * clips, or through a composed picture, whichever is the cheapest that the object's looks allow.
 * Pointer search takes the opposite road, turning stage points back into local ones with inverse
 * matrices. Events climb from the target along the parents.
 */
#include "runtime/display/DisplayObject.h"

#include <cairo.h>

#include <algorithm>

#include "base/Attempt.h"
#include "runtime/display/Compose.h"
#include "runtime/display/Container.h"
#include "runtime/display/Stage.h"

namespace velora::rt {

namespace {

/// Who listens to the pointer feels it, also on what only shows something.
bool hearsPointer(const DisplayObject& object) {
  constexpr EventType<PointerEvent> kTypes[] = {
      PointerEvent::Press,       PointerEvent::Release, PointerEvent::Move, PointerEvent::Click,
      PointerEvent::DoubleClick, PointerEvent::Wheel,   PointerEvent::Over, PointerEvent::Out,
      PointerEvent::RollOver,    PointerEvent::RollOut};
  return std::ranges::any_of(kTypes, [&](const auto& type) { return object.hears(type.name); });
}

}  // namespace

struct DisplayObject::Extras {
  std::vector<Filter> filters;
  ColourOffset offset;
  std::optional<Rect> scrollRect;
  Ref<DisplayObject> mask;
  // Mutable because drawing is const yet fills this cache.
  mutable Rendering composed;  // the object drawn with all of these that need it

  // Masks and scroll rectangles are left out: render() can often do them with a clip.
  bool composes() const { return !filters.empty() || offset != ColourOffset{}; }
};

DisplayObject::DisplayObject() = default;

DisplayObject::~DisplayObject() {
  // The mask may live on elsewhere, so its plain pointer back must go. The other way round needs
  // no care, as extras_ holds a reference to the mask.
  if (DisplayObject* mask = this->mask()) mask->masked_ = nullptr;
}

// Made at the first look that is set and kept when looks are taken off, so having extras does not
// mean that a look is in force.
DisplayObject::Extras& DisplayObject::extras() {
  if (!extras_) extras_ = std::make_unique<Extras>();
  return *extras_;
}

// ---- The tree

void DisplayObject::remove() {
  if (parent_) parent_->removeChild(this);
}

bool DisplayObject::holds(const DisplayObject* other) const {
  // Walks up from `other`, so the cost is the depth of the tree and not the number of children.
  // Null gives false.
  for (; other; other = other->parent_) {
    if (other == this) return true;
  }
  return false;
}

void DisplayObject::setStage(Stage* stage) {
  if (stage_ == stage) return;
  // Listeners called below may drop the last other reference to this object.
  const Ref<DisplayObject> self(this);
  if (stage_) {
    // Focus goes and listeners are told while stage_ is still set, so they can still ask for the
    // stage being left.
    if (stage_->focus() == this) stage_->setFocus(nullptr);
    offStage();
    send(Event(Event::RemovedFromStage.name));
    stage_ = nullptr;
  }
  if (stage) {
    stage_ = stage;
    onStage();
    send(Event(Event::AddedToStage.name));
    // A listener to AddedToStage may have taken the object off again, hence the test of stage_.
    if (stage_ && stage_->focus() == this) send(Event(Event::FocusIn.name));
  }
}

// ---- Place

void DisplayObject::setX(double x) {
  // Setting the same value again, as animations often do, must not drop compositions or cause a
  // frame.
  if (x_ == x) return;
  x_ = x;
  placed();
}

void DisplayObject::setY(double y) {
  if (y_ == y) return;
  y_ = y;
  placed();
}

void DisplayObject::setScaleX(double scale) {
  if (scaleX_ == scale) return;
  scaleX_ = scale;
  placed();
}

void DisplayObject::setScaleY(double scale) {
  if (scaleY_ == scale) return;
  scaleY_ = scale;
  placed();
}

void DisplayObject::setRotation(double degrees) {
  if (rotation_ == degrees) return;
  rotation_ = degrees;
  placed();
}

void DisplayObject::setAlpha(double alpha) {
  if (alpha_ == alpha) return;
  alpha_ = alpha;
  placed();
}

void DisplayObject::setVisible(bool visible) {
  if (visible_ == visible) return;
  visible_ = visible;
  placed();
}

void DisplayObject::setWidth(double width) {
  const double own = localBounds().width;
  // Content 50 wide asked to be 100 gets a scale of 2. Empty content has no scale that would help,
  // so nothing happens.
  if (own > 0) setScaleX(width / own);
}

void DisplayObject::setHeight(double height) {
  const double own = localBounds().height;
  if (own > 0) setScaleY(height / own);
}

// Built on demand, so several setters in a row cost one calculation. A point passes through the
// factors from right to left: scroll shift, scale, rotation, move. With x 5, scaleX 2 and a scroll
// rectangle starting at 10, local 10 goes to 0, stays 0 under the scale and lands at 5.
const Matrix& DisplayObject::matrix() const {
  if (matrixStale_) {
    matrix_ = Matrix::move(x_, y_);
    if (rotation_ != 0) matrix_ = matrix_ * Matrix::rotate(rotation_);
    if (scaleX_ != 1 || scaleY_ != 1) matrix_ = matrix_ * Matrix::scale(scaleX_, scaleY_);
    if (const auto part = scrollRect()) matrix_ = matrix_ * Matrix::move(-part->x, -part->y);
    matrixStale_ = false;
  }
  return matrix_;
}

Matrix DisplayObject::rootMatrix() const {
  Matrix matrix;
  // Stops before the stage itself, whose own matrix does not count in stage coordinates.
  for (const DisplayObject* o = this; o && o != o->stage_; o = o->parent_) {
    matrix = o->matrix() * matrix;
  }
  return matrix;
}

Rect DisplayObject::localBounds() const {
  if (!extras_) return contentBounds();
  // The scroll rectangle fixes the size whatever the content or mask measures.
  if (extras_->scrollRect) return *extras_->scrollRect;
  if (extras_->mask) {
    const DisplayObject& mask = *extras_->mask;
    return contentBounds().intersect(maskMatrix(mask).bounds(mask.contentBounds()));
  }
  return contentBounds();
}

Rect DisplayObject::boundsIn(const DisplayObject& other) const {
  return (other.rootMatrix().inverse() * rootMatrix()).bounds(localBounds());
}

// ---- Looks

void DisplayObject::setFilters(std::vector<Filter> filters) {
  if (filters == this->filters()) return;
  extras().filters = std::move(filters);
  changed();
}

const std::vector<Filter>& DisplayObject::filters() const {
  static const std::vector<Filter> none;
  return extras_ ? extras_->filters : none;
}

void DisplayObject::setColourOffset(ColourOffset offset) {
  // Comparing with the default keeps an object without looks from getting extras for nothing.
  if (offset == (extras_ ? extras_->offset : ColourOffset{})) return;
  extras().offset = offset;
  changed();
}

void DisplayObject::setScrollRect(std::optional<Rect> part) {
  if (part == scrollRect()) return;
  extras().scrollRect = part;
  changed();
}

std::optional<Rect> DisplayObject::scrollRect() const {
  return extras_ ? extras_->scrollRect : std::nullopt;
}

// Keeps both ends of the link in step: the mask reference here and masked_ on the area. The old
// mask is released first and told to be drawn again as a normal object. Its reference is dropped
// only at the assignment near the end, so `last` stays valid until then.
void DisplayObject::setMask(Ref<DisplayObject> area) {
  if (area == mask() || area == this) return;
  if (DisplayObject* last = mask()) {
    last->masked_ = nullptr;
    last->placed();
  }
  if (area) {
    if (DisplayObject* before = area->masked_) before->setMask(nullptr);  // a mask serves one object
    area->masked_ = this;
    area->placed();
  }
  extras().mask = std::move(area);
  changed();
}
DisplayObject* DisplayObject::mask() const {
  return extras_ ? extras_->mask.get() : nullptr;
}

Matrix DisplayObject::maskMatrix(const DisplayObject& mask) const {
  // A mask without a parent counts as a sibling. For an object at x 10 and such a mask at x 15,
  // the mask's origin lies at 5 in the object's coordinates.
  if (!mask.parent_) return matrix().inverse() * mask.matrix();
  return rootMatrix().inverse() * mask.rootMatrix();
}

// ---- Drawing

void DisplayObject::changed() {
  // placed() leaves the object's own kept picture alone, so a change of content has to drop it
  // here.
  if (extras_) extras_->composed.picture = nullptr;
  placed();
}

// Ancestors' compositions contain this object and are dropped. If it or an ancestor serves as a
// mask, the masked object may sit in another branch, so that one and what lies above it are
// dropped too.
void DisplayObject::placed() {
  matrixStale_ = true;
  for (const DisplayObject* o = this; o; o = o->parent_) {
    if (o != this && o->extras_) o->extras_->composed.picture = nullptr;
    if (o->masked_ && o->masked_->extras_) {
      for (DisplayObject* m = o->masked_; m; m = m->parent_) {
        if (m->extras_) m->extras_->composed.picture = nullptr;
      }
    }
  }
  if (stage_) stage_->drawAgain();
}

void DisplayObject::render(Canvas& canvas, const Matrix& outer, double alpha) const {
  if (!visible_ || alpha_ <= 0 || masked_) return;
  const Matrix matrix = outer * this->matrix();
  const double opacity = alpha * alpha_;
  if (!extras_) {
    paint(canvas, matrix, opacity);
    return;
  }
  const DisplayObject* mask = extras_->mask.get();
  const Matrix maskPlace = mask ? maskMatrix(*mask) : Matrix{};
  // Clips are upright rectangles. A mask can be one only if it fills its bounds and is not turned
  // relative to the canvas; otherwise its shape is cut out of a composed picture.
  const bool areaIsClip = !mask || (mask->coversItsBounds() && (matrix * maskPlace).upright());
  if (extras_->composes() || !areaIsClip || (extras_->scrollRect && !matrix.upright())) {
    renderComposed(canvas, matrix, opacity);
    return;
  }
  int clips = 0;
  if (extras_->scrollRect) {
    canvas.pushClip(matrix.bounds(*extras_->scrollRect));
    ++clips;
  }
  if (mask) {
    canvas.pushClip((matrix * maskPlace).bounds(mask->contentBounds()));
    ++clips;
  }
  paint(canvas, matrix, opacity);
  while (clips-- > 0) canvas.popClip();
}

void DisplayObject::renderComposed(Canvas& canvas, const Matrix& matrix, double alpha) const {
  Rendering& composed = extras_->composed;
  const Rect content = localBounds();
  double margin = 0;
  for (const Filter& filter : extras_->filters) {
    // Glow reaches past the content, so the picture needs an empty border as wide as the largest
    // blur.
    if (const auto* glow = std::get_if<Glow>(&filter)) margin = std::max({margin, glow->blurX, glow->blurY});
  }
  const Rect area = content.grown(margin);
  if (content.empty()) return;
  const double scale = Rendering::scaleFor(matrix, area);
  // While drawing into a picture no later frame will correct a stretched rendering. Passing no
  // stage makes fits() insist on the right scale.
  const bool kept = SDL_GetRenderTarget(canvas.renderer());  // in a picture
  if (!composed.fits(scale, kept ? nullptr : stage_)) {
    Canvas& memory = Canvas::memory();
    // Puts the corner of the area, border included, at pixel 0, 0.
    const Matrix toPicture = Matrix::scale(scale, scale) * Matrix::move(-area.x, -area.y);
    const int width = static_cast<int>(std::ceil(area.width * scale));
    const int height = static_cast<int>(std::ceil(area.height * scale));
    memory.beginPicture(width, height);
    // Keeps the border clear and cuts off what a scroll rectangle hides.
    memory.pushClip(toPicture.bounds(content));
    paint(memory, toPicture, 1);
    memory.popClip();
    Ref<PictureData> picture = memory.endPicture(scale);
    // The mask cuts before the filters run, so a glow follows the cut shape.
    if (const DisplayObject* mask = extras_->mask.get()) {
      cutByArea(
          *picture, [&](cairo_t* path) { mask->outline(path); }, toPicture * maskMatrix(*mask));
    }
    for (const Filter& filter : extras_->filters) applyFilter(*picture, filter);
    applyOffset(*picture, extras_->offset);
    composed.keep(std::move(picture), scale);
  }
  const PictureData& picture = *composed.picture;
  // Opacity is applied here and not in the kept picture, so a fade can reuse it.
  canvas.picture(picture, picture.rect(), matrix * Matrix::move(area.x, area.y), alpha);
}

void DisplayObject::paintAlone(Canvas& canvas, const Matrix& matrix) const {
  // Edited pixels have to be noticed first, or a kept composition could show the old ones.
  const_cast<DisplayObject*>(this)->noticeEdits();
  if (!extras_) {
    paint(canvas, matrix, 1);
  } else if (extras_->composes() || extras_->mask || extras_->scrollRect) {
    renderComposed(canvas, matrix, 1);
  } else {
    paint(canvas, matrix, 1);
  }
}

void DisplayObject::outline(cairo_t* path) const {
  const Rect r = contentBounds();
  cairo_rectangle(path, r.x, r.y, r.width, r.height);
}

// ---- The pointer

DisplayObject* DisplayObject::hit(Point stage) {
  if (!visible_ || masked_) return nullptr;
  Cover cover = Cover::None;
  return hitInside(fromStage(stage), stage, cover);
}

DisplayObject* DisplayObject::hitInside(Point local, Point stage, Cover& cover) {
  // Bounds are tested before contentCovers(), which expects a point inside them.
  if (!shows(stage) || !contentBounds().contains(local) || !contentCovers(local, false)) return nullptr;
  const bool feels = reactsToPointer() || hearsPointer(*this);
  // An object that takes the pointer but has no interest in it is solid, and its container answers
  // at once. One that does not take the pointer lets the search go on behind it.
  cover = feels || !takesPointer_ ? Cover::Through : Cover::Solid;
  return feels && takesPointer_ ? this : nullptr;
}

bool DisplayObject::shows(Point stage) const {
  if (!extras_) return true;
  // Masks are tested exactly, so a hole in the mask also lets the pointer past.
  if (extras_->mask && !extras_->mask->covers(stage, true)) return false;
  return !extras_->scrollRect || extras_->scrollRect->contains(fromStage(stage));
}

// Does not look at visible_; Container::contentCovers() tests that before it asks.
bool DisplayObject::covers(Point stage, bool exactly) const {
  const Matrix place = rootMatrix();
  if (place.flat()) return false;
  const Point local = place.inverse() * stage;
  return shows(stage) && contentBounds().contains(local) && contentCovers(local, exactly);
}

// ---- Events

Subscription DisplayObject::addListener(Scope& scope, std::string_view type, std::function<void(Event&)> call,
                                        int priority) {
  // Ended subscriptions are swept out here, when the next listener comes; until then hears() and
  // hear() skip them.
  std::erase_if(listeners_, [](const auto& l) { return !l->subscription.active(); });
  auto listener = std::make_shared<Listener>(
      Listener{std::string(type), priority, scope.hold(Subscription::open()), std::move(call)});
  // Goes in before the first listener of lower priority, so equals are called in the order they
  // came: a new 5 among 5, 0 becomes second.
  const auto place = std::find_if(listeners_.begin(), listeners_.end(),
                                  [&](const auto& other) { return other->priority < priority; });
  listeners_.insert(place, listener);
  return listener->subscription;
}

bool DisplayObject::hears(std::string_view type) const {
  return std::any_of(listeners_.begin(), listeners_.end(),
                     [&](const auto& l) { return l->type == type && l->subscription.active(); });
}

void DisplayObject::hear(Event& event) {
  if (listeners_.empty()) return;
  event.current_ = this;
  // Listeners may add or end others during the call. The copy keeps the loop valid; an ended one
  // is skipped, and a new one waits for the next event.
  const auto copy = listeners_;
  for (const auto& listener : copy) {
    if (listener->type == event.type_ && listener->subscription.active())
      attempt(event.type_, listener->call, event);
  }
}

void DisplayObject::send(Event& event) {
  event.target_ = Ref<DisplayObject>(this);
  // The path is fixed and held before anybody hears, so a listener that rearranges the tree does
  // not change who is told.
  std::vector<Ref<DisplayObject>> path{event.target_};
  if (event.bubbles_) {
    for (DisplayObject* o = parent_; o; o = o->parent_) path.emplace_back(o);
  }
  for (const auto& object : path) {
    object->hear(event);
    // Tested between objects, so the remaining listeners of the object that stopped the event
    // still hear it.
    if (event.stopped_) break;
  }
  event.current_ = nullptr;
}

Point PointerEvent::local() const {
  // Outside a listener call there is no current object, and the stage point is returned as it is.
  return current() ? current()->fromStage(stage) : stage;
}

}  // namespace velora::rt
