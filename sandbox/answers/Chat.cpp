// The chat server: shaking for people, lines, invitations to parties, friend requests and black lists.
//
// Nothing is kept for who is not connected; strangers always are (Strangers.cpp). An unanswered request bars
// the next one from the same player to the same one for a minute, but can still be answered later.

#include <algorithm>

#include "features/chat/codes.schema.h"
#include "features/chat/profiles.schema.h"
#include "features/chat/relations.schema.h"
#include "features/chat/shake.schema.h"
#include "features/friends/codes.schema.h"
#include "features/friends/friends.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Chats.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"
#include "sandbox/Profiles.h"
#include "sandbox/Treats.h"
#include "wire/codes.schema.h"

namespace velora::sandbox {

namespace {

using chatsvrpkg::CSChatSvrPkgBody;
using chatsvrpkg::CSPlayerRelationUnion;
using chatsvrpkg::CSShakeUnion;
using cspkg::CSFriendListCmd;

// Counted from the last shake that was granted; exactly 3000 ms later the next one is.
constexpr std::int64_t kBetweenShakes = 3000;  // ms
// In seconds because it is added to Request::since, which comes from world().now().
constexpr std::uint32_t kBarred = 60;          // s

/// Of a player: whom they do not want to hear of.
struct BlackList {
  // Belongs to the one who blocks. It stops others from reaching its owner, not the owner from
  // writing to them; only the shake looks at both sides.
  static constexpr const char* kName = "black list";
  std::vector<std::uint32_t> uins;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(BlackList, uins)
};

/// What players ask each other, until it is answered.
struct Requests {
  // Holds at most one request of a kind from one player to another, since ask() takes out the
  // previous one before it adds any. Room matters to invitations only and is 0 for friendship.
  static constexpr const char* kName = "chat requests";
  static constexpr bool kUnwritten = true;
  enum Kind { Friendship, Invitation };
  struct Request {
    Kind kind;
    std::uint32_t from, to, since, room;
  };
  std::vector<Request> all;
};

struct Shakes {
  // An account without an entry has not shaken yet and need not wait.
  static constexpr const char* kName = "shakes";
  static constexpr bool kUnwritten = true;
  std::map<std::uint32_t, std::int64_t> last;  // ms, by account
};

// The handlers only unpack messages and call the methods of Chats. Results mostly travel as
// separate messages through lines().tell(), to either side, so a handler's true says no more than
// that the message was dealt with. What is sent to somebody goes through mustReach() first, then
// is recorded if it awaits an answer, then told, and at last handed to Strangers.
class ChatAnswers : public Answers, public Chats {
 public:
  explicit ChatAnswers(World& world) : Answers(world) {
    on(&CSChatSvrPkgBody::shake, &CSShakeUnion::shakeReq,
       [this](Player& player, const chatsvrpkg::CSShakeMakeAShakeReq&) {
         shake(player);
         return true;
       });
    on(&CSChatSvrPkgBody::shake, &CSShakeUnion::chatReq,
       [this](Player& player, const chatsvrpkg::CSShakeChatReq& line) {
         say(player, line.toUin, line.content, line.color);
         return true;
       });
    on(&CSChatSvrPkgBody::shake, &CSShakeUnion::invitePartyReq,
       [this](Player& player, const chatsvrpkg::CSShakeInvitePartyReq& asked) {
         // whereIs() gives 0 for who is in no room, so without the first check somebody outside
         // could invite to room 0.
         if (asked.roomId == 0 || rooms().whereIs(player.uin) != asked.roomId) return false;
         invite(player, asked.uin, asked.roomId);
         return true;
       });
    on(&CSChatSvrPkgBody::shake, &CSShakeUnion::forwardInviteRsp,
       [this](Player& player, const chatsvrpkg::CSShakeInvitePartyRsp& answer) {
         // The number is handed on unchanged: what the guest answers as 4 reaches the host as 4.
         answerInvitation(player, answer.uin, static_cast<Way>(answer.result));
         return true;
       });
    on(&CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::addReqToInvitee,
       [this](Player& player, const chatsvrpkg::CSPlayerRelationAddReqToInvitee& asked) {
         // Accounts fill only the low half of these 64-bit numbers; replies are built the same
         // way, with 0 as the high half.
         befriend(player, asked.toUin.low());
         return true;
       });
    on(&CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::addReqToInivtor,
       [this](Player& player, const chatsvrpkg::CSPlayerRelationAddReqToInvitor& answer) {
         // Whatever is not an acceptance counts as a rejection.
         answerRequest(player, answer.fromUin.low(), answer.result == chatsvrpkg::RELATION_RESULT_ACCEPT);
         return true;
       });
    on(&CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::addToBlackListReq,
       [this](Player& player, const chatsvrpkg::CSRelationAddToBlackListReq& asked) {
         auto& uins = player.of<BlackList>().uins;
         // This relies on refuse() not returning; otherwise the number would be listed twice.
         if (isListed(uins, asked.uin)) refuse(chatsvrpkg::ERROR_RELATION_IN_BLACKLIST, asked.uin);
         // A full list is no refusal: the client gets the usual reply with result 1, and the list
         // stays as it was.
         const bool fits = uins.size() < cspkg::CS_MAX_BLACK_LIST_LEN;
         if (fits) uins.push_back(asked.uin);
         lines().tell(player.uin, &CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::addToBlackListRsp,
                      {.uin = asked.uin, .result = fits ? 0u : 1u});
         return true;
       });
    on(&CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::delFromBlackListReq,
       [this](Player& player, const chatsvrpkg::CSRelationDelFromBlackListReq& asked) {
         // std::erase returns how many it removed, so 0 means the number was not listed.
         if (std::erase(player.of<BlackList>().uins, asked.uin) == 0)
           refuse(chatsvrpkg::ERROR_RELATION_NOT_IN_BLACKLIST, asked.uin);
         lines().tell(player.uin, &CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::delFromBlackListRsp,
                      {.uin = asked.uin});
         return true;
       });
    on(&cspkg::CSPkgBody::friendList, &CSFriendListCmd::getShakersInfoReq,
       &CSFriendListCmd::getShakersInfoRsp,
       [this](Player&, const cspkg::CSGetShakersInfoReq& asked, cspkg::CSGetShakersInfoRsp& reply) {
         // Unknown numbers are skipped, so the reply may be shorter than the question and must be
         // matched by uin, not by position. Here this-> is needed because the constructor's
         // parameter hides the method world().
         for (const std::uint32_t uin : asked.uin) {
           if (this->world().knows(uin)) reply.shakers.push_back(shaker(this->world().player(uin)));
         }
         return true;
       });
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    club.backList.uin = player.of<BlackList>().uins;
  }

