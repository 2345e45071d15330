// The world's strangers on the chat server: they answer what they are sent, and three of them turn to a
// player who shakes for the first time of a connection.

#include <algorithm>
#include <map>
#include <set>

#include "base/Attempt.h"
#include "sandbox/Answers.h"
#include "sandbox/Chats.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"
#include "sandbox/Repertoire.h"
#include "sandbox/Treats.h"
#include "shell/SpokenColours.h"

namespace velora::sandbox {

namespace {

// Turns events on the chat into plans that are carried out some seconds later. spokenTo and shaken
// add plans with a due time, second takes out those that are due, and act performs them through
// Chats. The plans, the players who have already shaken and the replies in use are kept in the
// world's Plans, not in the class itself. hungUp removes what belongs to a player whose chat
// stream ends, so the next connection starts afresh.
constexpr std::uint32_t kThinks = 2, kWrites = 5, kAsks = 10, kInvites = 15;  // s

constexpr const char* kGreetings[] = {"嗨，刚才摇到你了！", "你好呀，第一次见～", "缘分啊，居然摇到你",
                                      "在吗？聊两句呗"};
constexpr const char* kReplies[] = {"哈哈，真的吗？", "嗯嗯，我也这么觉得",   "你的夜店叫什么名字？",
                                    "等下去派对吗？", "我先去调杯酒，等我～", "你那边几点打烊？",
                                    "有意思！再说说", "改天去你店里坐坐"};

struct Plans {
  static constexpr const char* kName = "strangers' plans";
  static constexpr bool kUnwritten = true;
  enum Deed { Greet, Befriend, Invite, Reply, AnswerRequest, AnswerInvitation };
  struct Plan {
    std::uint32_t due, who, to;
    Deed deed;
    // Only AnswerInvitation reads it, as the room to join.
    std::uint32_t room = 0;
  };
  std::vector<Plan> all;
  std::set<std::uint32_t> met;  // whoever has shaken in this connection
  std::map<std::pair<std::uint32_t, std::uint32_t>, Repertoire> replies;  // by whom, and to whom
};

class StrangerAnswers : public Answers, public Strangers {
 public:
  using Answers::Answers;

  void spokenTo(std::uint32_t stranger, std::uint32_t from, Call call, std::uint32_t room) override {
    if (roleOf(stranger) != Role::Stranger) return;
    const Plans::Deed deed = call == Call::Line         ? Plans::Reply
                             : call == Call::Friendship ? Plans::AnswerRequest
                                                        : Plans::AnswerInvitation;
    plans().all.push_back({world().now() + kThinks, stranger, from, deed, room});
  }

  void shaken(std::uint32_t uin) override {
    // come is tested first, so a shake while it is false isn't noted and a later one still counts
    // as the first.
    if (!come || !plans().met.insert(uin).second) return;
    const std::uint32_t now = world().now();
    std::vector<std::uint32_t> strangers;
    for (const Person& person : people()) {
      if (roleOf(person.uin) == Role::Stranger && chats().reaches(person.uin, uin))
        strangers.push_back(person.uin);
    }
    std::ranges::shuffle(strangers, dice(uin));
    // The list is shuffled, so the first match is a random one. orElse is tried only if nobody
    // suits, and if that fails too there is no plan. The chosen stranger leaves the list, which
    // gives each deed to a different person.
    const auto plan = [&](std::uint32_t due, Plans::Deed deed, auto suits, auto orElse) {
      auto who = std::ranges::find_if(strangers, suits);
      if (who == strangers.end()) who = std::ranges::find_if(strangers, orElse);
      if (who == strangers.end()) return;
      plans().all.push_back({now + due, *who, uin, deed});
      strangers.erase(who);
    };
    const auto anybody = [](std::uint32_t) { return true; };
    const auto nobody = [](std::uint32_t) { return false; };
    rooms().update();
    // Chosen first although it falls due last, so it can look through all strangers for one at a
    // party the player may enter. Anybody will do if there is none.
    plan(
        kInvites, Plans::Invite,
        [&](std::uint32_t who) { return isOpen(rooms().whereIs(who), world().player(uin)); }, anybody);
    // Has no second choice: without a wanted stranger who isn't yet a friend, no request comes.
    plan(
        kAsks, Plans::Befriend,
        [&](std::uint32_t who) {
          return Friendship::isWanted(who) && !world().the<Friendship>().areFriends(world().player(uin), who);
        },
        nobody);
    plan(kWrites, Plans::Greet, anybody, nobody);
  }

