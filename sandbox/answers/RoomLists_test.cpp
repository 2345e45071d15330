// What the room manager tells of the party server's rooms, and which parties there always are.

#include <set>

#include "app/GDef.h"
#include "features/friends/friends.schema.h"
#include "features/hall/codes.schema.h"
#include "features/hall/ranks.schema.h"
#include "features/hall/rooms.schema.h"
#include "features/party/events.schema.h"
#include "sandbox/AskingTest.h"
#include "sandbox/CallerTest.h"
#include "sandbox/Charm.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"
#include "sandbox/Treats.h"

namespace velora::sandbox {
namespace {

using rmpkg::CSRoomPkgBody;
using rmpkg::RoomInfoBrief;
using rmpkg::RoomListUnion;
using rtppkg::CSRoomUnion;
using rtppkg::CSTcpPkgBody;

constexpr std::uint32_t kRich = 88888, kMidway = 55555;
// Province 5 in the upper 16 bits, city 1 in the lower, as CityId and cityId carry it.
constexpr std::uint32_t kRichCity = 5 << 16 | 1;

// Runs a party server and a room manager over one world, so that what one changes the other tells.
// Members are built in the order they are declared: both servers have to stand before `asking`,
// which is built on `rooms`.
class RoomListsTest : public AskingTest {
 protected:
  rmpkg::RoomList list(std::uint32_t order, std::uint32_t city = 0, std::uint32_t start = 0) {
    asking.say(&CSRoomPkgBody::roomList, &RoomListUnion::roomListReq,
               {.orderType = order, .StartSeqNo = start, .CityId = city});
    const auto* heard = asking.hears(&CSRoomPkgBody::roomList, &RoomListUnion::roomListRep);
    // A missing answer is noted as a failure, but an empty list is returned, so that callers can
    // go on without a null pointer.
    EXPECT_TRUE(heard);
    return heard ? *heard : rmpkg::RoomList();
  }
  std::vector<RoomInfoBrief> newest() { return list(rmpkg::ROOM_LIST_ORDER_BY_TIME).roomList; }
  /// 0, or why an account is refused.
  std::uint32_t enter(std::uint32_t uin, const RoomInfoBrief& to, const std::string& password = "") {
    // The guest lives as long as this call. Its connection goes with it, so an entry that succeeds
    // leaves nobody in the room for the checks that follow.
    Caller<PartyWire> guest(party, accounts, uin);
    guest.say(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomReq, {.roomId = to.roomId, .password = password});
    for (const auto& each : guest.heard()) {
      if (const auto* error = wire::chosen(each, &CSTcpPkgBody::error)) return error->result;
    }
    return 0;
  }
  // Checks that nobody is in two rooms at once and that each room but the official one has at
  // least its host. It reads the world's rooms directly, so it is called from within
  // server.change.
  static void expectOnce(const std::vector<RoomInfoBrief>& rooms, World& world) {
    std::set<std::uint32_t> people;
    for (const auto& each : rooms) {
      const Room* room = world.the<OpenRooms>().see(each.roomId);
      ASSERT_TRUE(room);
      EXPECT_GE(room->members().size(), each.roomType == rmpkg::ROOM_TYPE_SYSTEM ? 0u : 1u) << each.name;
      // insert() reports false for a number already in the set, which is how a person met a second
      // time is found.
      for (const auto& member : room->members()) EXPECT_TRUE(people.insert(member.uin.low()).second);
    }
  }

