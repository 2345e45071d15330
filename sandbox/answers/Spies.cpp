// Vampires who spy in other clubs: each takes a part of what the club sells, until its master calls it back.
// After eight hours it is caught, and its money with it.
//
// Players who are worth it are visited by a neighbour's spy, too, once a day for an hour.

#include <algorithm>

#include "app/GDef.h"
#include "features/friends/visit.schema.h"
#include "features/tasks/codes.schema.h"
#include "features/vampires/codes.schema.h"
#include "features/vampires/guests.schema.h"
#include "features/vampires/spies.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Chance.h"
#include "sandbox/DrinkIncome.h"
#include "sandbox/HolyWater.h"
#include "sandbox/Mixing.h"
#include "sandbox/People.h"
#include "sandbox/TaskBook.h"
#include "sandbox/Vampires.h"

namespace velora::sandbox {

namespace {

using Cmd = cspkg::CSSpyVampireCmd;
using cspkg::CSSpyVampirePkg;

// All three are in seconds, the unit of world().now(), so kCaught comes to 28,800.
constexpr std::uint32_t kHour = 3600, kCaught = 8 * kHour, kMinute = 60;
// An earnAbility is divided by this: 80 stands for 80 / 10,000, which is 0.8 percent.
constexpr std::uint32_t kWhole = 10'000;  // in hundredths of a percent

/// One who is in somebody else's club.
struct Spy {
  // Both are uins. A master may have several entries in the list, but place() lets no two live
  // ones share a club or a type of vampire.
  std::uint32_t master = 0, club = 0;
  std::uint32_t vampire = 0;  // its row
  // The shortest stay, the end after eight hours and the minutes of fees are all reckoned from
  // here.
  std::uint32_t since = 0;
  // The club's running total when the spy came in. If it was 1,000 then and is 1,600 now, the spy
  // takes its part of 600.
  std::uint64_t sold = 0;  // by the club until then
  // The field names are the keys in the saved JSON, so a renamed field no longer finds its old
  // value. A key that is absent gets the default above.
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Spy, master, club, vampire, since, sold)
};
// One list for the whole world and not one for each player, because a spy is looked up from both
// sides: by its master and by the club it is in.
struct AllSpies {
  static constexpr const char* kName = "spies";
  std::vector<Spy> spies;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(AllSpies, spies)
};

/// What a club has lost, and the neighbour's spy who is there.
struct Losses {
  static constexpr const char* kName = "spyLosses";
  // The oldest comes first. lose() keeps the list to CS_SPY_VAMPIRE_MAX_LOST_MONEY_INFO_COUNT
  // entries.
  std::vector<cspkg::CSSpyVampireLoseMoneyInfoItem> items;  // not read yet
  std::uint32_t visitorSince = 0;                           // 0 for none
  std::uint64_t sold = 0;                                   // by the club until then
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Losses, items, visitorSince, sold)
};

// Two kinds of spies are handled apart. Those of players are entries in the world's list and end
// in callBack() or, when caught, in poll(). A neighbour's spy is no entry at all, only the start
// and the total in the Losses of the club's owner, and letVisitorLeave() ends it. Either way the
// loss goes through lose().
class Spies : public Answers {
 public:
  explicit Spies(World& world) : Answers(world) {
    // No type of answer is named here, since place() itself chooses between setRsp and
    // setErrorRsp. The same goes for recycleReq below.
    on(&cspkg::CSPkgBody::spyVampire, &Cmd::setReq,
       [this](Player& player, const cspkg::CSSpyVampireSetReq& asked, CSSpyVampirePkg& reply) {
         return place(player, asked, reply);
       });
    on(&cspkg::CSPkgBody::spyVampire, &Cmd::recycleReq,
       [this](Player& player, const cspkg::CSSpyVampireRecycleReq& asked, CSSpyVampirePkg& reply) {
         return callBack(player, asked, reply);
       });
    on(&cspkg::CSPkgBody::spyVampire, &Cmd::getLoseMoneyInfoReq, &Cmd::getLoseMoneyInfoRsp,
       [](Player& player, const cspkg::CSSpyVampireGetLoseMoneyInfoReq&,
          cspkg::CSSpyVampireGetLoseMoneyInfoRsp& reply) {
         // The exchange hands the list over and leaves it empty, so this request is what marks the
         // losses as read.
         reply.loseMoneyInfo.info = std::exchange(player.of<Losses>().items, {});
         return true;
       });
    constexpr std::uint32_t kKind = 20;
    onWord({"spy", kKind, [this](Player& player, std::uint32_t money) {
              // Nobody loses more than he has: of 500 asked from a player with 300, 300 go, and
              // that is the number returned.
              const std::uint32_t lost = std::min(money, player.money);
              lose(player, neighbourOf(player), lost, lost, cspkg::CS_SPY_VAMPIRE_RECYCLE_NORMAL);
              return lost;
            }});
  }

