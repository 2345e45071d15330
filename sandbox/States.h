#pragma once

// The states that features keep: each is a struct with a name of its own, see Player.h. One that does not
// outlast the servers says so, and then can hold anything:
//
//   static constexpr bool kUnwritten = true;
//
// A copy costs little: it shares each state until one of the two hands it out to be changed.

#include <functional>
#include <memory>
#include <nlohmann/json.hpp>
#include <string>
#include <typeinfo>

#include "sandbox/RecordJson.h"
#include "sandbox/Store.h"

namespace velora::sandbox {

/// How a value is kept. Reading throws when the text is that of something else.
template <class Value>
std::string writeKept(const Value& value) {
  return nlohmann::json(value).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}
template <class Value>
Value readKept(const std::string& text) {
  return nlohmann::json::parse(text).get<Value>();
}

/// Hears the name of a text that cannot be read any more, since its struct has changed too much.
using Unreadable = std::function<void(const std::string& name)>;

/// Reads the text of this name, if there is one and it can be read.
template <class Value>
void readKept(const Store::Texts& kept, const std::string& name, Value& value, const Unreadable& unreadable) {
  const auto found = kept.find(name);
  if (found == kept.end()) return;
  try {
    value = readKept<Value>(found->second);
  } catch (const std::exception&) {
    unreadable(name);
  }
}

class States {
 public:
  /// In front of a state's name in the file.
  static constexpr std::string_view kPrefix = "state ";

  States() = default;
  /// Those among the texts that are states; each is read when it is first asked for.
  States(const Store::Texts& kept, Unreadable unreadable);

  template <class State>
  State& of();

  /// Calls with the name and the text of each state that is not as it was.
  using Change = std::function<void(const std::string& name, std::string text)>;
  void changes(const States& before, const Change& call) const;

 private:
  template <class State>
  static constexpr bool isUnwritten() {
    return requires {
      State::kUnwritten;
    };
  }
  struct Held {
    virtual ~Held() = default;
    virtual bool isWritten() const { return true; }
    virtual std::string text() const = 0;
  };
  struct Kept : Held {
    explicit Kept(std::string as) : kept(std::move(as)) {}
    std::string kept;
    std::string text() const override { return kept; }
  };
  template <class State>
  struct Live : Held {
    explicit Live(State as = {}) : state(std::move(as)) {}
    State state;
    bool isWritten() const override { return !isUnwritten<State>(); }
    std::string text() const override {
      if constexpr (isUnwritten<State>()) {
        return {};
      } else {
        return writeKept(state);
      }
    }
  };
  template <class State>
  std::shared_ptr<Live<State>> live(const Held* held) const;

  static bool claim(const std::string& name, const std::type_info& state);
  /// Made before the program begins, for each state that anybody asks for.
  template <class State>
  static inline const bool kHasName = claim(State::kName, typeid(State));

  std::map<std::string, std::shared_ptr<Held>> held_;
  Unreadable unreadable_;
};

template <class State>
State& States::of() {
  static_cast<void>(&kHasName<State>);
  auto& held = held_[State::kName];
  auto* live = dynamic_cast<Live<State>*>(held.get());
  if (!live || held.use_count() > 1) {
    auto own = this->live<State>(held.get());
    live = own.get();
    held = std::move(own);
  }
  return live->state;
}

template <class State>
std::shared_ptr<States::Live<State>> States::live(const Held* held) const {
  if (!held) return std::make_shared<Live<State>>();
  if (const auto* same = dynamic_cast<const Live<State>*>(held)) return std::make_shared<Live<State>>(*same);
  if constexpr (!isUnwritten<State>()) {
    try {
      return std::make_shared<Live<State>>(readKept<State>(held->text()));
    } catch (const std::exception&) {
      if (unreadable_) unreadable_(std::string(kPrefix) + State::kName);
    }
  }
  return std::make_shared<Live<State>>();
}

}  // namespace velora::sandbox
