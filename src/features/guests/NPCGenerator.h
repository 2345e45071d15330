#pragma once

// Sends guests into the player's club: mostly plain ones, now and then a special guest who has been won
// (UnlockNPCManager). It runs between GENERATOR_GUEST_START and GENERATOR_GUEST_STOP.
//
// Nobody counts the guests: who finds the bar full goes again at the door.

#include <vector>

#include "app/InterfaceMgr.h"

namespace velora {

class NPCGenerator : public INPCGenerator {
 public:
  NPCGenerator();

  /// In ms, from one guest to the next, however large the club is.
  static constexpr int generateTime() { return 2000; }

  void startGenerate();
  void stopGenerate() { timer_.end(); }
  void createRandomActor(int guests = 3, int tries = 10) override;

 private:
  void createGuest();
  /// The looks of plain guests.
  static std::vector<int> guestNPCs();

  Subscription timer_;
  Scope scope_;
};

}  // namespace velora