  void newDay(Player& player) override {
    // The last visit has to be settled first, because the lines below write over its start and its
    // total.
    letVisitorLeave(player);
    constexpr std::uint32_t kWorthIt = 10;
    if (player.level < kWorthIt || hasHolyWater(player)) return;
    player.of<Losses>().visitorSince = world().now();
    // The total at the start of the visit, from which letVisitorLeave() tells what was sold since.
    player.of<Losses>().sold = soldBy(player);
  }

  void accepted(Player& player, const cspkg::CSPkg&, const cspkg::CSPkg&) override {
    letVisitorLeave(player);
  }

  void poll(Player& player, cspkg::CSOnTimerRsp& state) override {
    auto& status = state.spyVampireStatus;
    tellStatus(player, status);
    // A copy, unlike the answer to getLoseMoneyInfoReq: every poll repeats the losses until that
    // request empties the list.
    status.loseMoneyInfo.info = player.of<Losses>().items;
    // The predicate also reports: each caught spy of this player is told of and removed in the
    // same step, so it is told once. A caught spy stays in the list until its own master polls,
    // which is why the other loops have to skip it with isCaught().
    std::erase_if(all(), [&](const Spy& spy) {
      if (spy.master != player.uin || !isCaught(spy)) return false;
      status.spyVampireKilledInfo.killInfo.push_back({.spyVampireId = spy.vampire,
                                                      .setteeUin = wire::UInt64(0, spy.club),
                                                      .setteeName = nameOf(spy.club),
                                                      .setStartTime = spy.since,
                                                      .stolenMoney = taken(spy)});
      return true;
    });
  }

  void showClub(Player& host, Player&, cspkg::CSFriendListOneFriendDetailInfo& club) override {
    tellStatus(host, club.spyVampireStatus);
    club.hasWine = hasWine(host);
  }

 private:
  std::vector<Spy>& all() { return world().of<AllSpies>().spies; }
  // The last second is out already: a spy is caught at exactly since + 28,800.
  bool isCaught(const Spy& spy) const { return world().now() >= spy.since + kCaught; }

  const cspkg::CSResNeutralVampireAttr* rowOf(std::uint32_t id) const {
    return world().row<cspkg::CSResNeutralVampireAttr>(id);
  }
  std::string nameOf(std::uint32_t uin) {
    const Person* person = findPerson(uin);
    const std::string name = person ? person->name : world().player(uin).name;
    // A player without a name is shown by the number, so the text is not empty.
    return name.empty() ? std::to_string(uin) : name;
  }
  bool hasHolyWater(Player& player) { return world().the<HolyWater>().holyUntil(player) > world().now(); }
  /// Nobody mixes drinks there: what these clubs sell follows from their level.
  static bool livesOnFees(std::uint32_t club) {
    return roleOf(club) == Role::Neighbour || roleOf(club) == Role::Official;
  }
  bool hasWine(Player& host) {
    if (livesOnFees(host.uin)) return true;
    cspkg::CSMixingGlass queue;
    cspkg::CSWineCabinet cellar;
    // The call fills both, but only the cellar counts here; drinks that are still in the queue are
    // no wine yet.
    world().the<Mixing>().tellCellar(host, queue, cellar);
    return std::ranges::any_of(cellar.wineList, [](const auto& drink) { return drink.wineOccopied > 0; });
  }

  // --- what a spy takes ---

  std::uint64_t soldBy(Player& player) { return world().the<DrinkIncome>().total(player); }
  /// What a spy has taken until now, or until it was caught.
  std::uint32_t taken(const Spy& spy) {
    Player& host = world().player(spy.club);
    std::uint64_t sold = 0;
    if (livesOnFees(spy.club)) {
      // Only whole minutes count, and no more than eight hours of them: after 959 seconds it is 15
      // minutes, and 480 is the most.
      const std::uint32_t minutes = std::min(world().now() - spy.since, kCaught) / kMinute;
      // Widened before the product, which might not fit into 32 bits.
      sold = std::uint64_t{world().level(host.level).baseOfFee} * minutes;
    } else {
      sold = soldBy(host) - spy.sold;
    }
    // Multiplied first and divided last, so that small sums aren't rounded away: 50,000 sold at 80
    // gives 400. What is too large for 32 bits becomes the greatest number instead of wrapping
    // round.
    return static_cast<std::uint32_t>(
        std::min<std::uint64_t>(sold * rowOf(spy.vampire)->earnAbility / kWhole, UINT32_MAX));
  }

