#pragma once

// What people in a party room do together, for those who do it without a game: drinks, dances, duels,
// friendship.

#include <optional>
#include <utility>
#include <vector>

#include "features/party/dance.schema.h"
#include "features/party/drinks.schema.h"
#include "sandbox/OpenRooms.h"

namespace velora::sandbox {

struct Treats {
  virtual ~Treats() = default;
  /// Somebody treats another one, or everybody for 0. `kind` is a row of interactRewards.table.
  virtual void treat(Room&, rtppkg::CSPlayer& /*who*/, std::uint32_t /*to*/, std::uint32_t /*kind*/) {}
  /// One drink that is paid already: what both get of it, and the room's heat.
  struct Poured {
    rtppkg::CSPlayerDrinkActiveRsp payer;
    rtppkg::CSPlayerDrinkPassiveRsp guest;
  };
  virtual Poured pour(Room&, Player& /*payer*/, Player& /*guest*/, std::uint32_t /*kind*/) { return {}; }
  virtual void inviteToDance(Room&, rtppkg::CSPlayer& /*who*/, std::uint32_t /*to*/) {}
  virtual void answerDance(Room&, rtppkg::CSPlayer& /*who*/, const rtppkg::CSPlayerDanceInviteeConfirmReq&) {}
  virtual bool isDancing(Room&, std::uint32_t /*uin*/) { return false; }
  /// Two free places on one dance floor.
  virtual std::optional<std::pair<rtppkg::CSLocation, rtppkg::CSLocation>> placesForTwo(const Room&) {
    return {};
  }
};

/// Duels with dice for a drink.
struct Duels {
  virtual ~Duels() = default;
  virtual void challenge(Room&, rtppkg::CSPlayer& /*who*/, std::uint32_t /*to*/, std::uint32_t /*kind*/) {}
  virtual void answer(Room&, rtppkg::CSPlayer& /*who*/, std::uint32_t /*challenger*/, bool /*yes*/) {}
  /// The room closes, which is nobody's fault: all stakes come back.
  virtual void endAll(Room&) {}
};

struct Friendship {
  virtual ~Friendship() = default;
  /// Of the world's people, two strangers want no friends.
  static bool isWanted(std::uint32_t person) { return person % 6 != 0; }
  /// The strangers whom a player has made friends with. All others are friends already.
  virtual std::vector<std::uint32_t> made(Player&) { return {}; }
  virtual bool areFriends(Player&, std::uint32_t /*other*/) { return false; }
  virtual void make(std::uint32_t /*one*/, std::uint32_t /*other*/) {}
  /// In a party room.
  virtual void ask(Room&, rtppkg::CSPlayer& /*who*/, std::uint32_t /*to*/) {}
  virtual void answer(Room&, rtppkg::CSPlayer& /*who*/, std::uint32_t /*from*/, bool /*yes*/) {}
};

/// The parties that the world's people give. There are always eight, of all kinds.
struct Hosts {
  virtual ~Hosts() = default;
  virtual void giveParties() {}
};

/// The world's people at parties.
struct Company {
  virtual ~Company() = default;
  enum class Call { Line, Dance, Friendship, Duel };
  /// Sees to who is in a room without players: at a party that one of them gives, the host and some guests;
  /// else nobody. A player who is `coming` finds company everywhere.
  virtual void gather(Room&, bool /*coming*/ = false) {}
  /// Somebody has addressed one of them, who answers after a moment.
  virtual void addressed(Room&, std::uint32_t /*to*/, std::uint32_t /*from*/, Call) {}
  /// One of them comes in by the door.
  virtual void bring(Room&, std::uint32_t /*uin*/) {}
  bool comes = true;  // tests can turn them off
};

}  // namespace velora::sandbox
