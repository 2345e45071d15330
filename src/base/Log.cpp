/*
 * Holds the one place that trace lines go to, handed out by reference so that assigning to it
 * redirects them.
 */
#include "base/Log.h"

#include <iostream>

namespace velora {

std::function<void(const std::string&)>& traceTo() {
  // Made at the first call, so tracing works even while other globals are being set up.
  static std::function<void(const std::string&)> place = [](const std::string& line) {
    std::cerr << line << '\n';
  };
  return place;
}

}  // namespace velora
