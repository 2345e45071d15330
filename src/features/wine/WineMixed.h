#pragma once

// The mixing queue: ten places, of which the glass opens so many. The first batch is being mixed while the
// others wait. Behind what the server has stand the batches that the player has picked since.
//
// Some places are special. Marks belong to places: they move up when a batch is done, and stay when one is
// taken out.

#include <array>
#include <cstdint>
#include <vector>

#include "features/wine/WineRules.h"
#include "features/wine/WineStore.h"
#include "features/wine/mixing.schema.h"

namespace velora {

/// A place of the queue, as screens show it.
struct WineMixingInfo {
  enum State {
    MIX_STATE_MIXING = 1,  // the first batch of the server's queue
    MIX_STATE_RUN,         // one that waits there
    MIX_STATE_PREPARE,     // one that the player has picked
    MIX_STATE_FREE,
    MIX_STATE_OPEN,  // the next glass brings it
    MIX_STATE_NONE
  };
  State mixState = MIX_STATE_NONE;
  int index = 0;  // from 0
  int id = 0;     // of the drink, 0 for none
  int level = 0;
  double mixTime = 0;     // seconds that it still takes
  int totalTime = 0;      // of a whole batch
  int upNeedClubLvl = 0;  // for the next glass
  bool leaving = false;   // the player has taken it out, and the server is to be told
  bool refused = false;   // the server would not have it
  cspkg::CSSpecialWineQueueElement specialElement;
};

class WineMixed {
 public:
  explicit WineMixed(WineStore& store) : store_(store) {}

  struct Batch {
    enum State {
      AtServer,
      Sent,    // asked for, not answered
      Picked,  // still to be sent
      Refused  // stays to be seen until the player takes it out or picks another one
    };
    enum Leaving { Stays, Marked, Asked };  // the player has taken it out, and the server is asked to
    int wineID = 0;
    State state = Picked;
    Leaving leaving = Stays;
    std::uint32_t stock = 0;  // of its drink, when it was sent
    bool operator==(const Batch&) const = default;
  };
  std::vector<Batch> batches;     // in the order of the places
  std::array<bool, 4> colours{};  // that are open
  int mixGlassID = 0;

  /// A batch that is done, and the mark of its place.
  struct Finished {
    int wineID, level;
    cspkg::CSSpecialWineQueueElement mark;
  };
  enum Certainty {
    AllArrived,  // the server has done all that it was asked
    Unsure       // an answer was lost: what it has not got is picked again
  };
  /// All picks go to the server now: the ids of their drinks.
  std::vector<std::uint32_t> send();
  /// The server would not have what was sent.
  void refuse();
  /// The server is asked to take out the first batch that is marked. -1 when there is none any more.
  int takeOut();
  void tookOut();
  /// Takes the server's queue, and tells what has been finished since the last one.
  std::vector<Finished> take(const cspkg::CSMixingGlass& queue, Certainty certainty = AllArrived);

  std::array<WineMixingInfo, WineRules::kPlaces> slots() const;
  const cspkg::CSSpecialWineQueueElement& firstMark() const { return marks_[0]; }
  /// Places that the glass opens.
  int getMixGlassNum() const;
  /// Batches that were refused leave their places to new ones.
  bool full() const;
  /// The first of them does, if there is one.
  void pick(int wineID);
  int atServer() const;

  /// Seconds until the first batch is done, and all that the server has.
  double firstTime() const;
  double getMixingTime() const;
  /// What the batches cost that the server has not been paid for, without those that it refused.
  std::int64_t getPreMixCost() const;
  int getPreMixTime() const;

  /// Tells the drinks how much of them is on its way.
  void countComing();

 private:
  const cspkg::CSResWine& rowOf(const Batch& batch) const;
  int levelOf(int wineID) const;
  /// How well the server's queue fits if it had got these: 0 for exactly.
  double distance(const std::vector<Batch>& had, const cspkg::CSMixingGlass& queue) const;

  WineStore& store_;
  std::int64_t firstEnd_ = 0, askedAt_ = 0;  // when the first batch is done, and when we last asked, in ms
  std::array<cspkg::CSSpecialWineQueueElement, WineRules::kPlaces> marks_{};
};

}  // namespace velora
