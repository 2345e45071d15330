#pragma once

// Lets a feature's managers join the game by existing. Beside the manager stands:
//
//   const JoinsGame<ClubWine> joins(g_clubWine);
//
// Whenever a game starts, the manager is made and stands in the slots named, in which others find it. Its own
// windows reach it as every service: rt::the<ClubWine>(). Managers are made in no certain order, so their
// constructors ask nothing of each other; when the game ends, the slots are emptied before the managers go.

#include <functional>
#include <vector>

#include "base/Claims.h"
#include "runtime/Runtime.h"

namespace velora {

/// Puts managers into the registry, and takes them out again when it goes.
class Registration {
 public:
  Registration() = default;
  Registration(const Registration&) = delete;
  Registration& operator=(const Registration&) = delete;
  ~Registration() {
    for (const auto& leave : leave_) leave();
  }

  template <class Field, class Manager>
  void fill(Field& field, Manager* manager) {
    field = manager;
    leave_.push_back([&field] { field = nullptr; });
  }

 private:
  std::vector<std::function<void()>> leave_;
};

/// What the features do when a game starts.
inline std::vector<std::function<void(Registration&)>>& featureStarts() {
  static std::vector<std::function<void(Registration&)>> all;
  return all;
}

inline Claims& slotClaims() {
  static Claims slots("slot");
  return slots;
}

template <class Manager>
struct JoinsGame {
  template <class... Slots>
  explicit JoinsGame(Slots&... slots) {
    (slotClaims().claim(Claims::typeName(typeid(Slots)), typeid(Manager)), ...);
    featureStarts().push_back([&slots...](Registration& registry) {
      Manager& manager = rt::the<Manager>();
      (registry.fill(slots, &manager), ...);
    });
  }
};

}  // namespace velora
