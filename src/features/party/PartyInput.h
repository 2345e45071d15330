#pragma once

#include "club/Controller.h"

namespace velora {

/// What the player's hand does in a room.
class PartyInput : public ControllerStateNormal {
 public:
  void onTap(rt::Point stage) override;
  void onShake() override {}
};

}  // namespace velora
