// Close friends: a tie begins when one player asks and the other agrees.
//
// Intimacy grows by what friends do for each other, such as in the garden. No tie gets beyond the third
// level, for which nobody is asked, and nobody is close enough to marry. Nobody stays away from this world
// either: calling a friend back brings nothing.

#include <algorithm>
#include <map>
#include <utility>

#include "app/GDef.h"
#include "features/friends/close/CloseRules.h"
#include "features/friends/codes.schema.h"
#include "features/friends/friends.schema.h"
#include "features/friends/marriage.schema.h"
#include "features/messages/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Closeness.h"
#include "sandbox/Members.h"
#include "sandbox/People.h"
#include "sandbox/Postbox.h"

namespace velora::sandbox {

namespace {

using cspkg::CSFrdMarryUnion;
using cspkg::CSPkgBody;

// Keeps close friendships, a tie between two players being stored as an entry in the Ties of both.
// A request runs through act, which checks the target and then asks, answers or ends. apply leaves
// the asker's uin with the other player, answer works only if it finds that uin, and mayBegin is
// consulted at both steps. settle gives some accounts their friends without any question. Other
// features reach friends, levels and intimacy through Closeness, and marriage requests are
// answered here with errors.
struct Ties {
  static constexpr const char* kName = "closeFriends";
  std::vector<std::uint32_t> friends;
  std::vector<std::uint32_t> applicants;  // who wait for the player's answer
  bool ever = false;                      // there has been one
  std::map<std::uint32_t, std::uint32_t> intimacy;
  bool settled = false;  // has the close friends that belong to the account
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Ties, friends, applicants, ever, intimacy, settled)
};

/// Two neighbours are close friends of the account that owns something of each kind.
constexpr std::uint32_t kEverybodysFriends[] = {640320016, 640320019};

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
         // Players are handled in order, and the first error ends the request with its code and
         // the uin concerned. The tests expect false to undo what was done for earlier ones: when
         // 10001 asks 55555 and then itself, 55555 keeps no question. A list that names nobody
         // also ends as false, with the general error set above.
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

