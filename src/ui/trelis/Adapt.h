#pragma once

// Containers that fit themselves to the room they are given.
//
// Screens are designed for 800×480. On another stage an adaptive one is scaled, and what is left over moves
// or stretches its children by the letters of their posBehavior: L R T B say to which edges a child holds on
// (both: it stretches), HM and VM keep it in the middle. A child that only moves goes on measuring itself, so
// that its text may grow later.

#include <map>

#include "ui/trelis/View.h"

namespace velora::trelis {

class Fitting {
 public:
  enum { FST_NO = 0, FST_SCALE = 1, FST_ADAPT = 2, FST_MIXED = 3 };

  /// "nothing", "scale", "adapt" or "scaleThenAdapt", in any case. Another text changes nothing.
  void setAdaptType(const std::string& type);

  /// What fitting `owner` to an outer size comes to: its scale, with its children already moved.
  double fit(Component& owner, double explicitWidth, double explicitHeight, double width, double height);

 private:
  void adapt(Component& child, double gainX, double gainY);

  int type_ = FST_NO;
  double designWidth_ = 0, designHeight_ = 0;  // the explicit size before the first fitting
  struct Place {
    rt::Rect set, exact;  // as it was cut to whole units, and before
  };
  std::map<const Component*, Place> places_;
};

/// Adds the fitting to a class of components.
template <class Base>
class Adaptive : public Base {
 public:
  using Base::Base;
  static const Properties& properties() {
    static const Properties table(&Base::properties(),
                                  {property("adaptType", &Adaptive::setAdaptType)
                                       .oneOf({"nothing", "scale", "adapt", "scaleThenAdapt"})});
    return table;
  }
  const Properties& propertyTable() const override { return properties(); }

  void setAdaptType(const std::string& type) { fitting_.setAdaptType(type); }
  void setSize(double width, double height) override {
    if (width == this->explicitWidth() && height == this->explicitHeight()) return;
    const double scale = fitting_.fit(*this, this->explicitWidth(), this->explicitHeight(), width, height);
    if (scale != this->scale()) this->setScale(scale);
    Base::setSize(width, height);
  }

 private:
  Fitting fitting_;
};

class AdaptView : public Adaptive<View> {};

class AdaptBox : public Adaptive<Box> {
 protected:
  void createChildren() override { Box::setSize(50, 20); }
};

/// Places itself at distances from its parent's edges, or at an attach point of it.
class Container : public Box {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  /// "distance_to_border" (left, right, top, bottom) or "attach_points" (attachPoint and its offsets).
  void setLayoutMode(const std::string& mode) { change(layoutMode_, mode); }
  void setLeft(double distance) { change(left_, std::optional(distance)); }
  void setRight(double distance) { change(right_, std::optional(distance)); }
  void setTop(double distance) { change(top_, std::optional(distance)); }
  void setBottom(double distance) { change(bottom_, std::optional(distance)); }
  /// Two letters: n, l, m or r, then n, t, m or b. Others count as n.
  void setAttachPoint(const std::string& letters);
  void setApoffsetX(double offset) { change(offsetX_, offset); }
  void setApoffsetY(double offset) { change(offsetY_, offset); }

 protected:
  void createChildren() override;

 private:
  template <class T>
  void change(T& member, const T& value) {
    member = value;
    moved();
  }
  void place();
  Later moved{*this, [this] { place(); }};

  std::string layoutMode_ = "distance_to_border", attachPoint_ = "nn";
  std::optional<double> left_, right_, top_, bottom_;
  double offsetX_ = 0, offsetY_ = 0;
  Scope parentScope_;
};

}  // namespace velora::trelis