  // --- Chats ---

  bool reaches(std::uint32_t from, std::uint32_t to) override {
    // If A has listed B, reaches(B, A) is false while reaches(A, B) can still be true.
    return isConnected(to) && !isListed(world().player(to).of<BlackList>().uins, from);
  }

  void say(Player& from, std::uint32_t to, const std::string& line, std::uint32_t colour) override {
    // Throughout these methods this comes before anything is recorded or sent, so a refused
    // message leaves no trace with the addressee.
    mustReach(from.uin, to);
    lines().tell(to, &CSChatSvrPkgBody::shake, &CSShakeUnion::chatRsp,
                 {.content = line, .color = colour, .fromUin = from.uin, .toUin = to});
    world().the<Strangers>().spokenTo(to, from.uin, Strangers::Call::Line);
  }

  void invite(Player& from, std::uint32_t to, std::uint32_t room) override {
    mustReach(from.uin, to);
    // Recorded before it is told, so that an answer finds its request.
    if (!ask({Requests::Invitation, from.uin, to, world().now(), room}))
      refuse(chatsvrpkg::ERROR_SHAKE_INVITE_ONCE, to);
    lines().tell(to, &CSChatSvrPkgBody::shake, &CSShakeUnion::forwardInviteReq,
                 {.roomId = room, .uin = from.uin});
    // The host hears invitePartyRsp twice: at once with this result, and again with the guest's
    // own answer once that comes.
    constexpr std::uint32_t kPassedOn = 3;
    lines().tell(from.uin, &CSChatSvrPkgBody::shake, &CSShakeUnion::invitePartyRsp,
                 {.uin = to, .roomId = room, .result = kPassedOn});
    world().the<Strangers>().spokenTo(to, from.uin, Strangers::Call::Invitation, room);
  }
  void answerInvitation(Player& who, std::uint32_t from, Way way) override {
    // The roles are swapped here: the one who answers is the one who was asked. Taking the request
    // out makes a second answer, or one nobody asked for, go unheard.
    const auto asked = take(Requests::Invitation, from, who.uin);
    if (!asked) return;
    // The room is the one of the request, whatever the answer names.
    lines().tell(from, &CSChatSvrPkgBody::shake, &CSShakeUnion::invitePartyRsp,
                 {.uin = who.uin, .roomId = asked->room, .result = static_cast<std::uint32_t>(way)});
  }

