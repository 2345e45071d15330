#pragma once

// The base of everything that the game's screens are made of.
//
// A component has a size of its own: the explicit one when set, else that of its content, else what is drawn.
// Its place is kept exactly and drawn on whole units.
//
// Making one runs preinitialize(), createChildren() and initialize() after all constructors, so that
// overrides see the whole object. A change of a property costs nothing at once: it asks for a Later, which
// runs once before the next drawing, however many properties have changed.

#include <optional>
#include <vector>

#include "runtime/display/Container.h"
#include "ui/trelis/Property.h"

namespace velora::trelis {

/// The framework's own events, with something to say.
class UIEvent : public rt::Event {
 public:
  static constexpr rt::EventType<UIEvent> RENDER_COMPLETED{
      "renderCompleted"};                                       // what was pending has been done
  static constexpr rt::EventType<UIEvent> SHOW_TIP{"showTip"};  // bubbles; data is the tip
  static constexpr rt::EventType<UIEvent> HIDE_TIP{"hideTip"};
  static constexpr rt::EventType<UIEvent> IMAGE_LOADED{"imageLoaded"};
  static constexpr rt::EventType<UIEvent> VIEW_CREATED{"viewCreated"};
  static constexpr rt::EventType<UIEvent> FRAME_CHANGED{"frameChanged"};

  explicit UIEvent(std::string_view type, Value data = {}, bool bubbles = false)
      : Event(type, bubbles), data(std::move(data)) {}
  Value data;
};

/// Called once a component's children have all been built from its layout.
class IItem {
 public:
  virtual ~IItem() = default;
  virtual void initItems() = 0;
};

class Component : public rt::Container {
 public:
  static const Properties& properties();
  virtual const Properties& propertyTable() const { return properties(); }
  /// Sets a property by its name. False when there is none.
  bool set(std::string_view name, const Value& value);

  // Place: kept exactly, drawn at the nearest whole unit, halves to the right and down.
  double x() const override { return x_; }
  double y() const override { return y_; }
  void setX(double x) override;
  void setY(double y) override;
  double realX() const { return rt::Container::x(); }
  double realY() const { return rt::Container::y(); }

  // Size.
  double width() const override;
  double height() const override;
  void setWidth(double width) override;
  void setHeight(double height) override;
  virtual void setSize(double width, double height) {
    setWidth(width);
    setHeight(height);
  }
  /// Place and size at once, fractions cut off.
  virtual void setBorder(double x, double y, double width, double height);
  /// What is drawn, whatever the explicit size says.
  double realWidth() const { return bounds().width; }
  double realHeight() const { return bounds().height; }
  double scale() const { return scaleX(); }
  void setScale(double scale) { rt::Container::setScale(scale); }

  // The pointer.
  bool mouseChildren() const { return mouseChildren_; }
  void setMouseChildren(bool take);
  bool disabled() const { return disabled_; }
  /// A disabled component and what is in it take no pointer.
  virtual void setDisabled(bool disabled);

  /// A text, or a Handler that shows the tip itself.
  const Value& toolTip() const { return toolTip_; }
  void setToolTip(const Value& tip);

  /// For the owner's use.
  Value tag;
  /// Letters by which an adaptive parent moves or stretches the component: L R T B HM VM.
  const std::string& posBehavior() const { return posBehavior_; }
  void setPosBehavior(const std::string& letters) { posBehavior_ = letters; }

  const Value& dataSource() const { return dataSource_; }
  /// A record sets the properties that its keys name. Components give other values a meaning of their own.
  virtual void setDataSource(const Value& data);

  /// Does now what is pending in it and in everything that it holds.
  void validate();
  /// Sends an event to this component's own listeners, if it has any.
  void sendEvent(std::string_view type, Value data = {});
  void removeChildByName(std::string_view name) { removeChild(child(name)); }
  /// Outlines the component, for looking at layouts.
  void showBorder(std::uint32_t colour = 0xFF0000);

 protected:
  class Later;

 private:
  std::vector<Later*> laters_;  // before the members that join it
  mutable bool queued_ = false;

 protected:
  /// Something that is done once before the next drawing, however often it was asked for. A member of its
  /// component.
  class Later {
   public:
    Later(Component& owner, std::function<void()> run) : owner_(owner), run_(std::move(run)) {
      owner_.laters_.push_back(this);
    }
    Later(const Later&) = delete;
    /// Asks for it.
    void operator()();
    /// Does it at once if it was asked for.
    void now() {
      if (std::exchange(pending_, false)) run_();
    }
    bool pending() const { return pending_; }

   private:
    friend class Component;
    Component& owner_;
    std::function<void()> run_;
    bool pending_ = false;
  };

  void created() override;
  virtual void preinitialize() {}
  virtual void createChildren() {}
  virtual void initialize() {}

  /// The size has changed: lay out anew. Tells the listeners of Event::Resize.
  virtual void changeSize();
  Later sizeChanged{*this, [this] { changeSize(); }};

  double explicitWidth() const { return width_; }
  double explicitHeight() const { return height_; }
  /// Sets the explicit size without asking for a layout.
  void keepSize(double width, double height) {
    width_ = width;
    height_ = height;
  }
  double contentWidth = 0, contentHeight = 0;
  /// Stores the data source and does nothing else with it.
  void keepData(const Value& data) { dataSource_ = data; }

 private:
  friend class LaterQueue;
  void flush() const;

  double x_ = 0, y_ = 0;
  double width_ = 0, height_ = 0;
  bool mouseChildren_ = false, disabled_ = false;
  Value toolTip_, dataSource_;
  std::string posBehavior_;
  Scope tipScope_;

 protected:
  /// For everything that a component waits for; ends with it.
  Scope scope;
};

/// A plain component, and the base of those that hold others.
class Box : public Component {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  void addElement(Ref<rt::DisplayObject> element, double x, double y);
  void addElementAt(Ref<rt::DisplayObject> element, int index, double x, double y);
  void addElements(const std::vector<Ref<rt::DisplayObject>>& elements);
  void removeElement(const Ref<rt::DisplayObject>& element) { removeChild(element); }
  void removeAllChild() { removeChildren(); }
  /// Right above or below another child; a new element joins there.
  void insertAbove(Ref<rt::DisplayObject> element, rt::DisplayObject* reference);
  void insertBelow(Ref<rt::DisplayObject> element, rt::DisplayObject* reference);

  /// Called on a click with the box's data source.
  const Handler& clickHandler() const { return clickHandler_; }
  void setClickHandler(const Handler& handler);
  const Handler& doubleClickHandler() const { return doubleClickHandler_; }
  void setDoubleClickHandler(const Handler& handler);

  /// A record's keys name children, which get the values as their own data sources.
  void setDataSource(const Value& data) override;

 protected:
  void preinitialize() override;

 private:
  Handler clickHandler_, doubleClickHandler_;
  Subscription clicks_, doubleClicks_;
};

}  // namespace velora::trelis