  void hungUp(Stream stream, std::uint32_t uin) override {
    if (stream != Stream::Chat) return;
    plans().met.erase(uin);
    // The key holds the stranger first and the player second, so this drops all replies meant for
    // this player.
    std::erase_if(plans().replies, [uin](const auto& each) { return each.first.second == uin; });
    std::erase_if(plans().all, [uin](const Plans::Plan& each) { return each.to == uin; });
  }

  void second(std::uint32_t now) override {
    const auto isDue = [now](const Plans::Plan& each) { return each.due <= now; };
    if (std::ranges::none_of(plans().all, isDue)) return;
    std::vector<Plans::Plan> due;
    std::ranges::copy_if(plans().all, std::back_inserter(due), isDue);
    // Due plans are removed before any is acted on. One that fails is not tried again, and a plan
    // added meanwhile can't disturb the loop over the copy.
    std::erase_if(plans().all, isDue);
    for (const Plans::Plan& each : due) attempt("a stranger", [&] { act(each); });
  }

 private:
  std::minstd_rand dice(std::uint32_t uin) const { return diceOf(uin, world().nowInMilliseconds()); }
  Plans& plans() const { return world().of<Plans>(); }
  Chats& chats() const { return world().the<Chats>(); }
  OpenRooms& rooms() const { return world().the<OpenRooms>(); }

  void act(const Plans::Plan& plan) {
    if (world().the<Lines<ChatWire>>().has(plan.who)) return;  // somebody plays this one, and answers alone
    Player& who = world().player(plan.who);
    if (plan.deed == Plans::AnswerRequest)
      return chats().answerRequest(who, plan.to, Friendship::isWanted(plan.who));
    if (plan.deed == Plans::AnswerInvitation)
      return chats().answerInvitation(who, plan.to, join(who, plan.room));
    // Checked again because seconds have passed since the plan was made. The two answers above are
    // given without this check.
    if (!chats().reaches(plan.who, plan.to)) return;  // not any more
    auto chance = dice(plan.who);
    const auto say = [&](const char* line) {
      chats().say(who, plan.to, line, chance() % kSpokenColours.size());
    };
    switch (plan.deed) {
      case Plans::Befriend:
        return chats().befriend(who, plan.to);
      case Plans::Invite:
        return chats().invite(who, plan.to, partyFor(world().player(plan.to), plan.who));
      case Plans::Greet:
        return say(kGreetings[chance() % std::size(kGreetings)]);
      // Only Reply gets here, as both answers have returned above. Each pair of stranger and
      // player has its own Repertoire, created on first use.
      default:
        return say(plans().replies[{plan.who, plan.to}].next(kReplies, chance));
    }
  }

  /// Who gives a party stays there, and nobody leaves a full one.
  Chats::Way join(Player& who, std::uint32_t id) const {
    if (rooms().lines().has(who.uin)) return Chats::Way::Refused;  // somebody plays this one
    const std::uint32_t where = rooms().whereIs(who.uin);
    // Already in the right room: nothing to move, and the invitation counts as accepted.
    if (where == id) return Chats::Way::Entered;
    // 0 means in no room. Otherwise the stranger may go only if giving no party and the room isn't
    // full.
    const bool mayLeave = where == 0 || (rooms().partyOf(who.uin) == 0 && !rooms().see(where)->isFull());
    if (!mayLeave || !Friendship::isWanted(who.uin)) return Chats::Way::Refused;
    Room* room = rooms().room(id);
    // The room's own password is passed in, so an invited stranger is never turned away for not
    // knowing it. A result of 0 means nothing stands against entering.
    if (!room || rooms().whyNot(who, *room, room->info().password) != 0) return Chats::Way::Failed;
    // Leaves the old room only after every check has passed; a refused or failed move changes
    // nothing.
    rooms().leave(who.uin);
    world().the<Company>().bring(*room, who.uin);
    return Chats::Way::Entered;
  }

  /// Whether there is another party than where the player is, which takes them.
  bool isOpen(std::uint32_t id, Player& player) const {
    const Room* room = rooms().see(id);
    // The player's present room doesn't count as open, since an invitation there would lead
    // nowhere new.
    return room && id != rooms().whereIs(player.uin) && rooms().whyNot(player, *room, "") == 0;
  }
  /// Where the host is, if the player can come.
  std::uint32_t partyFor(Player& player, std::uint32_t host) const {
    // The host's own place comes first, then the first other open party, and the official room if
    // none takes the player.
    if (isOpen(rooms().whereIs(host), player)) return rooms().whereIs(host);
    for (const std::uint32_t id : rooms().all()) {
      if (isOpen(id, player)) return id;
    }
    return OpenRooms::kOfficialRoom;
  }
};

const Joins<StrangerAnswers> joins;

}  // namespace

}  // namespace velora::sandbox
