#pragma once

// How the features' rules send a player a message. It waits under the message button until the player has
// answered it:
//
//   world().the<Postbox>().post(player, {.msgType = cspkg::CS_MSGTYPE_GIFT_PACKAGE, .itemId = package});

#include "features/messages/messages.schema.h"
#include "sandbox/Player.h"

namespace velora::sandbox {

struct Postbox {
  virtual ~Postbox() = default;
  /// The message gets its number and its time here.
  virtual void post(Player&, cspkg::CSMessage) {}
  /// Takes back all of a kind (CS_MSGTYPE_) that are not true any more.
  virtual void takeBack(Player&, std::uint32_t /*type*/) {}
  /// Tells the player that there is an answer on the board of this club.
  virtual void postNotice(Player&, std::uint32_t /*owner*/) {}
};

}  // namespace velora::sandbox
