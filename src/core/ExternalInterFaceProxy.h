#pragma once

// The bridge to the web page that holds the game in the edition for browsers. Here there is no page: calls
// answer nothing, offers are dropped, and callers take the path that is meant for that.

#include <any>
#include <string_view>

namespace velora {

class ExternalInterFaceProxy {
 public:
  static bool available() { return false; }
  template <class... Arguments>
  static std::any call(std::string_view /*function*/, const Arguments&...) {
    return {};
  }
  template <class Call>
  static void addCallback(std::string_view /*name*/, const Call&) {}
};

}  // namespace velora
