#pragma once

// Tells who has just become the player's friend, at a party or in the chat. The lists of friends know of it later.
//
//   rt::the<NewFriends>().made.listen(scope_, [this](std::uint32_t uin) { … });

#include <cstdint>

#include "base/Signal.h"

namespace velora {

struct NewFriends {
  Signal<std::uint32_t> made;
};

}  // namespace velora