  void befriend(Player& from, std::uint32_t to) override {
    // The client expects these reasons as failToAddRsp; only what mustReach() finds is sent as a
    // general refusal.
    const auto fail = [&](std::uint32_t why) {
      lines().tell(from.uin, &CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::failToAddRsp,
                   {.uin = wire::UInt64(0, to), .result = why});
    };
    if (world().the<Friendship>().areFriends(from, to))
      return fail(chatsvrpkg::RELATION_ADD_FAILED_REASON_HAS_BEEN_FRIENDS);
    // Checked ahead of mustReach(), which would refuse the same case in the other form. That
    // leaves it the black list and asking oneself.
    if (!isConnected(to)) return fail(chatsvrpkg::RELATION_ADD_FAILED_REASON_OFFLINE);
    mustReach(from.uin, to);
    if (!ask({Requests::Friendship, from.uin, to, world().now(), 0}))
      return fail(chatsvrpkg::RELATION_ADD_FAILED_REASON_INVITE_TWICE);
    lines().tell(to, &CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::forwardAddReq,
                 {.fromUin = wire::UInt64(0, from.uin)});
    lines().tell(from.uin, &CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::succToAddRsp,
                 {.uin = wire::UInt64(0, to)});
    world().the<Strangers>().spokenTo(to, from.uin, Strangers::Call::Friendship);
  }
  void answerRequest(Player& who, std::uint32_t from, bool yes) override {
    if (!take(Requests::Friendship, from, who.uin)) return;
    // Made before the asker is told, so whoever hears of the acceptance already has the friend.
    if (yes) world().the<Friendship>().make(from, who.uin);
    lines().tell(from, &CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::addRsp,
                 {.fromUin = wire::UInt64(0, who.uin),
                  .result = yes ? std::uint32_t{chatsvrpkg::RELATION_RESULT_ACCEPT}
                                : std::uint32_t{chatsvrpkg::RELATION_RESULT_REJECT}});
  }

 private:
  Lines<ChatWire>& lines() const { return world().the<Lines<ChatWire>>(); }
  OpenRooms& rooms() const { return world().the<OpenRooms>(); }
  static bool isListed(const std::vector<std::uint32_t>& uins, std::uint32_t uin) {
    return std::ranges::find(uins, uin) != uins.end();
  }
  bool isConnected(std::uint32_t uin) const { return roleOf(uin) == Role::Stranger || lines().has(uin); }
  void mustReach(std::uint32_t from, std::uint32_t to) {
    // Oneself counts as offline. As connection is settled here, a failing reaches() below can only
    // mean the black list.
    if (from == to || !isConnected(to)) refuse(chatsvrpkg::ERROR_SHAKE_OFFLINE, to);
    if (!reaches(from, to)) refuse(chatsvrpkg::ERROR_SHAKE_IN_BLACKLIST, to);
  }

  /// False while the last one is fresh.
  bool ask(const Requests::Request& request) {
    // Asked at second 100, a repeat at 159 is refused and one at 160 replaces the old request,
    // together with its room.
    if (const auto before = take(request.kind, request.from, request.to);
        before && request.since < before->since + kBarred) {
      // Put back with its old time: the first request can still be answered, and repeated tries do
      // not prolong the minute.
      world().of<Requests>().all.push_back(*before);
      return false;
    }
    world().of<Requests>().all.push_back(request);
    return true;
  }
  std::optional<Requests::Request> take(Requests::Kind kind, std::uint32_t from, std::uint32_t to) {
    auto& all = world().of<Requests>().all;
    const auto found = std::ranges::find_if(all, [&](const Requests::Request& each) {
      return each.kind == kind && each.from == from && each.to == to;
    });
    if (found == all.end()) return std::nullopt;
    // Copied first, because erase() invalidates the iterator.
    const Requests::Request taken = *found;
    all.erase(found);
    return taken;
  }

