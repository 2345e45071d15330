#pragma once

// The one notification hub of the game.
//
// Managers, scene objects and screens announce a change by firing a numbered event; everybody who registered
// for the number hears it, in the order of registration. A vote asks the registered listeners whether
// something may happen: the first refusal ends it. The numbers stand in EventDef and VoteEventDef.
//
//   listen(scope_, EventDef::MONEY_CHANGED, [this] { showBalance(); });
//   answerVote(scope_, VoteEventDef::ON_CLOSE, [this] { return saved_; });
//   fire(EventDef::MONEY_CHANGED);
//
// An event that carries something has an EventId, which says what. Nothing else can be fired with it, or heard.
//
// Objects that hear many events alike can also derive from IActionListener and register themselves.
//
// Firing walks a copy of the list: who registers meanwhile is called by the next firing, who unregisters is
// still called by this one. A listener that has been destroyed is never called; its registrations go with it.

#include <any>
#include <cstdint>
#include <map>
#include <memory>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/Scope.h"

namespace velora {

/// The number of an event that carries a T.
template <class T>
struct EventId {
  std::uint32_t number;
  constexpr operator std::uint32_t() const { return number; }
};

class IEvent {
 public:
  virtual ~IEvent() = default;
  virtual std::uint32_t getEventID() const = 0;
  virtual std::uint32_t getSrcTypeID() const = 0;
  /// What the firer passed along; empty for nothing.
  virtual const std::any& getContext() const = 0;

  /// What this event carries; none when it is another event.
  template <class T>
  const T* context(EventId<T> id) const {
    return getEventID() == id ? std::any_cast<T>(&getContext()) : nullptr;
  }
};

class MiniEvent : public IEvent {
 public:
  MiniEvent(std::any context, std::uint32_t eventID, std::uint32_t srcTypeID)
      : context_(std::move(context)), eventID_(eventID), srcTypeID_(srcTypeID) {}
  std::uint32_t getEventID() const override { return eventID_; }
  std::uint32_t getSrcTypeID() const override { return srcTypeID_; }
  const std::any& getContext() const override { return context_; }

 private:
  std::any context_;
  std::uint32_t eventID_, srcTypeID_;
};

/// What both kinds of listeners share: others can see whether one still lives.
class EventListener {
 public:
  EventListener() = default;
  EventListener(const EventListener&) {}
  EventListener& operator=(const EventListener&) { return *this; }
  virtual ~EventListener() = default;
  std::weak_ptr<const void> life() const { return life_; }

 private:
  std::shared_ptr<const void> life_ = std::make_shared<char>();
};

class IActionListener : public virtual EventListener {
 public:
  virtual void onAction(const IEvent& event) = 0;
};

class IVoteListener : public virtual EventListener {
 public:
  /// Whether it may happen.
  virtual bool onVote(const IEvent& event) = 0;
};

/// Listeners of one kind, by source type and event id.
template <class Listener>
class Dispatcher {
 public:
  bool addListener(Listener* listener, std::uint32_t eventID, std::uint32_t srcTypeID) {
    if (!listener) return false;
    auto& list = listeners_[{srcTypeID, eventID}];
    std::erase_if(list, [](const Entry& e) { return e.life.expired(); });
    for (const Entry& entry : list) {
      if (entry.listener == listener) return false;
    }
    list.push_back({listener, listener->life()});
    return true;
  }

  bool removeListener(Listener* listener, std::uint32_t eventID, std::uint32_t srcTypeID) {
    const auto found = listeners_.find({srcTypeID, eventID});
    if (!listener || found == listeners_.end()) return false;
    const bool removed =
        std::erase_if(found->second, [&](const Entry& e) { return e.listener == listener; }) > 0;
    if (found->second.empty()) listeners_.erase(found);
    return removed;
  }

  void clearListener() { listeners_.clear(); }

  /// Calls `fire` with each listener until one answers false. True when none did.
  template <class Fire>
  bool fireEvent(const IEvent& event, Fire fire) const {
    const auto found = listeners_.find({event.getSrcTypeID(), event.getEventID()});
    if (found == listeners_.end()) return true;
    const auto copy = found->second;
    for (const Entry& entry : copy) {
      if (!entry.life.expired() && !fire(*entry.listener)) return false;
    }
    return true;
  }

