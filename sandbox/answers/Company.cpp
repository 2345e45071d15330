// The world's people at parties: neighbours and strangers, who come where a player is and keep all rules.
//
// Every room with a player has four to eight of them, in at most half of its places; each minute one comes or
// goes. What they do follows from the room and the time, so that an evening can be played again.

#include <algorithm>
#include <random>

#include "base/Attempt.h"
#include "features/party/chat.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"
#include "sandbox/Treats.h"

namespace velora::sandbox {

namespace {

using rtppkg::CSLocation;
using rtppkg::CSPlayer;

constexpr std::size_t kFewest = 4, kMost = 8, kForGames = 7, kAtOwnParty = 2, kCrowded = 6;
constexpr std::uint32_t kMinute = 60, kBetweenTreats = 300, kThinks = 2, kSettles = 20;  // s

constexpr const char* kLines[] = {
    "今晚音乐真不错！", "谁来跳一支？",     "这杯我请，下杯你请～", "第一次来，大家好", "DJ再大声一点！",
    "有人一起玩吗？",   "这里的灯光好漂亮", "明天还要上班呢……",     "哈哈哈哈",         "干杯！",
};
constexpr const char* kReplies[] = {"你好呀～",       "真的吗？", "哈哈，说得对",
                                    "等下一起跳舞吧", "嗯嗯！",   "你家夜店在哪儿？"};

/// Of a room.
struct Crowd {
  static constexpr const char* kName = "company";
  static constexpr bool kUnwritten = true;
  struct Answer {
    std::uint32_t due = 0, who = 0, to = 0;
    Company::Call word = Company::Call::Line;
  };
  std::minstd_rand dice;
  std::vector<Answer> answers;
  std::map<std::uint32_t, std::uint32_t> next, treats;  // when somebody does something, or is generous
  std::uint32_t change = 0;                             // when the next one comes or goes
  std::uint32_t request = 0;                            // when one asks a player for friendship
  std::uint32_t asked = 0;                              // that player

  std::uint32_t roll(std::uint32_t below) { return static_cast<std::uint32_t>(dice() % below); }
};

bool isOneOfThem(std::uint32_t uin) {
  const Role role = roleOf(uin);
  return role == Role::Neighbour || role == Role::Stranger;
}

class CompanyAnswers : public Answers, public Company {
 public:
  using Answers::Answers;

  void addressed(Room& room, std::uint32_t to, std::uint32_t from, Call word) override {
    if (isOneOfThem(to)) crowdOf(room).answers.push_back({world().now() + kThinks, to, from, word});
  }

  void bring(Room& room, std::uint32_t uin) override {
    rooms().enter(room, rooms().figureOf(world().player(uin)));
    if (CSPlayer* who = room.member(uin)) rooms().stand(room, *who, freeTile(room, crowdOf(room)));
  }

  void gather(Room& room) override {
    if (them(room).size() < room.members().size()) return;  // players are there
    const std::uint32_t host = room.owner();
    const std::size_t wanted = !comes || !isOneOfThem(host)             ? 0
                               : room.info().maxMemberCount <= kCrowded ? room.info().maxMemberCount
                                                                        : kAtOwnParty;
    if (wanted > 0 && rooms().whereIs(host) == 0) bring(room, host);
    while (them(room).size() < wanted && bring(room)) {
    }
    while (them(room).size() > wanted) {
      const auto here = them(room);
      rooms().leave(here.back() == host ? here.front() : here.back());
    }
  }

  void roomEntered(Room& room, CSPlayer& who) override {
    const std::uint32_t uin = who.uin.low();
    if (isOneOfThem(uin) || !comes) return;
    Crowd& crowd = crowdOf(room);
    while (them(room).size() < fewest(room) && mayCome(room) && bring(room)) {
    }
    if (crowd.request <= world().now()) crowd.request = world().now() + kSettles, crowd.asked = uin;
  }
  void roomLeft(Room& room, std::uint32_t uin) override {
    Crowd& crowd = crowdOf(room);
    std::erase_if(crowd.answers, [uin](const auto& each) { return each.who == uin || each.to == uin; });
    crowd.next.erase(uin);
    if (!isOneOfThem(uin)) gather(room);  // nobody is there any more to see them
  }

