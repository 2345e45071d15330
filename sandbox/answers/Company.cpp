// The world's people at parties: neighbours and strangers, who come where a player is.
//
// Every room with a player has four to eight of them, in at most half of its places; a masquerade has as many
// as its game needs. They come in by the door, one after the other, and each minute one comes or goes. What
// they do follows from the room and the time, so that an evening can be played again.

#include <algorithm>
#include <random>
#include <set>

#include "base/Attempt.h"
#include "club/Placement.h"
#include "features/party/chat.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"
#include "sandbox/Repertoire.h"
#include "sandbox/Treats.h"

namespace velora::sandbox {

namespace {

using rtppkg::CSLocation;
using rtppkg::CSPlayer;

// Runs the world's people in party rooms, from a Crowd kept for each room. roomSecond drives it:
// it sends due answers, lets somebody come or go, and gives those present a turn, in which they
// settle after a walk, treat, talk or wander. Entering and leaving keep the Crowd up to date, and
// gather fills or empties a room that no player is in. Somebody who is signed in as one of these
// people counts as a player and is left alone. Chance comes from the room's own dice.
constexpr std::size_t kFewest = 4, kMost = 8, kForGames = 7, kAtOwnParty = 2, kCrowded = 6;
constexpr std::uint32_t kMinute = 60, kNextComes = 3, kBetweenTreats = 300, kThinks = 2, kSettles = 20;  // s

constexpr const char* kLines[] = {
    "今晚音乐真不错！",
    "谁来跳一支？",
    "这杯我请，下杯你请～",
    "DJ再大声一点！",
    "有人一起玩吗？",
    "这里的灯光好漂亮",
    "明天还要上班呢……",
    "哈哈哈哈",
    "干杯！",
    "这首歌我单曲循环了一星期",
    "脚都跳酸了，先歇会儿",
    "吧台那边好热闹",
    "有没有人想喝果汁？",
    "今天的衣服是特意换的",
    "这地板踩上去好舒服",
    "再来一杯就回家，真的",
    "刚下班，赶上了！",
    "谁会玩骰子？教教我",
    "老板人真好",
    "大家都从哪儿来的？",
    "我朋友说这里值得来",
    "外面下雨了，不想走",
    "刚才谁踩我了？",
    "下次我也办一场",
    "这个角落坐着真惬意",
    "手机快没电了……",
    "今天运气不错",
    "你们饿不饿？",
    "灯一暗就想跳舞",
    "时间过得好快呀",
};
constexpr const char* kReplies[] = {
    "你好呀～",     "真的吗？",         "哈哈，说得对",           "等下一起跳舞吧",
    "嗯嗯！",       "你家夜店在哪儿？", "这里太吵了，再说一遍？", "我也这么想",
    "等我喝完这杯", "你常来吗？",
};

/// Of a room.
struct Crowd {
  static constexpr const char* kName = "company";
  static constexpr bool kUnwritten = true;
  struct Answer {
    // who is the one of them who was spoken to and will reply, to is the one who spoke. due is a
    // time in seconds.
    std::uint32_t due = 0, who = 0, to = 0;
    Company::Call word = Company::Call::Line;
  };
  // Default-constructed, so the dice of each room begin with the same sequence. An extra roll
  // anywhere shifts what follows.
  std::minstd_rand dice;
  Repertoire talk, replies;
  std::vector<Answer> answers;
  // A missing or zero entry in either map means that no time has been set yet, which act and
  // roomSecond take as a reason to set one before anything happens.
  std::map<std::uint32_t, std::uint32_t> next, treats;  // when somebody does something, or is generous
  std::map<std::uint32_t, std::uint32_t> seats;         // to which somebody is on the way; 0 for none
  std::set<std::uint32_t> played;                       // whom somebody has come as
  std::uint32_t change = 0;                             // when the next one comes or goes
  std::uint32_t request = 0;                            // when one asks a player for friendship
  std::uint32_t asked = 0;                              // that player

  // Gives 0 to below - 1. below must not be 0, as that would divide by zero, so callers with a
  // size that may be 0 guard against it.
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
    if (isCompany(room, to)) crowdOf(room).answers.push_back({world().now() + kThinks, to, from, word});
  }

  void bring(Room& room, std::uint32_t uin) override {
    if (isPlayed(uin)) return;
    rooms().enter(room, rooms().figureOf(world().player(uin)));
    // Entering may not have worked, so the member is looked up again. With players in the room the
    // newcomer walks from the door; otherwise they are put in their place directly.
    CSPlayer* who = room.member(uin);
    if (!who) return;
    if (rooms().isPlayed(room)) return wander(room, crowdOf(room), *who);
    const Place place = choosePlace(room, crowdOf(room), *who);  // nobody sees them walk there
    settle(room, *who, place);
  }

