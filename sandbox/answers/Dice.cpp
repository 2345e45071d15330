// Duels with dice at parties. Both put up the price of a drink and get five dice, and may throw again any of
// them, once. The better hand wins: the loser's drink is drunk, and the winner's money comes back.
//
// The world's people accept every duel, and throw again what has no twin.

#include <algorithm>

#include "app/PartyRules.h"
#include "features/dice/codes.schema.h"
#include "features/dice/dice.schema.h"
#include "features/party/own-party.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Chance.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"
#include "sandbox/Treats.h"
#include "shell/GameUtil.h"

namespace velora::sandbox {

namespace {

using rtppkg::CSDiceCmd;
using rtppkg::CSPlayer;
using rtppkg::CSTcpPkgBody;

constexpr std::uint32_t kFirstDrink = 2, kLastDrink = 4;  // rows of interactRewards.table
constexpr std::uint32_t kChoosing = 15;                   // s
constexpr std::size_t kDice = 5;

/// Of a room.
struct DiceTable {
  static constexpr const char* kName = "dice table";
  static constexpr bool kUnwritten = true;
  // Waits from challenge() until it is answered or put off, its maker challenges somebody else or
  // begins a duel, or one of the two leaves the room.
  struct Challenge {
    std::uint32_t from = 0, to = 0, kind = 0;
  };
  // After begin() has thrown, dice holds kDice numbers from 1 to 6. hasChosen turns true with the
  // one choice a side has, even if no die is thrown again.
  struct Side {
    std::uint32_t uin = 0;
    std::vector<std::uint32_t> dice{};
    bool hasChosen = false;
  };
  // A uin is in one duel at most: challenge() and answer() turn away whoever already duels. end()
  // relies on it when it removes a duel by its first side alone.
  struct Duel {
    Side sides[2];  // the challenger first
    // kind is the row of the drink; until is the second of world time at which roomSecond() ends
    // the duel.
    std::uint32_t kind = 0, until = 0;

    bool has(std::uint32_t uin) const { return sides[0].uin == uin || sides[1].uin == uin; }
    // Gives the second side for every uin that is not the first side's, a stranger's too. Ask
    // has() or duelOf() before.
    Side& of(std::uint32_t uin) { return sides[sides[0].uin == uin ? 0 : 1]; }
  };
  std::vector<Challenge> challenges;
  std::vector<Duel> duels;

