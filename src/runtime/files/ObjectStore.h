#pragma once

// Values kept by name in a folder of the player's: settings, remembered accounts, message histories.
//
//   store.save(scope, "settings", value);
//   Stored settings = store.load("settings");
//   if (!settings) ...   // none yet, or a damaged one
//
// A damaged file is traced and renamed to "<name>.damaged", where somebody can look at it; the game goes on
// as if there were none. What was saved is what the next load gives, even while it is still being written.

#include <functional>
#include <string>
#include <string_view>

#include "runtime/files/Files.h"
#include "runtime/files/Value.h"

namespace velora::rt {

struct Stored {
  enum class State { Missing, Damaged, Found } state = State::Missing;
  Value value;
  explicit operator bool() const { return state == State::Found; }
};

class ObjectStore {
 public:
  explicit ObjectStore(Files& files, std::string folder = "objects", Place place = Place::Player)
      : files_(files), folder_(std::move(folder)), place_(place) {}

  Stored load(std::string_view name);
  Subscription save(Scope& scope, std::string_view name, const Value& value,
                    std::function<void(bool written)> done = {});
  void remove(std::string_view name);

 private:
  std::string file(std::string_view name) const;

  Files& files_;
  const std::string folder_;
  const Place place_;
};

}  // namespace velora::rt