 private:
  struct Entry {
    Listener* listener;
    std::weak_ptr<const void> life;
  };
  std::map<std::pair<std::uint32_t, std::uint32_t>, std::vector<Entry>> listeners_;
};

class EventCenter {
 public:
  static EventCenter& instance();

  bool addActionListener(IActionListener* listener, std::uint32_t eventID, std::uint32_t srcTypeID = 0);
  bool removeActionListener(IActionListener* listener, std::uint32_t eventID, std::uint32_t srcTypeID = 0);
  /// These hear an event after the others, and only events of source type 0.
  bool addActionListenerToWeakDispatcher(IActionListener* listener, std::uint32_t eventID);
  bool removeActionListenerFromWeakDispatcher(IActionListener* listener, std::uint32_t eventID);
  bool addVoteListener(IVoteListener* listener, std::uint32_t eventID, std::uint32_t srcTypeID = 0,
                       std::string_view description = {});
  bool removeVoteListener(IVoteListener* listener, std::uint32_t eventID, std::uint32_t srcTypeID = 0);
  void clearActionListener() { actions_.clearListener(); }
  void clearVoteListener() { votes_.clearListener(); }

  void fireAction(std::any context, std::uint32_t eventID, std::uint32_t srcTypeID = 0);
  void fireActionEvent(const IEvent& event);
  /// Whether nobody refuses.
  bool fireVote(std::any context, std::uint32_t eventID, std::uint32_t srcTypeID = 0);
  bool fireVoteEvent(const IEvent& event);

 private:
  Dispatcher<IActionListener> actions_, weakActions_;
  Dispatcher<IVoteListener> votes_;
};

/// Announces an event to all who listen to it.
inline void fire(std::uint32_t eventID) {
  EventCenter::instance().fireAction({}, eventID);
}
template <class T>
void fire(EventId<T> event, std::type_identity_t<T> carried) {
  EventCenter::instance().fireAction(std::move(carried), event);
}
template <class T>
void fire(EventId<T> event) = delete;  // it carries something

/// `call` hears each firing of an event until the scope ends.
template <class Call>
Subscription listen(Scope& scope, std::uint32_t eventID, Call call) {
  struct Listener : IActionListener, std::enable_shared_from_this<Listener> {
    explicit Listener(Call call) : call(std::move(call)) {}
    void onAction(const IEvent& event) override {
      const auto alive = this->shared_from_this();  // it may end itself in the middle of its work
      if constexpr (std::is_invocable_v<Call&, const IEvent&>) {
        call(event);
      } else {
        call();
      }
    }
    Call call;
  };
  auto listener = std::make_shared<Listener>(std::move(call));
  EventCenter::instance().addActionListener(listener.get(), eventID);
  return scope.hold(Subscription::open([listener] {}));
}
/// The same for one that carries something. The call takes it, or nothing.
template <class T, class Call>
Subscription listen(Scope& scope, EventId<T> event, Call call) {
  if constexpr (std::is_invocable_v<Call&>) {
    return listen(scope, event.number, std::move(call));
  } else {
    return listen(scope, event.number, [event, call = std::move(call)](const IEvent& fired) mutable {
      if (const T* carried = fired.context(event)) call(*carried);
    });
  }
}

/// `call` says whether something may happen, until the scope ends.
template <class Call>
Subscription answerVote(Scope& scope, std::uint32_t eventID, Call call) {
  struct Listener : IVoteListener, std::enable_shared_from_this<Listener> {
    explicit Listener(Call call) : call(std::move(call)) {}
    bool onVote(const IEvent&) override {
      const auto alive = this->shared_from_this();
      return call();
    }
    Call call;
  };
  auto listener = std::make_shared<Listener>(std::move(call));
  EventCenter::instance().addVoteListener(listener.get(), eventID);
  return scope.hold(Subscription::open([listener] {}));
}

}  // namespace velora
