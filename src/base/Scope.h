#pragma once

// Ties what happens later to who wants it.
//
// Whoever listens, waits or loads has a Scope. Every function that calls back later takes that scope as its
// first argument; when the scope ends (with its owner, or by end()), the call never comes:
//
//   class Clock {
//     Scope scope_;                                              // declared last, so that it ends first
//     Clock(Timers& timers) { timers.every(scope_, 1000, [this] { tick(); }); }
//   };
//
// Each such function also returns a Subscription, the handle of the one registration: end() ends it early,
// ending it twice does no harm, and dropping the handle changes nothing.

#include <algorithm>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace velora {

class Subscription {
 public:
  /// An ended one.
  Subscription() = default;

  /// A registration in being. `onEnd` runs once when it ends, by whichever side.
  static Subscription open(std::function<void()> onEnd = {}) {
    Subscription made;
    made.state_ = std::make_shared<State>();
    made.state_->onEnd = std::move(onEnd);
    return made;
  }

  bool active() const { return state_ && state_->active; }
  explicit operator bool() const { return active(); }

  void end() {
    if (!active()) return;
    state_->active = false;
    auto state = state_;  // onEnd may drop the last other handle
    if (auto onEnd = std::exchange(state->onEnd, nullptr)) onEnd();
  }

 private:
  struct State {
    bool active = true;
    std::function<void()> onEnd;
  };
  std::shared_ptr<State> state_;
};

class Scope {
 public:
  Scope() = default;
  Scope(const Scope&) = delete;
  Scope& operator=(const Scope&) = delete;
  ~Scope() { end(); }

  /// Ends `subscription` together with this scope.
  Subscription hold(Subscription subscription) {
    if (held_.size() >= pruneAt_) {
      std::erase_if(held_, [](const Subscription& s) { return !s.active(); });
      pruneAt_ = held_.size() * 2 + 16;
    }
    held_.push_back(subscription);
    return subscription;
  }

  /// Ends all that is held. The scope can be used again afterwards.
  void end() {
    for (auto held = std::exchange(held_, {}); auto& subscription : held) subscription.end();
  }

  /// Whether nothing that it holds is still to come.
  bool idle() const {
    return std::none_of(held_.begin(), held_.end(), [](const Subscription& s) { return s.active(); });
  }

  /// `call`, made harmless once the scope has ended.
  template <class Call>
  auto guard(Call call) {
    return [alive = hold(Subscription::open()), call = std::move(call)](auto&&... args) mutable {
      if (alive.active()) call(std::forward<decltype(args)>(args)...);
    };
  }

 private:
  std::vector<Subscription> held_;
  std::size_t pruneAt_ = 16;
};

}  // namespace velora
