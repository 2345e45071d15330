/*
 * Passes registrations and firings on to three dispatchers: the main action list, a second action
 * list for source type 0, and the votes. Listeners are found by the exact pair of source type and
 * event id, so one registered for type 0 does not hear an event fired with type 5. fireAction()
 * and fireVote() wrap their arguments in a MiniEvent and hand it to the method that walks the
 * listeners.
 */
#include "core/EventCenter.h"

#include "base/Attempt.h"
#include "runtime/Runtime.h"

namespace velora {

EventCenter& EventCenter::instance() {
  return rt::the<EventCenter>();
}

// False for a null listener, or for one that already stands under the same pair.
bool EventCenter::addActionListener(IActionListener* listener, std::uint32_t eventID,
                                    std::uint32_t srcTypeID) {
  return actions_.addListener(listener, eventID, srcTypeID);
}

bool EventCenter::removeActionListener(IActionListener* listener, std::uint32_t eventID,
                                       std::uint32_t srcTypeID) {
  return actions_.removeListener(listener, eventID, srcTypeID);
}

bool EventCenter::addActionListenerToWeakDispatcher(IActionListener* listener, std::uint32_t eventID) {
  return weakActions_.addListener(listener, eventID, 0);
}

bool EventCenter::removeActionListenerFromWeakDispatcher(IActionListener* listener, std::uint32_t eventID) {
  return weakActions_.removeListener(listener, eventID, 0);
}

bool EventCenter::addVoteListener(IVoteListener* listener, std::uint32_t eventID, std::uint32_t srcTypeID,
                                  std::string_view /*description*/) {
  return votes_.addListener(listener, eventID, srcTypeID);
}

bool EventCenter::removeVoteListener(IVoteListener* listener, std::uint32_t eventID,
                                     std::uint32_t srcTypeID) {
  return votes_.removeListener(listener, eventID, srcTypeID);
}

void EventCenter::fireAction(std::any context, std::uint32_t eventID, std::uint32_t srcTypeID) {
  // The event is a temporary that ends with this call; a listener must copy what it wants to keep.
  fireActionEvent(MiniEvent(std::move(context), eventID, srcTypeID));
}

void EventCenter::fireActionEvent(const IEvent& event) {
  const auto tell = [&](IActionListener& listener) {
    attempt("event " + std::to_string(event.getEventID()), [&] { listener.onAction(event); });
    // The dispatcher stops at the first false, so this is true whatever the listener did.
    return true;
  };
  actions_.fireEvent(event, tell);
  // A listener that stands in both lists is called twice.
  weakActions_.fireEvent(event, tell);
}

bool EventCenter::fireVote(std::any context, std::uint32_t eventID, std::uint32_t srcTypeID) {
  return fireVoteEvent(MiniEvent(std::move(context), eventID, srcTypeID));
}

bool EventCenter::fireVoteEvent(const IEvent& event) {
  // True when nobody is registered. Listeners after the first refusal are not asked.
  return votes_.fireEvent(event, [&](IVoteListener& listener) { return listener.onVote(event); });
}

}  // namespace velora
