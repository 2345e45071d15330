#pragma once

#include "club/Controller.h"

namespace velora {

/// What the player's hand does in a room.
class PartyInput : public ControllerStateNormal {
 public:
  bool passesTaps = false;

  void onMouseDown(rt::PointerEvent& event) override;
  void onClick(rt::PointerEvent& event) override;
  void onShake() override {}

 private:
  rt::Point pressed_;
};

}  // namespace velora
