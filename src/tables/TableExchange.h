#pragma once

// Asks the game server for the configuration tables and reads its answer.

#include "tables/IResState.h"
#include "wire/ByteBuffer.h"
#include "wire/game.schema.h"

namespace velora {

/// The request. It names the set that the game holds already, if that is complete.
cspkg::CSPkg makeTableRequest();

struct TableReply {
  enum class Outcome { Unreadable, Refused, Tables };
  Outcome outcome = Outcome::Unreadable;
  /// With Tables: the whole set, for ResManager::onCSResource.
  ResSet tables;
};

/// Reads the body of a reply. The tables stand behind its package.
TableReply readTableReply(wire::ByteBuffer& body);

}  // namespace velora
