#pragma once

// The debug trace: lines for whoever looks after the program. Never a secret, never a whole message from a
// server.

#include <functional>
#include <sstream>
#include <string>

namespace velora {

/// Where trace lines go: standard error, unless somebody hands in another place.
std::function<void(const std::string&)>& traceTo();

template <class... Parts>
void trace(const Parts&... parts) {
  std::ostringstream line;
  (line << ... << parts);
  traceTo()(line.str());
}

}  // namespace velora