  /// The neighbour's spy goes once its hour is over, with a part of what was sold in it. To be called when
  /// all that was sold until now has been counted.
  void letVisitorLeave(Player& player) {
    const std::uint32_t now = world().now();
    Losses& losses = player.of<Losses>();
    // Returns at once without a visitor or before the hour is over, so it may be called at any
    // time and as often as needed.
    if (losses.visitorSince == 0 || now < losses.visitorSince + kHour) return;
    const std::uint64_t sold = soldBy(player) - losses.sold;
    // Sales are taken as even over the time since the visit began: 6,000 sold in 7,200 seconds
    // makes 3,000 for the hour. The divisor is at least kHour here. The exchange reads the start
    // and clears it at once, so that a visit is settled a single time.
    const std::uint64_t withinHour = sold * kHour / (now - std::exchange(losses.visitorSince, 0));
    constexpr std::uint32_t kItsVampire = 5;
    const std::uint64_t takes = withinHour * rowOf(kItsVampire)->earnAbility / kWhole;
    const auto lost = static_cast<std::uint32_t>(std::min<std::uint64_t>(takes, player.money));
    // A visit that brought nothing leaves no entry among the losses.
    if (lost > 0) lose(player, neighbourOf(player), lost, lost, cspkg::CS_SPY_VAMPIRE_RECYCLE_NORMAL);
  }

  /// Another one each day.
  std::uint32_t neighbourOf(const Player& player) const {
    std::vector<std::uint32_t> neighbours;
    for (const Person& person : people()) {
      if (isNeighbour(person.uin)) neighbours.push_back(person.uin);
    }
    // Without neighbours the remainder below would divide by zero.
    if (neighbours.empty()) return 0;
    // The uin shifts the choice, so that players with different numbers can get different
    // neighbours on the same day. With ten neighbours, a sum of 55,558 picks the one at place 8.
    return neighbours[(world().day(world().now()) + player.uin) % neighbours.size()];
  }

  // Takes the money from the host and notes it for him. `original` is what the spy had before holy
  // water made it less, and equals `lost` where that plays no part.
  void lose(Player& host, std::uint32_t master, std::uint32_t lost, std::uint32_t original,
            std::uint32_t code) {
    host.pay(std::min(lost, host.money));
    auto& items = host.of<Losses>().items;
    // Entries are added one at a time, so the size meets the limit exactly and the oldest one
    // makes room.
    if (items.size() == cspkg::CS_SPY_VAMPIRE_MAX_LOST_MONEY_INFO_COUNT) items.erase(items.begin());
    items.push_back({.setterUin = wire::UInt64(0, master),
                     .setterName = nameOf(master),
                     .moneyStolen = lost,
                     .recycleCode = code,
                     .moneyStolenOrg = original});
  }

  // --- telling ---

  std::vector<cspkg::CSSpyVampire> spiesOf(const Player& master) {
    // One slot for each type of vampire, with the type as index, so the types in the table must
    // stay below CS_SPY_VAMPIRE_MAX_SET_COUNT. Slots without a live spy keep their defaults.
    std::vector<cspkg::CSSpyVampire> five(cspkg::CS_SPY_VAMPIRE_MAX_SET_COUNT);
    for (const Spy& spy : all()) {
      if (spy.master != master.uin || isCaught(spy)) continue;
      five[rowOf(spy.vampire)->type] = {
          .setUin = wire::UInt64(0, spy.club), .setStartTime = spy.since, .stolenMoney = taken(spy)};
    }
    return five;
  }
  cspkg::CSSpyVampireOthers tell(const Spy& spy) {
    return {.spyVampireId = spy.vampire,
            .setterUin = wire::UInt64(0, spy.master),
            .setterName = nameOf(spy.master),
            .setStartTime = spy.since,
            .stolenMoney = taken(spy)};
  }
  void tellStatus(const Player& host, cspkg::CSSpyVampireStatus& status) {
    status.myVampires = spiesOf(host);
    for (const Spy& spy : all()) {
      if (spy.club == host.uin && !isCaught(spy)) status.othersVampires.push_back(tell(spy));
    }
  }

  // --- requests ---