  void gather(Room& room, bool coming) override {
    if (them(room).size() < room.members().size()) return;  // players are there
    if (coming) {
      while (lacksCompany(room) && bring(room)) {
      }
      return;
    }
    const std::uint32_t host = room.owner();
    // How many stay while no player is there: none unless the host is one of them, the whole room
    // if it is small, otherwise two. A neighbour's room for 4 keeps 4, one for 20 keeps 2.
    const std::size_t wanted = !comes || !isOneOfThem(host)             ? 0
                               : room.info().maxMemberCount <= kCrowded ? room.info().maxMemberCount
                                                                        : kAtOwnParty;
    if (wanted > 0 && rooms().whereIs(host) == 0) bring(room, host);
    while (them(room).size() < wanted && bring(room)) {
    }
    // The host is passed over as long as somebody else can go, and leaves last if nobody is
    // wanted. These departures do not lead back here, since roomLeft calls gather only after a
    // player.
    while (them(room).size() > wanted) {
      const auto here = them(room);
      rooms().leave(here.back() == host ? here.front() : here.back());
    }
  }

  void roomEntered(Room& room, CSPlayer& who) override {
    Crowd& crowd = crowdOf(room);
    // Has to come before isCompany, which would otherwise take this player for one of the company.
    if (isPlayed(who.uin.low())) crowd.played.insert(who.uin.low());
    // A request still to come is not moved to a later player; the first to enter stays the one who
    // is asked.
    if (isCompany(room, who.uin.low()) || !comes || crowd.request > world().now()) return;
    crowd.request = world().now() + kSettles;
    crowd.asked = who.uin.low();
  }
  void roomLeft(Room& room, std::uint32_t uin) override {
    Crowd& crowd = crowdOf(room);
    std::erase_if(crowd.answers, [uin](const auto& each) { return each.who == uin || each.to == uin; });
    crowd.next.erase(uin);
    crowd.seats.erase(uin);
    // Must be worked out before played forgets the uin, or a player who came as a neighbour would
    // pass for company and the room would not be gathered.
    const bool wasCompany = isCompany(room, uin);
    crowd.played.erase(uin);
    if (!wasCompany) gather(room, false);  // nobody is there any more to see them
  }

  void roomSecond(Room& room, std::uint32_t now) override {
    Crowd& crowd = crowdOf(room);
    answerAll(room, crowd, now);
    if (comes && now >= crowd.change) {
      // A change of 0 means that this room has had no turn yet, and then somebody comes only if
      // company is lacking. With two there and four needed, one comes at second 100, the next at
      // 103, and after that the pause is a minute.
      if (crowd.change != 0 || lacksCompany(room)) comeOrGo(room, crowd);
      crowd.change = now + (lacksCompany(room) ? kNextComes : kMinute);
    }
    // Equality makes this happen in one second only; later the time is simply past, and the next
    // player to enter can set a new one.
    if (crowd.request == now) askForFriendship(room, crowd);
    for (const std::uint32_t uin : them(room)) {
      CSPlayer* who = room.member(uin);
      // A new entry is 0: whoever has just come does nothing yet and only gets a time below.
      // Walkers are held back until they arrive, whatever their time is.
      std::uint32_t& next = crowd.next[uin];
      if (!who || world().the<Treats>().isDancing(room, uin)) continue;
      if (who->status.type == rtppkg::CS_PLAYER_STATUS_MOVE) {
        if (!rooms().hasArrived(room, *who)) continue;
        arrive(room, crowd, *who);
      } else if (now < next) {
        continue;
      } else if (next != 0) {
        attempt("somebody at a party", [&] { act(room, crowd, *who, now); });
      }
      // The next turn is 4 to 15 seconds away. The map is asked again instead of using next, whose
      // entry roomLeft erases if somebody goes during their turn.
      crowd.next[uin] = now + 4 + crowd.roll(12);
    }
  }

