// What private rooms cost, who stays in them, and what hearts and dice bring.

#include <numeric>

#include "club/PrivateRoom.h"
#include "features/rooms/codes.schema.h"
#include "features/rooms/private-rooms.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/AskingTest.h"
#include "shell/GameUtil.h"
#include "tables/ResManager.h"

namespace velora::sandbox {
namespace {

using Union = cspkg::CSRoomSystemUnion;

// Asks the sandbox server about private rooms as the game would, and checks the replies along with
// the player's money. A test sets level, expansion and money first, then unlocks a room, and signs
// in to have a party seated, since hearts and duels need one. Tests move the clock themselves, so
// stays, duels and refreshes can be checked at their limits. Expected payments and stakes are
// worked out from the table rows of the party.
class Rooms : public AskingTest {
 protected:
  // Request::Value takes no part in deduction, so callers can pass a braced list of fields. The
  // types come from the two member pointers alone.
  template <class Request, class Answer>
  auto rooms(Request Union::*request, typename Request::Value value, Answer Union::*member) {
    return *answer(&cspkg::CSPkgBody::roomSys, request, std::move(value), member);
  }
  std::uint32_t unlock(std::uint32_t room) {
    return rooms(&Union::unlockRoomReq, {.roomId = room}, &Union::unlockRoomRsp).result;
  }
  auto heart(std::uint32_t room) {
    return rooms(&Union::clickRedHeartReq, {.roomId = room}, &Union::clickRedHeartRsp);
  }
  auto duel(std::uint32_t room) {
    return rooms(&Union::beginDiceReq, {.roomId = room}, &Union::beginDiceRsp);
  }
  auto result(std::uint32_t room, std::vector<std::uint32_t> again = {0, 0, 0, 0, 0}) {
    return rooms(&Union::diceResultReq, {.roomId = room, .type = 1, .diceNum = std::move(again)},
                 &Union::diceResultRsp);
  }
  auto stay(std::uint32_t room) {
    return rooms(&Union::updateCurGuestReq, {.roomId = room}, &Union::updateCurGuestRsp);
  }
  cspkg::CSRoomInfomation signIn() {
    return answer(&cspkg::CSPkgBody::club, &cspkg::CSClubUnion::clubReq, {}, &cspkg::CSClubUnion::clubRes)
        ->room;
  }
  void have(std::uint32_t level, std::uint32_t expansion, std::uint32_t money) {
    change([=](Player& player) {
      player.level = level;
      player.expansion = expansion;
      player.money = money;
    });
  }
  // The party has to be seated: the place found for its id is dereferenced as it is, so an id
  // without a row must not get here.
  const cspkg::CSResRoomGuestAttr& rowOf(const cspkg::CSGuest& party) {
    const auto& rows = tables->roomGuestAttr;
    return *std::ranges::find(rows, party.id, &cspkg::CSResRoomGuestAttr::id);
  }
  void pass(int seconds) { clock.advance(seconds * std::int64_t{1000}); }

