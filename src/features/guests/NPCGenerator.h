#pragma once

// Sends guests into the player's club: mostly plain ones, now and then a friend, or a special guest who has
// been won (UnlockNPCManager). It runs between GENERATOR_GUEST_START and GENERATOR_GUEST_STOP.
//
// Nobody counts the guests: who finds the bar full goes again at the door. No two who look alike are there at
// once, and so never two traders.

#include <map>
#include <set>
#include <vector>

#include "actors/Actor.h"
#include "features/vampires/IVampires.h"

namespace velora {

class NPCGenerator : public INPCGenerator {
 public:
  NPCGenerator();

  /// In ms, from one guest to the next, however large the club is.
  static constexpr int generateTime() { return 2000; }

  void startGenerate();
  void stopGenerate() { timer_.end(); }
  void createRandomActor(int guests = 3, int tries = 10) override;
  void setEvilVampireID(std::uint32_t id);
  /// Who works here does not come as a guest, and goes if he is one.
  void setFriendInScene(std::uint32_t uin, bool here) override;

 private:
  struct Look {
    int npcID = 0;
    std::uint32_t special = 0;  // the special guest who has it, or 0
  };
  void createGuest();
  void createFriend();
  Ref<Actor> sendIn(const Look& look, RoomTile tile, int direction, int state, std::uint32_t uin = 0);
  /// Whether a guest with this look has come and not left yet.
  bool isHere(int npcID) const;
  /// Those of plain guests that are not here.
  std::vector<Look> plainLooks() const;

  std::multiset<std::uint32_t> atWork_;  // friends, and the player; twice while one changes posts
  std::vector<WeakRef<Actor>> sent_;     // all guests, some of whom may have left
  std::map<std::uint32_t, WeakRef<Actor>> visitors_;  // friends who came as guests, and may have left
  enum { None, Announced, Known } evil_ = None;       // the first vampire of whom the server has told
  Subscription timer_;
  Scope scope_;
};

}  // namespace velora
