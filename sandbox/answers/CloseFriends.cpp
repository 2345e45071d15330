// Close friends: a tie begins when one player asks and the other agrees.
//
// Intimacy doesn't grow here yet. So no tie gets beyond the first level, and nobody is close enough to marry.
// Nobody stays away from this world either: calling a friend back brings nothing.

#include <algorithm>

#include "app/GDef.h"
#include "features/friends/close/CloseRules.h"
#include "features/friends/codes.schema.h"
#include "features/friends/friends.schema.h"
#include "features/friends/marriage.schema.h"
#include "features/messages/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Closeness.h"
#include "sandbox/People.h"
#include "sandbox/Postbox.h"

namespace velora::sandbox {

namespace {

using cspkg::CSFrdMarryUnion;
using cspkg::CSPkgBody;

struct Ties {
  static constexpr const char* kName = "closeFriends";
  std::vector<std::uint32_t> friends;
  std::vector<std::uint32_t> applicants;  // who wait for the player's answer
  bool ever = false;                      // there has been one
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Ties, friends, applicants, ever)
};

bool holds(const std::vector<std::uint32_t>& uins, std::uint32_t uin) {
  return std::ranges::find(uins, uin) != uins.end();
}

class CloseFriends : public Answers, public Closeness {
 public:
  explicit CloseFriends(World& world) : Answers(world) {
    on(&CSPkgBody::dearFriend, &cspkg::CSDearFriendCmd::actionReq, &cspkg::CSDearFriendCmd::actionRsp,
       [this](Player& player, const cspkg::CSDearFriendActionReq& asked,
              cspkg::CSDearFriendActionRsp& answer) {
         answer = {.type = asked.type, .errorCode = cspkg::CS_DEAR_FRIEND_ERROR_GENERAL};
         for (const std::uint32_t uin : asked.uin) {
           answer.id = uin;
           answer.errorCode = act(player, uin, asked.type);
           if (answer.errorCode != cspkg::CS_DEAR_FRIEND_ERROR_OK) return false;
         }
         return !asked.uin.empty();
       });
    on(&CSPkgBody::tips, &cspkg::CSTipsUnion::tipsReq, &cspkg::CSTipsUnion::tipsRsp,
       [this](Player& player, const cspkg::CSTipsReq& asked, cspkg::CSTipsRsp&) {
         if (!isFriend(player, asked.uin)) refuse("nobody to call back");
         return true;
       });

    refuseMarriage(&CSFrdMarryUnion::proposalReq, [this](Player& player, const cspkg::CSProposal& asked) {
      constexpr std::uint32_t kLevel = 25;
      return player.level < kLevel                            ? cspkg::CS_MARRY_ERROR_LOW_LEVEL_SELF
             : !isFriend(player, asked.uin)                   ? cspkg::CS_MARRY_ERROR_UNKNOW
             : this->world().player(asked.uin).level < kLevel ? cspkg::CS_MARRY_ERROR_LOW_LEVEL_FRD
                                                              : cspkg::CS_MARRY_ERROR_LOW_CLOSE;
    });
    const auto nobodyAsked = [](Player&, const auto&) { return cspkg::CS_MARRY_ERROR_NO_PROPOSAL; };
    refuseMarriage(&CSFrdMarryUnion::agreeReq, nobodyAsked);
    refuseMarriage(&CSFrdMarryUnion::divorceReq, nobodyAsked);
    refuseMarriage(&CSFrdMarryUnion::inviteReq, nobodyAsked);
    refuseMarriage(&CSFrdMarryUnion::hiddenReq, nobodyAsked);
    on(&CSPkgBody::marry, &CSFrdMarryUnion::inviteListReq, &CSFrdMarryUnion::inviteListRsp,
       [](Player&, std::uint32_t, cspkg::CSInviteList&) { return true; });
  }

