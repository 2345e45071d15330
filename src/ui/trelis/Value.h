#pragma once

// What layouts and data sources hand to components: nothing, a yes or no, a number, a text, a record of named
// values, or any object. A layout's attributes are all texts; a component takes each as the type that it
// needs.

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

namespace velora::trelis {

class Value;
class Handler;

/// Whether it can be made a Handler of that does something.
template <class T>
constexpr bool isCall() {
  return std::is_same_v<T, Handler> || std::is_invocable_v<T&> || std::is_invocable_v<T&, const Value&>;
}

class Value {
 public:
  using Record = std::map<std::string, Value>;
  using List = std::vector<Value>;

  Value() = default;
  Value(bool value) : value_(value) {}
  template <class T, class = std::enable_if_t<std::is_arithmetic_v<T> && !std::is_same_v<T, bool>>>
  Value(T number) : value_(static_cast<double>(number)) {}
  Value(const char* text) : value_(std::string(text)) {}
  Value(std::string text) : value_(std::move(text)) {}
  Value(Record record) : value_(std::make_shared<const Record>(std::move(record))) {}
  Value(List list) : value_(std::make_shared<const List>(std::move(list))) {}
  /// A call, such as a cell's click handler.
  template <class Call, class = std::enable_if_t<isCall<Call>()>, class = void>
  Value(Call call);
  /// Any other object, such as a picture or a row of a table.
  template <class T, class = std::enable_if_t<!std::is_arithmetic_v<std::decay_t<T>> &&
                                              !std::is_convertible_v<T, std::string> &&
                                              !std::is_same_v<std::decay_t<T>, Value>>>
  static Value of(T&& object) {
    if constexpr (isCall<std::decay_t<T>>()) return Value(std::forward<T>(object));
    Value value;
    value.value_ = std::forward<T>(object);
    return value;
  }

  bool none() const { return !value_.has_value(); }
  template <class T>
  bool is() const {
    return value_.type() == typeid(T);
  }
  bool isBool() const { return is<bool>(); }
  bool isNumber() const { return is<double>(); }
  bool isText() const { return is<std::string>(); }
  /// The object inside when it is a T, else none.
  template <class T>
  const T* as() const {
    return std::any_cast<T>(&value_);
  }
  const List* list() const {
    const auto* held = as<std::shared_ptr<const List>>();
    return held ? held->get() : nullptr;
  }
  const Record* record() const {
    const auto* held = as<std::shared_ptr<const Record>>();
    return held ? held->get() : nullptr;
  }

  // Conversions, for what a component needs.
  /// "true" and every other text that is not empty and not "false" say yes; so does a number other than 0.
  bool truth() const;
  /// Decimal or, after "0x", hexadecimal; what is no number is NaN.
  double number() const;
  /// The same cut towards zero; 0 for what is no number.
  int integer() const;
  std::string text() const;

 private:
  std::any value_;
};

/// A call to be made later: on a click, at the end of a load. It may take what the caller has to say, or not.
class Handler {
 public:
  Handler() = default;
  Handler(std::nullptr_t) {}
  template <class Call, class = std::enable_if_t<!std::is_same_v<std::decay_t<Call>, Handler>>>
  Handler(Call call) {
    if constexpr (std::is_invocable_v<Call, const Value&>) {
      method_ = std::move(call);
    } else {
      method_ = [call = std::move(call)](const Value&) mutable { call(); };
    }
  }

  explicit operator bool() const { return static_cast<bool>(method_); }
  void execute() const { executeWith({}); }
  void executeWith(const Value& data) const {
    if (!method_) return;
    const auto method = method_;  // it may replace this handler
    method(data);
  }

 private:
  std::function<void(const Value&)> method_;
};

template <class Call, class, class>
Value::Value(Call call) : value_(Handler(std::move(call))) {}

}  // namespace velora::trelis
