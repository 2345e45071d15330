#pragma once

// The vampire war: thirty seconds in the player's own club, cleared of its guests and of what stands in the
// middle. People flee from evil vampires, who bite whom they reach; who is bitten to death becomes one of
// them. A tap hurts a vampire, the second one kills it, and when the last has fallen a larger wave comes.
//
//   rt::the<VampireWarManager>().startWarReal();
//
// Who is still alive in the end wins the prize. Afterwards the club is as before. The evil vampires that are
// about have no way in yet: a tap on one says so (club/Controller.h).
//
// The fighters' states are in VampireWarStates.h, the countdown and the prize in VampireWarScreens.h.

#include <vector>

#include "actors/Actor.h"
#include "club/Controller.h"
#include "features/vampires/war.schema.h"
#include "shell/Act.h"

namespace velora {

class VampireWarManager {
 public:
  static constexpr int WARTIME = 30;  // seconds

  VampireWarManager();

  /// Nothing happens outside the own club, and while it is being furnished.
  void startWarReal();
  bool isRunning() const { return running_; }
  /// Seconds left.
  int timerCount() const { return timerCount_; }

  // --- for the fighters ---

  /// Whom a vampire can still hunt: people whom none is biting.
  const std::vector<Ref<Actor>>& getHumanList() const { return m_humanList; }
  Ref<Actor> getRandomHuman() const;
  /// Begins a bite, and ends it again for both.
  void bite(Actor& vampire, const Ref<Actor>& human);

 private:
  struct Taps : BaseControllerState {
    void onTap(rt::Point stage) override;
  };

  void begin();
  void generateVWar(const std::vector<const cspkg::CSResNPCAction*>& looks);
  Ref<Actor> add(int look, RoomTile tile, int state);
  void addVampires(int count);
  RoomTile getFreePoint() const;
  bool onHitScreen(rt::Point stage);
  void tick();

  void onKilled(Actor& actor);
  void vampireDied(const Ref<Actor>& vampire);
  void humanDied(const Ref<Actor>& human);
  void vampireReborn();

  void endVampireWar();
  void onKillVampire(const cspkg::CSKillEvilVampireRsp& prize);
  void endGame();

  bool running_ = false;
  int timerCount_ = 0;
  int m_nVampireNum = 0, m_liveHuman = 0;  // alive; those who are being bitten too
  int m_reBornTrun = 0;                    // waves so far
  std::vector<Ref<Actor>> m_humanList;
  Taps taps_;
  BaseControllerState* before_ = nullptr;  // what the controller's state does in building mode
  Scope war_;                              // of this war
  Scope scope_;
};

}  // namespace velora
