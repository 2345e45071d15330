#pragma once

// Making friends in a party room. Who is asked by others finds their requests waiting, the newest first, for
// as long as the player stays.

#include <string>
#include <vector>

#include "base/Scope.h"
#include "features/party/friend-requests.schema.h"

namespace velora {

struct AddFriendMsg {
  std::uint32_t uid = 0;
  std::string name;
};

class PartyFriends {
 public:
  PartyFriends();

  /// Somebody in the room asks the player.
  void onAddFrienReq(std::uint32_t from);
  /// Asks somebody in the room.
  static void sendAddFriend(std::uint32_t uin);
  int waiting() const { return static_cast<int>(asked_.size()); }
  /// The newest request, which does not wait any more; its uid is 0 when there is none.
  AddFriendMsg getOneAddFrindMsg();
  void sendAcceptFriend(std::uint32_t uin, bool accepted);

 private:
  void count() const;
  void haveFriend(std::uint32_t uin);
  void onAnswered(const rtppkg::CSPlayerRelationAddRsp& answer);

  std::vector<AddFriendMsg> asked_;  // the newest last
  bool hasNewFriends_ = false;       // whom the lists don't know yet
  Scope scope_;
};

}  // namespace velora
