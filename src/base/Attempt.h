#pragma once

// Keeps the mistake of one listener from ending the game.
//
// Whoever calls others in turn (timers, replies, events) calls each of them by attempt(). What one throws
// goes to the trace, and the next has its turn.

#include <string_view>
#include <utility>

namespace velora {

/// Traces the exception that is being handled.
void traceFailure(std::string_view who) noexcept;

template <class Call, class... Args>
void attempt(std::string_view who, Call&& call, Args&&... args) {
  try {
    std::forward<Call>(call)(std::forward<Args>(args)...);
  } catch (...) {
    traceFailure(who);
  }
}

}  // namespace velora
