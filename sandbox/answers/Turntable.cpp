// The vampire turntable of party rooms. Turns of three minutes count from the moment at which the room
// opened; bets are taken for 150 seconds, then one of six vampires is drawn, and pays each bet on it by its
// rate.
//
// Bets are kept: what is drawn while nobody is there, or while the servers rest, is paid all the same.

#include <algorithm>

#include "features/turntable/TurntableRules.h"
#include "features/turntable/codes.schema.h"
#include "features/turntable/turntable.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Chance.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"

namespace velora::sandbox {

namespace {

using rtppkg::CSPlayer;
using rtppkg::CSTcpPkgBody;
using rtppkg::CSVampireTurntableCmd;
using Rules = TurntableRules;

// Answers the betting messages of a room and turns the room's clock into draws and payments. bet
// checks a stake, takes the money and adds an entry to one list for the whole world; roomSecond
// announces the result when betting closes, and settle pays. The room doesn't store the drawn
// vampire: drawOf works it out from the room and the number of the turn, so that entry,
// announcement and history agree. As settle also runs at sign-ins and polls, a payment needs
// neither a running room nor the player who bet.
constexpr std::uint32_t kVampires = Rules::kVampires, kTurn = Rules::kTurn, kTakesBets = Rules::kTakesBets;
// These must add up to 100: drawOf subtracts them from a number between 0 and 99, and with a
// smaller sum its loop could run past the end.
constexpr std::uint32_t kShares[kVampires] = {50, 20, 16, 8, 4, 2};  // of a hundred draws
// Each must be below kTakesBets, or bet would refuse the company as too late.
constexpr std::uint32_t kCompanysBets[] = {25, 60, 95};              // s of a turn

/// All bets whose turn is not over.
struct Bets {
  static constexpr const char* kName = "turntable bets";
  struct Bet {
    std::uint32_t room = 0, turn = 0;  // when the turn began
    std::uint32_t uin = 0, vampire = 0, money = 0;
    // Fixed when the bet is made, so that settle can pay without the room.
    std::uint32_t drawn = 0;  // the vampire that nobody knows yet
    // A paid bet stays listed until its turn ends, because tellTurn still shows it; this flag
    // keeps settle from paying it again.
    bool isPaid = false;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Bet, room, turn, uin, vampire, money, drawn, isPaid)

    std::uint32_t win() const {
      // Rates count in tenths: 1000 at a rate of 25 would give 1000 * 25 / 10 = 2500. The product
      // is made in 64 bits, so that it can't overflow before the division.
      return vampire == drawn ? static_cast<std::uint32_t>(std::uint64_t{money} * Rules::kRates[vampire] / 10)
                              : 0;
    }
  };
  std::vector<Bet> all;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Bets, all)
};

/// Of a player: paper money that was bet today.
struct BetToday {
  static constexpr const char* kName = "bet today";
  std::uint32_t money = 0;
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(BetToday, money)
};