  FrameServer<PartyWire> party{accounts, server};
  FrameServer<RoomWire> rooms{accounts, server, "0123456789"};
  Caller<RoomWire> asking{rooms, accounts, kRich};
};

TEST_F(RoomListsTest, ThereAreAlwaysEightPartiesOfAllKinds) {
  // Thirty rounds of 61 minutes are 30.5 hours, so the mixture is checked at each hour of a day
  // and beyond. The odd minute also moves the moment within the hour.
  for (int hour = 0; hour < 30; ++hour) {
    SCOPED_TRACE(hour);
    const auto all = newest();
    // Stops the test when the number is wrong, since the counts below would then say little.
    ASSERT_EQ(all.size(), 9u) << "with the official room";
    const auto count = [&](const auto& which) { return std::ranges::count_if(all, which); };
    // The five counts ask for exactly one room each: a full one, a locked one, a masquerade, one
    // for high club levels and one that asks for charm.
    EXPECT_EQ(count([](const auto& room) { return room.curMemberCount == room.totalMemberCount; }), 1);
    EXPECT_EQ(count([](const auto& room) { return room.isSetPasswd != 0; }), 1);
    EXPECT_EQ(count([](const auto& room) { return room.themePartyID != 0; }), 1);
    EXPECT_EQ(count([](const auto& room) { return room.requireClubLv > 8; }), 1);
    EXPECT_EQ(count([](const auto& room) { return room.requireCharmLv > 0; }), 1);
    server.change([&](World& world) { expectOnce(all, world); });
    // 61 minutes, in milliseconds.
    clock.advance(61 * 60 * 1000);
  }
}

TEST_F(RoomListsTest, EachKindSaysWhyItCantBeEntered) {
  for (const auto& room : newest()) {
    // The first hindrance that applies names the expected code, so the order of this chain matters
    // for a room that has more than one. A room with none has to let the account in.
    const std::uint32_t wanted = room.curMemberCount == room.totalMemberCount
                                     ? rtppkg::ERROR_ROOM_ROOM_IS_FULL
                                 : room.isSetPasswd        ? rtppkg::ERROR_ROOM_INCORRECT_PASSWORD
                                 : room.requireClubLv > 8  ? rtppkg::ERROR_ROOM_LOW_CLUB_LEVEL
                                 : room.requireCharmLv > 0 ? rtppkg::ERROR_ROOM_LOW_CHARM_LEVEL
                                 : room.themePartyID != 0  ? rtppkg::ERROR_ROOM_NON_THEME_PARTY_AVATAR_DRESSED
                                                           : 0;
    EXPECT_EQ(enter(kMidway, room), wanted) << room.name;
    if (room.isSetPasswd) {
      // The password is the last four characters of the room's name. The same account that was
      // just refused gets in with it.
      EXPECT_EQ(enter(kMidway, room, room.name.substr(room.name.size() - 4)), 0u);
    }
  }
  const auto after = newest();
  EXPECT_TRUE(std::ranges::all_of(after, [](const auto& room) {
    const bool isOfficial = room.roomType == rmpkg::ROOM_TYPE_SYSTEM;
    // Holds in both directions: the official room has to be empty again, and no other room may be.
    return isOfficial == (room.curMemberCount == 0);
  })) << "hosts stay when their guests go";
}

TEST_F(RoomListsTest, OrdersAndCitiesChooseTheRooms) {
  const auto hottest = list(rmpkg::ROOM_LIST_ORDER_BY_HOT).roomList;
  std::vector<std::uint32_t> heats;
  // The brief of a room carries no heat, so it is read from the rooms themselves, in the order the
  // answer gave.
  server.change([&](World& world) {
    for (const auto& each : hottest) {
      heats.push_back(world.the<OpenRooms>().see(each.roomId)->info().hotDegree);
    }
  });
  EXPECT_TRUE(std::ranges::is_sorted(heats, std::greater()));
  // Of the four hottest rooms at least two have to be open to all: no password, theme or charm
  // asked, a club level of 8 at most, and a place free.
  EXPECT_GE(std::ranges::count_if(hottest.begin(), hottest.begin() + 4,
                                  [](const auto& room) {
                                    return room.requireClubLv <= 8 && room.requireCharmLv == 0 &&
                                           room.themePartyID == 0 && !room.isSetPasswd &&
                                           room.curMemberCount < room.totalMemberCount;
                                  }),
            2)
      << "the first page leads somewhere";
  EXPECT_TRUE(std::ranges::is_sorted(newest(), std::greater(), &RoomInfoBrief::createTime));

  constexpr std::uint32_t kByCity = rmpkg::ROOM_LIST_ORDER_BY_CITY;
  for (const std::uint32_t uin : {kRich, kMidway, 66666u, 10001u}) {
    // 4 << 16 | 1 is 262145. It stays for an account that findPerson does not know.
    std::uint32_t city = 4 << 16 | 1;  // where new players live
    if (const Person* person = findPerson(uin)) city = person->city.province << 16 | person->city.city;
    const auto own = list(kByCity, city);
    EXPECT_EQ(own.allRoomsTotal, 2u) << uin;
    for (const auto& room : own.roomList) EXPECT_EQ(room.CityId, city);
  }
  // Without a city part the number means all of province 5. It finds the same two rooms as city 1,
  // and the next line shows that city 2 has none.
  EXPECT_EQ(list(kByCity, 5 << 16).allRoomsTotal, 2u) << "the whole province";
  EXPECT_EQ(list(kByCity, 5 << 16 | 2).allRoomsTotal, 0u);
  // Province 1 without a city is the exception: it filters nothing, so all nine rooms come.
  EXPECT_EQ(list(kByCity, 1 << 16).allRoomsTotal, 9u) << "the whole country";
}

TEST_F(RoomListsTest, BatchesHoldFiftyAndGoOnWhereAsked) {
  server.change([](World& world) {
    // Seventy parties join the nine that are there, 79 in all: one full batch of 50 and a rest of
    // 29.
    for (std::uint32_t i = 0; i < 70; ++i) {
      world.the<OpenRooms>().openParty(
          {.name = std::to_string(i), .createTime = world.now(), .maxMemberCount = 12},
          world.player(20000 + i));
    }
  });
  const auto first = list(rmpkg::ROOM_LIST_ORDER_BY_TIME), rest = list(rmpkg::ROOM_LIST_ORDER_BY_TIME, 0, 50);
  EXPECT_EQ(first.curRoomsTotal, 50u);
  EXPECT_EQ(first.allRoomsTotal, 79u);
  EXPECT_EQ(rest.curRoomsTotal, 29u);
  std::set<std::uint32_t> ids;
  for (const auto* batch : {&first, &rest}) {
    for (const auto& room : batch->roomList) ids.insert(room.roomId);
  }
  // Rooms told twice would fall together in the set, so 79 numbers prove that the batches neither
  // overlap nor leave a gap.
  EXPECT_EQ(ids.size(), 79u);
  // A start behind the end is answered with an empty batch.
  EXPECT_EQ(list(rmpkg::ROOM_LIST_ORDER_BY_TIME, 0, 100).curRoomsTotal, 0u);

  asking.say(&CSRoomPkgBody::roomList, &RoomListUnion::friendRoomListReq,
             {.friendUin = {20003, 20004, kMidway, GDef::TECHER_MIREL}, .StartSeqNo = 1});
  const auto* friends = asking.hears(&CSRoomPkgBody::roomList, &RoomListUnion::friendRoomListRsp);
  ASSERT_TRUE(friends);
  EXPECT_EQ(friends->roomList.allRoomsTotal, 2u) << "the official room is nobody's party";
  ASSERT_EQ(friends->roomList.roomList.size(), 1u);
  EXPECT_EQ(friends->roomList.roomList[0].uinCreator, 20004u);
}

TEST_F(RoomListsTest, ARoomIsFoundByItsNumberAndLeadsToThisPartyServer) {
  const auto one = newest().front();
  // One number that was just listed, and 7, which no room has. Both are answered, and result tells
  // them apart.
  for (const std::uint32_t id : {one.roomId, 7u}) {
    asking.say(&CSRoomPkgBody::roomQuery, &rmpkg::RoomQueryUnion::roomQueryReq, {.roomId = id});
    const auto* found = asking.hears(&CSRoomPkgBody::roomQuery, &rmpkg::RoomQueryUnion::roomQueryRep);
    ASSERT_TRUE(found);
    EXPECT_EQ(found->result == 1, id == one.roomId);
    if (found->result == 1) {
      // The query has to give the very brief that the list gave.
      EXPECT_EQ(found->mainRoomInfo, one);
    }
  }
  EXPECT_EQ(one.Port, party.port());

  rmpkg::RMSRV_CSPkg where;
  // Choosing the arm is what asks the question; the handler does not read its value.
  wire::choose(where, &CSRoomPkgBody::tzoneListReq) = 0;
  asking.say(std::move(where));
  const auto heard = asking.heard();
  ASSERT_EQ(heard.size(), 1u);
  const auto* servers = wire::chosen(heard[0], &CSRoomPkgBody::tzoneListRep);
  ASSERT_TRUE(servers && servers->addrList.size() == 1);
  EXPECT_EQ(servers->addrList[0].port, party.port());
}

TEST_F(RoomListsTest, NobodyIsAnsweredWithTheLoginsKey) {
  FrameServer<RoomWire> other{accounts, server, "another"};
  Caller<RoomWire> stranger(rooms, accounts, kMidway);
  // A caller that connects in the usual way ends up with the key given to `rooms`.
  EXPECT_EQ(stranger.key, "0123456789");
  FrameWrapper<RoomWire> wire;
  // This frame is made by hand with what the login returned, and goes out on a bare socket as the
  // first thing said there.
  wire.setUserInfo(kMidway, accounts.signIn(kMidway));
  rmpkg::RMSRV_CSPkg question;
  wire::choose(question, &CSRoomPkgBody::tzoneListReq) = 0;
  const wire::ByteBuffer* frame = wire.encode(&question);
  asio::io_context io;
  asio::ip::tcp::socket socket(io);
  socket.connect({asio::ip::address_v4::loopback(), rooms.port()});
  asio::write(socket, asio::buffer(frame->bytes().data(), frame->bytes().size()));
  std::vector<std::uint8_t> answer;
  std::error_code end;
  // Reads until the server closes the connection. The error code takes up the end of the stream,
  // which would be thrown otherwise, and the test waits here for as long as the server keeps the
  // line open.
  asio::read(socket, asio::dynamic_buffer(answer), end);
  rmpkg::RmSrvTcpPkg said;
  wire::ByteBuffer bytes(rt::ByteView{answer});
  // The answer is decoded straight from its bytes, without the wrapper, and the reason stands in
  // its header.
  ASSERT_EQ(said.decode(bytes), 0);
  const auto* stop = wire::chosen(said.Head, &rmpkg::RmSrvTcpExt::StopExt);
  ASSERT_TRUE(stop);
  EXPECT_EQ(stop->Reason, rmpkg::TWEB_ERR_AUTH_FAIL);
}

TEST_F(RoomListsTest, PhotosAreOfOthersNearbyFirstAndNotTheSameAgain) {
  Caller<PartyWire> looking(party, accounts, kRich, false);
  std::set<std::uint32_t> seen;
  for (int batch = 0; batch < 3; ++batch) {
    looking.say(&CSTcpPkgBody::room, &CSRoomUnion::getRandomPlayerReq, {.province = 5, .city = 1});
    const auto* photos = looking.hears(&CSTcpPkgBody::room, &CSRoomUnion::getRandomPlayerRsp);
    ASSERT_TRUE(photos);
    // Has to stop the test, as players[0] is read next.
    ASSERT_EQ(photos->players.size(), 3u);
    if (batch == 0) {
      // Just the first is checked, since the city may have fewer than three people to show.
      EXPECT_EQ(photos->players[0].cityId, kRichCity);
    }
    for (const auto& each : photos->players) {
      EXPECT_NE(each.uin, kRich);
      EXPECT_FALSE(each.imageUrl.empty());
      // The first two batches must be six different people. The third may repeat some, because the
      // memory of who was shown starts anew when too few are left.
      if (batch < 2) {
        EXPECT_TRUE(seen.insert(each.uin).second) << each.name;
      }
    }
  }
}

TEST_F(RoomListsTest, RanksGoByHeatAndFriendsAreToldTheSame) {
  const auto top = answer(&cspkg::CSPkgBody::rankPkg, &cspkg::CSRankCmd::getTopListReq, 0,
                          &cspkg::CSRankCmd::getTopListRsp);
  ASSERT_TRUE(top);
  EXPECT_TRUE(std::ranges::is_sorted(top->list, std::greater(), &cspkg::CSRankTopListItem::Hot));
  // Even the last of the list has some heat.
  EXPECT_GT(top->list.back().Hot, 0u);
  EXPECT_NE(std::ranges::find(top->list, 66666u, &cspkg::CSRankTopListItem::Uin), top->list.end());
  const auto mine = [this] {
    return answer(&cspkg::CSPkgBody::rankPkg, &cspkg::CSRankCmd::getMyRankReq, 0,
                  &cspkg::CSRankCmd::getMyRankRsp)
        ->rank;
  };
  // Rank 0 means having no place; places count from 1.
  EXPECT_EQ(mine(), 0u);
  server.change([](World& world) { world.the<Charm>().gainFame(world.player(10001), 50'000); });
  EXPECT_EQ(mine(), 1u);

  const auto friends = answer(&cspkg::CSPkgBody::friendList, &cspkg::CSFriendListCmd::getPubBriefReq, 0,
                              &cspkg::CSFriendListCmd::getPubBfiefRsp);
  ASSERT_TRUE(friends);
  for (const auto& each : friends->friendInfo) {
    const auto rank = std::ranges::find(top->list, each.friendUin, &cspkg::CSRankTopListItem::Uin);
    // `top` was asked before this player gained fame, so their own entry no longer matches it. The
    // others must show the heat of that list, or 0 when they are not on it.
    if (each.friendUin != 10001) {
      EXPECT_EQ(each.friendHot, rank == top->list.end() ? 0 : rank->Hot);
    }
  }
}

}  // namespace
}  // namespace velora::sandbox
