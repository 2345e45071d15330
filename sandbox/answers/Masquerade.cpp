// Masquerades: candies, and who wears what in the rooms. The world's people bring costumes of their own.

#include <algorithm>

#include "app/PartyRules.h"
#include "features/party/actions.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Candies.h"
#include "sandbox/Charm.h"
#include "sandbox/Costumes.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"

namespace velora::sandbox {

namespace {

// Two questions about a player decide nearly everything here, and they are not the same:
// getsCandies picks who wins candies, livesHere picks who is dressed by the world and may come to
// each theme.
class Masquerade : public Answers, public Candies, public Costumes {
 public:
  using Answers::Answers;

  // --- candies ---

  void begin(Player& player) override {
    if (getsCandies(player))
      player.addToBag(PartyRules::kCandy, 2 * PartyRules::kCandiesADay);  // enough for a costume
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    Won& won = player.of<Won>();
    // A time of 0 means that no record has begun. It starts at the first sign-in, for those who
    // get candies; for the others both numbers stay 0.
    if (won.time == 0 && getsCandies(player)) won.time = world().now();
    club.candyData = {.candyTime = won.time, .candyCount = won.count};
  }

  // The count belongs to the day of won.time. With a full count from yesterday, the first call
  // today sets it to 0 and the candy then makes it 1. When the candy is refused the time stays
  // old, so the next call simply resets again. False means that nothing was added.
  bool give(Player& player) override {
    Won& won = player.of<Won>();
    if (World::day(won.time) != World::day(world().now())) won.count = 0;
    if (!getsCandies(player) || won.count >= PartyRules::kCandiesADay ||
        !player.hasRoomFor(PartyRules::kCandy, 1))
      return false;
    won.time = world().now();
    ++won.count;
    player.addToBag(PartyRules::kCandy, 1);
    return true;
  }

  // --- costumes ---

  bool has(Player& player, std::uint32_t theme) override {
    // Theme 0 is a party without a theme, open to everybody. Others than the residents need at
    // least one owned outfit whose row belongs to the theme; an outfit without a row doesn't
    // count.
    return theme == 0 || livesHere(player.uin) ||
           std::ranges::any_of(player.character.list, [&](const cspkg::CSAvatar& owned) {
             const auto* row = world().row<cspkg::CSResAvatar>(owned.avatarId);
             return row && row->themePartyType == theme;
           });
  }

  void roomEntered(Room& room, rtppkg::CSPlayer& who) override {
    if (room.info().themePartyID == 0 || !livesHere(who.uin.low())) return;
    std::vector<std::uint32_t> costumes;
    const Player& player = world().player(who.uin.low());
    for (const auto& row : world().rows<cspkg::CSResAvatar>()) {
      if (row.themePartyType == room.info().themePartyID && row.sex == player.character.sex) {
        costumes.push_back(row.id);
      }
    }
    // Also keeps the remainder below from dividing by zero.
    if (costumes.empty()) return;
    // The choice hangs on the uin, so the same person wears the same costume as long as the table
    // stays as it is: 10007 with four costumes gets 10007 % 4 = 3, the last one. The exchange
    // keeps the former outfit for the event.
    const std::uint32_t before = std::exchange(who.avatarId, costumes[who.uin.low() % costumes.size()]);
    // The room's info has its own copy of the owner's outfit, which must change along with the
    // member's.
    if (who.uin.low() == room.owner()) room.info().ownerAvatarId = who.avatarId;
    world().the<OpenRooms>().tellAll(
        room, &rtppkg::CSBroadcastEventUnion::playerChangeAvatarEvent,
        {.uin = who.uin.low(), .avatarIdBeforeChange = before, .avatarIdAfterChange = who.avatarId});
  }

  /// What somebody in a room gets elsewhere shows there in the same step: their charm grows with each outfit.
  void accepted(Player& player, const cspkg::CSPkg&, const cspkg::CSPkg&) override {
    auto& rooms = world().the<OpenRooms>();
    const std::uint32_t where = rooms.whereIs(player.uin);
    if (where == 0) return;
    const auto& members = rooms.see(where)->members();
    const auto seen = std::ranges::find_if(
        members, [&player](const rtppkg::CSPlayer& each) { return each.uin.low() == player.uin; });
    // This runs after each accepted request, so it compares first and goes on to showCharm only if
    // the charm shown in the room differs from the present one.
    if (seen == members.end() || seen->charm == world().the<Charm>().standing(player).totalCharm) return;
    Room& room = *rooms.room(where);
    rooms.showCharm(room, *room.member(player.uin));
  }

 private:
  struct Won {
    static constexpr const char* kName = "candies";
    std::uint32_t time = 0, count = 0;  // on the day of that time
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Won, time, count)
  };

  static bool getsCandies(const Player& player) { return roleOf(player.uin) == Role::Everything; }
};

const Joins<Masquerade> joins;

}  // namespace

}  // namespace velora::sandbox
