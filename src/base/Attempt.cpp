/*
 * Rethrows the exception in hand to find out its kind, then traces its message if it has one.
 */
#include "base/Attempt.h"

#include <exception>

#include "base/Log.h"

namespace velora {

void traceFailure(std::string_view who) noexcept {
  try {
    // Needs an exception that is being handled; without one, this ends the program.
    throw;
  } catch (const std::exception& error) {
    trace(who, " failed: ", error.what());
  } catch (...) {
    trace(who, " failed");
  }
}

}  // namespace velora
