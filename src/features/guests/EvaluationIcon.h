#pragma once

// The rating star of a guest who liked the drink. A tap collects it, for stamina: the star flies to the day's
// rating, and what the guest leaves falls on the floor beside it (Drops.h).
//
// A star sends one request at a time, and what the server answers counts, wherever guest and player are by
// then.

#include "actors/Actor.h"
#include "app/GuestScore.h"
#include "app/StarRules.h"
#include "features/guests/GuestRules.h"
#include "shell/Act.h"

namespace velora {

/// As they are for the player now.
StarRules starRules();

class EvaluationIcon : public HeadIcon {
 public:
  /// Gives a guest the star that the day's rating still allows, if any.
  static void show(Actor& guest);

  EvaluationIcon(Actor& guest, bool big);
  bool isBig() const { return big_; }
  void onClick() override;
  Collected collected() const override { return big_ ? BigStar : SmallStar; }

 private:
  /// For how many small ones it counts.
  int size() const { return big_ ? StarRules::kBig : 1; }
  Obstacle mayCollect() const;
  void take(const cspkg::CSCollectScoreRsp& stars);
  void drop(const StarGains& gains) const;
  void flyToRating();

  const Ref<Actor> guest_;  // who may have left
  const bool big_;
  Busy busy_;
  bool isTaken_ = false;  // it is the player's
};

}  // namespace velora