 private:
  OpenRooms& rooms() const { return world().the<OpenRooms>(); }
  static Crowd& crowdOf(Room& room) { return room.states.of<Crowd>(); }
  /// Somebody can sign in as one of the world's people, too, and then does everything alone.
  bool isPlayed(std::uint32_t uin) const { return rooms().lines().has(uin); }
  static bool isCompany(Room& room, std::uint32_t uin) {
    // Goes by how somebody entered and not by whether they are connected now, so the answer stays
    // the same until they leave.
    return isOneOfThem(uin) && !crowdOf(room).played.contains(uin);
  }
  static std::vector<std::uint32_t> them(Room& room) {
    std::vector<std::uint32_t> uins;
    for (const CSPlayer& each : room.members()) {
      if (isCompany(room, each.uin.low())) uins.push_back(each.uin.low());
    }
    return uins;
  }
  /// With a player and so many others the game of a masquerade can be played.
  static std::size_t fewest(const Room& room) { return room.info().themePartyID != 0 ? kForGames : kFewest; }
  /// Into a player's locked party, or one for two, comes only who is asked.
  static bool mayCome(Room& room) {
    const bool isLocked = !room.info().password.empty() && !isCompany(room, room.owner());
    if (isLocked || room.info().maxMemberCount <= 2) return false;
    const std::size_t here = them(room).size(), places = room.info().maxMemberCount;
    // An ordinary party for 10 takes up to 5 of them, and one for 20 takes 8, because kMost is
    // lower than half. A masquerade for 10 takes 8, leaving two places.
    const std::size_t most =
        room.info().themePartyID != 0 ? places - std::min<std::size_t>(places, 2) : places / 2;
    return here < std::min(kMost, most) && !room.isFull();
  }
  bool lacksCompany(Room& room) const { return comes && them(room).size() < fewest(room) && mayCome(room); }

  /// Whoever is free. False when there is nobody.
  bool bring(Room& room) {
    const auto here = them(room);
    const auto strangers = static_cast<std::size_t>(std::ranges::count(here, Role::Stranger, roleOf));
    std::vector<std::uint32_t> free;
    for (const Person& person : people()) {
      const bool isBanned = std::ranges::find(room.banned, person.uin) != room.banned.end();
      // The owner is left out because gather brings the host by uin.
      if (isOneOfThem(person.uin) && !isPlayed(person.uin) && rooms().whereIs(person.uin) == 0 &&
          person.uin != room.owner() && !isBanned)
        free.push_back(person.uin);
    }
    if (free.empty()) return false;
    // max_element takes the first of equals, so shuffling beforehand makes the choice among them
    // random.
    std::ranges::shuffle(free, crowdOf(room).dice);
    // Rather who has the levels that the room asks for, by turns a stranger and a neighbour, and at first
    // somebody who soon asks for friendship.
    const Role next = strangers * 2 <= here.size() ? Role::Stranger : Role::Neighbour;
    // The weights rank the wishes: keeping the room's rules (4) outweighs the other two together
    // (2 + 1). Nobody is excluded by them, so somebody who suits badly still comes if there is no
    // one better. The room's own password is passed along, so not knowing it is no obstacle.
    const auto suits = [&](std::uint32_t uin) {
      const bool keepsRules = rooms().whyNot(world().player(uin), room, room.info().password) == 0;
      return (keepsRules ? 4 : 0) + (roleOf(uin) == next ? 2 : 0) +
             (strangers == 0 && Friendship::isWanted(uin) ? 1 : 0);
    };
    bring(room, *std::ranges::max_element(free, {}, suits));
    return true;
  }
  void comeOrGo(Room& room, Crowd& crowd) {
    const auto here = them(room);
    // Hides the member comes, which roomSecond has already checked. At an ordinary party with 4
    // there somebody should come, with 5 to 7 it is even odds, and with 8 somebody goes. If nobody
    // can come, one may leave instead, but not below fewest and not the owner.
    const bool comes = here.size() <= fewest(room) || (here.size() < kMost && crowd.roll(2) == 0);
    if (comes && mayCome(room) && bring(room)) return;
    const std::uint32_t who = here.empty() ? 0 : here[crowd.roll(static_cast<std::uint32_t>(here.size()))];
    if (here.size() > fewest(room) && who != room.owner()) rooms().leave(who);
  }

  // --- places ---

  /// A tile, and the seat beside it on which somebody sits down there; 0 for none.
  struct Place {
    RoomTile tile;
    std::uint32_t seat = 0;
  };

  static bool isFree(const Room& room, RoomTile tile, const CSPlayer& who) {
    return !room.isTaken(tile, {who.uin.low()}) && room.canBeReached(tile);
  }

  Place choosePlace(const Room& room, Crowd& crowd, const CSPlayer& who) const {
    const auto& pieces = room.data.decorationList.items;
    // Starts at a random piece and goes round the list, so that the first seats are not favoured:
    // with 5 pieces and a start at 3 the order is 3, 4, 0, 1, 2. The maximum keeps roll from
    // getting 0 in an empty room.
    const std::size_t first = crowd.roll(static_cast<std::uint32_t>(std::max<std::size_t>(pieces.size(), 1)));
    const bool sits = crowd.roll(4) == 0;
    for (std::size_t i = 0; sits && i < pieces.size(); ++i) {
      const auto& seat = pieces[(first + i) % pieces.size()];
      if (!rooms().hasPlace(room, seat, who)) continue;
      const auto& row = *world().row<cspkg::CSResDecoration>(seat.id);
      const RoomTile front{static_cast<int>(seat.xpos), static_cast<int>(seat.ypos)};
      const int direction = FurnitureRow::directionAt(row, front, static_cast<int>(seat.direction));
      for (const RoomTile side : Seats::sidesOf(row, front, direction)) {
        if (isFree(room, side, who)) return {side, seat.uid};
      }
    }
    // The number of tries is limited so that a crowded room cannot hold this up; after that the
    // entrance has to do.
    for (int i = 0; i < 200; ++i) {
      const RoomTile tile{
          static_cast<int>(crowd.roll(static_cast<std::uint32_t>(std::max(room.tiles->sizeX(), 1)))),
          static_cast<int>(crowd.roll(static_cast<std::uint32_t>(std::max(room.tiles->sizeY(), 1))))};
      if (isFree(room, tile, who)) return {tile};
    }
    return {kEntrance};
  }

