// The paid membership: cards for gold, vouchers to try it, growth from day to day, and messages before the
// end.
//
// Those who live here are members as People.table says, for good.

#include "features/friends/visit.schema.h"
#include "features/membership/MemberRules.h"
#include "features/membership/codes.schema.h"
#include "features/messages/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Members.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"
#include "sandbox/Postbox.h"

namespace velora::sandbox {

namespace {

using cspkg::CSPkgBody;
using Rules = MemberRules;

constexpr std::uint32_t kYearPackage = 9;  // of giftPackage.table
constexpr std::uint32_t kVoucher = 12041;

// Level and growth outlive the membership: when it ends, only kind and until go back to 0. So a
// level above 0 doesn't show that somebody is a member now; until does, and levelOf asks it.
struct Membership {
  static constexpr const char* kName = "membership";
  bool begun = false;
  std::uint32_t kind = 0, level = 0, growth = 0;
  std::int64_t until = 0;  // 0 for who is no member now
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Membership, begun, kind, level, growth, until)
};

class MembershipAnswers : public Answers, public Members {
 public:
  explicit MembershipAnswers(World& world) : Answers(world) {
    on(&CSPkgBody::vipRights, &cspkg::CSVIPRightsUnion::openReq, &cspkg::CSVIPRightsUnion::openRsp,
       [this](Player& player, const cspkg::CSVIPRightsOpenReq& asked, cspkg::CSVIPRightsOpenRsp& reply) {
         reply.type = asked.type;
         // Buying comes first, so that the gold and the rights below are those after the purchase.
         // A refusal sends them too, unchanged.
         reply.result = buy(player, asked);
         reply.curZB = wire::UInt64(std::uint64_t{player.gold});
         reply.vipRights = shown(player);
         return reply.result == cspkg::CS_VIP_RIGHTS_ERROR_OK;
       });
  }

  void begin(Player& player) override { of(player); }
  void signIn(Player& player, cspkg::CSClubRsp& club) override { club.vipRights = shown(player); }
  void poll(Player& player, cspkg::CSOnTimerRsp& state) override { state.vipRights = shown(player); }
  void showClub(Player& host, Player&, cspkg::CSFriendListOneFriendDetailInfo& club) override {
    club.vipLevel = levelOf(host);
    club.vipRights = shown(host);
  }

  // Settles the time from player.seen to now, so player.seen must still be the earlier moment when
  // this is called. Days within the membership add growth, days after its end take some away. Seen
  // on day 10, ended on day 12 and now day 15 make two days of growth and three of loss.
  void passTime(Player& player, std::uint32_t now) override {
    Membership& held = of(player);
    if (held.level == 0 || livesHere(player.uin)) return;
    const std::int64_t seen = player.seen;
    // Where growth stops and loss begins. For a membership that was over before, it is the moment
    // last seen, so that the whole stretch counts as loss.
    const std::int64_t lapsed = held.until == 0 ? seen : std::min<std::int64_t>(held.until, now);
    if (held.until != 0) {
      // Must come before the end is recorded below, because the growth per day depends on the
      // kind, and remind needs the end.
      grow(held, days(seen, lapsed) * Rules::growthADay(held.kind));
      remind(player, held.until, now);
      if (held.until > now) return;
      held.until = held.kind = 0;
      showInRoom(player);
    }
    const std::uint64_t loss = std::uint64_t{Rules::kLossADay} * days(lapsed, now);
    // The loss is cut to what there is, as the unsigned growth would wrap below 0: 30 less a loss
    // of 50 leaves 0. The level is not touched.
    held.growth -= static_cast<std::uint32_t>(std::min<std::uint64_t>(held.growth, loss));
  }

  // --- for all features ---

  std::uint32_t levelOf(Player& player) override {
    const Membership& held = of(player);
    return held.until != 0 ? held.level : 0;
  }
  const cspkg::CSResVIPRights& rightsOf(Player& player) override {
    const auto* row = world().row<cspkg::CSResVIPRights>(levelOf(player));
    // A level without a row falls back to the rights that Members gives by default.
    return row ? *row : Members::rightsOf(player);
  }
  bool tryOut(Player& player, std::uint32_t days, cspkg::CSVIPRights& rights) override {
    // A voucher is for those who are no members now. Who was one before may use it.
    if (levelOf(player) != 0) return false;
    prolong(player, Rules::Voucher, days);
    showInRoom(player);
    rights = shown(player);
    return true;
  }

 private:
  // Counts changes of day, not spans of 24 hours: two moments shortly before and after such a
  // change are one day apart. The result is unsigned, so from must not lie on a later day than to.
  static std::uint32_t days(std::int64_t from, std::int64_t to) {
    const auto day = [](std::int64_t time) { return World::day(static_cast<std::uint32_t>(time)); };
    return static_cast<std::uint32_t>(day(to) - day(from));
  }

  /// Begins with what the player was given from the beginning, also in a world that is older than this.
  Membership& of(Player& player) {
    Membership& held = player.of<Membership>();
    // The rest runs once per player, as begun is stored with the membership. The methods here
    // reach the record through this one, so whichever comes first fills it.
    if (std::exchange(held.begun, true)) return held;
    const Person* person = findPerson(player.uin);
    if (person) held.level = person->vip;
    // Growth starts at what the level asks for, so that the two agree from the beginning.
    if (const auto* row = world().row<cspkg::CSResVIPRights>(held.level)) held.growth = row->exp;
    // Keeps level and growth but gets no end date, so levelOf says 0 and the voucher can be used.
    if (roleOf(player.uin) == Role::Midway) {  // was a member
      player.addToBag(kVoucher, 1);
    } else if (held.level > 0) {
      // 64 bits are needed: 36500 days are 3153600000 seconds, more than a signed 32-bit number
      // holds.
      constexpr std::int64_t kForGood = 36500, kSomeMonths = 200;
      held.kind = Rules::Year;
      held.until = world().now() + (livesHere(player.uin) ? kForGood : kSomeMonths) * kDay;
    }
    return held;
  }