  void roomSecond(Room& room, std::uint32_t now) override {
    Crowd& crowd = crowdOf(room);
    answerAll(room, crowd, now);
    if (comes && now >= crowd.change) {
      if (crowd.change != 0) comeOrGo(room, crowd);
      crowd.change = now + kMinute;
    }
    if (crowd.request == now) askForFriendship(room, crowd);
    for (const std::uint32_t uin : them(room)) {
      CSPlayer* who = room.member(uin);
      std::uint32_t& next = crowd.next[uin];
      if (!who || now < next || world().the<Treats>().isDancing(room, uin)) continue;
      if (next != 0) attempt("somebody at a party", [&] { act(room, crowd, *who, now); });
      crowd.next[uin] = now + 4 + crowd.roll(12);
    }
  }

 private:
  OpenRooms& rooms() const { return world().the<OpenRooms>(); }
  static Crowd& crowdOf(Room& room) { return room.states.of<Crowd>(); }
  static std::vector<std::uint32_t> them(const Room& room) {
    std::vector<std::uint32_t> uins;
    for (const CSPlayer& each : room.members()) {
      if (isOneOfThem(each.uin.low())) uins.push_back(each.uin.low());
    }
    return uins;
  }
  /// With a player and so many others the game of a masquerade can be played.
  static std::size_t fewest(const Room& room) { return room.info().themePartyID != 0 ? kForGames : kFewest; }
  static bool mayCome(const Room& room) {
    const auto here = them(room).size();
    return here < kMost && (here + 1) * 2 <= room.info().maxMemberCount && !room.isFull();
  }

  /// Somebody who is nowhere else and keeps the room's rules; by turns a stranger and a neighbour. False when
  /// there is nobody.
  bool bring(Room& room) {
    Crowd& crowd = crowdOf(room);
    const auto here = them(room);
    const auto strangers = static_cast<std::size_t>(std::ranges::count(here, Role::Stranger, roleOf));
    const Role wanted = strangers * 2 <= here.size() ? Role::Stranger : Role::Neighbour;
    std::vector<std::uint32_t> free;
    for (const Person& person : people()) {
      if (strangers == 0 && !Friendship::isWanted(person.uin)) continue;  // one asks for friendship soon
      if (roleOf(person.uin) == wanted && person.uin != room.owner() &&
          rooms().obstacle(world().player(person.uin), room, room.info().password) == 0) {
        free.push_back(person.uin);
      }
    }
    if (free.empty()) return false;
    bring(room, free[crowd.roll(static_cast<std::uint32_t>(free.size()))]);
    return true;
  }
  void comeOrGo(Room& room, Crowd& crowd) {
    const auto here = them(room);
    const bool comes = here.size() <= fewest(room) || (here.size() < kMost && crowd.roll(2) == 0);
    if (comes && mayCome(room) && bring(room)) return;
    const std::uint32_t who = here.empty() ? 0 : here[crowd.roll(static_cast<std::uint32_t>(here.size()))];
    if (here.size() > fewest(room) && who != room.owner()) rooms().leave(who);
  }

  CSLocation freeTile(const Room& room, Crowd& crowd) const {
    const auto width = static_cast<std::uint32_t>(std::max(room.tiles->sizeX(), 1));
    const auto depth = static_cast<std::uint32_t>(std::max(room.tiles->sizeY(), 1));
    for (int i = 0; i < 200; ++i) {
      const CSLocation tile{.xpos = crowd.roll(width), .ypos = crowd.roll(depth)};
      const RoomTile at{static_cast<int>(tile.xpos), static_cast<int>(tile.ypos)};
      const Node* node = room.tiles->getNode(at);
      const bool isTaken =
          std::ranges::any_of(room.members(), [&](const CSPlayer& each) { return Room::tileOf(each) == at; });
      if (node && node->value() == Node::BLOCK_NONE && !isTaken &&
          !room.tiles->findPath({0, 0}, at).empty()) {
        return tile;
      }
    }
    return {};
  }

