#pragma once

// Anything that can be seen on the stage, or hold what can be seen.
//
// Objects form a tree under the Stage. Each has a place in its parent: x and y move it, scale and rotation
// turn about its own origin, a negative scale mirrors it there. Alpha counts for everything inside. An object
// on no stage can be measured and converted like any other.
//
// Classes that draw override paint() and contentBounds(), and call changed() when they would draw something
// else.

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Ref.h"
#include "base/Scope.h"
#include "runtime/display/Canvas.h"
#include "runtime/display/Geometry.h"
#include "runtime/display/Look.h"
#include "runtime/input/Event.h"

typedef struct _cairo cairo_t;

namespace velora::rt {

class Container;
class Picture;
class Stage;

class DisplayObject : public Counted {
 public:
  ~DisplayObject() override;

  // Name, and place in the tree.
  const std::string& name() const { return name_; }
  virtual void setName(std::string name) { name_ = std::move(name); }
  Container* parent() const { return parent_; }
  Stage* stage() const { return stage_; }
  /// Leaves its parent, if it has one.
  void remove();
  /// Whether `other` is this object or somewhere in it.
  bool holds(const DisplayObject* other) const;

  // Place in the parent.
  virtual double x() const { return x_; }
  virtual double y() const { return y_; }
  virtual void setX(double x);
  virtual void setY(double y);
  void setPosition(double x, double y) {
    setX(x);
    setY(y);
  }
  double scaleX() const { return scaleX_; }
  double scaleY() const { return scaleY_; }
  virtual void setScaleX(double scale);
  virtual void setScaleY(double scale);
  void setScale(double scale) {
    setScaleX(scale);
    setScaleY(scale);
  }
  double rotation() const { return rotation_; }  // degrees, clockwise
  void setRotation(double degrees);
  double alpha() const { return alpha_; }
  void setAlpha(double alpha);
  bool visible() const { return visible_; }
  virtual void setVisible(bool visible);

  // Measures.
  /// The size taken in the parent, measured from what is drawn. Setting it scales the object.
  virtual double width() const { return bounds().width; }
  virtual double height() const { return bounds().height; }
  virtual void setWidth(double width);
  virtual void setHeight(double height);
  /// What is drawn, children included, hidden ones left out; in this object's own coordinates.
  Rect localBounds() const;
  /// The same in the parent's coordinates.
  Rect bounds() const { return matrix().bounds(localBounds()); }
  /// The same in any other object's coordinates, also across trees that share no parent yet.
  Rect boundsIn(const DisplayObject& other) const;

  /// From this object's coordinates to its parent's. A scroll rectangle moves the content, and with it these.
  const Matrix& matrix() const;
  /// From this object's coordinates to those of the top of its tree, the stage when it is on one.
  Matrix rootMatrix() const;
  Point toStage(Point local) const { return rootMatrix() * local; }
  Point fromStage(Point stage) const { return rootMatrix().inverse() * stage; }
  Point convert(Point local, const DisplayObject& to) const { return to.fromStage(toStage(local)); }

  // Looks. Each is taken off by giving none.
  void setFilters(std::vector<Filter> filters);
  const std::vector<Filter>& filters() const;
  void setColourOffset(ColourOffset offset);
  /// Shows only this part of the object, with the part's corner at the object's origin.
  void setScrollRect(std::optional<Rect> part);
  std::optional<Rect> scrollRect() const;
  /// Shows the object only where `area` covers it, whatever the area's own colours and alpha. The area is not
  /// drawn itself; it keeps its place in the tree, or is placed in this object's parent when it has none.
  void setMask(Ref<DisplayObject> area);
  DisplayObject* mask() const;

  // The pointer.
  /// Whether the object itself is told of the pointer. What it draws still covers nothing behind it when not.
  bool takesPointer() const { return takesPointer_; }
  void setTakesPointer(bool takes) { takesPointer_ = takes; }
  /// The front-most object at a place of the stage that takes the pointer, or none. Pictures, shapes and texts
  /// to which nobody listens answer through the container that holds them.
  DisplayObject* hit(Point stage);
  /// Whether the object covers a place of the stage: by its rectangle, or exactly, by its shapes and pixels.
  bool covers(Point stage, bool exactly = false) const;

