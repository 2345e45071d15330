#pragma once

// Puts players' head pictures over the placeholders of a screen.

#include <cstdint>
#include <string>
#include <vector>

#include "base/Scope.h"
#include "runtime/display/DisplayObject.h"

namespace velora {

class HeadPictures {
 public:
  struct Wanted {
    std::uint32_t uin;
    Ref<rt::DisplayObject>
        placeholder;  // the picture takes its place and size, as long as it is on the stage
  };
  /// Asks for any number of players. What cannot be had leaves its placeholder.
  static void getPortrait(const std::vector<Wanted>& wanted);

  /// Where the picture of a player lies on the servers.
  static std::string addressOf(std::uint32_t uin);

 private:
  static void put(const std::string& address, const Ref<rt::DisplayObject>& placeholder);
};

}  // namespace velora
