// Drinks and dances at parties. Both follow interactRewards.table, for each person treated.
//
// A dance takes two free places on a dance floor, lasts half a minute, and costs who invited a little
// stamina.

#include "sandbox/Treats.h"
#include "sandbox/Members.h"

#include <algorithm>

#include "app/PartyRules.h"
#include "club/FurnitureRow.h"
#include "features/party/actions.schema.h"
#include "features/party/drinks.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Charm.h"
#include "sandbox/People.h"

namespace velora::sandbox {

namespace {

using rtppkg::CSBroadcastEventUnion;
using rtppkg::CSLocation;
using rtppkg::CSPlayer;
using rtppkg::CSPlayerUnion;
using rtppkg::CSTcpPkgBody;

// These are ids of rows in CSResInteractRewards: 1 is the dance, 2 to 6 are drinks, of which 2 is
// the juice.
constexpr std::uint32_t kDance = 1, kJuice = 2, kLastDrink = 6;
constexpr std::uint32_t kMostCreditADay = 300;  // from juice and dances that others pay

/// Of a room.
struct Dances {
  static constexpr const char* kName = "dances";
  static constexpr bool kUnwritten = true;
  struct Dance {
    std::uint32_t with = 0, until = 0;
  };
  // Each of two dancers has an entry that names the other. An entry may outlast its dance, so
  // being in here is not enough: until has to be compared, as isDancing() does.
  std::map<std::uint32_t, Dance> dancers;
  std::vector<std::pair<std::uint32_t, std::uint32_t>> invited;  // by whom, and who
};

/// Of a player.
struct Treated {
  static constexpr const char* kName = "treated";
  std::uint32_t credit = 0;  // today
  // Set when the limit was first told, so a player hears of it once a day.
  bool knowsLimit = false;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Treated, credit, knowsLimit)
};

// Keeps invitations and dances with the room and the day's credit with the player, and nothing in
// itself. Most requests only unpack ids and lead into the methods that Treats offers to the other
// answers as well.
class TreatAnswers : public Answers, public Treats {
 public:
  explicit TreatAnswers(World& world) : Answers(world) {
    on(&CSTcpPkgBody::player, &CSPlayerUnion::drinkReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSPlayerDrinkReq& asked) {
         // In treat() 0 means everybody, so it must not come in through a request for one person.
         if (asked.uin.low() == 0) return false;
         treat(room, who, asked.uin.low(), asked.type);
         return true;
       });
    on(&CSTcpPkgBody::player, &CSPlayerUnion::drinkAllReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSPlayerDrinkAllReq& asked) {
         treat(room, who, 0, asked.type);
         return true;
       });
    on(&CSTcpPkgBody::player, &CSPlayerUnion::danceInvitorReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSPlayerDanceInvitorReq& asked) {
         inviteToDance(room, who, asked.toUin.low());
         return true;
       });
    on(&CSTcpPkgBody::player, &CSPlayerUnion::danceInviteeConfirmReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSPlayerDanceInviteeConfirmReq& asked) {
         answerDance(room, who, asked);
         return true;
       });
    on(&CSTcpPkgBody::player, &CSPlayerUnion::danceStopReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSPlayerDanceStopReq&) {
         // Only the asker's own entry ends; the partner's stays as it is.
         stopDance(room, who.uin.low());
         return true;
       });
  }

  void newDay(Player& player) override { player.of<Treated>() = {}; }
  void roomLeft(Room& room, std::uint32_t uin) override {
    Dances& dances = room.states.of<Dances>();
    // Without an entry this makes one with partner 0, which the next line removes again.
    const std::uint32_t partner = dances.dancers[uin].with;
    dances.dancers.erase(uin);
    // The partner may have begun another dance since. If A danced with B and B now dances with C,
    // B's entry names C and A's leaving does not stop it.
    if (const auto left = dances.dancers.find(partner);
        left != dances.dancers.end() && left->second.with == uin)
      stopDance(room, partner);
    std::erase_if(dances.invited,
                  [uin](const auto& each) { return each.first == uin || each.second == uin; });
  }

  // --- drinks ---

  void treat(Room& room, CSPlayer& who, std::uint32_t to, std::uint32_t kind) override {
    // Drinks go to one person, or to all others in the room when to is 0. Every refusal comes
    // before the first reward or message, and the code relies on refuse() not coming back, since
    // it goes on to use row unchecked.
    const auto* row = world().row<cspkg::CSResInteractRewards>(kind);
    if (!row || kind < kJuice || kind > kLastDrink || to == who.uin.low()) {
      refuse(rtppkg::ERROR_PLAYER_INVALID_ACTION);
    }
    std::vector<CSPlayer*> treated;
    for (CSPlayer& each : room.members()) {
      if (&each != &who && (to == 0 || each.uin.low() == to)) treated.push_back(&each);
    }
    if (treated.empty()) refuse(rtppkg::ERROR_PLAYER_INVALID_ACTION);
    const auto count = static_cast<std::uint32_t>(treated.size());

    Player& payer = world().player(who.uin.low());
    // Who lives here pays nothing and may pour any of the drinks, whatever their wine level; the
    // spending is recorded below all the same.
    if (!livesHere(payer.uin)) {
      if (PartyRules::isForHigher(kind, world().the<Members>().rightsOf(payer).wineLv)) {
        refuse(rtppkg::ERROR_PLAYER_INVALID_ACTION);
      }
      // Money is asked for by itself, so that when pay() then fails it is the gold that is
      // lacking. Widened to 64 bits before the multiplication, because price times heads could
      // pass 32 bits. A drink of 500 for 3 people costs 1500.
      if (!payer.has(std::uint64_t{row->money} * count)) {
        refuse(rtppkg::ERROR_PLAYER_NOT_ENOUGH_MONEY);
      }
      if (!payer.pay(std::uint64_t{row->money} * count, std::uint64_t{row->ZB} * count)) {
        refuse(rtppkg::ERROR_PLAYER_NOT_ENOUGH_ZB);
      }
    }
    rooms().spent(room, payer.uin, std::uint64_t{row->money} * count, &Room::Takings::treats);
    // Before the broadcast, which carries the room's heat as it is after this drink.
    rooms().heat(room, row->hotDegree * count, payer.uin);
    rooms().tell(payer.uin, &CSTcpPkgBody::player, &CSPlayerUnion::drinkactiveRsp, paid(payer, *row, count));
    for (CSPlayer* each : treated) {
      rooms().tell(each->uin.low(), &CSTcpPkgBody::player, &CSPlayerUnion::drinkpassiveRsp,
                   drunk(world().player(each->uin.low()), *row));
    }
    rooms().tellAll(room, &CSBroadcastEventUnion::drinkEvent,
                    {.uin = who.uin,
                     .invitedUin = wire::UInt64(0, to),
                     .hotDegree = room.info().hotDegree,
                     .type = kind,
                     .totalHotDegree = room.info().totalHotDegree});
    rooms().showCharm(room, who);
    for (CSPlayer* each : treated) rooms().showCharm(room, *each);
  }

  // Unlike treat(), it takes no payment and checks no wine level, and it returns both results
  // instead of sending them. An unknown kind leaves them empty.
  Poured pour(Room& room, Player& payer, Player& guest, std::uint32_t kind) override {
    const auto* row = world().row<cspkg::CSResInteractRewards>(kind);
    if (!row) return {};
    rooms().spent(room, payer.uin, row->money, &Room::Takings::treats);
    rooms().heat(room, row->hotDegree, payer.uin);
    Poured poured;
    if (room.member(payer.uin)) poured.payer = paid(payer, *row, 1);  // who has left would not learn of it
    poured.guest = drunk(guest, *row);
    return poured;
  }

  // --- dances ---

  bool isDancing(Room& room, std::uint32_t uin) override {
    const auto& dancers = room.states.of<Dances>().dancers;
    const auto found = dancers.find(uin);
    return found != dancers.end() && found->second.until > world().now();
  }

  // Nothing is spent yet. Stamina is only looked at here and taken in begin(), so an invitation
  // that comes to nothing costs nothing.
  void inviteToDance(Room& room, CSPlayer& who, std::uint32_t to) override {
    const std::uint32_t from = who.uin.low();
    if (to == from || !room.member(to) || isDancing(room, from)) refuse(rtppkg::ERROR_PLAYER_INVALID_ACTION);
    if (isDancing(room, to)) return tellDances(from, to);
    if (!livesHere(from) && world().player(from).stamina < 1) refuse(rtppkg::ERROR_PLAYER_NO_STRENGTH);
    auto& invited = room.states.of<Dances>().invited;
    // Asked again, the other one still has the first question before them.
    if (std::ranges::find(invited, std::pair(from, to)) != invited.end()) return;
    invited.emplace_back(from, to);
    rooms().tell(to, &CSTcpPkgBody::player, &CSPlayerUnion::danceInviteeForwardRsp, {.fromUin = who.uin});
    world().the<Company>().addressed(room, to, from, Company::Call::Dance);
  }

  void answerDance(Room& room, CSPlayer& who, const rtppkg::CSPlayerDanceInviteeConfirmReq& answer) override {
    const std::uint32_t from = answer.fromUin.low(), to = who.uin.low();
    // Whatever the answer is, it uses up the invitation, so a second one to the same question is
    // dropped here.
    if (std::erase(room.states.of<Dances>().invited, std::pair(from, to)) == 0) return;  // nobody asked
    CSPlayer* inviter = room.member(from);
    if (!inviter) return;
    const auto fail = [&](std::uint32_t told, std::uint32_t about, std::uint32_t why) {
      rooms().tell(told, &CSTcpPkgBody::player, &CSPlayerUnion::danceFailToAcceptRsp,
                   {.uin = wire::UInt64(0, about), .result = why});
    };
    if (isDancing(room, from)) {  // and waits for nobody any more
      if (answer.result == rtppkg::RESULT_ACCEPT) fail(to, from, rtppkg::ACCEPT_REASON_INVITOR_IS_DANCING);
      return;
    }
    if (answer.result == rtppkg::RESULT_REJECT) return fail(from, to, rtppkg::ACCEPT_REASON_REJECT_DANCE);
    if (answer.result != rtppkg::RESULT_ACCEPT)
      return fail(from, to, rtppkg::ACCEPT_REASON_INVITEE_NO_POSITION);
    // The places come with the answer, so they are checked here: two different ones, both on a
    // dance floor, and taken by nobody but the two. Otherwise both sides are told, as the invitee
    // has already said yes.
    const CSLocation places[] = {answer.fromDanceStatus.curLocation, answer.toDanceStatus.curLocation};
    if (places[0] == places[1] || !isFree(room, places[0], from, to) || !isFree(room, places[1], from, to)) {
      fail(to, from, rtppkg::ACCEPT_REASON_INVITEE_NO_POSITION);
      return fail(from, to, rtppkg::ACCEPT_REASON_INVITEE_NO_POSITION);
    }
    begin(room, *inviter, who, places);
  }

  std::optional<std::pair<CSLocation, CSLocation>> placesForTwo(const Room& room) override {
    for (const auto& piece : room.data.decorationList.items) {
      const auto* row = world().row<cspkg::CSResDecoration>(piece.id);
      // A piece at 0 is passed over, since the tiles beside it would lie at -1.
      if (!row || !FurnitureRow::isDanceFloor(*row) || piece.xpos == 0 || piece.ypos == 0) continue;
      std::vector<CSLocation> free;
      // A floor reaches one tile back from its position: a piece at 5, 8 covers 5, 8 and 4, 8 and
      // 4, 7 and 5, 7. isFree() goes by the same square, so the two have to be changed together.
      for (const CSLocation tile :
           {CSLocation{piece.xpos, piece.ypos}, CSLocation{piece.xpos - 1, piece.ypos},
            CSLocation{piece.xpos - 1, piece.ypos - 1}, CSLocation{piece.xpos, piece.ypos - 1}}) {
        if (isFree(room, tile, 0, 0)) free.push_back(tile);
      }
      if (free.size() >= 2) return std::pair(free[0], free[1]);
    }
    return std::nullopt;
  }

 private:
  using Answers::begin;
  OpenRooms& rooms() const { return world().the<OpenRooms>(); }

  void stopDance(Room& room, std::uint32_t dancer) const {
    room.states.of<Dances>().dancers.erase(dancer);
    rooms().tell(dancer, &CSTcpPkgBody::player, &CSPlayerUnion::danceStopRsp, {.value = 0});
  }
  // Sends the error and goes on, where refuse() would end the request; in reward() the gains still
  // have to be given after it.
  void tellError(std::uint32_t uin, std::uint32_t result, std::uint32_t of = 0) const {
    rtppkg::CSTcpPkg package;
    wire::choose(package, &CSTcpPkgBody::error).emplace() = {
        .mainCmd = rtppkg::CS_TCP_CMD_PLAYER, .subCmd = of, .result = result};
    rooms().lines().tell(uin, std::move(package));
  }
  /// To somebody who has asked `whom` for a dance.
  void tellDances(std::uint32_t inviter, std::uint32_t whom) const {
    rooms().tell(inviter, &CSTcpPkgBody::player, &CSPlayerUnion::danceFailToInviteRsp,
                 {.uin = wire::UInt64(0, whom), .result = rtppkg::INVITE_REASON_INVITEE_IS_DANCING});
  }
  /// Gives the `side` of a row's rewards, and says what the player is then.
  rtppkg::CSPartyData reward(Player& player, const cspkg::CSResInteractRewards& row, std::size_t side,
                             std::uint32_t count) const {
    // Side 0 is who treats or invites, side 1 who is treated or invited. at() throws for a row
    // without that side.
    const auto& gain = row.rewards.at(side);
    std::uint32_t credit = gain.credit * count;
    // Only what others pay counts toward the day's limit, and only for rows 1 and 2, dance and
    // juice; the other drinks bring their full credit.
    if (side == 1 && row.id <= kJuice) {
      Treated& today = player.of<Treated>();
      // With 290 already earned today and 20 to come, 300 - 290 leaves 10, and after that 0. The
      // inner min keeps the subtraction from wrapping if more than 300 is on record.
      credit = std::min(credit, kMostCreditADay - std::min(today.credit, kMostCreditADay));
      today.credit += credit;
      if (credit < gain.credit * count && !std::exchange(today.knowsLimit, true))
        tellError(player.uin, rtppkg::ERROR_PLAYER_OVER_MAX_DAY_CREDIT);
    }
    player.credit = clampedSum(player.credit, credit);
    world().the<Charm>().earn(player, gain.charm * count);
    return world().the<Charm>().standing(player);
  }

  rtppkg::CSPlayerDrinkActiveRsp paid(Player& payer, const cspkg::CSResInteractRewards& row,
                                      std::uint32_t count) const {
    // Given first, since the reply below reads the payer as they are afterwards.
    const auto standing = reward(payer, row, 0, count);
    return {.sp = payer.stamina,
            .partyData = standing,
            .money = payer.money,
            .ZB = payer.gold,
            .type = row.id,
            .memberCount = count};
  }
  rtppkg::CSPlayerDrinkPassiveRsp drunk(Player& guest, const cspkg::CSResInteractRewards& row) const {
    // The difference is told, not the row's value, because the limit or the clamped sum may have
    // cut it.
    const std::uint32_t before = guest.credit;
    const auto standing = reward(guest, row, 1, 1);
    return {.partyData = standing, .type = row.id, .addCreidt = guest.credit - before};
  }

  /// Whether a place on a dance floor is nobody's but theirs.
  bool isFree(const Room& room, CSLocation tile, std::uint32_t one, std::uint32_t other) const {
    // The same square as in placesForTwo(): at a piece position of 5, tiles 4 and 5 belong to it.
    // One is added to the tile, not taken from the piece, so a piece at 0 does not go below it.
    const bool isFloor = std::ranges::any_of(room.data.decorationList.items, [&](const auto& piece) {
      const auto* row = world().row<cspkg::CSResDecoration>(piece.id);
      return row && FurnitureRow::isDanceFloor(*row) && tile.xpos <= piece.xpos &&
             tile.xpos + 1 >= piece.xpos && tile.ypos <= piece.ypos && tile.ypos + 1 >= piece.ypos;
    });
    // The two may stand on the places already; somebody else there makes them taken.
    return isFloor && !room.isTaken({static_cast<int>(tile.xpos), static_cast<int>(tile.ypos)}, {one, other});
  }

  void begin(Room& room, CSPlayer& inviter, CSPlayer& who, const CSLocation (&places)[2]) {
    const auto* row = world().row<cspkg::CSResInteractRewards>(kDance);
    Player &from = world().player(inviter.uin.low()), &to = world().player(who.uin.low());
    // Stamina is taken here, as the last thing that can fail. It may have been used since the
    // invitation, and then the inviter hears why while the invitee gets a plain rejection. Who
    // lives here gives none.
    if (!row || (!livesHere(from.uin) && !from.spendStamina(1))) {
      tellError(from.uin, rtppkg::ERROR_PLAYER_NO_STRENGTH, rtppkg::CS_PLAYER_DANCE_INVITOR_DANCE_REQ);
      return rooms().tell(to.uin, &CSTcpPkgBody::player, &CSPlayerUnion::danceFailToAcceptRsp,
                          {.uin = inviter.uin, .result = rtppkg::ACCEPT_REASON_REJECT_DANCE});
    }
    CSPlayer* dancers[] = {&inviter, &who};
    for (int i = 0; i < 2; ++i) {
      dancers[i]->status = {};
      wire::choose(dancers[i]->status, &rtppkg::CSPlayerStatusUnion::danceStatus).emplace().curLocation =
          places[i];
      room.walksSince.erase(dancers[i]->uin.low());
      // Each names the other, which roomLeft() needs to find who is left alone. This also replaces
      // an entry that has run out.
      room.states.of<Dances>().dancers[dancers[i]->uin.low()] = {dancers[1 - i]->uin.low(),
                                                                 world().now() + PartyRules::kDanceLasts};
    }
    // What others have asked the two is answered by it.
    std::erase_if(room.states.of<Dances>().invited, [&](const auto& each) {
      const auto& [inviter, asked] = each;
      // Invitations to either of the two go, and their senders are told, except the two
      // themselves. Invitations the two have sent to others stay; while the dance lasts,
      // answerDance() answers a yes to them with INVITOR_IS_DANCING.
      if (asked != from.uin && asked != to.uin) return false;
      if (inviter != from.uin && inviter != to.uin) tellDances(inviter, asked);
      return true;
    });
    rooms().heat(room, row->hotDegree, from.uin);
    rooms().tellAll(room, &CSBroadcastEventUnion::danceEvent,
                    {.fromUin = inviter.uin,
                     .fromDanceStatus = {.curLocation = places[0]},
                     .toUin = who.uin,
                     .toDanceStatus = {.curLocation = places[1]},
                     .hotDegree = room.info().hotDegree,
                     .totalHotDegree = room.info().totalHotDegree});
    const auto gained = reward(from, *row, 0, 1);
    rooms().tell(from.uin, &CSTcpPkgBody::player, &CSPlayerUnion::danceActiveRsp,
                 {.toUin = who.uin, .sp = from.stamina, .partyData = gained});
    const std::uint32_t before = to.credit;
    const auto standing = reward(to, *row, 1, 1);
    rooms().tell(to.uin, &CSTcpPkgBody::player, &CSPlayerUnion::dancePassiveRsp,
                 {.fromUin = inviter.uin, .partyData = standing, .addCreidt = to.credit - before});
    for (CSPlayer* each : dancers) rooms().showCharm(room, *each);
  }
};

const Joins<TreatAnswers> joins;

}  // namespace

}  // namespace velora::sandbox
