#pragma once

// One thing that happens, and whoever wants to hear of it.
//
//   Signal<int> levelUp;
//   levelUp.listen(scope, [](int level) { ... });
//   levelUp.send(5);
//
// Listeners are called in the order in which they began to listen. A send walks a copy of the list: one that
// ends while it runs is not called any more, one that begins is first called by the next send. What a
// listener throws is traced, and the others are called all the same.

#include <functional>
#include <utility>
#include <vector>

#include "base/Attempt.h"
#include "base/Scope.h"

namespace velora {

template <class... Args>
class Signal {
 public:
  using Listener = std::function<void(Args...)>;

  Subscription listen(Scope& scope, Listener listener) {
    std::erase_if(entries_, [](const Entry& e) { return !e.subscription.active(); });
    Subscription subscription = scope.hold(Subscription::open());
    entries_.push_back({subscription, std::make_shared<Listener>(std::move(listener))});
    return subscription;
  }

  void send(Args... args) {
    if (entries_.empty()) return;
    auto copy = entries_;
    for (Entry& entry : copy) {
      if (entry.subscription.active()) attempt("a listener", *entry.listener, args...);
    }
  }

  bool heard() const {
    for (const Entry& entry : entries_) {
      if (entry.subscription.active()) return true;
    }
    return false;
  }

 private:
  struct Entry {
    Subscription subscription;
    std::shared_ptr<Listener> listener;
  };
  std::vector<Entry> entries_;
};

}  // namespace velora
