// Friend requests at parties. Everybody in the world is everybody's friend from the beginning, but for the
// strangers: they are met at parties and in chats.

#include <algorithm>

#include "features/party/friend-requests.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"
#include "sandbox/Treats.h"

namespace velora::sandbox {

namespace {

using rtppkg::CSPlayer;
using rtppkg::CSPlayerRelationUnion;
using rtppkg::CSTcpPkgBody;

// Kept with each player. make() writes the tie into both lists, so a lookup in either one is
// enough.
struct MadeFriends {
  static constexpr const char* kName = "made friends";
  std::vector<std::uint32_t> uins;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(MadeFriends, uins)
};

/// Of a room: who has asked whom.
struct FriendRequests {
  static constexpr const char* kName = "friend requests";
  static constexpr bool kUnwritten = true;
  // Each pair is (who asked, who was asked). ask() adds it, and answer() or the departure of the
  // one asked removes it.
  std::vector<std::pair<std::uint32_t, std::uint32_t>> all;
};

class FriendshipAnswers : public Answers, public Friendship {
 public:
  explicit FriendshipAnswers(World& world) : Answers(world) {
    on(&CSTcpPkgBody::relation, &CSPlayerRelationUnion::addReqToInvitee,
       [this](Room& room, CSPlayer& who, const rtppkg::CSPlayerRelationAddReqToInvitee& asked) {
         ask(room, who, asked.toUin.low());
         return true;
       });
    on(&CSTcpPkgBody::relation, &CSPlayerRelationUnion::addReqToInivtor,
       [this](Room& room, CSPlayer& who, const rtppkg::CSPlayerRelationAddReqToInvitor& answered) {
         answer(room, who, answered.fromUin.low(), answered.result == rtppkg::RELATION_RESULT_ACCEPT);
         return true;
       });
  }

  void roomLeft(Room& room, std::uint32_t uin) override {
    // Requests made to the one who leaves are dropped. Those the leaver has made stay, so they can
    // still be answered by whoever was asked.
    std::erase_if(room.states.of<FriendRequests>().all,
                  [uin](const auto& each) { return each.second == uin; });
  }

  std::vector<std::uint32_t> made(Player& player) override { return player.of<MadeFriends>().uins; }
  bool areFriends(Player& player, std::uint32_t other) override {
    // The lists matter only when at least one of the two is a stranger. Any other pair counts as
    // friends without an entry.
    if (roleOf(player.uin) != Role::Stranger && roleOf(other) != Role::Stranger) return true;
    const auto& uins = player.of<MadeFriends>().uins;
    return std::ranges::find(uins, other) != uins.end();
  }

  void make(std::uint32_t one, std::uint32_t other) override {
    // This check keeps a second acceptance, for instance after both have asked each other, from
    // listing the same friend twice.
    if (areFriends(world().player(one), other)) return;
    world().player(one).of<MadeFriends>().uins.push_back(other);
    world().player(other).of<MadeFriends>().uins.push_back(one);
  }

  void ask(Room& room, CSPlayer& who, std::uint32_t to) override {
    const std::uint32_t from = who.uin.low();
    auto& asked = room.states.of<FriendRequests>().all;
    // The first reason that applies wins: already friends, then not in this room, then the same
    // request still open. 0 means nothing stands against it. A request in the opposite direction
    // is a different pair and doesn't count as a repetition.
    const std::uint32_t why = areFriends(world().player(from), to)
                                  ? rtppkg::RELATION_ADD_FAILED_REASON_HAS_BEEN_FRIENDS
                              : !room.member(to) ? rtppkg::RELATION_ADD_FAILED_REASON_OFFLINE
                              : std::ranges::find(asked, std::pair(from, to)) != asked.end()
                                  ? rtppkg::RELATION_ADD_FAILED_REASON_INVITE_TWICE
                                  : 0;
    if (why != 0) {
      return rooms().tell(from, &CSTcpPkgBody::relation, &CSPlayerRelationUnion::failToAddRsp,
                          {.uin = wire::UInt64(0, to), .result = why});
    }
    // The pair is recorded before anybody is told, because answer() ignores whoever has no open
    // request. So an answer finds its request however soon it comes.
    asked.emplace_back(from, to);
    rooms().tell(to, &CSTcpPkgBody::relation, &CSPlayerRelationUnion::forwardAddReq, {.fromUin = who.uin});
    rooms().tell(from, &CSTcpPkgBody::relation, &CSPlayerRelationUnion::succToAddRsp,
                 {.uin = wire::UInt64(0, to)});
    world().the<Company>().addressed(room, to, from, Company::Call::Friendship);
  }

  void answer(Room& room, CSPlayer& who, std::uint32_t from, bool yes) override {
    // Erasing is also the check: the count is 0 when no such request is open. It uses the request
    // up, so a second answer changes nothing, and after a refusal the same player may ask again.
    if (std::erase(room.states.of<FriendRequests>().all, std::pair(from, who.uin.low())) == 0)
      return;  // nobody asked
    if (yes) make(from, who.uin.low());
    rooms().tell(from, &CSTcpPkgBody::relation, &CSPlayerRelationUnion::addRsp,
                 {.fromUin = who.uin,
                  .result = yes ? std::uint32_t{rtppkg::RELATION_RESULT_ACCEPT}
                                : std::uint32_t{rtppkg::RELATION_RESULT_REJECT}});
  }

 private:
  OpenRooms& rooms() const { return world().the<OpenRooms>(); }
};

const Joins<FriendshipAnswers> joins;

}  // namespace

}  // namespace velora::sandbox
