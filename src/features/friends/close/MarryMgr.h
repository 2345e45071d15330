#pragma once

// The player's marriage to a friend, the mate: proposal, engagement, invitations to the wedding, divorce. The
// server decides each step. Nothing in the game begins one yet.

#include <cstdint>
#include <string>
#include <vector>

#include "features/friends/close.schema.h"
#include "features/friends/codes.schema.h"
#include "features/friends/marriage.schema.h"
#include "features/messages/messages.schema.h"
#include "shell/Act.h"

namespace velora {

class MarryMgr {
 public:
  static constexpr std::uint32_t ITEM_DIVORCE_ID = 12036;

  std::uint32_t marryStatus = cspkg::CS_MARRY_SINGLE;
  std::uint32_t marryUin = 0;
  std::uint32_t marryStartTime = 0;  // when the proposal was accepted, in seconds
  bool isMarryActive = false;        // the engagement runs
  bool hidden = false;               // others don't see who the mate is
  bool invited = false;
  std::string invitationContent;

  void takeState(const cspkg::CSDearFriendGetDearFriendRsp& state);

  void sendProposal(std::uint32_t uin, const std::string& text);
  /// Answers a proposal, which is a message of the message centre.
  void sendAgreeProposal(std::uint32_t uin, bool agree, const cspkg::CSMessageID& proposal);
  void sendDivorce(std::uint32_t uin);
  void sendHideMate(bool hide);

  /// Picks a friend for the next invitation.
  void addIntoApplyList(std::uint32_t uin);
  void removefromApplyList(std::uint32_t uin) { std::erase(toInvite_, uin); }
  void sendInvite();
  /// Who was invited since the game began.
  const std::vector<std::uint32_t>& vecInviteList() const { return invitedFriends_; }
  bool hasInvited(std::uint32_t uin) const;
  /// Asks whom the server has on the list. Nobody needs to know yet.
  void sendGetInviteList();

  /// Whether a wedding needs furniture of this kind.
  static bool isNeedStyle(std::uint32_t type, std::uint32_t subType);

 private:
  template <class Request, class Answer>
  void send(Request cspkg::CSFrdMarryUnion::*request, typename Request::Value value,
            Answer cspkg::CSFrdMarryUnion::*answer, std::function<void(const typename Answer::Value&)> take);
  void onAgreed(bool engaged, const cspkg::CSMessageID& proposal);
  void onDivorced(std::uint32_t uin);

  std::vector<std::uint32_t> toInvite_, invitedFriends_;
  Busy busy_;
  Scope scope_;
};

}  // namespace velora