  cspkg::CSVIPRights shown(Player& player) {
    const Membership& held = of(player);
    return {.type = held.kind,
            .level = held.level,
            .exp = held.growth,
            .finishedTime = wire::UInt64(static_cast<std::uint64_t>(held.until))};
  }

  std::uint32_t buy(Player& player, const cspkg::CSVIPRightsOpenReq& asked) {
    if (asked.type != Rules::Month && asked.type != Rules::Year) {
      return cspkg::CS_VIP_RIGHTS_ERROR_INVALID_TYPE;
    }
    if (asked.count == 0) return cspkg::CS_VIP_RIGHTS_ERROR_INVALID_COUNT;
    // Payment is the last thing that can fail, so a refused purchase leaves the membership as it
    // was. The price is widened before it is multiplied by the count.
    if (!player.pay(0, std::uint64_t{Rules::price(asked.type)} * asked.count)) {
      return cspkg::CS_VIP_RIGHTS_ERROR_NOT_ENOUGH_ZB;
    }
    prolong(player, asked.type, Rules::days(asked.type) * asked.count);
    Membership& held = of(player);
    grow(held, Rules::bonus(asked.type, asked.count, held.growth));
    showInRoom(player);
    // One package for each year bought: three years post three, months post none.
    for (std::uint32_t i = 0; asked.type == Rules::Year && i < asked.count; ++i) {
      world().the<Postbox>().post(player, {.msgType = cspkg::CS_MSGTYPE_GIFT_PACKAGE,
                                           .itemType = cspkg::CS_MSGITEMTYPE_GIFT_PACKAGE,
                                           .itemId = kYearPackage});
    }
    return cspkg::CS_VIP_RIGHTS_ERROR_OK;
  }

  // New days are added to what is left: 5 days left and 30 bought make 35. After a lapse until is
  // 0, so they count from now. The kind changes only if there is none or the new one grows faster,
  // so a slower one bought on top doesn't lower it.
  void prolong(Player& player, std::uint32_t kind, std::uint32_t days) {
    // The end moves, so the messages that count down to the old one are withdrawn.
    forgetReminders(player);
    Membership& held = of(player);
    const auto rank = [](std::uint32_t of) { return Rules::growthADay(of); };
    if (held.kind == 0 || rank(kind) > rank(held.kind)) held.kind = kind;
    held.until = std::max<std::int64_t>(held.until, world().now()) + std::int64_t{days} * kDay;
    held.level = std::max(held.level, 1u);
    // Adds nothing, but lifts the level to what the growth at hand already allows.
    grow(held, 0);
  }

  /// Who comes into the room, or looks for one, sees the medal as it is now.
  void showInRoom(Player& player) {
    Room* room = world().the<OpenRooms>().roomOf(player.uin);
    if (!room) return;
    // The room keeps copies of the level, one with the member and, for the owner, one in its info.
    // Call this after the membership has changed, or the old level is copied again.
    room->member(player.uin)->vipLevel = levelOf(player);
    if (room->owner() == player.uin) room->info().vipLevel = levelOf(player);
  }

  /// A level once reached stays.
  void grow(Membership& held, std::uint32_t by) const {
    held.growth = std::min(clampedSum(held.growth, by), Rules::kMostGrowth);
    // Looks at all rows, so several levels can be gained at once and the order of the table
    // doesn't matter.
    for (const auto& row : world().rows<cspkg::CSResVIPRights>()) {
      if (held.growth >= row.exp) held.level = std::max(held.level, row.level);
    }
  }

  static constexpr struct {
    std::int64_t days;
    std::uint32_t message;
  } kReminders[] = {{7, cspkg::CS_MSGTYPE_VIP_EXPIRE_BEFORE_7},
                    {3, cspkg::CS_MSGTYPE_VIP_EXPIRE_BEFORE_3},
                    {1, cspkg::CS_MSGTYPE_VIP_EXPIRE_BEFORE_1},
                    {0, cspkg::CS_MSGTYPE_VIP_EXPIRE}};

  void forgetReminders(Player& player) const {
    for (const auto& each : kReminders) world().the<Postbox>().takeBack(player, each.message);
  }

  /// A message counts days, so it is there only on the day of which it is true.
  void remind(Player& player, std::int64_t until, std::uint32_t now) {
    // Rounds up: half a day left is 1, exactly three days are 3, a second more makes 4, and at the
    // end or after it the result is 0.
    const std::int64_t daysLeft = std::max<std::int64_t>(until - now + kDay - 1, 0) / kDay;
    for (const auto& each : kReminders) {
      const std::int64_t due = until - each.days * kDay;
      if (daysLeft != each.days) {
        world().the<Postbox>().takeBack(player, each.message);
      } else if (player.seen < due && due <= now) {
        world().the<Postbox>().post(player, {.msgType = each.message});
      }
    }
  }
};

const Joins<MembershipAnswers> joins;

}  // namespace

}  // namespace velora::sandbox
