#pragma once

// Anything that the package passes on without knowing its type: a row of a list, a style, what a loaded file
// holds, whatever a screen attaches to a button.
//
//   Value row = item;                                  // a copy of any object
//   if (const Item* item = row.as<Item>()) ...
//   style["labelStyle"]["textFormatStyle"]["size"].number()
//
// What is inside never changes, so that copies share it.

#include <cmath>
#include <concepts>
#include <cstdint>
#include <map>
#include <memory>
#include <sstream>
#include <string>
#include <string_view>
#include <type_traits>

namespace velora::zk {

class Value {
 public:
  /// Named values; a style is one.
  using Record = std::map<std::string, Value, std::less<>>;

  Value() = default;
  template <class T>
  requires(!std::is_same_v<std::decay_t<T>, Value> && !std::is_null_pointer_v<std::decay_t<T>>)
      Value(T&& object)
      : held_(std::make_shared<Holder<Stored<std::decay_t<T>>>>(std::forward<T>(object))) {}

  bool none() const { return !held_; }
  /// Whether there is something to show: not for none, null, false, 0 and an empty text.
  bool present() const { return held_ && held_->present(); }

  /// The object when it is a T, else none. Texts are std::string.
  template <class T>
  const T* as() const {
    const auto* holder = dynamic_cast<const Holder<T>*>(held_.get());
    return holder ? &holder->object : nullptr;
  }
  /// 0 for what is no number.
  double number() const { return held_ ? held_->number() : 0; }
  /// A text, or a number or a yes or no written out; "" for everything else.
  std::string text() const { return held_ ? held_->text() : ""; }
  const Record* record() const { return as<Record>(); }
  /// The value of this name in a record, or none.
  Value operator[](std::string_view name) const {
    const Record* all = record();
    const auto found = all ? all->find(name) : Record::const_iterator();
    return all && found != all->end() ? found->second : Value();
  }

  /// Objects that cannot be compared are equal only to their own copies.
  bool operator==(const Value& other) const {
    return held_ == other.held_ || (held_ && other.held_ && held_->equals(*other.held_));
  }

 private:
  template <class T>
  using Stored = std::conditional_t<std::is_convertible_v<T, std::string_view>, std::string, T>;

  struct Held {
    virtual ~Held() = default;
    virtual bool present() const = 0;
    virtual double number() const = 0;
    virtual std::string text() const = 0;
    virtual bool equals(const Held& other) const = 0;
  };

  template <class T>
  struct Holder final : Held {
    template <class From>
    explicit Holder(From&& from) : object(std::forward<From>(from)) {}

    bool present() const override {
      if constexpr (std::is_same_v<T, std::string>) {
        return !object.empty();
      } else if constexpr (std::is_floating_point_v<T>) {
        return object != 0 && !std::isnan(object);
      } else if constexpr (std::is_constructible_v<bool, const T&>) {
        return static_cast<bool>(object);
      } else {
        return true;
      }
    }
    double number() const override {
      if constexpr (std::is_arithmetic_v<T>) return static_cast<double>(object);
      return 0;
    }
    std::string text() const override {
      if constexpr (std::is_same_v<T, std::string>) {
        return object;
      } else if constexpr (std::is_same_v<T, bool>) {
        return object ? "true" : "false";
      } else if constexpr (std::is_integral_v<T>) {
        return std::to_string(object);
      } else if constexpr (std::is_floating_point_v<T>) {
        std::ostringstream written;
        written.precision(15);
        written << object;
        return written.str();
      } else {
        return "";
      }
    }
    bool equals(const Held& other) const override {
      if constexpr (std::equality_comparable<T>) {
        const auto* same = dynamic_cast<const Holder*>(&other);
        return same && same->object == object;
      }
      return false;
    }
    const T object;
  };

  std::shared_ptr<const Held> held_;
};

}  // namespace velora::zk
