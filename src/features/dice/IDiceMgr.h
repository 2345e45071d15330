#pragma once

// The dice duels of a party room, as the dice window asks for them (features/rooms/UIDice.h).

#include <cstdint>
#include <string>
#include <vector>

#include "app/InterfaceMgr.h"

namespace velora {

struct IDiceMgr {
  virtual ~IDiceMgr() = default;
  /// Challenges somebody for a drink of type 2, 3 or 4.
  virtual void sendDiceReq(int /*wineType*/, std::uint32_t /*opponent*/) {}
  /// A flag for each die, 1 to throw it again; asks for the result, too.
  virtual void sendDiceReset(const std::vector<std::uint32_t>& /*again*/) {}
  virtual void sendResultReq() {}
  /// Of somebody in the room; empty for everybody else.
  virtual std::string nameOf(std::uint32_t /*uin*/) const { return ""; }
  /// From a duel's beginning until the player has seen who won: nothing else begins meanwhile.
  virtual bool isDuelling() const { return false; }
  /// Whether there is a table for them.
  virtual bool hasTable() const { return false; }
};

inline Slot<IDiceMgr> g_diceMgr;

}  // namespace velora