  bool place(Player& player, const cspkg::CSSpyVampireSetReq& asked, CSSpyVampirePkg& reply) {
    // Returns false so that a check can refuse and leave in one statement.
    const auto refuse = [&reply](std::uint32_t why) {
      wire::choose(reply, &Cmd::setErrorRsp).emplace().errorCode = why;
      return false;
    };
    const std::uint32_t club = asked.uinToSpy.low();
    const auto* row = rowOf(asked.spyVampireId);
    // The row is tested first, since an unknown id has none to read from.
    const bool isOwned = row && world().the<Vampires>().owns(player, row->id);
    // knows() has to come before world().player(club) further down, so that a made-up number is
    // refused here.
    if (!isOwned || club == player.uin || !world().knows(club)) {
      return refuse(cspkg::CS_SPY_VAMPIRE_SET_ERROR_INVALID_ID);
    }
    // Such a vampire would bring nothing at all, however long it stayed.
    if (row->earnAbility == 0) return refuse(cspkg::CS_SPY_VAMPIRE_SET_ERROR_LEVEL_INVALID);
    std::uint32_t there = 0;
    // One pass finds conflicts with the player's own spies and counts those of everybody in this
    // club. Caught ones don't count, even if their master hasn't been told yet.
    for (const Spy& spy : all()) {
      if (isCaught(spy)) continue;
      const bool isOwn = spy.master == player.uin;
      if (isOwn && spy.club == club) {
        return refuse(cspkg::CS_SPY_VAMPIRE_SET_ERROR_ALREADY_SET_IN_SAME_FRIEND);
      }
      if (isOwn && rowOf(spy.vampire)->type == row->type) {
        return refuse(cspkg::CS_SPY_VAMPIRE_SET_ERROR_ALREADY_BEEN_SET);
      }
      there += spy.club == club;
    }
    if (there >= cspkg::CS_SPY_VAMPIRE_MAX_BEEN_SET_COUNT) {
      return refuse(cspkg::CS_SPY_VAMPIRE_SET_ERROR_FULL_OF_SPY);
    }
    Player& host = world().player(club);
    if (!hasWine(host)) return refuse(cspkg::CS_SPY_VAMPIRE_SET_ERROR_NO_WINE);
    all().push_back({.master = player.uin,
                     .club = club,
                     .vampire = row->id,
                     .since = world().now(),
                     .sold = soldBy(host)});
    world().the<TaskBook>().happened(player, cspkg::FINISH_EVENT_SET_SPY);
    // back() is the spy that was added just above, so nothing may be appended to the list in
    // between.
    wire::choose(reply, &Cmd::setRsp).emplace() = {.myVampires = spiesOf(player),
                                                   .othersVampiresOfVictim = tell(all().back())};
    return true;
  }

  bool callBack(Player& player, const cspkg::CSSpyVampireRecycleReq& asked, CSSpyVampirePkg& reply) {
    const auto refuse = [&](std::uint32_t why) {
      wire::choose(reply, &Cmd::recycleErrorRsp).emplace() = {.errorCode = why,
                                                              .spyVampireId = asked.spyVampireId};
      return false;
    };
    const auto found = std::ranges::find_if(all(), [&](const Spy& spy) {
      return spy.master == player.uin && spy.club == asked.friendUin && spy.vampire == asked.spyVampireId;
    });
    if (found == all().end() || isCaught(*found)) return refuse(cspkg::CS_SPY_VAMPIRE_RECYCLE_ERROR_NOT_SET);
    // A copy, because the entry is erased before the last use of its values.
    const Spy spy = *found;
    if (world().now() < spy.since + GDef::SPY_VAMPIRE_RECYLE_TIME) {
      return refuse(cspkg::CS_SPY_VAMPIRE_RECYCLE_ERROR_TIME_NOT_EXPIRED);
    }
    Player& host = world().player(spy.club);
    constexpr std::uint32_t kKeeps[] = {100, 50, 20, 0};  // percent, by the recycle code
    // Without holy water the code is 0 and the master gets everything. With it, the remainder
    // picks one of the four places in kKeeps, drawn from the spy's own master, club and start.
    const auto code =
        hasHolyWater(host)
            ? static_cast<std::uint32_t>(chanceOf(world(), "spy", {spy.master, spy.club, spy.since})() %
                                         std::size(kKeeps))
            : 0;
    const std::uint32_t original = taken(spy);
    // With 400 taken and code 2, this is 400 * 20 / 100 = 80.
    const auto takes = static_cast<std::uint32_t>(std::uint64_t{original} * kKeeps[code] / 100);
    // What a real player loses is limited by his money. Those who live here bring the full sum
    // even if they hold less, and lose() then takes only what there is.
    const std::uint32_t brings = livesHere(host.uin) ? takes : std::min(takes, host.money);
    // After taken(), which needs the entry's values, and before spiesOf() in the reply, which must
    // no longer show it.
    all().erase(found);
    lose(host, player.uin, brings, original, code);
    // Before the reply is made up, as its totalMoney is read from the player.
    player.earn(brings);
    world().the<TaskBook>().happened(player, cspkg::FINISH_EVENT_CATCH_SPY);
    wire::choose(reply, &Cmd::recycleRsp).emplace() = {.moneyAdded = brings,
                                                       .totalMoney = player.money,
                                                       .myVampires = spiesOf(player),
                                                       .recycleCode = code,
                                                       .moneyAddedOrg = original};
    return true;
  }
};

const Joins<Spies> joins;

}  // namespace

}  // namespace velora::sandbox
