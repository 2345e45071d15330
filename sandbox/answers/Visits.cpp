// Visits to other players' clubs, and what the visitors take home.
//
// A game asks for the club when the player comes, and again every minute for as long as they stay.

#include <algorithm>

#include "app/GDef.h"
#include "features/friends/VisitGifts.h"
#include "features/friends/friends.schema.h"
#include "features/friends/visit.schema.h"
#include "features/tasks/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Materials.h"
#include "sandbox/People.h"
#include "sandbox/Staff.h"
#include "sandbox/TableColumns.h"
#include "sandbox/TableFile.h"
#include "sandbox/Tables.h"
#include "sandbox/TaskBook.h"

namespace velora::sandbox {

namespace {

using cspkg::CSFriendListCmd;
using cspkg::CSPkgBody;
using Detail = cspkg::CSFriendListOneFriendDetailInfo;

/// Seconds without a request, after which the next one is a new visit.
constexpr std::uint32_t kStays = 90;

// One row of VisitGift.table. Here tips is a percentage of the visitor's own baseOfFee, stamina is
// in points, and materials above 0 means that one is dropped.
struct VisitGift {
  std::uint32_t visit = 0, tips = 0, stamina = 0, materials = 0;
};

// The pointer only selects the overload and is not read, so readGifts can pass null. The type is
// static because a reference to it is returned.
const wire::Type& wireType(const VisitGift*) {
  static const wire::Field fields[] = {
      number("visit", offsetof(VisitGift, visit)),
      number("tips", offsetof(VisitGift, tips)),
      number("stamina", offsetof(VisitGift, stamina)),
      number("materials", offsetof(VisitGift, materials)),
  };
  static const wire::Type type = rowType<VisitGift>("VisitGift", fields);
  return type;
}

/// Of the player who visits.
struct Visited {
  static constexpr const char* kName = "visits";
  // These are bounded by kFriendsEver and kFriendsADay in give, while seenToday grows with each
  // new club.
  std::vector<std::uint32_t> ever, today;  // who has given something
  std::vector<std::uint32_t> seenToday;    // all whose clubs were visited
  std::uint32_t last = 0, lastTime = 0;    // the club that was asked for last, and when
  // A field left off this list is not saved. One that is missing from saved data takes its
  // default.
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Visited, ever, today, seenToday, last, lastTime)
};

bool holds(const std::vector<std::uint32_t>& uins, std::uint32_t uin) {
  return std::ranges::find(uins, uin) != uins.end();
}

// Answers a request for another player's club in two steps: visit books the visit and its gift,
// then showClub of each registered Answers fills in its part of the reply, this class included.
// What has to be remembered lies in the visitor's Visited, so the host is not changed by the
// booking.
class Visits : public Answers {
 public:
  explicit Visits(World& world) : Answers(world), gifts_(readGifts()) {
    on(&CSPkgBody::friendList, &CSFriendListCmd::getOneFriendReq, &CSFriendListCmd::getOneFriendRsp,
       [this](Player& player, std::uint32_t uin, Detail& club) {
         // knows has to come before player(uin), which would create a player for an unknown
         // number.
         if (uin == player.uin || !this->world().knows(uin))
           refuse("nobody can visit " + std::to_string(uin));
         visit(player, uin, club);
         Player& host = this->world().player(uin);
         for (const auto& each : this->world().answers()) each->showClub(host, player, club);
         return true;
       });
  }

  // ever stays, as first gifts are given once. last and lastTime stay too, so that a visit lasting
  // over midnight does not count as a new one.
  void newDay(Player& player) override {
    player.of<Visited>().today.clear();
    player.of<Visited>().seenToday.clear();
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    const auto ids = [](const std::vector<std::uint32_t>& uins) {
      return std::vector<wire::UInt64>(uins.begin(), uins.end());
    };
    club.friend_.visitedFriends = ids(player.of<Visited>().ever);
    club.friend_.visiteFriendsForOneDay = ids(player.of<Visited>().today);
  }

  void showClub(Player& host, Player&, Detail& club) override {
    club.uin = host.uin;
    club.clubLevel = club.playerLevel = host.level;
    club.clubExp = host.exp;
    club.clubMaxExp = world().level(host.level + 1).Experience;
    club.clubName = host.name;
    club.comfort = world().comfort(host);
    club.expansionId = host.expansion;
    club.sceneId = host.scene;
    club.clubDecoration = host.decoration;
    club.hireInfo = world().the<Staff>().shownToVisitors(host);
  }

 private:
  static std::vector<VisitGift> readGifts() {
    std::vector<VisitGift> gifts;
    readTable(dataFolder() / "VisitGift.table", wireType(static_cast<VisitGift*>(nullptr)), &gifts);
    // give picks the row by position: the first for a first gift, the second for later ones.
    if (gifts.size() != 2) throw TableError("VisitGift.table needs two rows");
    return gifts;
  }

  void visit(Player& player, std::uint32_t uin, Detail& club) {
    Visited& visits = player.of<Visited>();
    // Each request renews lastTime, so a game that asks every 60 seconds stays for as long as it
    // likes. After exactly 90 seconds, or after another club in between, the visit is new.
    const bool stays = visits.last == uin && world().now() < visits.lastTime + kStays;
    visits.last = uin;
    visits.lastTime = world().now();
    if (!stays) {
      if (!holds(visits.seenToday, uin)) visits.seenToday.push_back(uin);
      if (uin != GDef::TECHER_MIREL) give(player, uin, club);
      const auto count = static_cast<std::uint32_t>(visits.seenToday.size());
      // The count is of different clubs today, so coming back to the same one reports the same
      // number again.
      world().the<TaskBook>().happened(player, cspkg::FINISH_EVENT_VISIT_FRIEND, 0, count);
    }
    // Also told during a stay. Just after midnight it can be 0, since the list was cleared and the
    // stay adds nothing.
    club.visitedFriendCountOneDay = static_cast<std::uint32_t>(visits.seenToday.size());
  }

  /// One gift a day from each friend.
  void give(Player& player, std::uint32_t uin, Detail& club) {
    Visited& visits = player.of<Visited>();
    if (visits.today.size() >= VisitGifts::kFriendsADay || holds(visits.today, uin)) return;
    // Once ever is full, a new friend still gives, but the smaller gift of the second row.
    const bool isFirst = !holds(visits.ever, uin) && visits.ever.size() < VisitGifts::kFriendsEver;
    visits.today.push_back(uin);
    if (isFirst) visits.ever.push_back(uin);

    const VisitGift& gift = gifts_[isFirst ? 0 : 1];
    // Whole numbers, rounded down: a fee of 2350 with tips of 20 gives 47000 / 100 = 470.
    club.addedMoney = world().level(player.level).baseOfFee * gift.tips / 100;
    club.addedSP = gift.stamina;
    player.earn(club.addedMoney);
    // The reply names the whole gift in addedSP, even where the limit lets less of it arrive.
    player.stamina = std::min<std::uint32_t>(player.stamina + club.addedSP, GDef::MAX_HP);
    if (gift.materials > 0) club.dropMaterial = world().the<Materials>().give(player);
  }

  const std::vector<VisitGift> gifts_;
};

// The class is in an unnamed namespace, so this object is its only way into the rest of the
// program.
const Joins<Visits> joins;

}  // namespace

}  // namespace velora::sandbox
