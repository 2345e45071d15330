#pragma once

// What becomes of a request about close friends that was not answered.

#include "app/GameServer.h"

namespace velora {

/// Says why nothing has come of it. Where nobody knows, belongings and ties are as the server has them by
/// then, so that trying again does no harm.
void tellNoAnswer(Scope& scope, ServerReply::End end);

}  // namespace velora