  // Null when the player is in no duel. The pointer leads into the vector, so it must not be used
  // after a duel has been added or ended.
  Duel* duelOf(std::uint32_t uin) {
    const auto found = std::ranges::find_if(duels, [uin](const Duel& each) { return each.has(uin); });
    return found == duels.end() ? nullptr : &*found;
  }
};

/// Of a player.
struct Duellist {
  static constexpr const char* kName = "dice duels";
  std::uint32_t won = 0, lost = 0;
  // This has already left the purse. It is written with the player while the duel itself is not,
  // which is how giveBack() can still find it after the servers have ended in the middle of a
  // duel.
  std::uint32_t money = 0, gold = 0;  // put up in the duel under way
  NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Duellist, won, lost, money, gold)
};

// Takes a duel from challenge to result. challenge() stores who asks whom, answer() takes that out
// and calls begin(), which takes both stakes, throws the dice and tells both sides. A duel then
// ends in one of four ways: both have chosen, the time is over, one side leaves, or endAll()
// closes the room's duels without a winner. All four go through end(), the one place where stakes
// are settled and wins counted. The table belongs to the room, the stake and the counts to the
// player.
class DiceAnswers : public Answers, public Duels {
 public:
  explicit DiceAnswers(World& world) : Answers(world) {
    on(&CSTcpPkgBody::dice, &CSDiceCmd::challengeReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSDiceChallengeReq& asked) {
         challenge(room, who, asked.beChallengedUin, asked.wineType);
         return true;
       });
    // Just 1 accepts; every other value is a refusal. The answer's own wineType is not read, since
    // the stored challenge says what is drunk.
    on(&CSTcpPkgBody::dice, &CSDiceCmd::acceptOrDenyChallengeReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSDiceAcceptOrDenyChallengeReq& answered) {
         answer(room, who, answered.challengerUin, answered.acceptOrDeny == 1);
         return true;
       });
    // Here opponentUin is the challenger. take() removes the challenge, so the same one can be
    // made again, and the challenger hears of it just when there was one to remove.
    on(&CSTcpPkgBody::dice, &CSDiceCmd::busyHandlingChallengeReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSDiceBusyHandlingChallengeReq& busy) {
         if (take(room, busy.opponentUin, who.uin.low())) {
           rooms().tell(busy.opponentUin, &CSTcpPkgBody::dice, &CSDiceCmd::busyHandlingChallengeRsp, {});
         }
         return true;
       });
    on(&CSTcpPkgBody::dice, &CSDiceCmd::resetReq,
       [this](Room& room, CSPlayer& who, const rtppkg::CSDiceResetReq& asked) {
         DiceTable::Duel* duel = room.states.of<DiceTable>().duelOf(who.uin.low());
         // A side that has chosen is turned away here, for choose() itself does not look at
         // hasChosen and would throw again.
         if (!duel || duel->of(who.uin.low()).hasChosen) return false;
         choose(duel->of(who.uin.low()), asked.diceNum);
         // May end the duel and remove it from the table, so duel must not be touched afterwards.
         endIfChosen(room, *duel);
         return true;
       });
    // The result comes by itself, as soon as both have chosen.
    on(&CSTcpPkgBody::dice, &CSDiceCmd::resultReq,
       [](Room&, CSPlayer&, const rtppkg::CSDiceResultReq&) { return true; });
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override {
    giveBack(player);
    club.partyData.diceWineWinCount = player.of<Duellist>().won;
    club.partyData.diceWineLoseCount = player.of<Duellist>().lost;
  }
  // Drops every challenge from or to the one who leaves, and gives a duel under way to the other
  // side, whatever the dice say. With challenges A to B and C to A, both go when A leaves, but
  // only C is told, as B has asked for nothing.
  void roomLeft(Room& room, std::uint32_t uin) override {
    DiceTable& table = room.states.of<DiceTable>();
    // A copy from before the removal, as the list no longer names the challengers afterwards.
    const auto asked = table.challenges;
    std::erase_if(table.challenges, [uin](const auto& each) { return each.from == uin || each.to == uin; });
    for (const auto& each : asked) {
      if (each.to == uin) fail(each.from, uin, rtppkg::CS_DICE_CHALLENGE_NO_CHALLENGED_UIN_IN_PARTY);
    }
    if (DiceTable::Duel* duel = table.duelOf(uin)) {
      end(room, *duel, duel->sides[duel->sides[0].uin == uin ? 1 : 0].uin);
    }
  }
  // Ends the duels whose time is over with the dice as they lie; a side that has not chosen keeps
  // its first throw. One begun at second 100 has until = 115 and ends in the first call with now
  // at 115 or later.
  void roomSecond(Room& room, std::uint32_t now) override {
    // end() erases from the vector and so spoils the iterator. The search therefore starts anew
    // after each duel, and stops because each round leaves fewer of them.
    for (;;) {
      auto& duels = room.states.of<DiceTable>().duels;
      const auto late = std::ranges::find_if(duels, [now](const auto& each) { return each.until <= now; });
      if (late == duels.end()) return;
      end(room, *late, better(*late));
    }
  }

  // Either tells the challenger the first reason against the duel, or stores the challenge and
  // tells the one asked. No money moves yet; begin() takes it from both.
  void challenge(Room& room, CSPlayer& who, std::uint32_t to, std::uint32_t kind) override {
    const std::uint32_t from = who.uin.low();
    DiceTable& table = room.states.of<DiceTable>();
    const auto* row = world().row<cspkg::CSResInteractRewards>(kind);
    const bool isKnown = row && kind >= kFirstDrink && kind <= kLastDrink;
    const bool isAsked = std::ranges::any_of(
        table.challenges, [&](const auto& each) { return each.from == from && each.to == to; });
    // The order matters: lacks() reads *row, which may be null until isKnown has been checked. The
    // purse is looked at last, so a player short of money who asks somebody absent hears of the
    // absence.
    if (const std::uint32_t why =
            !hasTable(room)                  ? rtppkg::CS_DICE_CHALLENGE_NO_DICE_TABLE
            : to == from || !room.member(to) ? rtppkg::CS_DICE_CHALLENGE_NO_CHALLENGED_UIN_IN_PARTY
            : !isKnown                       ? rtppkg::CS_DICE_CHALLENGE_INVALID_WINE_TYPE
            : table.duelOf(from)             ? rtppkg::CS_DICE_CHALLENGE_CHALLENGER_ALREADY_IN_DICE_GAME
            : table.duelOf(to)               ? rtppkg::CS_DICE_CHALLENGE_CHALLENGED_UIN_ALREADY_IN_DICE_GAME
            : isAsked                        ? rtppkg::CS_DICE_CHALLENGE_ALREADY_CHALLENGED
                                             : lacks(from, *row)) {
      return fail(from, to, why);
    }
    // If A asks B and then C, the challenge to B is gone. Should B accept it later, answer() finds
    // nothing and says that the challenge does not match.
    std::erase_if(table.challenges, [from](const auto& each) { return each.from == from; });  // one at a time
    table.challenges.push_back({from, to, kind});
    rooms().tell(to, &CSTcpPkgBody::dice, &CSDiceCmd::challengeFromOtherRsp,
                 {.challengerUin = from, .wineType = kind});
    // By now the challenge is in the table, so an answer given from within this call would find
    // it.
    world().the<Company>().addressed(room, to, from, Company::Call::Duel);
  }

  // The challenge is taken out first, whatever the answer, so a second answer to it finds nothing.
  // Purses are looked at again, because money may have been spent since the challenge was made.
  void answer(Room& room, CSPlayer& who, std::uint32_t from, bool yes) override {
    const std::uint32_t to = who.uin.low();
    const auto refuseTo = [&](std::uint32_t why) {
      rooms().tell(to, &CSTcpPkgBody::dice, &CSDiceCmd::acceptChallengeErrorRsp,
                   {.challengerUin = from, .result = why});
    };
    const auto asked = take(room, from, to);
    DiceTable& table = room.states.of<DiceTable>();
    if (!asked) {
      if (yes && !table.duelOf(to)) {  // a refusal would close the window of a duel
        refuseTo(room.member(from) ? rtppkg::CS_DICE_CHALLENGE_UNMATCHED_INFO_WHEN_ACCEPT
                                   : rtppkg::CS_DICE_CHALLENGE_CHALLENGER_HAS_LEFT_PARTY);
      }
      return;
    }
    if (!yes) return fail(from, to, rtppkg::CS_DICE_CHALLENGE_DENY);
    // Asking this of the challenged one is enough. The challenger of a waiting challenge is in no
    // duel, because begin() drops the challenges that either side has made, and challenge()
    // accepts none from a duellist. Challenges made to a duellist may still wait, and those end up
    // here.
    if (table.duelOf(to))
      return fail(from, to, rtppkg::CS_DICE_CHALLENGE_CHALLENGED_UIN_ALREADY_IN_DICE_GAME);
    // Needs no check for null: challenge() stores only kinds whose row it has found.
    const auto& row = *world().row<cspkg::CSResInteractRewards>(asked->kind);
    if (const std::uint32_t why = lacks(from, row)) {
      fail(from, to, why);
      return refuseTo(ofOpponent(why));
    }
    // Both sides hear the same lack from their own end. If the one who accepts is short of gold,
    // the challenger is told that the opponent lacks it, and the other that the purse does.
    if (const std::uint32_t why = lacks(to, row)) {
      fail(from, to, ofOpponent(why));
      return refuseTo(why);
    }
    begin(table, *asked, row);
  }

  // Winner 0 gives both stakes back. Each end() removes at least the front duel, so the loop comes
  // to its end.
  void endAll(Room& room) override {
    auto& duels = room.states.of<DiceTable>().duels;
    while (!duels.empty()) end(room, duels.front(), 0);
  }

 private:
  using Answers::begin;
  OpenRooms& rooms() const { return world().the<OpenRooms>(); }

  static bool hasTable(const Room& room) {
    return std::ranges::any_of(room.data.decorationList.items, PartyRules::isDiceTable,
                               &rtppkg::CSTcpClubDecorationItem::id);
  }
  void fail(std::uint32_t challenger, std::uint32_t challenged, std::uint32_t why) const {
    rooms().tell(challenger, &CSTcpPkgBody::dice, &CSDiceCmd::challengeErrorRsp,
                 {.beChallengedUin = challenged, .result = why});
  }
  // Finds, copies and removes the challenge of exactly this pair, or gives nothing. The copy has
  // to come before the erase, which makes found invalid.
  static std::optional<DiceTable::Challenge> take(Room& room, std::uint32_t from, std::uint32_t to) {
    auto& all = room.states.of<DiceTable>().challenges;
    const auto found =
        std::ranges::find_if(all, [&](const auto& each) { return each.from == from && each.to == to; });
    if (found == all.end()) return std::nullopt;
    const DiceTable::Challenge taken = *found;
    all.erase(found);
    return taken;
  }

  // --- stakes ---

  /// 0 when the player has the price of the drink.
  std::uint32_t lacks(std::uint32_t uin, const cspkg::CSResInteractRewards& row) const {
    // The world's people put up nothing, so they are never short; begin() skips their purses in
    // the same way.
    if (livesHere(uin)) return 0;
    Player& player = world().player(uin);
    return !player.has(row.money) ? rtppkg::CS_DICE_CHALLENGE_NO_ENOUGH_MONEY
           : row.ZB > player.gold ? rtppkg::CS_DICE_CHALLENGE_NO_ENOUGH_ZB
                                  : 0;
  }
  // For a result of lacks() other than 0. Whatever is not the lack of money comes out as the lack
  // of gold, 0 included.
  static std::uint32_t ofOpponent(std::uint32_t lacking) {
    return lacking == rtppkg::CS_DICE_CHALLENGE_NO_ENOUGH_MONEY
               ? rtppkg::CS_DICE_CHALLENGE_OPPONENT_NO_ENOUGH_MONEY
               : rtppkg::CS_DICE_CHALLENGE_OPPONENT_NO_ENOUGH_ZB;
  }
  /// Whoever was in a duel when the servers ended gets the stake back.
  void giveBack(Player& player) const {
    // Signing in again during a duel must leave the stake where it is, or the player would duel
    // for nothing. Hence the look into the table of the player's room first.
    Room* room = rooms().roomOf(player.uin);
    if (!room || !room->states.of<DiceTable>().duelOf(player.uin)) returnStake(player);
  }
  static void returnStake(Player& player) {
    Duellist& duellist = player.of<Duellist>();
    // The stake is set to zero as it is read, so a second call pays nothing.
    player.earn(std::exchange(duellist.money, 0), std::exchange(duellist.gold, 0));
  }

  // --- the duel ---

  void begin(DiceTable& table, const DiceTable::Challenge& asked, const cspkg::CSResInteractRewards& row) {
    // Whoever duels waits for nobody else.
    std::erase_if(table.challenges,
                  [&](const auto& each) { return each.from == asked.from || each.from == asked.to; });
    DiceTable::Duel duel{
        .sides = {{asked.from}, {asked.to}}, .kind = asked.kind, .until = world().now() + kChoosing};
    // Both hands come from one generator, made from the millisecond and the two uins.
    const auto time = static_cast<std::uint64_t>(world().nowInMilliseconds());
    auto chance = chanceOf(world(), "dice", {time, asked.from, asked.to});
    for (DiceTable::Side& side : duel.sides) {
      while (side.dice.size() < kDice) side.dice.push_back(throwDie(chance));
      if (livesHere(side.uin)) continue;
      Player& player = world().player(side.uin);
      // The new duel is not in the table yet, so a stake left over from before is paid back here,
      // ahead of the lines that overwrite it.
      giveBack(player);
      player.pay(row.money, row.ZB);
      player.of<Duellist>().money = row.money;
      player.of<Duellist>().gold = row.ZB;
    }
    // A loop of its own, so that both stakes are paid and both hands thrown before anybody is
    // told: each message shows the purse after the stake and the dice of the other side.
    for (int i = 0; i < 2; ++i) {
      const auto &own = duel.sides[i], &other = duel.sides[1 - i];
      const Player& player = world().player(own.uin);
      auto seen = other.dice;
      // Of the other side's 2 5 5 1 6 the message carries 2 5 5 0 0. The last two are told with
      // the result.
      std::fill(seen.begin() + 3, seen.end(), 0);  // a game that looks closer learns nothing
      rooms().tell(own.uin, &CSTcpPkgBody::dice, &CSDiceCmd::beginRsp,
                   {.opponentUin = other.uin,
                    .wineType = duel.kind,
                    .myDice = own.dice,
                    .opponentDice = seen,
                    .money = wire::UInt64(0, player.money),
                    .gold = player.gold});
    }
    for (DiceTable::Side& side : duel.sides) {
      if (!livesHere(side.uin)) continue;
      std::vector<std::uint32_t> again;
      // A die is thrown again when its number occurs once in the hand: 3 3 5 5 1 gives 0 0 0 0 1,
      // while 1 2 3 4 5 is thrown again as a whole.
      for (const std::uint32_t die : side.dice) again.push_back(std::ranges::count(side.dice, die) == 1);
      choose(side, again);
    }
    // Nothing here ends the duel, even if both sides have chosen above; that is left to a player's
    // choice or to the clock.
    table.duels.push_back(std::move(duel));
  }

  static std::uint32_t throwDie(std::mt19937_64& chance) {
    // The remainder is 0 to 5, so the die shows 1 to 6; a draw of 10 leaves 4 and shows 5.
    return 1 + static_cast<std::uint32_t>(chance() % 6);
  }

  // Throws again each die whose flag is not 0 and tells the new hand to its owner alone. Callers
  // make sure that the side has not chosen before.
  void choose(DiceTable::Side& side, const std::vector<std::uint32_t>& again) const {
    const auto time = static_cast<std::uint64_t>(world().nowInMilliseconds());
    auto chance = chanceOf(world(), "dice again", {time, side.uin});
    // The list may come from a player and have any length. Dice beyond its end are kept, flags
    // beyond the fifth ignored, and an empty list keeps the whole hand.
    for (std::size_t i = 0; i < std::min(kDice, again.size()); ++i) {
      if (again[i]) side.dice[i] = throwDie(chance);
    }
    side.hasChosen = true;
    rooms().tell(side.uin, &CSTcpPkgBody::dice, &CSDiceCmd::resetRsp, {.dice = side.dice});
  }

  void endIfChosen(Room& room, DiceTable::Duel& duel) {
    if (duel.sides[0].hasChosen && duel.sides[1].hasChosen) end(room, duel, better(duel));
  }
  /// Whose hand is better; 0 for a draw.
  static std::uint32_t better(const DiceTable::Duel& duel) {
    const int one = GameUtil::getDiceResult(duel.sides[0].dice),
              other = GameUtil::getDiceResult(duel.sides[1].dice);
    return one == other ? 0 : duel.sides[one > other ? 0 : 1].uin;
  }

  // Settles a duel: removes it, moves stakes and counts, then tells the two sides and, if somebody
  // has won, the room. winner is the uin of a side, or 0 for a draw.
  void end(Room& room, const DiceTable::Duel& ending, std::uint32_t winner) {
    // ending usually lies in the very vector that the next statement erases from, so all that
    // follows works on this copy.
    const DiceTable::Duel duel = ending;
    std::erase_if(room.states.of<DiceTable>().duels,
                  [&](const auto& each) { return each.has(duel.sides[0].uin); });
    Treats::Poured drink;
    for (const DiceTable::Side& side : duel.sides) {
      Player& player = world().player(side.uin);
      Duellist& duellist = player.of<Duellist>();
      if (winner == 0 || winner == side.uin) {
        returnStake(player);
      } else {
        // The loser's stake was paid in begin(), so forgetting it here is what makes it spent.
        // Left in place, the next giveBack() would return it.
        duellist.money = duellist.gold = 0;
        drink = world().the<Treats>().pour(room, player, world().player(winner), duel.kind);
      }
      if (winner != 0) ++(winner == side.uin ? duellist.won : duellist.lost);
    }
    // Waits until both sides are settled. If the second side has lost, drink is filled only in the
    // last round above, and the first side's message needs it too. After a draw it stays empty.
    for (int i = 0; i < 2; ++i) {
      const auto &own = duel.sides[i], &other = duel.sides[1 - i];
      Player& player = world().player(own.uin);
      rooms().tell(own.uin, &CSTcpPkgBody::dice, &CSDiceCmd::resultRsp,
                   {.otherUin = other.uin,
                    .winUin = winner,
                    .myDice = own.dice,
                    .otherDice = other.dice,
                    .wineType = duel.kind,
                    .winCount = player.of<Duellist>().won,
                    .loseCount = player.of<Duellist>().lost,
                    .drinkPassiveRsp = drink.guest,
                    .money = wire::UInt64(0, player.money),
                    .gold = player.gold,
                    .drinkActiveRsp = drink.payer});
    }
    if (winner == 0) return;
    rooms().tellAll(room, &rtppkg::CSBroadcastEventUnion::diceWineEvent,
                    {.challengerUin = wire::UInt64(0, duel.sides[0].uin),
                     .BeChallengedUin = wire::UInt64(0, duel.sides[1].uin),
                     .wineType = duel.kind,
                     .winUin = wire::UInt64(0, winner),
                     .hotDegree = room.info().hotDegree,
                     .totalHotDegree = room.info().totalHotDegree});
    for (const DiceTable::Side& side : duel.sides) {
      // A side may have ended the duel by leaving, and is then perhaps no longer a member.
      if (CSPlayer* who = room.member(side.uin)) rooms().showCharm(room, *who);
    }
  }
};

const Joins<DiceAnswers> joins;

}  // namespace

}  // namespace velora::sandbox