  // Events.
  template <class E>
  Subscription on(Scope& scope, EventType<E> type, std::function<void(E&)> listener, int priority = 0) {
    return addListener(
        scope, type.name, [listener = std::move(listener)](Event& e) { listener(static_cast<E&>(e)); },
        priority);
  }
  template <class E, class Call>
  Subscription on(Scope& scope, EventType<E> type, Call call, int priority = 0) {
    if constexpr (std::is_invocable_v<Call, E&>) {
      return on(scope, type, std::function<void(E&)>(std::move(call)), priority);
    } else {
      return on(scope, type, std::function<void(E&)>([call = std::move(call)](E&) mutable { call(); }),
                priority);
    }
  }
  bool hears(std::string_view type) const;
  void send(Event& event);
  void send(Event&& event) { send(event); }

  // For drawing.
  /// What is drawn has changed: the stage draws anew, and compositions around it are made again.
  void changed();
  /// Draws the object with its children as if it stood alone at the matrix's origin: no own place, no alpha,
  /// visible.
  void paintAlone(Canvas& canvas, const Matrix& matrix) const;

 protected:
  DisplayObject();

  /// Draws the object's own content; `matrix` leads from its coordinates to the canvas.
  virtual void paint(Canvas& canvas, const Matrix& matrix, double alpha) const = 0;
  /// Where paint() draws, or where children do.
  virtual Rect contentBounds() const = 0;
  /// Whether the content covers a point of its own coordinates that lies in contentBounds().
  virtual bool contentCovers(Point, bool /*exactly*/) const { return true; }
  /// The object's area as a path, in its own coordinates: what it shows when it serves as a mask.
  virtual void outline(cairo_t* path) const;
  /// Whether that area is contentBounds() itself.
  virtual bool coversItsBounds() const { return false; }
  /// Whether it is told of the pointer also while nobody listens to it. For what only shows something, its
  /// container then is.
  virtual bool reactsToPointer() const { return true; }
  /// Whether masks and the scroll rectangle leave a place of the stage to be seen.
  bool shows(Point stage) const;
  /// What lies at a place where nothing answered: something solid that cannot answer itself, for which its
  /// container does; or something that lets the pointer through, for which the container answers if nothing
  /// behind it does.
  enum class Cover { None, Through, Solid };
  /// The part of hit() below a visible object.
  virtual DisplayObject* hitInside(Point local, Point stage, Cover& cover);
  /// Looks for pictures whose pixels were edited since they were last drawn.
  virtual void noticeEdits() {}
  /// The object came onto a stage, or left it. Children are told after their parent came and before it
  /// leaves.
  virtual void onStage() {}
  virtual void offStage() {}
  virtual void setStage(Stage* stage);

  /// Where it is or how it looks as a whole has changed, but not its own content.
  void placed();

  void render(Canvas& canvas, const Matrix& outer, double alpha) const;

 private:
  friend class Container;
  friend class Stage;
  friend class PictureData;

  struct Listener {
    std::string type;
    int priority;
    Subscription subscription;
    std::function<void(Event&)> call;
  };
  struct Extras;  // what few objects have: filters, masks, a scroll rectangle

  Subscription addListener(Scope& scope, std::string_view type, std::function<void(Event&)> call,
                           int priority);
  void hear(Event& event);
  Extras& extras();
  void renderComposed(Canvas& canvas, const Matrix& matrix, double alpha) const;
  Matrix maskMatrix(const DisplayObject& mask) const;

  std::string name_;
  Container* parent_ = nullptr;
  Stage* stage_ = nullptr;
  double x_ = 0, y_ = 0, scaleX_ = 1, scaleY_ = 1, rotation_ = 0, alpha_ = 1;
  bool visible_ = true;
  bool takesPointer_ = true;
  mutable bool matrixStale_ = false;
  mutable Matrix matrix_;
  DisplayObject* masked_ = nullptr;  // the object for which this one is a mask
  std::unique_ptr<Extras> extras_;
  std::vector<std::shared_ptr<Listener>> listeners_;
};

}  // namespace velora::rt
