#pragma once

// The heart of a vampire who has drunk. A tap costs stamina and lets it grow; what it gives falls on the
// floor beside it.
//
// A heart sends one request at a time, and what the server answers counts, also when the vampire has gone.
// The server answers the same again to who asks again: after an answer was lost, nobody knows whether its
// gains are in the balances already, so they are asked for instead of being dropped.

#include "actors/Actor.h"
#include "features/vampires/guests.schema.h"
#include "shell/Act.h"

namespace velora {

class VampireExpIcon : public HeadIcon {
 public:
  explicit VampireExpIcon(Actor& vampire);
  void onClick() override;
  Collected collected() const override { return Heart; }

 private:
  void take(const cspkg::CSVampireUpgradeRsp& gains);
  void drop(const cspkg::CSVampireUpgradeRsp& gains) const;
  void flyToRating();

  const Ref<Actor> vampire_;  // who may have left
  const std::uint32_t id_;    // as which it came
  Busy busy_;
  bool doubted_ = false;  // the last tap brought nothing, as far as is known
};

}  // namespace velora
