// What grows in a garden, what caring for it takes and brings, and what is refused.

#include "features/friends/codes.schema.h"
#include "features/friends/visit.schema.h"
#include "features/garden/codes.schema.h"
#include "features/messages/codes.schema.h"
#include "features/shop/codes.schema.h"
#include "features/shop/using.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/AskingTest.h"
#include "sandbox/CallerTest.h"
#include "sandbox/Closeness.h"
#include "sandbox/OpenRooms.h"

namespace velora::sandbox {
namespace {

using cspkg::CSPkgBody;
using Cmd = cspkg::CSFrdGardenUnion;

constexpr std::uint32_t kRose = 13001;  // ripe after 60 minutes; water every 30 brings that forward by 5
constexpr std::uint32_t kOne = 10001, kOther = 55555, kStranger = 88888;
constexpr std::uint32_t kPotion = 12032, kLoveWater = 12034;

class Garden : public AskingTest {
 protected:
  Garden() {
    // Closeness takes an application and the other's consent, each sent by its own player. The
    // second call leaves kOther signed in, hence the as(kOne) before the bag is filled.
    befriend(kOne, cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_APPLY, kOther);
    befriend(kOther, cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_AGREE, kOne);
    as(kOne);
    change([](Player& player) {
      player.addToBag(kRose, 3);
      player.stamina = 25;
    });
  }
  // Requests sent after this come from the given player. Tests switch sides with it in the middle
  // of a story.
  void as(std::uint32_t player) { JVTUtil::instance().setUserInfo(player, accounts.signIn(player)); }
  void befriend(std::uint32_t player, int type, std::uint32_t uin) {
    server.change([&](World& world) { world.player(kOne); });
    as(player);
    answer(&CSPkgBody::dearFriend, &cspkg::CSDearFriendCmd::actionReq,
           {.type = static_cast<std::uint8_t>(type), .uin = {uin}}, &cspkg::CSDearFriendCmd::actionRsp);
  }
  // The additional second carries the clock past the full minute, so something due after 60
  // minutes is surely due.
  void pass(std::uint32_t minutes) { clock.advance(std::int64_t{minutes} * 60 * 1000 + 1000); }