  const std::shared_ptr<const cspkg::CSResourceRsp> tables = loadTables();
};

TEST_F(Rooms, AreUnlockedInTurnForALevelAnExpansionAndMoney) {
  // The rows build on each other: the fourth unlocks room 1, so the fifth finds it unlocked and
  // the seventh may go on to room 2. What is left shows the price: 40,000,001 down to 1 is
  // 40,000,000 for room 2, and 90,000,000 down to 10,000,000 is 80,000,000 for room 3. A refusal
  // costs nothing.
  const struct {
    std::uint32_t level, expansion, money, room, result, left;
  } cases[] = {
      {29, 1, 1'000'000, 1, cspkg::CS_ROOM_SYS_ERROR_LOW_CLUB_LEVEL, 1'000'000},
      {30, 1, 999'999, 1, cspkg::CS_ROOM_SYS_ERROR_NOT_ENOUGH_MONEY, 999'999},
      {30, 1, 1'000'000, 2, cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID, 1'000'000},
      {30, 1, 1'000'000, 1, cspkg::CS_ROOM_SYS_ERROR_OK, 0},
      {80, 23, 90'000'000, 1, cspkg::CS_ROOM_SYS_ERROR_HAS_BEEN_UNLOCKED, 90'000'000},
      {46, 16, 40'000'000, 2, cspkg::CS_ROOM_SYS_ERROR_LOW_EXPANSION_LV, 40'000'000},
      {46, 17, 40'000'001, 2, cspkg::CS_ROOM_SYS_ERROR_OK, 1},
      {80, 20, 90'000'000, 3, cspkg::CS_ROOM_SYS_ERROR_LOW_EXPANSION_LV, 90'000'000},
      {80, 21, 90'000'000, 3, cspkg::CS_ROOM_SYS_ERROR_OK, 10'000'000},
      {80, 23, 90'000'000, 4, cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID, 90'000'000},
  };
  for (const auto& c : cases) {
    have(c.level, c.expansion, c.money);
    EXPECT_EQ(unlock(c.room), c.result) << "room " << c.room << " at level " << c.level;
    EXPECT_EQ(player().money, c.left);
  }
  // Expansions are as large as the button says.
  EXPECT_EQ(std::pair(tables->expansion[16].XPos, tables->expansion[16].YPos), std::pair(19u, 19u));
  // Expansions are counted from 1 and rows from 0, so expansion 21, which room 3 asks for, is row
  // 20.
  EXPECT_EQ(std::pair(tables->expansion[20].XPos, tables->expansion[20].YPos), std::pair(21u, 21u));
}

TEST_F(Rooms, PartiesSitDownAtSignInAndStayForTheirTime) {
  have(30, 1, 1'000'000);
  EXPECT_TRUE(signIn().roomList.roomList.empty());
  unlock(1);
  const auto party = signIn().roomList.roomList.at(0).curGuest;
  ASSERT_NE(party.id, 0u);
  EXPECT_EQ(signIn().roomList.roomList.at(0).curGuest, party) << "who sits there stays";
  // stayTime is in minutes and leftStayTime in seconds: a stay of 30 minutes gives 1800, and after
  // 1798 seconds 2 are left.
  const int time = static_cast<int>(rowOf(party).stayTime * 60);
  pass(time - 2);
  EXPECT_EQ(stay(1).leftStayTime, 2u);
  pass(2);
  EXPECT_EQ(stay(1).leftStayTime, 0u);
  EXPECT_EQ(stay(1).result, cspkg::CS_ROOM_SYS_ERROR_OK) << "asked again after a lost answer";
  EXPECT_EQ(heart(1).result, cspkg::CS_ROOM_SYS_ERROR_NO_GUEST);
  EXPECT_EQ(duel(1).result, cspkg::CS_ROOM_SYS_ERROR_NO_GUEST);
  EXPECT_EQ(stay(2).result, cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID);

  // All grades come, each with the looks that belong to it.
  std::set<std::uint32_t> grades;
  for (int i = 0; i < 60; ++i) {
    pass(24 * 3600);
    const auto next = signIn().roomList.roomList.at(0).curGuest;
    const std::uint32_t grade = rowOf(next).level;
    grades.insert(grade);
    // Both sides are truth values that have to agree: grades 3 and 4 carry two different uin
    // values, and other grades must not. The next check does the same for famousId and grade 5.
    EXPECT_EQ(next.uin[0] != 0 && next.uin[1] != 0 && next.uin[0] != next.uin[1], grade == 3 || grade == 4);
    EXPECT_EQ(next.famousId[0] != 0 && next.famousId[1] != 0 && next.famousId[0] != next.famousId[1],
              grade == 5);
    EXPECT_NE(next.avatarId[0], 0u);
  }
  EXPECT_EQ(grades.size(), 5u);
}

TEST_F(Rooms, AHeartPaysOnceAPartyAndRaisesTheRoom) {
  have(30, 1, 1'000'000);
  unlock(1);
  // Unlocking has used up the whole 1,000,000, so from here the money is exactly what hearts have
  // paid.
  const auto& row = rowOf(signIn().roomList.roomList.at(0).curGuest);
  EXPECT_EQ(heart(2).result, cspkg::CS_ROOM_SYS_ERROR_ILLOGICAL_ROOMID);
  auto paid = heart(1);
  EXPECT_EQ(paid.addMoney, row.addMoney);
  EXPECT_EQ(paid.curExp, row.addExp);
  EXPECT_EQ(player().money, row.addMoney);
  EXPECT_EQ(heart(1).result, cspkg::CS_ROOM_SYS_ERROR_GUEST_IS_CLICKED);
  EXPECT_EQ(player().money, row.addMoney);

  // The level is the last row whose experience is reached, and the next party pays by it.
  std::uint32_t exp = paid.curExp;
  for (int i = 0; i < 30; ++i) {
    pass(24 * 3600);
    // Taken before the heart, because the payment goes by the level the room had then, while the
    // reply already carries the new one. A party worth 100 would pay 300 at level 3.
    const auto before = signIn().roomList.roomList.at(0);
    paid = heart(1);
    EXPECT_EQ(paid.addMoney, rowOf(before.curGuest).addMoney * before.level);
    exp += rowOf(before.curGuest).addExp;
    EXPECT_EQ(paid.curExp, exp);
    // Level 3 is row 2, so row 2 has to be reached and row 3 must not be. This needs a row after
    // the current level.
    EXPECT_LE(tables->roomAttr[paid.level - 1].exp, exp);
    EXPECT_GT(tables->roomAttr[paid.level].exp, exp);
  }
  EXPECT_GT(paid.level, 5u);
  server.change([&](World& world) {
    GameUser::ComfortParts parts;
    // All answers fill in the same parts. With one room the factor is 1 plus addComfort in
    // ten-thousandths, so 500 would give 1.05.
    for (const auto& each : world.answers()) each->comfort(world.player(10001), parts);
    EXPECT_DOUBLE_EQ(parts.roomFactor, 1 + tables->roomAttr[paid.level - 1].addComfort / 10000.0);
  });
}

TEST_F(Rooms, ADuelMovesTheStakeOnceAnHour) {
  have(30, 1, 1'000'000);
  unlock(1);
  const std::uint32_t stake = 1000 * rowOf(signIn().roomList.roomList.at(0).curGuest).level;
  have(30, 1, stake - 1);
  EXPECT_EQ(duel(1).result, cspkg::CS_ROOM_SYS_ERROR_NOT_ENOUGH_MONEY);
  EXPECT_EQ(result(1).result, cspkg::CS_ROOM_SYS_ERROR_NOT_IN_DICE);
  have(30, 1, 100'000);
  std::set<std::int32_t> outcomes;
  for (int i = 0; i < 40; ++i) {
    // Waiting first puts a full hour between two duels. The party may have left meanwhile, and
    // without a new sign-in the duel would find no guest.
    pass(3600);
    if (stay(1).leftStayTime == 0) signIn();
    const std::uint32_t before = player().money;
    const auto begun = duel(1);
    ASSERT_EQ(begun.result, cspkg::CS_ROOM_SYS_ERROR_OK);
    EXPECT_EQ(player().money, before) << "leaving costs nothing";
    EXPECT_EQ(duel(1).result, cspkg::CS_ROOM_SYS_ERROR_IN_DICE);
    // A 1 throws that die again, here the second and the fifth; a 0 keeps it.
    const auto ended = result(1, {0, 1, 0, 0, 1});
    EXPECT_EQ(ended.opponentDice, begun.opponentDice) << "the guest keeps its dice";
    EXPECT_TRUE(ended.myDice[0] == begun.myDice[0] && ended.myDice[2] == begun.myDice[2]);
    const auto rank = [](const auto& hand) { return GameUtil::getDiceResult(hand); };
    const int difference = rank(ended.myDice) - rank(ended.opponentDice);
    EXPECT_EQ(ended.diceResult, difference == 0 ? 0 : difference > 0 ? 1 : 2);
    const auto moved = std::int64_t{ended.curMoney} - before;
    // Signing in does not replace a party that still sits there, so this is the grade of the guest
    // just played.
    const auto guests = 1000 * std::int64_t{rowOf(signIn().roomList.roomList.at(0).curGuest).level};
    EXPECT_EQ(moved, difference == 0 ? 0 : difference > 0 ? guests : -guests);
    EXPECT_EQ(duel(1).result, cspkg::CS_ROOM_SYS_ERROR_TIME_DOESNOT_ARRIVE);
    outcomes.insert(ended.diceResult);
  }
  EXPECT_EQ(outcomes.size(), 3u);
}

TEST_F(Rooms, ASaveHasToBringBackWhatARoomHolds) {
  have(30, 1, 1'000'000);
  unlock(1);
  const auto save = [&](cspkg::CSRoomList list) {
    return rooms(&Union::decorateReq, {.list = std::move(list)}, &Union::decorateRsp);
  };
  auto held = signIn().roomList;
  const auto saved = save(held);
  EXPECT_EQ(saved.result, cspkg::CS_ROOM_SYS_ERROR_OK);
  EXPECT_EQ(saved.skinList.skinIdList, std::vector<std::uint32_t>{PrivateRoom::kFirstStyle});
  // Another style, a missing piece, a moved piece and a piece turned into another. Each is tried
  // on a fresh copy, so a refusal is due to that change alone.
  const std::function<void(cspkg::CSRoom&)> changes[] = {
      [](auto& room) { room.curSkinId = 0; }, [](auto& room) { room.list.items.pop_back(); },
      [](auto& room) { ++room.list.items[1].xpos; }, [](auto& room) { room.list.items[0].id = 25052; }};
  for (const auto& change : changes) {
    auto other = held;
    change(other.roomList[0]);
    EXPECT_EQ(save(other).result, cspkg::CS_ROOM_SYS_ERROR_INVALID_FURNITURE_ID);
  }
  EXPECT_EQ(save({}).result, cspkg::CS_ROOM_SYS_ERROR_INVALID_FURNITURE_ID);
  EXPECT_EQ(signIn().roomList, held);
}

TEST_F(Rooms, TheOfferedGuestsChangeEveryTwoHours) {
  have(30, 1, 1'000'000);
  unlock(1);
  const auto refresh = [&](std::uint32_t type) {
    return rooms(&Union::refreshGuestReq, {.type = type}, &Union::refreshGuestRsp);
  };
  // No time has passed since the unlocking, so even the first refresh is too early. A granted
  // refresh starts the two hours again, which is why the one right after it is refused.
  EXPECT_EQ(refresh(0).result, cspkg::CS_ROOM_SYS_ERROR_TIME_DOESNOT_ARRIVE);
  pass(7200);
  EXPECT_EQ(refresh(0).guestList.guestList.size(), 2u);
  EXPECT_EQ(refresh(0).result, cspkg::CS_ROOM_SYS_ERROR_TIME_DOESNOT_ARRIVE);
  EXPECT_NE(refresh(1).result, cspkg::CS_ROOM_SYS_ERROR_OK);
}

}  // namespace
}  // namespace velora::sandbox