class TurntableAnswers : public Answers {
 public:
  explicit TurntableAnswers(World& world) : Answers(world) {
    on(&CSTcpPkgBody::vampireTurntable, &CSVampireTurntableCmd::betReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSVampireTurntableBetReq& asked) {
         const std::uint32_t result = bet(room, who.uin.low(), asked.betNumber, asked.betMoney);
         rooms().tell(who.uin.low(), &CSTcpPkgBody::vampireTurntable, &CSVampireTurntableCmd::betRsp,
                      {.betResultCode = result});
         return true;
       });
    on(&CSTcpPkgBody::vampireTurntable, &CSVampireTurntableCmd::getBetInfoReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSVampireTurntableGetBetInfoReq&) {
         tellTurn(room, who.uin.low());
         return true;
       });
    on(&CSTcpPkgBody::vampireTurntable, &CSVampireTurntableCmd::getBetHistoryInfoReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSVampireTurntableGetHistoryBetInfoReq&) {
         const std::uint32_t since = this->world().now() - room.info().createTime;
         rtppkg::CSVampireTurntableGetHistoryBetInfoRsp history;
         // Counts the turns whose betting has closed: 149 s after the opening (149 + 30) / 180 is
         // 0, at 150 s it is 1. Turns are numbered from 0, hence turn - 1. The list begins with
         // the newest, and the vampire of the running turn stays out of it until second 150.
         for (std::uint32_t turn = (since + kTurn - kTakesBets) / kTurn;
              turn > 0 && history.lotteryNumer.size() < rtppkg::CS_VAMPIRE_TURNTABLE_MAX_HISTORY_RESULT;
              --turn) {
           history.lotteryNumer.push_back(drawOf(room, turn - 1));
         }
         rooms().tell(who.uin.low(), &CSTcpPkgBody::vampireTurntable,
                      &CSVampireTurntableCmd::getBetHistoryInfoRsp, history);
         return true;
       });
  }

  void newDay(Player& player) override { player.of<BetToday>().money = 0; }
  // Settles for everybody, not just for the player who signs in: the list is shared, and a room
  // without a running clock draws nothing.
  void signIn(Player&, cspkg::CSClubRsp&) override { settle(); }
  void poll(Player&, cspkg::CSOnTimerRsp&) override { settle(); }

  void roomSecond(Room& room, std::uint32_t now) override {
    if (!hasTurntable(room)) return;
    const std::uint32_t since = (now - room.info().createTime) % kTurn;
    // Both checks want the exact second. If one is skipped, that announcement or company bet falls
    // out, but the winners are still paid by a later settle.
    if (std::ranges::find(kCompanysBets, since) != std::end(kCompanysBets)) companyBets(room, now);
    if (since == kTakesBets) draw(room, now);
  }

 private:
  OpenRooms& rooms() const { return world().the<OpenRooms>(); }
  static bool hasTurntable(const Room& room) { return Rules::isAmong(room.data.decorationList.items); }
  /// The vampire that a room draws in its turn of this number.
  std::uint32_t drawOf(const Room& room, std::uint32_t number) const {
    // The same three keys have to give the same number again, since a result is worked out anew
    // for the bet, the announcement and the history. A share of 75 goes 75 - 50 = 25, 25 - 20 = 5,
    // and 5 is below 16: vampire 2.
    auto share = chanceOf(world(), "turntable", {room.id(), room.info().createTime, number})() % 100;
    std::uint32_t vampire = 0;
    while (share >= kShares[vampire]) share -= kShares[vampire++];
    return vampire;
  }
  // The time at which the running turn began. For a room opened at 1000, 1400 is 400 s later, 40 s
  // into a turn, which gives 1360; (1360 - 1000) / 180 is then its number, 2.
  static std::uint32_t turnAt(const Room& room, std::uint32_t now) {
    return now - (now - room.info().createTime) % kTurn;
  }
  std::vector<Bets::Bet> betsOf(const Room& room, std::uint32_t turn) const {
    std::vector<Bets::Bet> found;
    std::ranges::copy_if(world().of<Bets>().all, std::back_inserter(found),
                         [&](const auto& each) { return each.room == room.id() && each.turn == turn; });
    return found;
  }

  /// CS_VAMPIRE_TURNTABLE_RESULT_CODE_
  std::uint32_t bet(Room& room, std::uint32_t uin, std::uint32_t vampire, std::uint32_t money) {
    const std::uint32_t now = world().now(), turn = turnAt(room, now);
    if (!hasTurntable(room)) return rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_NO_TURNTABLE;
    // Later code uses the vampire as an index into kRates and into the six places of tellTurn, so
    // nothing larger may get into the list.
    if (vampire >= kVampires) return rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_WRONG_TABLE;
    if (std::ranges::find(Rules::kStakes, money) == std::end(Rules::kStakes))
      return rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_MONEY_INCORRECT;
    // Second 150 itself is too late. isDue pays from that same second, so no bet can join a turn
    // that is already being paid.
    if (now - turn >= kTakesBets) return rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_TIME_INCORRECT;
    // A player may bet on several vampires in a turn, but once on each.
    for (const Bets::Bet& each : betsOf(room, turn)) {
      if (each.uin == uin && each.vampire == vampire)
        return rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_MAX_BET_MONEY_REACHED;
    }
    // The world's own people bet without a purse: neither the daily limit nor the reserve holds
    // for them, and nothing is taken.
    if (!livesHere(uin)) {
      Player& player = world().player(uin);
      std::uint32_t& today = player.of<BetToday>().money;
      if (std::uint64_t{today} + money > std::uint64_t{Rules::kMostADay} * player.level)
        return rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_MAX_BET_MONEY_REACHED;
      // The reserve has to be there but isn't taken. pay comes last of the checks, so that a
      // refused bet costs nothing.
      if (!player.has(std::uint64_t{money} + Rules::kReserve) || !player.pay(money))
        return rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_MONEY_NOT_ENOUGH;
      today += money;
    }
    world().of<Bets>().all.push_back({.room = room.id(),
                                      .turn = turn,
                                      .uin = uin,
                                      .vampire = vampire,
                                      .money = money,
                                      .drawn = drawOf(room, (turn - room.info().createTime) / kTurn)});
    rooms().spent(room, uin, money, &Room::Takings::games);
    rooms().tellAll(room, &CSTcpPkgBody::vampireTurntable, &CSVampireTurntableCmd::oneBetInfoRsp,
                    {.uin = uin, .betNumber = vampire, .betMoney = money});
    return rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_OK;
  }

  void tellTurn(const Room& room, std::uint32_t uin) {
    const std::uint32_t now = world().now(), turn = turnAt(room, now);
    rtppkg::CSVampireTurntableGetBetInfoRsp info{
        .startTime = turn, .currentPlayerBetAmountToday = world().player(uin).of<BetToday>().money};
    for (const Bets::Bet& bet : betsOf(room, turn)) {
      const wire::UInt64 who(0, bet.uin);
      auto better = std::ranges::find(info.betInfo, who, &rtppkg::CSVampireTurntableBetInfoOnePlayer::uin);
      if (better == info.betInfo.end()) {
        better = info.betInfo.insert(better, {.uin = who});
        // A place for each vampire, so that the number of a vampire can serve as index; those
        // without a bet keep their defaults.
        better->betInfo.resize(kVampires);
      }
      // Until betting closes the win is sent as 0, even for the right vampire, as it would give
      // away the draw.
      better->betInfo[bet.vampire] = {.betMoney = bet.money,
                                      .winMoney = now - turn >= kTakesBets ? bet.win() : 0};
    }
    rooms().tell(uin, &CSTcpPkgBody::vampireTurntable, &CSVampireTurntableCmd::getBetInfoRsp,
                 std::move(info));
  }

  void draw(const Room& room, std::uint32_t now) {
    const std::uint32_t turn = turnAt(room, now);
    rtppkg::CSVampireTurntableResultRsp result{
        .currentTurnStartTime = turn,
        .nextTurnStartTime = turn + kTurn,
        .nextTurnDuration = kTurn,
        .lotteryNumer = drawOf(room, (turn - room.info().createTime) / kTurn)};
    for (const Bets::Bet& bet : betsOf(room, turn)) {
      if (bet.win() == 0) continue;
      result.resultInfo.push_back({.uin = wire::UInt64(0, bet.uin),
                                   .betNumber = bet.vampire,
                                   .betMoney = bet.money,
                                   .winMoney = bet.win()});
    }
    // Pays before the room hears the result, so the winners' money is there when the news goes
    // out.
    settle();
    rooms().tellAll(room, &CSTcpPkgBody::vampireTurntable, &CSVampireTurntableCmd::betResultRsp,
                    std::move(result));
  }

  /// Pays all that has been drawn, and forgets the turns that are over.
  void settle() {
    const std::uint32_t now = world().now();
    if (std::ranges::none_of(world().of<Bets>().all, [now](const auto& each) { return isDue(each, now); }))
      return;
    for (Bets::Bet& bet : world().of<Bets>().all) {
      // The flag is set before paying and its old value decides, so a further call skips this bet.
      if (isDue(bet, now) && !std::exchange(bet.isPaid, true)) world().player(bet.uin).earn(bet.win());
    }
    // Must follow the payment: a bet first looked at after its turn has ended is paid and
    // forgotten in the same call.
    std::erase_if(world().of<Bets>().all, [now](const auto& each) { return each.turn + kTurn <= now; });
  }
  // A bet falls due twice, first for payment and then for removal. With a turn begun at 1360 that
  // is from 1510 and from 1540.
  static bool isDue(const Bets::Bet& bet, std::uint32_t now) {
    return bet.turn + (bet.isPaid ? kTurn : kTakesBets) <= now;
  }

  /// One of the world's people tries their luck.
  void companyBets(Room& room, std::uint32_t now) {
    std::vector<std::uint32_t> them;
    for (const CSPlayer& each : room.members()) {
      if (livesHere(each.uin.low())) them.push_back(each.uin.low());
    }
    auto chance = chanceOf(world(), "company's bets", {room.id(), now});
    const auto roll = [&chance](std::size_t below) { return static_cast<std::uint32_t>(chance() % below); };
    // One time in three nobody bets. The test for an empty room comes first, as roll(them.size())
    // would divide by zero.
    if (them.empty() || roll(3) == 0) return;
    // The result may be ignored: if this person has already bet on that vampire in this turn, bet
    // refuses and nothing changes.
    bet(room, them[roll(them.size())], roll(kVampires), roll(2) == 0 ? 1000 : 10000);
  }
};

const Joins<TurntableAnswers> joins;

}  // namespace

}  // namespace velora::sandbox