  /// What became of a request: 0, or the garden's error.
  template <class Request>
  int send(Request Cmd::*request, typename Request::Value value) {
    // Stays empty until the callback has run, which lets the wait below tell an answer of 0 from
    // no answer yet. A missing reply becomes -1, which no test expects.
    std::optional<int> error;
    ask(scope, &CSPkgBody::garden, request, value, [&](const cspkg::CSFrdGardenPkg* reply) {
      const auto* refusal = reply ? wire::chosen(*reply, &Cmd::errorRsp) : nullptr;
      error = !reply ? -1 : refusal ? static_cast<int>(*refusal) : 0;
    });
    EXPECT_TRUE(game.until([&] { return error.has_value(); }));
    return *error;
  }
  int pot(int what, std::uint32_t id = kRose, std::uint16_t place = 0) {
    return send(&Cmd::doPlantAreaReq, {.type = static_cast<std::uint8_t>(what), .id = id, .position = place});
  }
  int show(int what, std::uint32_t id = kRose, std::uint16_t place = 0) {
    return send(&Cmd::doShowAreaReq, {.type = static_cast<std::uint8_t>(what), .id = id, .position = place});
  }
  int help(int what, std::uint32_t uin = kOne, std::uint16_t place = 0) {
    return send(&Cmd::doFrdFlowerReq,
                {.uin = uin, .type = static_cast<std::uint8_t>(what), .position = place});
  }
  cspkg::CSClubRsp club() {
    return *answer(&CSPkgBody::club, &cspkg::CSClubUnion::clubReq, {}, &cspkg::CSClubUnion::clubRes);
  }
  std::uint32_t comfort() {
    std::uint32_t sum = 0;
    // Asked of the world itself and always about kOne, whoever is signed in.
    server.change([&](World& world) { sum = world.comfort(world.player(kOne)); });
    return sum;
  }
};

enum Does {
  Water = cspkg::CS_FLOWER_GARDEN_WATER,
  Fertilize = cspkg::CS_FLOWER_GARDEN_FERTILIZE,
  Plant = cspkg::CS_FLOWER_GARDEN_PLANT,
  Get = cspkg::CS_FLOWER_GARDEN_GET,
  Delete = cspkg::CS_FLOWER_GARDEN_DELETE,
  Move = cspkg::CS_FLOWER_GARDEN_MOVE,
  Add = cspkg::CS_FLOWER_GARDEN_UPDATE,
};

TEST_F(Garden, APlantIsCaredForAndGathered) {
  // The times are traced from planting: watering at once moves the end from 60 to 55 minutes.
  // After 54 minutes and a second the rose isn't ripe yet; another minute and a second later it
  // is, so watering is refused and gathering works. Place 3 is the first beyond the three pots a
  // garden begins with.
  const struct {
    std::uint32_t minutes;  // that pass before
    Does does;
    std::uint32_t id;
    std::uint16_t place;
    int error;
  } steps[] = {
      {0, Plant, kRose, 3, cspkg::CS_GARDEN_ERROR_POSITION},
      {0, Plant, 12014, 0, cspkg::CS_GARDEN_ERROR_NOT_SEED_ID},
      {0, Plant, 13002, 0, cspkg::CS_GARDEN_ERROR_NO_GOODS},
      {0, Water, kRose, 0, cspkg::CS_GARDEN_ERROR_DELETED},
      {0, Plant, kRose, 0, 0},
      {0, Plant, kRose, 0, cspkg::CS_GARDEN_ERROR_PLANTED},
      {0, Move, kRose, 0, cspkg::CS_GARDEN_ERROR_UNKNOW_TYPE},
      {0, Water, kRose, 0, 0},
      {0, Water, kRose, 0, cspkg::CS_GARDEN_ERROR_NOT_WATER_CD},
      {0, Fertilize, kRose, 0, 0},
      {0, Fertilize, kRose, 0, cspkg::CS_GARDEN_ERROR_NOT_FERTILIZE_CD},
      {54, Get, kRose, 0, cspkg::CS_GARDEN_ERROR_NOT_TIME_GET},
      {1, Water, kRose, 0, cspkg::CS_GARDEN_ERROR_AFTER_HARVEST},
      {0, Get, kRose, 0, 0},
      {0, Get, kRose, 0, cspkg::CS_GARDEN_ERROR_GOTTEN},
  };
  for (const auto& step : steps) {
    // pass(0) would still move the clock by a second, so steps without a wait skip it.
    if (step.minutes) pass(step.minutes);
    EXPECT_EQ(pot(step.does, step.id, step.place), step.error) << "step " << &step - steps;
  }
  const auto garden = club().gardenInfo;
  ASSERT_EQ(garden.basket.basket.size(), 1u);
  EXPECT_EQ(garden.basket.basket[0].num, 2u) << "one more for the fertiliser";
  EXPECT_EQ(garden.planting.planting[0].id, 0u);
  // Three seeds were in the bag and one was planted. The refused plantings took none.
  EXPECT_EQ(player().inBag(kRose), 2u);
}

TEST_F(Garden, CaringTakesStaminaAndFertiliserHelpsOnlySoOften) {
  pot(Plant);
  // Caring costs 10: with 9 it is refused, with 10 it leaves 0. The second watering follows
  // without a pause, so it would fail with NOT_WATER_CD if the refused one had been kept.
  change([](Player& player) { player.stamina = 9; });
  EXPECT_EQ(pot(Water), cspkg::CS_GARDEN_ERROR_LOW_SP);
  change([](Player& player) { player.stamina = 10; });
  EXPECT_EQ(pot(Water), 0) << "what was refused has not counted";
  EXPECT_EQ(player().stamina, 0u);

  change([](Player& player) { player.addToBag(13011, 1), player.stamina = 100; });
  EXPECT_EQ(pot(Plant, 13011, 1), 0);
  // An hour passes after each of the three fertilisings, so the next isn't too soon. The plant
  // must still be growing after three hours, or the fourth attempt would meet AFTER_HARVEST
  // instead of the limit.
  for (int i = 0; i < 3; ++i, pass(60)) EXPECT_EQ(pot(Fertilize, 13011, 1), 0);
  EXPECT_EQ(pot(Fertilize, 13011, 1), cspkg::CS_GARDEN_ERROR_MAX_FERILIZE);
  EXPECT_EQ(pot(Delete, 13011, 1), 0);
  EXPECT_EQ(pot(Delete, 13011, 1), cspkg::CS_GARDEN_ERROR_DELETED);
}

TEST_F(Garden, FlowersOnShowGiveComfortUntilTheyWither) {
  // The bag holds rose seeds, but a show takes flowers from the basket, which is still empty.
  EXPECT_EQ(show(Plant), cspkg::CS_GARDEN_ERROR_NO_GOODS);
  pot(Plant);
  pass(60);
  pot(Get);
  const std::uint32_t before = comfort();
  EXPECT_EQ(show(Plant), 0);
  EXPECT_EQ(show(Plant), cspkg::CS_GARDEN_ERROR_PLANTED);
  // The single rose gathered has moved to place 0, so nothing is left for place 1.
  EXPECT_EQ(show(Plant, kRose, 1), cspkg::CS_GARDEN_ERROR_NO_GOODS) << "it is on show";
  EXPECT_EQ(comfort(), before + 30);
  // 2880 minutes are two days. The clock is moved directly, without the second that pass() adds.
  clock.advance(std::int64_t{2880} * 60 * 1000);
  EXPECT_EQ(comfort(), before);
  // A withered flower gives no comfort but keeps its place until it is removed.
  EXPECT_EQ(show(Delete), 0);
  EXPECT_EQ(show(Delete), cspkg::CS_GARDEN_ERROR_DELETED);
}

TEST_F(Garden, CloseFriendsHelpSoManyTimesADayAndComeCloser) {
  change([](Player& player) { player.addToBag(13011, 3); });
  // All three pots get a plant that doesn't ripen here, since the clock isn't moved in this test.
  for (std::uint16_t i = 0; i < 3; ++i) EXPECT_EQ(pot(Plant, 13011, i), 0);
  as(kStranger);
  EXPECT_EQ(help(Water), cspkg::CS_GARDEN_ERROR_NOT_DEARFRIEND);

  as(kOther);
  // Three waterings and two fertilisings use up the 5 helps. The refused watering in between
  // doesn't count, or the second fertilising would already fail.
  for (std::uint16_t i = 0; i < 3; ++i) EXPECT_EQ(help(Water, kOne, i), 0);
  EXPECT_EQ(help(Water), cspkg::CS_GARDEN_ERROR_NOT_WATER_CD);
  for (std::uint16_t i = 0; i < 2; ++i) EXPECT_EQ(help(Fertilize, kOne, i), 0);
  EXPECT_EQ(help(Fertilize, kOne, 2), cspkg::CS_GARDEN_ERROR_NO_HELPCOUNT);
  server.change([](World& world) { world.player(kOther).addToBag(kPotion, 1); });
  answer(&CSPkgBody::useItem, &cspkg::CSUseItemUnion::UseItemReq, {.id = kPotion, .count = 1},
         &cspkg::CSUseItemUnion::UseItemRsp);
  EXPECT_EQ(help(Fertilize, kOne, 2), 0);
  const auto visited = answer(&CSPkgBody::garden, &Cmd::frdInfoReq, kOne, &Cmd::frdInfoRsp);
  // 5 a day and 5 from the potion, less the 6 given, leave 4.
  EXPECT_EQ(visited->helpCount, 4) << "the visitor's";
  // Each of the 6 helps has brought the two closer by 1. The owner sees the same value below.
  EXPECT_EQ(club().dearFriendInfo.friendUin.at(0).value, 6u);

  as(kOne);
  const auto own = club();
  EXPECT_EQ(own.dearFriendInfo.friendUin.at(0).value, 6u);
  EXPECT_EQ(own.gardenInfo.helpCount, 5);
  // Six helps went to three pots, and each pot keeps its latest one. The owner's own 5 helps are
  // untouched by what the visitor used.
  ASSERT_EQ(own.gardenInfo.frdHelp.help.size(), 3u) << "the last one for each pot";
  EXPECT_EQ(own.gardenInfo.frdHelp.help[0].uin, kOther);
}

TEST_F(Garden, LoveWaterBringsCloseFriendsCloser) {
  change([](Player& player) { player.addToBag(kLoveWater, 3); });
  const auto give = [this](std::uint32_t uin, std::uint32_t count) {
    return *answer(&CSPkgBody::garden, &Cmd::useMagicWaterReq, {.uin = uin, .num = count},
                   &Cmd::useMagicWaterRsp);
  };
  EXPECT_NE(give(kStranger, 1), 0);
  // One more than the bag holds. Both refusals have to leave the 3 bottles where they are.
  EXPECT_NE(give(kOther, 4), 0);
  EXPECT_EQ(player().inBag(kLoveWater), 3u);
  EXPECT_EQ(give(kOther, 3), 0);
  EXPECT_EQ(player().inBag(kLoveWater), 0u);
  std::uint32_t closest = 0;
  // Read from the other side: kOne gave the water, and kOther's closeness has to have grown with
  // it.
  server.change([&](World& world) { closest = world.the<Closeness>().highest(world.player(kOther)); });
  EXPECT_EQ(closest, 2u) << "60 are enough for the second level";
}

TEST_F(Garden, PotsCostMoneyAndALevelAndBringAPlaceForFlowers) {
  EXPECT_EQ(pot(Add, 0), cspkg::CS_GARDEN_ERROR_LOW_LEVEL);
  // Level 4 is enough for the fourth pot, and the money is 1 short of its price of 15000.
  change([](Player& player) { player.level = 4, player.money = 14999; });
  EXPECT_EQ(pot(Add, 0), cspkg::CS_GARDEN_ERROR_LOW_MONEY);
  change([](Player& player) { player.money = 15000; });
  EXPECT_EQ(pot(Add, 0), 0);
  EXPECT_EQ(player().money, 0u);
  change([](Player& player) { player.level = 80, player.money = 4'000'000'000; });
  // One pot was added above, so this begins with 4 and adds 18, up to the 22 that are the limit.
  // The show has to have grown along with them.
  for (int pots = 4; pots < 22; ++pots) EXPECT_EQ(pot(Add, 0), 0) << pots;
  EXPECT_EQ(pot(Add, 0), cspkg::CS_GARDEN_ERROR_UPDATE_FULL);
  EXPECT_EQ(club().gardenInfo.show.show.size(), 22u);

  as(kStranger);
  EXPECT_EQ(pot(Add, 0), cspkg::CS_GARDEN_ERROR_FAIL) << "who never had a close friend has no garden";
}

TEST_F(Garden, TheAccountWithEverythingHasEveryStageAndFriendsWhoNeedHelp) {
  as(66666);
  const auto own = club();
  EXPECT_EQ(own.gardenInfo.planting.planting.size(), 8u);
  EXPECT_EQ(own.gardenInfo.show.show.size(), 8u);
  EXPECT_EQ(own.gardenInfo.frdHelp.help.size(), 1u);
  ASSERT_EQ(own.dearFriendInfo.friendUin.size(), 2u);
  // After 100 days everything planted earlier would be ripe and refuse care. The friends' gardens
  // are refilled when help() opens them, so the plants there can take water and fertiliser. Two
  // friends with two helps each stay within the day's 5.
  pass(100 * 24 * 60);  // nobody gathers what neighbours grow
  for (const auto& friend_ : own.dearFriendInfo.friendUin) {
    EXPECT_EQ(help(Water, friend_.friendUin), 0);
    EXPECT_EQ(help(Fertilize, friend_.friendUin), 0);
  }
  as(own.dearFriendInfo.friendUin[0].friendUin);
  EXPECT_EQ(club().dearFriendInfo.friendUin.at(0).friendUin, 66666u) << "the tie is mutual";
}

TEST_F(Garden, PlayersOfAWorldFromBeforeGetTheirs) {
  constexpr std::uint32_t kFriend = 640320016;
  server.change([](World& world) {
    for (const std::uint32_t uin : {std::uint32_t{66666}, kFriend}) {
      Store::Texts kept;  // nothing of any feature
      // Compared with a new Player, changes() hands over the texts to keep. Those whose names
      // begin with States::kPrefix are left out, so the reloaded players have no garden and no
      // record of close friends.
      world.player(uin).changes(Player(uin), [&](const std::string& name, std::string text) {
        if (!name.starts_with(States::kPrefix)) kept[name] = std::move(text);
      });
      // Both sides of the tie are reloaded this way, so neither can get it back from what the
      // other has kept.
      world.player(uin) = Player::load(uin, kept, {});
    }
  });
  pass(1);
  as(66666);
  const auto own = club();
  EXPECT_EQ(own.gardenInfo.planting.planting.size(), 8u);
  EXPECT_EQ(own.gardenInfo.frdHelp.help.size(), 1u);
  // The friend's garden has to come into being as well, with a plant in pot 0 that takes water.
  EXPECT_EQ(help(Water, kFriend), 0);
}

TEST_F(Garden, GuestsOfAPartySeeItsHostsFlowers) {
  FrameServer<PartyWire> party{accounts, server};
  Caller<PartyWire> host(party, accounts, 66666);
  host.say(&rtppkg::CSTcpPkgBody::room, &rtppkg::CSRoomUnion::createRoomReq,
           {.roomInfo = {.name = "花园派对", .requireClubLv = 8, .maxMemberCount = 4}});
  ASSERT_TRUE(host.hears(&rtppkg::CSTcpPkgBody::room, &rtppkg::CSRoomUnion::createRoomRsp));
  server.change([](World& world) {
    OpenRooms& rooms = world.the<OpenRooms>();
    const Room* room = rooms.see(rooms.partyOf(66666));
    // Inside a lambda this leaves the lambda alone, which is enough to protect the use of `room`
    // in the next line.
    ASSERT_TRUE(room);
    EXPECT_EQ(room->data.show.show.size(), 8u);
  });
  as(66666);
  // 13004 is the flower this account has at place 1 from the beginning; with another id the
  // removal would be refused.
  ASSERT_EQ(show(Delete, 13004, 1), 0) << "at home, while the party goes on";
  server.change([](World& world) {
    OpenRooms& rooms = world.the<OpenRooms>();
    const auto& flowers = rooms.see(rooms.partyOf(66666))->data.show.show;
    // The room's copy has followed the change: the place is empty but still there, so the other
    // flowers keep their positions.
    EXPECT_EQ(flowers[1].id, 0u);
    EXPECT_EQ(flowers.size(), 8u);
  });
}

}  // namespace
}  // namespace velora::sandbox
