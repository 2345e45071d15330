#pragma once

// What the player is told when the party server refuses something.

#include "shell/Obstacle.h"
#include "wire/party.schema.h"

namespace velora {

struct PartyTexts {
  /// None for what is not told.
  static Obstacle why(const rtppkg::CSErrorPkg& error);
};

}  // namespace velora
