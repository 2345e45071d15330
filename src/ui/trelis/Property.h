#pragma once

// The properties that a component class offers by name, for layouts and data sources.
//
//   const Properties& Button::properties() {
//     static const Properties table(&Component::properties(), {
//         property("skin", &Button::setSkin),
//         property("toggle", &Button::setToggle),
//     });
//     return table;
//   }
//
// A setter's own argument type says how a text is read: bool, int, double, std::uint32_t for a colour, a
// text, a Value. Where only some texts mean anything, the property says which, so that the layout compiler
// can tell others:
//
//   property("align", &Label::setAlign).oneOf({"left", "center", "right"})

#include <string_view>
#include <vector>

#include "ui/trelis/Value.h"

namespace velora::trelis {

class Component;

struct Property {
  /// What a layout may write there.
  enum class Kind {
    Any,
    YesOrNo,
    Number,
    Numbers,  // with commas between them
    Word,     // one of `words`
    Sides     // L R T B HM VM
  };

  std::string_view name;
  std::function<void(Component&, const Value&)> set;
  Kind kind = Kind::Any;
  std::vector<std::string_view> words = {};

  Property oneOf(std::vector<std::string_view> texts) const {
    return {name, set, Kind::Word, std::move(texts)};
  }
  Property as(Kind other) const { return {name, set, other}; }
};

class Properties {
 public:
  Properties(const Properties* base, std::vector<Property> own) : base_(base), own_(std::move(own)) {}
  /// The class's own property first, then those of its bases; none when there is none of this name.
  const Property* find(std::string_view name) const;
  /// All names, own ones first.
  std::vector<std::string_view> names() const;

 private:
  const Properties* base_;
  std::vector<Property> own_;
};

namespace detail {
template <class T>
T convert(const Value& value) {
  using Plain = std::decay_t<T>;
  if constexpr (std::is_same_v<Plain, bool>) {
    return value.truth();
  } else if constexpr (std::is_integral_v<Plain>) {
    return static_cast<Plain>(value.integer());
  } else if constexpr (std::is_floating_point_v<Plain>) {
    return value.number();
  } else if constexpr (std::is_same_v<Plain, std::string>) {
    return value.text();
  } else if constexpr (std::is_same_v<Plain, Value>) {
    return value;
  } else {
    const auto* object = value.as<Plain>();
    return object ? *object : Plain{};
  }
}
}  // namespace detail

template <class C, class Argument>
Property property(std::string_view name, void (C::*set)(Argument)) {
  using Plain = std::decay_t<Argument>;
  return {name,
          [set](Component& component, const Value& value) {
            const Plain converted = detail::convert<Plain>(value);  // lives as long as the setter looks at it
            (static_cast<C&>(component).*set)(converted);
          },
          std::is_same_v<Plain, bool>   ? Property::Kind::YesOrNo
          : std::is_arithmetic_v<Plain> ? Property::Kind::Number
                                        : Property::Kind::Any};
}

}  // namespace velora::trelis