  std::uint32_t highest(Player& player) override { return player.of<Ties>().friends.empty() ? 0 : kFirst; }
  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    constexpr std::uint32_t kFreely = 3;  // up to here intimacy alone decides
    const Ties& ties = player.of<Ties>();
    for (const std::uint32_t uin : ties.friends) {
      club.dearFriendInfo.friendUin.push_back({.friendUin = uin, .upgradeLevel = kFreely});
    }
    club.dearFriendInfo.hasAddedDearFriend = ties.ever;
  }

 private:
  static constexpr std::uint32_t kFirst = 1;

  /// Everybody is a friend of everybody, but for the official account.
  bool isFriend(const Player& player, std::uint32_t uin) const {
    return uin != player.uin && uin != GDef::TECHER_MIREL && world().knows(uin);
  }

  template <class Request, class Why>
  void refuseMarriage(Request CSFrdMarryUnion::*request, Why why) {
    on(&CSPkgBody::marry, request, &CSFrdMarryUnion::errorRsp,
       [why](Player& player, const auto& asked, std::uint32_t& error) {
         error = why(player, asked);
         return false;
       });
  }

  int act(Player& player, std::uint32_t uin, std::uint32_t type) {
    if (!isFriend(player, uin)) return cspkg::CS_DEAR_FRIEND_ERROR_NOT_FRIEND;
    Player& other = world().player(uin);
    switch (type) {
      case cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_APPLY:
        return apply(player, other);
      case cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_DENY:
      case cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_AGREE:
        return answer(player, other, type);
      case cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_DIMISS:
        if (!holds(player.of<Ties>().friends, uin)) return cspkg::CS_DEAR_FRIEND_ERROR_ALREADY_DISMISSED;
        std::erase(player.of<Ties>().friends, uin);
        std::erase(other.of<Ties>().friends, player.uin);
        tell(other, player, type);
        return cspkg::CS_DEAR_FRIEND_ERROR_OK;
      default:
        return cspkg::CS_DEAR_FRIEND_ERROR_GENERAL;
    }
  }

  int apply(Player& player, Player& other) {
    if (const int error = mayBegin(player, other); error != cspkg::CS_DEAR_FRIEND_ERROR_OK) return error;
    auto& applicants = other.of<Ties>().applicants;
    if (holds(applicants, player.uin)) return cspkg::CS_DEAR_FRIEND_ERROR_OK;
    applicants.push_back(player.uin);
    tell(other, player, cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_APPLY);
    return cspkg::CS_DEAR_FRIEND_ERROR_OK;
  }

  int answer(Player& player, Player& applicant, std::uint32_t type) {
    if (std::erase(player.of<Ties>().applicants, applicant.uin) == 0) {
      return cspkg::CS_DEAR_FRIEND_ERROR_GENERAL;
    }
    if (type == cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_AGREE) {
      if (const int error = mayBegin(player, applicant); error != cspkg::CS_DEAR_FRIEND_ERROR_OK)
        return error;
      join(player, applicant.uin);
      join(applicant, player.uin);
    }
    tell(applicant, player, type);
    return cspkg::CS_DEAR_FRIEND_ERROR_OK;
  }

  static void join(Player& player, std::uint32_t uin) {
    player.of<Ties>().friends.push_back(uin);
    player.of<Ties>().ever = true;
  }

  static int mayBegin(Player& one, Player& other) {
    if (holds(one.of<Ties>().friends, other.uin)) return cspkg::CS_DEAR_FRIEND_ERROR_ALREADY_BEEN;
    return isFull(one) || isFull(other) ? cspkg::CS_DEAR_FRIEND_ERROR_FULL : cspkg::CS_DEAR_FRIEND_ERROR_OK;
  }
  static bool isFull(Player& player) {
    const Person* person = findPerson(player.uin);
    const std::uint32_t most = CloseRules::ofClub(static_cast<int>(player.level)) +
                               CloseRules::ofMembership(person ? person->vip : 0);
    return player.of<Ties>().friends.size() >= most;
  }

  void tell(Player& player, const Player& by, std::uint32_t type) {
    world().the<Postbox>().post(player, {.opUin = wire::UInt64(std::uint64_t{by.uin}), .msgType = type});
  }
};

const Joins<CloseFriends> joins;

}  // namespace

}  // namespace velora::sandbox