  static CSLocation locationOf(RoomTile tile) {
    return {.xpos = static_cast<std::uint32_t>(tile.x), .ypos = static_cast<std::uint32_t>(tile.y)};
  }
  void wander(Room& room, Crowd& crowd, CSPlayer& who) const {
    const Place to = choosePlace(room, crowd, who);
    rtppkg::CSPath path;
    for (const RoomTile tile : room.tiles->findPath(Room::tileOf(who), to.tile))
      path.items.push_back(locationOf(tile));
    // A path too long for one move is dropped, and they stay where they are until another turn
    // picks a new place.
    if (path.items.size() > rtppkg::CS_MAX_MOVE_PATH_LEN) return;
    if (rooms().walk(room, who, std::move(path))) crowd.seats[who.uin.low()] = to.seat;
  }
  /// Who finds somebody there stops before them.
  void arrive(Room& room, Crowd& crowd, CSPlayer& who) const {
    const auto& way = who.status.value.moveStatus->movePath.items;
    const bool isLate = room.isTaken(Room::tileOf(who), {who.uin.low()});
    // With a path of 5 tiles this is the last, index 4, or index 3 if somebody else stands on the
    // last one by now.
    const CSLocation& end = way[way.size() - (isLate ? 2 : 1)];
    settle(room, who, {{static_cast<int>(end.xpos), static_cast<int>(end.ypos)}, crowd.seats[who.uin.low()]});
  }
  void settle(Room& room, CSPlayer& who, Place place) const {
    const CSLocation at = locationOf(place.tile);
    // Where sitting does not work out, they stand on the same tile.
    if (!rooms().sit(room, who, {.furnitureUid = place.seat, .position = 1, .curLocation = at}))
      rooms().stand(room, who, at);
  }

  // --- what they do ---

  void act(Room& room, Crowd& crowd, CSPlayer& who, std::uint32_t now) {
    const std::uint32_t uin = who.uin.low();
    std::uint32_t& generous = crowd.treats[uin];
    // The first turn only sets a time, 30 to 329 seconds ahead, so nobody is generous on arrival.
    if (generous == 0) generous = now + 30 + crowd.roll(kBetweenTreats);
    if (now >= generous) {
      generous = now + kBetweenTreats;
      const auto& others = room.members();
      const std::uint32_t to = others[crowd.roll(static_cast<std::uint32_t>(others.size()))].uin.low();
      // The pick is among everybody in the room, themselves included, and then the turn passes
      // without a treat until the next time.
      if (to == uin) return;
      if (crowd.roll(2) == 0) return world().the<Treats>().treat(room, who, to, 2 + crowd.roll(3));
      return world().the<Treats>().inviteToDance(room, who, to);
    }
    if (crowd.roll(5) == 0)
      return rooms().say(room, who, crowd.talk.next(kLines, crowd.dice), crowd.roll(10));
    // Whoever stands moves on, while somebody seated gets up in one case of four and otherwise
    // stays put for this turn.
    if (who.status.type != rtppkg::CS_PLAYER_STATUS_SIT || crowd.roll(4) == 0) wander(room, crowd, who);
  }

  void askForFriendship(Room& room, Crowd& crowd) {
    // The player may have left in the 20 seconds since entering.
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
    // Due answers are moved out before any is given, since answering can lead to new entries in
    // crowd.answers while this loop runs. Both people are looked up again, because roomLeft does
    // not reach this copy.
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
            {.content = crowd.replies.next(kReplies, crowd.dice), .fromUin = who.uin, .toUin = to});
      case Call::Friendship:
        return world().the<Friendship>().answer(room, who, asked.to, Friendship::isWanted(asked.who));
      case Call::Duel:
        return world().the<Duels>().answer(room, who, asked.to, true);
      case Call::Dance: {
        // Starts as a refusal, which stands in one case of five. Otherwise the dance is accepted
        // if there is room for two, and the reply carries both places; without room it says so
        // instead.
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
