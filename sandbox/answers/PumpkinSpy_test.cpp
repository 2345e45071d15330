// The pumpkin-spy game of masquerades.

#include "features/masquerade/codes.schema.h"
#include "features/masquerade/theme-party.schema.h"
#include "sandbox/PartiesTest.h"
#include "sandbox/People.h"

namespace velora::sandbox {
namespace {

using rtppkg::CSBroadcastEventUnion;
using rtppkg::CSTcpPkgBody;
using rtppkg::CSThemePartyUnion;

// One guest sits in the official room among the world's people; the tests let seconds pass and
// read what that guest has heard.
class PumpkinSpyTest : public PartiesTest {
 protected:
  /// A masquerade of somebody, with so many of the world's people.
  void masquerade(std::uint32_t host, std::size_t company) {
    server.change([](World& world) {  // the guest has no costume
      world.the<OpenRooms>().room(OpenRooms::kOfficialRoom)->info().themePartyID = 0;
    });
    ASSERT_TRUE(enter(*one));
    server.change([&](World& world) {
      auto& rooms = world.the<OpenRooms>();
      Room& room = *rooms.room(OpenRooms::kOfficialRoom);
      // Becomes a masquerade only now that the guest is inside.
      room.info().themePartyID = 1;
      room.info().creatorUin = wire::UInt64(host);
      for (const Person& person : people()) {
        // Counts everybody present, the guest too: a company of 8 stops at nine members, which
        // leaves eight once the host is taken off.
        if (room.members().size() > company) break;
        if (isNeighbour(person.uin)) rooms.enter(room, rooms.figureOf(world.player(person.uin)));
      }
    });
  }
  std::unique_ptr<Guest> one = guest(kRich);
};

TEST_F(PumpkinSpyTest, OneLookIsNobodyElsesAndWhoFindsItGetsCredit) {
  // Even and odd numbers of guests. With 8, the seven beside the spy make two pairs and a three;
  // with 9, the eight make four pairs.
  for (const std::size_t company : {8, 9, 20}) {
    masquerade(640320001, company);
    const rtppkg::CSGamePumpkinSpyBeginEvent* begun = nullptr;
    // A little over the 240 s after which a game begins by itself, in steps short enough to hear
    // of it while it still runs.
    for (int seconds = 0; seconds < 245 && !begun; seconds += 5) {
      pass(5, {one.get()});
      begun = event(*one, &CSBroadcastEventUnion::pumpkinSpyBeginEvent);
    }
    ASSERT_TRUE(begun) << company;
    // Guests by look: exactly one look may have a single wearer, the spy.
    std::map<std::uint32_t, std::vector<std::uint32_t>> looks;
    for (const auto& each : begun->pumpkinSpy.guestList.guests) looks[each.type].push_back(each.uin);
    std::vector<std::uint32_t> alone;
    for (const auto& [look, uins] : looks) {
      EXPECT_LT(look, 13u);
      if (uins.size() == 1) alone.push_back(uins.front());
    }
    ASSERT_EQ(alone.size(), 1u) << company;
    EXPECT_TRUE(livesHere(alone.front()));
    EXPECT_EQ(begun->pumpkinSpy.guestList.guests.size(), company) << "all but the host";

    // Said at most five seconds into the game, before the earliest find of the world's people at
    // ten, so the guest must be first among the winners.
    one->say(&CSTcpPkgBody::themeParty, &CSThemePartyUnion::pumpkinGameCatchReq, {.uin = 0});
    pass(30, {one.get()});
    const auto* end = event(*one, &CSBroadcastEventUnion::pumpkinSpyEndEvent);
    ASSERT_TRUE(end);
    EXPECT_EQ(end->winners.size(), 3u);
    EXPECT_EQ(end->winners.front(), kRich);
    const auto* reward =
        one->hears(&CSTcpPkgBody::responseEvent, &rtppkg::CSResponseEventUnion::pumpkinSpyEndEvent);
    ASSERT_TRUE(reward);
    // The full sum, as three games bring 150 and the day allows 300.
    EXPECT_EQ(reward->addCredit, 50u);
    // Leaving and emptying what was heard lets the next company start afresh.
    one->say(&CSTcpPkgBody::room, &rtppkg::CSRoomUnion::leaveRoomReq, {});
    one->heard();
  }
}

TEST_F(PumpkinSpyTest, ThereIsSomethingToWinUntilTheEndIsNear) {
  masquerade(kRich, 20);
  for (int games = 0; games < 5; ++games) {
    pass(180, {one.get()});
    one->heard();
    one->say(&CSTcpPkgBody::themeParty, &CSThemePartyUnion::pumpkinGameBeginReq, {.value = 1});
    // Two of the world's people find the spy within 10 to 24 s; the third place stays open until
    // second 25 at least, so the game cannot be over yet.
    pass(24, {one.get()});
    EXPECT_FALSE(event(*one, &CSBroadcastEventUnion::pumpkinSpyEndEvent));
    pass(6, {one.get()});
    EXPECT_TRUE(event(*one, &CSBroadcastEventUnion::pumpkinSpyEndEvent));
  }
}

TEST_F(PumpkinSpyTest, WhoHasFoundTheSpyAndLeavesIsToldByName) {
  masquerade(kRich, 20);
  one->say(&CSTcpPkgBody::themeParty, &CSThemePartyUnion::pumpkinGameBeginReq, {.value = 1});
  pass(24, {one.get()});  // two have found it
  server.change([](World& world) {
    auto& rooms = world.the<OpenRooms>();
    // Walks a copy, because leaving changes the room's own list.
    for (const auto& each : std::vector(rooms.roomOf(kRich)->members())) {
      if (each.uin.low() != kRich) rooms.leave(each.uin.low());
    }
  });
  // 31 s in all, so time ends the game; finders who have left are no longer members and are passed
  // over.
  pass(7, {one.get()});
  const auto* end = event(*one, &CSBroadcastEventUnion::pumpkinSpyEndEvent);
  ASSERT_TRUE(end);
  ASSERT_EQ(end->winners.size(), 2u) << "nobody finds it from outside";
  // Names are kept at the moment of the find, so they survive the winners' leaving.
  for (int i = 0; i < 2; ++i) EXPECT_NE(end->nickName.at(i), std::to_string(end->winners[i]));
}

TEST_F(PumpkinSpyTest, EverybodyIsBehindAMaskWithANameOfTheirOwn) {
  masquerade(640320001, 40);
  server.change([](World& world) {
    std::set<std::string> names;
    const Room& room = *world.the<OpenRooms>().see(OpenRooms::kOfficialRoom);
    // A set keeps equal names once, so equal sizes mean that no two are alike.
    for (const auto& each : room.members()) names.insert(each.name);
    EXPECT_EQ(names.size(), room.members().size());
    EXPECT_FALSE(names.contains(world.player(640320002).name));
  });
}

TEST_F(PumpkinSpyTest, OnlyTheHostBeginsAGameAndNotTooOften) {
  // Gives 0 when the game was allowed to begin.
  const auto begin = [this] {
    one->heard();
    one->say(&CSTcpPkgBody::themeParty, &CSThemePartyUnion::pumpkinGameBeginReq, {.value = 1});
    return refusal(*one);
  };
  masquerade(kMidway, 8);
  EXPECT_EQ(begin(), rtppkg::CS_THEME_PARTY_ERROR_ONLY_ROOMOWNER_START_GAME);
  server.change([](World& world) {
    world.the<OpenRooms>().room(OpenRooms::kOfficialRoom)->info().creatorUin = wire::UInt64(kRich);
  });
  EXPECT_EQ(begin(), 0u);
  EXPECT_EQ(begin(), rtppkg::CS_THEME_PARTY_ERROR_GAME_BEGIN);
  // The game is over by now, but it began less than 180 s ago.
  pass(60, {one.get()});
  EXPECT_EQ(begin(), rtppkg::CS_THEME_PARTY_ERROR_IN_COLD_TIME);
  // 185 s since the beginning, just past the pause.
  pass(125, {one.get()});
  EXPECT_EQ(begin(), 0u);
}

}  // namespace
}  // namespace velora::sandbox
