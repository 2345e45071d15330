#pragma once

// The heart of a vampire who has drunk. A tap costs stamina and lets it grow; what it gives falls on the
// floor beside it.
//
// A heart sends one request at a time, and what the server answers counts, also when the vampire has gone.
// The server answers the same again to who asks again: after an answer was lost, nobody knows whether its
// gains are in the balances already, so they are asked for instead of being dropped.

#include "actors/Actor.h"
#include "app/GameServer.h"
#include "features/vampires/guests.schema.h"

namespace velora {

class VampireExpIcon : public HeadIcon {
 public:
  explicit VampireExpIcon(Actor& vampire);
  void onClick() override;
  Collected collected() const override { return Heart; }

 private:
  void answered(const cspkg::CSGuestScorePkg* reply, ServerReply::End end);
  /// After a lost answer: the vampire may leave before anybody taps again.
  void askWhetherGrown() const;
  void take(const cspkg::CSVampireUpgradeRsp& gains);
  void drop(const cspkg::CSVampireUpgradeRsp& gains) const;
  void flyToRating();

  const Ref<Actor> vampire_;  // who may have left
  const std::uint32_t id_;    // as which it came
  bool asked_ = false, lost_ = false;
};

}  // namespace velora