  // --- the shake ---

  void shake(Player& player) {
    Shakes& shakes = world().of<Shakes>();
    const std::int64_t now = world().nowInMilliseconds();
    chatsvrpkg::CSShakeMakeAShakeRsp answer;
    // After a shake at 10000 ms, one at 12999 is too early and one at 13000 is granted. The early
    // one is answered too, with empty lists, and does not restart the wait.
    if (const auto last = shakes.last.find(player.uin);
        last != shakes.last.end() && now < last->second + kBetweenShakes) {
      answer.result = chatsvrpkg::ERROR_SHAKE_IN_COLD_TIME;
    } else {
      shakes.last[player.uin] = now;
      for (const std::uint32_t uin : meet(player)) {
        // uin and hasPic run in parallel: the same index means the same person, so both must grow
        // together.
        answer.uin.push_back(uin);
        answer.hasPic.push_back(!ProfileBook::photoOf(book().profileOf(world().player(uin))).empty());
      }
      // Only granted shakes count for the strangers.
      world().the<Strangers>().shaken(player.uin);
    }
    lines().tell(player.uin, &CSChatSvrPkgBody::shake, &CSShakeUnion::shakeRsp, answer);
  }

  /// Other players first, then strangers.
  std::vector<std::uint32_t> meet(Player& player) {
    std::minstd_rand dice = diceOf(player.uin, world().nowInMilliseconds());
    std::vector<std::uint32_t> found, players, strangers;
    // This includes whoever shakes, as they have a line themselves; the loop below leaves them
    // out.
    for (const auto& line : lines().open) players.push_back(line.first);
    for (const Person& person : people()) {
      if (roleOf(person.uin) == Role::Stranger) strangers.push_back(person.uin);
    }
    // The order of the groups gives players precedence, while the shuffle mixes only within each.
    // With room for three and one player to be met, two strangers follow.
    for (auto* group : {&players, &strangers}) {
      std::ranges::shuffle(*group, dice);
      for (const std::uint32_t uin : *group) {
        // reaches() asks the other's black list, the last check one's own, so neither meets
        // somebody they blocked nor somebody who blocked them.
        if (found.size() < chatsvrpkg::MAX_MATCH_NUM && uin != player.uin && reaches(player.uin, uin) &&
            !isListed(player.of<BlackList>().uins, uin)) {
          found.push_back(uin);
        }
      }
    }
    return found;
  }

  // --- profiles ---

  ProfileBook& book() const { return world().the<ProfileBook>(); }

  cspkg::CSShaker shaker(Player& player) const {
    const cspkg::CSPersonalInfo info = book().profileOf(player);
    const rtppkg::CSPlayer figure = rooms().figureOf(player);
    const std::string photo = ProfileBook::photoOf(info);
    // The party name wins over the account's name. hasChangedPartyNickName below is taken from
    // this result, so it is false only when both are empty.
    const std::string& name = info.partyNickName.empty() ? player.name : info.partyNickName;
    // VIPInfo needs round brackets: they make a list of that many zeros, whereas braces would make
    // one element holding the count.
    return {.uin = player.uin,
            .birthday = {info.birthday.year, info.birthday.month, info.birthday.day},
            .location = {info.cityLocation.province, info.cityLocation.city},
            .VIPInfo = std::vector<std::uint32_t>(cspkg::CS_MAX_VIP_PROP_NUM),
            .charmLv = figure.charmLevel,
            .vipLv = figure.vipLevel,
            .headImgURL = figure.headUrl,
            .name = name,
            .gender = info.gender,
            .isHasPic = !photo.empty(),
            .photoURL = photo,
            .roomId = rooms().whereIs(player.uin),
            .hasChangedPartyNickName = !name.empty(),
            .signature = info.signature,
            .avatarId = player.character.avatarId};
  }
};

const Joins<ChatAnswers> joins;

}  // namespace

}  // namespace velora::sandbox
