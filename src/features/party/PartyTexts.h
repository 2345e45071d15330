#pragma once

// What the player is told when the party server refuses something.

#include <string>

#include "wire/party.schema.h"

namespace velora {

struct PartyTexts {
  /// "" for what is not told.
  static std::string textOf(const rtppkg::CSErrorPkg& error);
  static void show(const rtppkg::CSErrorPkg& error);
};

}  // namespace velora
