#pragma once

// Finding a party and going there, for other features:
//
//   g_party->searchAndJoinParty(invitation.room);
//   g_party->selectCity();                                     // SELECT_CITY brings what was chosen
//
// What becomes of it is shown. While the player is on the way to a party, other joins are ignored.

#include <cstdint>
#include <optional>
#include <string>

#include "app/InterfaceMgr.h"
#include "features/party/codes.schema.h"

namespace velora {

/// A city, as SELECT_CITY carries it: a row of the party cities, and the index in it.
struct PartyCity {
  std::uint32_t provId = 0, cityIdx = 0;
  bool operator==(const PartyCity&) const = default;

  /// As the servers write it.
  std::uint32_t key() const { return provId << 16 | cityIdx; }
  static PartyCity of(std::uint32_t key) { return {key >> 16, key & 0xFFFF}; }
};

struct IPartyHall {
  virtual ~IPartyHall() = default;
  /// Looks for a room by its number and goes there, by way of its password if it has one.
  virtual void searchAndJoinParty(std::uint32_t /*room*/) {}
  /// Chooses a party that lets the player in, of any theme or of this one. `enterType` is one of
  /// ROOM_ENTER_TYPE_. Without one, the list opens.
  virtual void quickJoin(int /*enterType*/, std::optional<std::uint32_t> /*theme*/ = {}) {}

  enum Next { Hall, Create, Rooms };
  /// Finds out where the party servers are, once, and opens one of these.
  virtual void connectAndGetTZoneList(Next) {}

  /// Lets the player choose a city. UI_CLOSE_CITY closes the window again.
  virtual void selectCity() {}
  /// With the province in front where that says more; "" for none.
  virtual std::string nameOf(const PartyCity&) const { return ""; }
  /// What the player wants to wear at parties; 0 for what they wear.
  virtual std::uint32_t partyOutfit() const { return 0; }
};

inline Slot<IPartyHall> g_party;

}  // namespace velora
