#pragma once

// The vampires who come as guests. The day's rating invites them: a window tells so, and when it has closed
// they walk in, drink (NeutralVampire.h) and show a heart (VampireExpIcon.h).
//
// They come only into the player's own club, when nobody is furnishing it. Elsewhere the window waits. Who
// had to leave the floor for a visit or for furniture, with the heart still to be taken, comes back with it.

#include <array>
#include <deque>
#include <map>

#include "actors/Actor.h"
#include "features/vampires/IVampires.h"
#include "features/vampires/guests.schema.h"

namespace velora {

class VampireGuests : public IVampireGuests, public IVampires {
 public:
  VampireGuests();

  /// By kind; id 0 for one that has not come yet.
  std::array<cspkg::CSNeutralVampire, 5> neutralVampire;
  int getEvaluationLevel() const override;
  int getEvaluationMax() const override;

  /// What it spends is pending from now on.
  void vampireCame(std::uint32_t id, std::uint32_t money) override;
  void findUnheard(int ratingBefore) override;
  void setEvil(std::uint32_t id) override { evil_ = id; }
  bool atWar() const override;
  std::uint32_t evil() const { return evil_; }

  /// How the player's five stand.
  void onOwned(const cspkg::CSNeutralVampireList& kinds);
  /// One of the player's five has experience, and maybe a new row now. The player hears of a new level.
  void grown(const cspkg::CSNeutralVampire& now);
  void heartTaken(const Actor& vampire);

 private:
  struct Invitation {
    std::uint32_t id = 0, money = 0;
  };
  static bool canCome();
  /// Lets the window of the next one wait for its turn among the boxes.
  void announce();
  Ref<rt::DisplayObject> welcome();
  void letIn(const Invitation& who);
  /// Without money it has drunk already.
  void comeIn(std::uint32_t id, const std::any& money);
  /// The floor is about to be cleared.
  void sendAway();

  std::deque<Invitation> waiting_;
  std::vector<WeakRef<Actor>> loving_;            // whose hearts are still to be taken
  std::vector<std::uint32_t> away_;               // those who come back
  std::map<std::uint32_t, std::int64_t> cameAt_;  // by kind, the server's time in ms
  bool announced_ = false;                        // the first one's window has its turn soon
  std::uint32_t evil_ = 0;
  Scope scope_;
};

}  // namespace velora