    // isFriend has to come before world().player(asked.uin), so that an unknown uin is turned away
    // before it is looked up. Whoever passes the three checks still gets LOW_CLOSE, so a proposal
    // ends in an error in any case.
    refuseMarriage(&CSFrdMarryUnion::proposalReq, [this](Player& player, const cspkg::CSProposal& asked) {
      return player.level < CloseRules::kMarriage ? cspkg::CS_MARRY_ERROR_LOW_LEVEL_SELF
             : !isFriend(player, asked.uin)       ? cspkg::CS_MARRY_ERROR_UNKNOW
             : this->world().player(asked.uin).level < CloseRules::kMarriage
                 ? cspkg::CS_MARRY_ERROR_LOW_LEVEL_FRD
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

  void begin(Player& player) override { settle(player); }
  void passTime(Player& player, std::uint32_t) override { settle(player); }

  std::uint32_t highest(Player& player) override {
    std::uint32_t most = 0;
    const Ties& ties = player.of<Ties>();
    // Intimacy is read for current friends alone, so what grow has gathered with somebody else
    // does not count here. Without friends the result is 0.
    for (const std::uint32_t uin : ties.friends) most = std::max(most, levelOf(intimacyOf(ties, uin)));
    return most;
  }
  std::vector<std::uint32_t> friendsOf(Player& player) override { return player.of<Ties>().friends; }
  bool hadFriend(Player& player) override { return player.of<Ties>().ever; }
  void grow(Player& one, Player& other, std::uint32_t by) override {
    // Both sides get the same amount, which keeps the two counts of a pair in step. The pairs hold
    // pointers so that the players themselves change, not copies. No tie is required: an entry
    // starts at 0, and intimacy gathered beforehand counts once the two are friends.
    for (const auto& [player, uin] : {std::pair(&one, other.uin), std::pair(&other, one.uin)}) {
      std::uint32_t& intimacy = player->of<Ties>().intimacy[uin];
      intimacy = clampedSum(intimacy, by);
    }
  }
  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    const Ties& ties = player.of<Ties>();
    for (const std::uint32_t uin : ties.friends) {
      club.dearFriendInfo.friendUin.push_back(
          {.friendUin = uin, .value = intimacyOf(ties, uin), .upgradeLevel = CloseRules::kFreely});
    }
    club.dearFriendInfo.hasAddedDearFriend = ties.ever;
  }

 private:
  void settle(Player& player) {
    // The flag is set before anything is checked, so the rest runs once per player. Whoever has a
    // full list at that moment does not get these friends later either.
    if (std::exchange(player.of<Ties>().settled, true)) return;
    if (isFull(player)) return;
    // Only this player's side is written; the other side adds its own when that player is settled.
    // Room is checked once, before the loops, and not for each friend.
    if (roleOf(player.uin) == Role::Everything) {
      for (const std::uint32_t uin : kEverybodysFriends) join(player, uin);
    } else if (std::ranges::find(kEverybodysFriends, player.uin) != std::end(kEverybodysFriends)) {
      for (const Person& person : people()) {
        if (roleOf(person.uin) == Role::Everything) join(player, person.uin);
      }
    }
  }

  static std::uint32_t intimacyOf(const Ties& ties, std::uint32_t uin) {
    const auto found = ties.intimacy.find(uin);
    return found == ties.intimacy.end() ? 0 : found->second;
  }
  // The level is the number of rows whose threshold is reached, so the order of the rows does not
  // matter. If the thresholds were 0, 100 and 300, an intimacy of 150 would give 2. kFreely caps
  // the result.
  std::uint32_t levelOf(std::uint32_t intimacy) const {
    const auto reached = std::ranges::count_if(
        world().tables().closeFriend, [&](const auto& level) { return level.experience <= intimacy; });
    return std::min(static_cast<std::uint32_t>(reached), CloseRules::kFreely);
  }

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
        // Ending needs no consent. Both sides are cleared before the other player is told, so a
        // second ending, from whichever side, finds no friend and gets this error.
        if (!holds(player.of<Ties>().friends, uin)) return cspkg::CS_DEAR_FRIEND_ERROR_ALREADY_DISMISSED;
        part(player, uin);
        part(other, player.uin);
        tell(other, player, type);
        return cspkg::CS_DEAR_FRIEND_ERROR_OK;
      default:
        return cspkg::CS_DEAR_FRIEND_ERROR_GENERAL;
    }
  }

  int apply(Player& player, Player& other) {
    if (const int error = mayBegin(player, other); error != cspkg::CS_DEAR_FRIEND_ERROR_OK) return error;
    auto& applicants = other.of<Ties>().applicants;
    // Asking again while the first question waits succeeds, without a second entry or message.
    if (holds(applicants, player.uin)) return cspkg::CS_DEAR_FRIEND_ERROR_OK;
    applicants.push_back(player.uin);
    tell(other, player, cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_APPLY);
    return cspkg::CS_DEAR_FRIEND_ERROR_OK;
  }

  int answer(Player& player, Player& applicant, std::uint32_t type) {
    // The entry proves that the applicant has asked. Removing it here means that one question is
    // answered once, and that agreeing unasked is an error.
    if (std::erase(player.of<Ties>().applicants, applicant.uin) == 0) {
      return cspkg::CS_DEAR_FRIEND_ERROR_GENERAL;
    }
    if (type == cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_AGREE) {
      // Checked again, since either list may have filled up after the question was asked.
      if (const int error = mayBegin(player, applicant); error != cspkg::CS_DEAR_FRIEND_ERROR_OK)
        return error;
      join(player, applicant.uin);
      join(applicant, player.uin);
    }
    tell(applicant, player, type);
    return cspkg::CS_DEAR_FRIEND_ERROR_OK;
  }

  static void join(Player& player, std::uint32_t uin) {
    Ties& ties = player.of<Ties>();
    // settle can meet a friend who is in the list already, and a duplicate would use up room in
    // isFull.
    if (!holds(ties.friends, uin)) ties.friends.push_back(uin);
    ties.ever = true;
  }
  static void part(Player& player, std::uint32_t uin) {
    std::erase(player.of<Ties>().friends, uin);
    // Intimacy goes with the tie, so the same two start again from 0, while ever stays true.
    player.of<Ties>().intimacy.erase(uin);
  }

  int mayBegin(Player& one, Player& other) const {
    if (holds(one.of<Ties>().friends, other.uin)) return cspkg::CS_DEAR_FRIEND_ERROR_ALREADY_BEEN;
    return isFull(one) || isFull(other) ? cspkg::CS_DEAR_FRIEND_ERROR_FULL : cspkg::CS_DEAR_FRIEND_ERROR_OK;
  }
  bool isFull(Player& player) const {
    const std::uint32_t most = CloseRules::ofClub(static_cast<int>(player.level)) +
                               world().the<Members>().rightsOf(player).closeFriend;
    return player.of<Ties>().friends.size() >= most;
  }

  void tell(Player& player, const Player& by, std::uint32_t type) {
    // The request's type serves as the message's type unchanged, because actions are named by the
    // same CS_MSGTYPE values.
    world().the<Postbox>().post(player, {.opUin = wire::UInt64(std::uint64_t{by.uin}), .msgType = type});
  }
};

const Joins<CloseFriends> joins;

}  // namespace

}  // namespace velora::sandbox
