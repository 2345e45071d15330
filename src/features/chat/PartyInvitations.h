#pragma once

// Invitations to parties: each has a box of its own, and gets one answer. Who says yes has a while to get
// there. Entering a room answers all that are open, and closes their boxes.

#include <memory>
#include <vector>

#include "features/chat/ChatSvrMgr.h"
#include "features/chat/ShakeUsrInfo.h"

namespace velora {

class PartyInvitations {
 public:
  static constexpr int INVITE_DELAY = 15'000;  // ms to get there

  /// Goes to a party. False, and the player is told, for the one where they are.
  static bool follow(std::uint32_t room);

  PartyInvitations();
  /// Asks the player.
  void ask(const ShakeUsrInfo& inviter, std::uint32_t room);

 private:
  struct Invitation {
    std::uint32_t inviter, room;
    Scope scope;  // its box, then its time
  };
  void accept(const std::shared_ptr<Invitation>& invitation);
  void answer(const std::shared_ptr<Invitation>& invitation, ChatSvrMgr::Way way);

  std::vector<std::shared_ptr<Invitation>> open_;
  Scope scope_;
};

}  // namespace velora
