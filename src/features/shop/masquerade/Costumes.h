#pragma once

// What the player wears at parties. Costumes are never worn in the club, only put on in a room: by hand, and
// by themselves when a room's theme asks for one. What else the player puts on, buys or loses meanwhile is
// seen in the room, too.

#include <cstdint>

#include "base/Scope.h"
#include "features/party/room.schema.h"

namespace velora {

class Costumes {
 public:
  static constexpr int kPatience = 5000;  // ms until the player hears that there was no answer

  Costumes();

  /// Puts an outfit on in the room. The player hears of it when the room does.
  void putOn(std::uint32_t outfit);

 private:
  void onRoom(const rtppkg::CSRoomData& room);
  void onWardrobe();
  /// For the room that the player is in.
  std::uint32_t outfitFor() const;
  static void send(std::uint32_t outfit);

  std::uint32_t theme_ = 0;
  std::uint32_t shown_ = 0;  // in the room; 0 outside
  std::uint32_t worn_ = 0;   // in the club
  std::uint32_t asked_ = 0;  // by hand, and not answered yet
  Subscription patience_;
  Scope scope_;
};

}  // namespace velora