  void act(Room& room, Crowd& crowd, CSPlayer& who, std::uint32_t now) {
    const std::uint32_t uin = who.uin.low();
    std::uint32_t& generous = crowd.treats[uin];
    if (generous == 0) generous = now + 30 + crowd.roll(kBetweenTreats);
    if (now >= generous) {
      generous = now + kBetweenTreats;
      const auto& others = room.members();
      const std::uint32_t to = others[crowd.roll(static_cast<std::uint32_t>(others.size()))].uin.low();
      if (to == uin) return;
      if (crowd.roll(2) == 0) return world().the<Treats>().treat(room, who, to, 2 + crowd.roll(3));
      return world().the<Treats>().inviteToDance(room, who, to);
    }
    switch (crowd.roll(5)) {
      case 0:
        return rooms().say(room, who, kLines[crowd.roll(std::size(kLines))], crowd.roll(10));
      case 1:
        if (who.status.type != rtppkg::CS_PLAYER_STATUS_SIT && sitDown(room, crowd, who)) return;
        [[fallthrough]];
      default:
        return walk(room, crowd, who);
    }
  }
  void walk(Room& room, Crowd& crowd, CSPlayer& who) const {
    const CSLocation to = freeTile(room, crowd);
    rtppkg::CSPath path;
    for (const RoomTile tile :
         room.tiles->findPath(Room::tileOf(who), {static_cast<int>(to.xpos), static_cast<int>(to.ypos)})) {
      path.items.push_back(
          {.xpos = static_cast<std::uint32_t>(tile.x), .ypos = static_cast<std::uint32_t>(tile.y)});
    }
    if (path.items.size() > rtppkg::CS_MAX_MOVE_PATH_LEN) path.items.resize(rtppkg::CS_MAX_MOVE_PATH_LEN);
    rooms().walk(room, who, std::move(path));
  }
  /// On a seat that has a place left.
  bool sitDown(Room& room, Crowd& crowd, CSPlayer& who) const {
    const auto& pieces = room.data.decorationList.items;
    const RoomTile at = Room::tileOf(who);
    const auto first = crowd.roll(static_cast<std::uint32_t>(std::max<std::size_t>(pieces.size(), 1)));
    for (std::size_t i = 0; i < pieces.size(); ++i) {
      const rtppkg::CSStatusSit seat{
          .furnitureUid = pieces[(first + i) % pieces.size()].uid,
          .position = 1,
          .curLocation = {static_cast<std::uint32_t>(at.x), static_cast<std::uint32_t>(at.y)}};
      if (rooms().sit(room, who, seat)) return true;
    }
    return false;
  }

  void askForFriendship(Room& room, Crowd& crowd) {
    if (!room.member(crowd.asked)) return;
    for (const std::uint32_t uin : them(room)) {
      if (world().the<Friendship>().areFriends(world().player(uin), crowd.asked) ||
          !Friendship::isWanted(uin))
        continue;
      return world().the<Friendship>().ask(room, *room.member(uin), crowd.asked);
    }
  }

  void answerAll(Room& room, Crowd& crowd, std::uint32_t now) {
    const auto isDue = [now](const Crowd::Answer& each) { return each.due <= now; };
    std::vector<Crowd::Answer> due;
    std::ranges::copy_if(crowd.answers, std::back_inserter(due), isDue);
    std::erase_if(crowd.answers, isDue);
    for (const Crowd::Answer& each : due) {
      CSPlayer* who = room.member(each.who);
      if (who && room.member(each.to)) answer(room, crowd, *who, each);
    }
  }
  void answer(Room& room, Crowd& crowd, CSPlayer& who, const Crowd::Answer& asked) {
    const wire::UInt64 to(0, asked.to);
    switch (asked.word) {
      case Call::Line:
        return rooms().tell(
            asked.to, &rtppkg::CSTcpPkgBody::chat, &rtppkg::CSChatUnion::privateChatRsp,
            {.content = kReplies[crowd.roll(std::size(kReplies))], .fromUin = who.uin, .toUin = to});
      case Call::Friendship:
        return world().the<Friendship>().answer(room, who, asked.to, Friendship::isWanted(asked.who));
      case Call::Duel:
        return world().the<Duels>().answer(room, who, asked.to, true);
      case Call::Dance: {
        rtppkg::CSPlayerDanceInviteeConfirmReq answer{.fromUin = to, .result = rtppkg::RESULT_REJECT};
        if (crowd.roll(5) != 0) {
          const auto places = world().the<Treats>().placesForTwo(room);
          answer.result = places ? rtppkg::RESULT_ACCEPT : rtppkg::RESULT_NO_POS;
          if (places) {
            answer.toDanceStatus.curLocation = places->first;
            answer.fromDanceStatus.curLocation = places->second;
          }
        }
        return world().the<Treats>().answerDance(room, who, answer);
      }
    }
  }
};

const Joins<CompanyAnswers> joins;

}  // namespace

}  // namespace velora::sandbox
