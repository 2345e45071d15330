// Party rooms as two and three bare connections see them.

#include "app/PartyRules.h"
#include "features/party/actions.schema.h"
#include "features/party/chat.schema.h"
#include "features/party/dance.schema.h"
#include "features/party/drinks.schema.h"
#include "features/party/friend-requests.schema.h"
#include "features/party/roses.schema.h"
#include "sandbox/Members.h"
#include "sandbox/PartiesTest.h"
#include "sandbox/People.h"

namespace velora::sandbox {
namespace {

using rtppkg::CSBroadcastEventUnion;
using rtppkg::CSChatUnion;
using rtppkg::CSPlayerUnion;
using rtppkg::CSRoomUnion;
using rtppkg::CSTcpPkgBody;

// Follows one guest's doings through what the others are told. The order matters: each event is
// read before the next act that sends one of the same kind, so a later check cannot be met by an
// earlier event.
TEST_F(PartiesTest, EverybodySeesWhoComesWalksTalksAndLeaves) {
  const auto one = guest(kRich), other = guest(kEverything);
  const auto first = enter(*one);
  ASSERT_TRUE(first);
  // The list given on entering already holds the one who enters, and nobody else yet, because the
  // second connection exists but has not entered.
  EXPECT_TRUE(find(*first, kRich));
  EXPECT_EQ(find(*first, kEverything), nullptr);
  const auto second = enter(*other);
  ASSERT_TRUE(second);
  EXPECT_NE(Room::tileOf(*find(*second, kRich)), Room::tileOf(*find(*second, kEverything))) << "at the door";
  const auto* came = event(*one, &CSBroadcastEventUnion::enterEvent);
  ASSERT_TRUE(came);
  EXPECT_EQ(came->player.uin.low(), kEverything);

  // The path names its own starting tile, so four steps make five locations, and the other guest
  // has to receive all five.
  one->say(&CSTcpPkgBody::player, &CSPlayerUnion::MoveReq,
           {.curLocation = {0, 0}, .movePath = {.items = {{0, 0}, {0, 1}, {0, 2}, {0, 3}, {0, 4}}}});
  const auto* walk = event(*other, &CSBroadcastEventUnion::moveEvent);
  ASSERT_TRUE(walk);
  EXPECT_EQ(walk->uin.low(), kRich);
  EXPECT_EQ(walk->movePath.items.size(), 5u);

  // One second takes the walker from {0, 0} to {0, 2}, which is 500 ms a tile. Whoever enters now
  // must get only the rest of the path, {0, 2}, {0, 3} and {0, 4}, beginning where the walker is
  // at this moment.
  clock.advance(1000);  // two tiles further
  const auto late = guest(kMidway);
  const auto third = enter(*late);
  ASSERT_TRUE(third);
  const auto* walker = find(*third, kRich);
  // The walk is an optional part of the status, so its presence is tested before the path is read
  // through it.
  ASSERT_TRUE(walker && walker->status.value.moveStatus.get());
  const auto& rest = walker->status.value.moveStatus->movePath.items;
  ASSERT_EQ(rest.size(), 3u);
  EXPECT_EQ(rest.front(), (rtppkg::CSLocation{0, 2}));

  late->say(&CSTcpPkgBody::chat, &CSChatUnion::publicChatReq, {.content = "大家好", .color = 3});
  // Public chat goes back to the speaker as well, so all three connections must hear the line.
  for (const auto& each : {one.get(), other.get(), late.get()}) {
    const auto* line = event(*each, &CSBroadcastEventUnion::publicChatEvent);
    ASSERT_TRUE(line);
    EXPECT_EQ(line->content, "大家好");
  }
  late->say(&CSTcpPkgBody::chat, &CSChatUnion::privateChatReq,
            {.content = "<3", .toUin = wire::UInt64(0, kRich)});
  // A private line reaches its sender and its addressee under the same response. The third guest
  // is checked afterwards and must hear nothing.
  for (const auto& each : {one.get(), late.get()}) {
    const auto* line = each->hears(&CSTcpPkgBody::chat, &CSChatUnion::privateChatRsp);
    ASSERT_TRUE(line);
    EXPECT_EQ(line->content, "<3");
  }
  EXPECT_FALSE(other->hears(&CSTcpPkgBody::chat, &CSChatUnion::privateChatRsp));

  other->say(&CSTcpPkgBody::room, &CSRoomUnion::leaveRoomReq, {});
  // The one who leaves is told of it too, with the same event as those who stay.
  for (const auto& each : {one.get(), other.get()}) {
    const auto* left = event(*each, &CSBroadcastEventUnion::leaveEvent);
    ASSERT_TRUE(left);
    EXPECT_EQ(left->uin.low(), kEverything);
  }
  // Hanging up without a leave request must look like a leave to the others. The event for the
  // earlier leave was taken in the loop above, so the next one belongs to this hang-up.
  late->hangUp();
  ASSERT_TRUE(event(*one, &CSBroadcastEventUnion::leaveEvent));
  // The connection that left by request is still usable and may enter again.
  ASSERT_TRUE(enter(*other));
}

// The event names a man and a woman together. When the woman leaves, the man stays as he was and
// the remaining woman takes her place, so a single message carries both the unchanged and the
// changed half.
TEST_F(PartiesTest, TheMostCharmingIsAnotherOnceTheFirstHasLeft) {
  const auto man = guest(kRich), first = guest(kEverything), second = guest(kMidway);
  ASSERT_TRUE(enter(*man) && enter(*first) && enter(*second));
  // Throws away what was heard while the three came in. Their entering may change who is most
  // charming as well, and such an event would otherwise be taken for the answer to the leave.
  man->heard();
  first->say(&CSTcpPkgBody::room, &CSRoomUnion::leaveRoomReq, {});
  const auto* most =
      man->hears(&CSTcpPkgBody::responseEvent, &rtppkg::CSResponseEventUnion::charmChangedEvent);
  ASSERT_TRUE(most);
  EXPECT_EQ(most->ulUinMale.low(), kRich);
  EXPECT_EQ(most->ulUinFemale.low(), kMidway);
}

// Only connections passed to pass() are kept alive while the time runs. The silent one is left out
// on purpose, so its silence grows with the clock.
TEST_F(PartiesTest, SilenceIsALeave) {
  const auto one = guest(kRich), silent = guest(kEverything);
  ASSERT_TRUE(enter(*one) && enter(*silent));
  // Brackets the limit: after 14 s the silent guest must still be in, and after 14 + 3 = 17 s it
  // must be gone.
  pass(14, {one.get()});
  EXPECT_FALSE(event(*one, &CSBroadcastEventUnion::leaveEvent));
  pass(3, {one.get()});
  EXPECT_TRUE(event(*one, &CSBroadcastEventUnion::leaveEvent));
  // Silence ends the connection itself and not just the stay in the room, and the reason given is
  // the idle one.
  EXPECT_TRUE(silent->ended());
  EXPECT_EQ(silent->stopped, rtppkg::TWEB_ERR_IDLE_CLOSE);
}

TEST_F(PartiesTest, TheFirstToAskHasTheSeat) {
  const auto one = guest(kRich), other = guest(kEverything);
  const auto room = enter(*one);
  ASSERT_TRUE(room && enter(*other));
  // The room's list gives each piece an id, which says what it is, and a uid, which says which one
  // it is. The table is searched by id to learn the type, while the request to sit needs the uid.
  // With several stools the last one found is used.
  const auto tables = loadTables(dataFolder() / "tables");
  rtppkg::CSStatusSit stool;
  for (const auto& piece : room->decorationList.items) {
    const auto row = std::ranges::find(tables->decoration, piece.id, &cspkg::CSResDecoration::ID);
    if (row != tables->decoration.end() && row->TypeID == 4 && row->SubTypeID == 1)
      stool.furnitureUid = piece.uid;
  }
  // Zero stands for no piece found. Without this check both guests would ask for a seat that does
  // not exist, and the refusal below would prove nothing.
  ASSERT_NE(stool.furnitureUid, 0u) << "Mirelle's club has no stool";
  one->say(&CSTcpPkgBody::player, &CSPlayerUnion::sitReq, {.sitStatus = stool});
  EXPECT_TRUE(event(*other, &CSBroadcastEventUnion::sitEvent));
  other->say(&CSTcpPkgBody::player, &CSPlayerUnion::sitReq, {.sitStatus = stool});
  // The sitter may hear the event for their own seat, so one is allowed. Only a second one would
  // mean that the other guest had been seated too.
  EXPECT_FALSE(event(*one, &CSBroadcastEventUnion::sitEvent) &&
               event(*one, &CSBroadcastEventUnion::sitEvent));
  // Somebody who comes later gets the server's own picture of the room, which shows that the
  // refused guest is still standing and not merely that no event was sent.
  const auto late = guest(kMidway);
  const auto seen = enter(*late);
  ASSERT_TRUE(seen);
  EXPECT_EQ(find(*seen, kRich)->status.type, int{rtppkg::CS_PLAYER_STATUS_SIT});
  EXPECT_EQ(find(*seen, kEverything)->status.type, int{rtppkg::CS_PLAYER_STATUS_STAND});
}

TEST_F(PartiesTest, APartyCostsItsPlacesAndEndsAfterItsHour) {
  auto host = guest(kRich);
  std::uint32_t money = 0;
  // The world is read and changed only inside server.change, so values needed later are copied out
  // into locals.
  server.change([&](World& world) { money = world.player(kRich).money; });
  const auto created = give(*host);
  const std::uint32_t id = created.roomData.roomInfo.id;
  ASSERT_NE(id, 0u);
  EXPECT_GT(created.needMoney, 0u);
  EXPECT_EQ(created.totalMoney, money - created.needMoney);

  const auto other = guest(kEverything);
  // Room 0 names no room of its own and leaves the choice to the server, which has to pick the
  // party where the host already is.
  EXPECT_EQ(enter(*other, 0)->roomInfo.id, id) << "the way into company";
  // The party outlives the host's leaving. Asking for another one is therefore refused because the
  // first still exists, and not yet because of the number allowed.
  host->say(&CSTcpPkgBody::room, &CSRoomUnion::leaveRoomReq, {});
  host->say(&CSTcpPkgBody::room, &CSRoomUnion::preCreateRoomReq, {});
  EXPECT_EQ(refusal(*host), std::uint32_t{rtppkg::ERROR_ROOM_ROOM_IS_EXIST});
  // The new connection is made before the assignment drops the old one, so for a moment the same
  // player has two.
  host = guest(kRich);  // after closing the game
  ASSERT_TRUE(enter(*host, id));

  // Both connections must be kept alive for the whole party, or silence would remove them long
  // before its end.
  pass(PartyRules::kLasts, {host.get(), other.get()});
  const auto* result = host->hears(&CSTcpPkgBody::room, &CSRoomUnion::destroyRoomRsp);
  ASSERT_TRUE(result);
  // The host's own leave from before may still be waiting here, so events are skipped until the
  // one about this guest. Only that one carries the reason for the end.
  const auto* left = event(*other, &CSBroadcastEventUnion::leaveEvent);
  while (left && left->uin.low() != kEverything) left = event(*other, &CSBroadcastEventUnion::leaveEvent);
  ASSERT_TRUE(left);
  EXPECT_EQ(left->type, std::uint32_t{rtppkg::LEAVE_TYPE_ROOM_DESTROY});
  EXPECT_FALSE(enter(*other, id));
  // The party is gone now, so the refusal changes from "exists" to "created too often": the
  // finished party still counts.
  host->say(&CSTcpPkgBody::room, &CSRoomUnion::preCreateRoomReq, {});
  EXPECT_EQ(refusal(*host), std::uint32_t{rtppkg::ERROR_ROOM_OVER_CREATE_TIMES});
}

TEST_F(PartiesTest, KnowsWhichPartyRoomsHaveHeldAParty) {
  // Asks on a fresh connection each time. Without an answer it returns an empty list, which
  // differs from the three entries expected below and so fails the comparison.
  const auto used = [this](std::uint32_t uin) {
    const auto host = guest(uin);
    host->say(&CSTcpPkgBody::room, &CSRoomUnion::preCreateRoomReq, {});
    const auto* answer = host->hears(&CSTcpPkgBody::room, &CSRoomUnion::preCreateRoomRsp);
    return answer ? answer->isUsedStyle : std::vector<std::uint32_t>();
  };
  EXPECT_EQ(used(kEverything), (std::vector<std::uint32_t>{1, 0, 0})) << "has a furnished one";
  EXPECT_EQ(used(kRich), (std::vector<std::uint32_t>{0, 0, 0}));
  // Style 2 is recorded in the second entry, so {0, 0, 0} becomes {0, 1, 0}. The connection is a
  // temporary and is gone at the end of this statement.
  guest(kRich)->say(&CSTcpPkgBody::room, &CSRoomUnion::createRoomReq,
                    {.roomInfo = {.name = "二号厅", .maxMemberCount = 10}, .style = 2, .subStyle = 1});
  // A day has to pass, in milliseconds, because a player whose party is open or who has had one
  // lately is refused and gets no list.
  clock.advance(24 * 3600 * 1000);
  EXPECT_EQ(used(kRich), (std::vector<std::uint32_t>{0, 1, 0}));
}

// The calls build on each other: the guest must be inside for the second entry to be refused, and
// for the kick to have somebody to remove.
TEST_F(PartiesTest, TheHostDecidesWhoMayCome) {
  const auto host = guest(kRich), other = guest(kEverything), beginner = guest(10001);
  const std::uint32_t id = give(*host, "abc").roomData.roomInfo.id;
  // Returns the reason for a refusal, or 0 when the guest was let in.
  const auto why = [&](Guest& who, const std::string& password) {
    who.say(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomReq, {.roomId = id, .password = password});
    return refusal(who);
  };
  // The password is right here, so the level alone keeps the beginner out.
  EXPECT_EQ(why(*beginner, "abc"), std::uint32_t{rtppkg::ERROR_ROOM_LOW_CLUB_LEVEL});
  EXPECT_EQ(why(*other, "ab"), std::uint32_t{rtppkg::ERROR_ROOM_INCORRECT_PASSWORD});
  EXPECT_EQ(why(*other, "abc"), 0u);
  EXPECT_EQ(why(*other, "abc"), std::uint32_t{rtppkg::ERROR_ROOM_PLAYER_IS_INROOM});
  // A guest's kick must do nothing. Had it worked, the first leave heard below would name the host
  // and not the guest.
  other->say(&CSTcpPkgBody::room, &CSRoomUnion::kickRoomReq, {.uin = wire::UInt64(0, kRich)});
  host->say(&CSTcpPkgBody::room, &CSRoomUnion::kickRoomReq, {.uin = wire::UInt64(0, kEverything)});
  const auto* left = event(*other, &CSBroadcastEventUnion::leaveEvent);
  ASSERT_TRUE(left);
  EXPECT_EQ(left->uin.low(), kEverything);
  EXPECT_EQ(left->type, std::uint32_t{rtppkg::LEAVE_TYPE_BE_KICKED});
  // The right password no longer helps: a kicked guest stays shut out of this party.
  EXPECT_EQ(why(*other, "abc"), std::uint32_t{rtppkg::ERROR_ROOM_PLAYER_IS_FORBIDDEN});
}

TEST_F(PartiesTest, ADrinkForEverybodyIsPaidAndReachesAll) {
  constexpr std::uint32_t kPoor = 10001;
  const auto one = guest(kRich), other = guest(kEverything), third = guest(kMidway);
  ASSERT_TRUE(enter(*one) && enter(*other) && enter(*third));
  std::uint32_t gold = 0;
  server.change([&](World& world) { gold = world.player(kRich).gold; });
  one->say(&CSTcpPkgBody::player, &CSPlayerUnion::drinkAllReq, {.type = 4});
  const auto* paid = one->hears(&CSTcpPkgBody::player, &CSPlayerUnion::drinkactiveRsp);
  ASSERT_TRUE(paid);
  // The payer is not counted among the treated: with three in the room, two drinks at 2 each are
  // paid, so the gold falls by 4.
  EXPECT_EQ(paid->ZB, gold - 2 * 2);
  EXPECT_EQ(paid->memberCount, 2u);
  for (const auto& each : {other.get(), third.get()}) {
    const auto* drunk = each->hears(&CSTcpPkgBody::player, &CSPlayerUnion::drinkpassiveRsp);
    ASSERT_TRUE(drunk);
    EXPECT_EQ(drunk->addCreidt, 12u);
    const auto* seen = event(*each, &CSBroadcastEventUnion::drinkEvent);
    ASSERT_TRUE(seen);
    // An invited number of 0 marks a drink for the whole room, where a drink for one would name
    // its guest.
    EXPECT_EQ(seen->invitedUin.low(), 0u);
    EXPECT_EQ(seen->hotDegree, 200u);
  }
  server.change([&](World& world) {
    EXPECT_EQ(world.player(kMidway).credit, 555u + 12);
    // Gives the player the level to get in, so that the refusal tested afterwards is about money.
    world.player(kPoor).level = 8;
    world.player(kPoor).money = 400;  // and no guests who bring more
  });
  const auto poor = guest(kPoor);
  ASSERT_TRUE(enter(*poor));
  // The price of this drink is above the 400 left, so the server must refuse it and not let the
  // unsigned balance wrap.
  poor->say(&CSTcpPkgBody::player, &CSPlayerUnion::drinkReq, {.uin = wire::UInt64(0, kMidway), .type = 2});
  EXPECT_EQ(refusal(*poor), std::uint32_t{rtppkg::ERROR_PLAYER_NOT_ENOUGH_MONEY});
}

// Member and lapsed member do the same things here, so what differs in the answers comes from the
// membership.
TEST_F(PartiesTest, MembersFindAFullPartyOpenAndTreatToDearerDrinks) {
  constexpr std::uint32_t kOthers[] = {10001, 10002, 10003};
  server.change([&](World& world) {
    for (const std::uint32_t uin : kOthers) world.player(uin).level = 8;
  });
  const auto host = guest(kRich), member = guest(kEverything), lapsed = guest(kMidway);
  const auto first = guest(kOthers[0]), second = guest(kOthers[1]), late = guest(kOthers[2]);
  const std::uint32_t room = give(*host).roomData.roomInfo.id;
  // The host is already inside after creating the party, so these three bring it to four and fill
  // it.
  ASSERT_TRUE(enter(*lapsed, room) && enter(*first, room) && enter(*second, room));
  EXPECT_FALSE(enter(*late, room));
  EXPECT_EQ(refusal(*late), rtppkg::ERROR_ROOM_ROOM_IS_FULL);
  // The member is let in as the fifth, where an ordinary guest has just been refused for want of a
  // place.
  EXPECT_TRUE(enter(*member, room));

  // Only the one who pays gets the active response, so its presence tells whether the treat was
  // accepted.
  const auto treats = [](Guest& who, std::uint32_t type) {
    who.say(&CSTcpPkgBody::player, &CSPlayerUnion::drinkReq, {.uin = wire::UInt64(0, kRich), .type = type});
    return who.hears(&CSTcpPkgBody::player, &CSPlayerUnion::drinkactiveRsp) != nullptr;
  };
  // The dearest drink open to those without membership is bracketed: type 4 is served and type 5
  // is not, while the member may even order type 6.
  EXPECT_TRUE(treats(*lapsed, 4));
  EXPECT_FALSE(treats(*lapsed, 5));
  EXPECT_TRUE(treats(*member, 6));
}

TEST_F(PartiesTest, TheHostComesBackIntoTheOwnFullParty) {
  constexpr std::uint32_t kOthers[] = {10001, 10002, 10003};
  server.change([&](World& world) {
    for (const std::uint32_t uin : kOthers) world.player(uin).level = 8;
    // Raised to the level needed to give a party. The host is deliberately somebody without
    // membership, so that the way back in cannot come from that privilege.
    world.player(kMidway).level = PartyRules::kHostLevel;
  });
  auto host = guest(kMidway);  // no member
  const std::uint32_t room = give(*host).roomData.roomInfo.id;
  const auto first = guest(kOthers[0]), second = guest(kOthers[1]), third = guest(kOthers[2]);
  ASSERT_TRUE(enter(*first, room) && enter(*second, room) && enter(*third, room));
  host->hangUp();
  ASSERT_TRUE(event(*first, &CSBroadcastEventUnion::leaveEvent));
  const auto late = guest(kEverything);
  // Takes the place the host has just given up, so four are inside again and the host must come
  // back as the fifth.
  ASSERT_TRUE(enter(*late, room));
  host = guest(kMidway);
  EXPECT_TRUE(enter(*host, room)) << refusal(*host);

  // However many come, the list has a place left for the host.
  host->hangUp();
  server.change([&](World& world) {
    Room& full = *world.the<OpenRooms>().room(room);
    // Fills the list directly, leaving exactly one place below the hard limit. The number is built
    // from the growing size, so no two added members share one: with four inside, the first is
    // 20004.
    while (full.members().size() < rtppkg::MAX_MEMBER_COUNT - 1) {
      full.members().push_back(
          {.uin = wire::UInt64(0, 20000 + static_cast<std::uint32_t>(full.members().size()))});
    }
  });
  // One place is still open in the list, yet nobody but the host may have it.
  EXPECT_FALSE(enter(*guest(kRich), room));
  host = guest(kMidway);
  EXPECT_TRUE(enter(*host, room));
}

TEST_F(PartiesTest, NobodyWhoComesHidesWhoStandsAtTheDoor) {
  constexpr std::uint32_t kNew = 10001;
  server.change([](World& world) { world.player(kNew).level = 8; });
  const auto one = guest(kRich), other = guest(kEverything), third = guest(kMidway), last = guest(kNew);
  ASSERT_TRUE(enter(*one) && enter(*other) && enter(*third));
  const auto room = enter(*last);
  ASSERT_TRUE(room);
  // Tiles with the same x - y stand in one column on the screen, and x + y tells how far down.
  // Example: {3, 1} and {5, 3} share column 2 with rows 4 and 8, which is too close, while {6, 4}
  // in row 10 is far enough.
  std::map<int, int> nearest;  // of each column that is seen, the row
  for (const auto& each : room->memberList.player) {
    const RoomTile at = Room::tileOf(each);
    // emplace keeps the first row found in a column and returns it for later ones, so each later
    // person is compared with the first one there.
    const auto [column, isFirst] = nearest.emplace(at.x - at.y, at.x + at.y);
    EXPECT_TRUE(isFirst || std::abs(column->second - at.x - at.y) > 4) << each.name;
  }
}

TEST_F(PartiesTest, AMedalThatComesDuringThePartyIsSeen) {
  const auto member = guest(kMidway), other = guest(kRich);
  EXPECT_EQ(find(enter(*member).value(), kMidway)->vipLevel, 0u);
  // The member neither leaves nor enters again. The next guest must get the new level from a list
  // made from the player as they are now, not as they were on entering.
  server.change([](World& world) {
    cspkg::CSVIPRights rights;
    EXPECT_TRUE(world.the<Members>().tryOut(world.player(kMidway), 7, rights));
  });
  EXPECT_EQ(find(enter(*other).value(), kMidway)->vipLevel, 2u);
}

TEST_F(PartiesTest, JuiceBringsTheTreatedSoMuchADay) {
  const auto one = guest(kRich), other = guest(kMidway);
  ASSERT_TRUE(enter(*one) && enter(*other));
  // 310 drinks pass the limit of 300 even if each brought a single point. The credit must stop at
  // exactly 300 above the starting 555.
  for (int i = 0; i < 310; ++i) {
    one->say(&CSTcpPkgBody::player, &CSPlayerUnion::drinkReq, {.uin = wire::UInt64(0, kMidway), .type = 2});
  }
  server.change([&](World& world) { EXPECT_EQ(world.player(kMidway).credit, 555u + 300); });
  EXPECT_EQ(refusal(*other), rtppkg::ERROR_PLAYER_OVER_MAX_DAY_CREDIT) << "who gets no more is told so";
}

TEST_F(PartiesTest, ADanceTakesTwoFreePlaces) {
  const auto one = guest(kRich), other = guest(kEverything), third = guest(kMidway);
  ASSERT_TRUE(enter(*one) && enter(*other) && enter(*third));
  std::optional<std::pair<rtppkg::CSLocation, rtppkg::CSLocation>> places;
  server.change([&](World& world) {
    // Asks the server for the two places, so the test depends on no particular furniture and knows
    // that both were free at the start.
    places = world.the<Treats>().placesForTwo(*world.the<OpenRooms>().see(OpenRooms::kOfficialRoom));
  });
  ASSERT_TRUE(places);
  // Plays both sides: the invitation must first reach the invitee, whose answer then carries the
  // places for both dancers. The ASSERT inside leaves only this lambda, and the test goes on after
  // it.
  const auto dance = [&](Guest& from, std::uint32_t uin, Guest& to, std::uint32_t toUin) {
    from.say(&CSTcpPkgBody::player, &CSPlayerUnion::danceInvitorReq, {.toUin = wire::UInt64(0, toUin)});
    ASSERT_TRUE(to.hears(&CSTcpPkgBody::player, &CSPlayerUnion::danceInviteeForwardRsp));
    to.say(&CSTcpPkgBody::player, &CSPlayerUnion::danceInviteeConfirmReq,
           {.fromUin = wire::UInt64(0, uin),
            .result = rtppkg::RESULT_ACCEPT,
            .fromDanceStatus = {.curLocation = places->first},
            .toDanceStatus = {.curLocation = places->second}});
  };
  // The third guest stands on the second place, so the accepted dance must fail, and the inviter
  // is the one who hears why.
  third->say(&CSTcpPkgBody::player, &CSPlayerUnion::standReq, {.curLocation = places->second});
  dance(*one, kRich, *other, kEverything);
  const auto* failed = one->hears(&CSTcpPkgBody::player, &CSPlayerUnion::danceFailToAcceptRsp);
  ASSERT_TRUE(failed);
  EXPECT_EQ(failed->result, std::uint32_t{rtppkg::ACCEPT_REASON_INVITEE_NO_POSITION});

  // Moving away frees the place, and the very same dance must now succeed.
  third->say(&CSTcpPkgBody::player, &CSPlayerUnion::standReq, {.curLocation = {0, 0}});
  dance(*one, kRich, *other, kEverything);
  EXPECT_TRUE(one->hears(&CSTcpPkgBody::player, &CSPlayerUnion::danceActiveRsp));
  EXPECT_TRUE(other->hears(&CSTcpPkgBody::player, &CSPlayerUnion::dancePassiveRsp));
  EXPECT_TRUE(event(*third, &CSBroadcastEventUnion::danceEvent));
  // Somebody who is dancing cannot be invited, and the refusal comes at once, without reaching
  // them.
  third->say(&CSTcpPkgBody::player, &CSPlayerUnion::danceInvitorReq, {.toUin = wire::UInt64(0, kRich)});
  EXPECT_TRUE(third->hears(&CSTcpPkgBody::player, &CSPlayerUnion::danceFailToInviteRsp));

  other->hangUp();
  const auto* over = one->hears(&CSTcpPkgBody::player, &CSPlayerUnion::danceStopRsp);
  ASSERT_TRUE(over) << "who is left dances on alone";
  EXPECT_EQ(over->value, 0u);
  // Works only if the broken dance released both its partner and its places, since the same two
  // places are used again.
  dance(*third, kMidway, *one, kRich);
  EXPECT_TRUE(third->hears(&CSTcpPkgBody::player, &CSPlayerUnion::danceActiveRsp));
}

TEST_F(PartiesTest, CompanyComesKeepsTheRulesAndMakesFriends) {
  company(true);
  const auto one = guest(kMidway);
  auto room = enter(*one);
  ASSERT_TRUE(room);
  std::uint32_t asker = 0;
  std::vector<std::string> lines;
  int walks = 0;
  // Goes second by second, so the number of people is checked at each step and not merely at the
  // end.
  for (int i = 0; i < 400; ++i) {
    pass(1, {one.get()});
    for (const auto& each : one->heard()) {
      if (const auto* relation = wire::chosen(each, &CSTcpPkgBody::relation)) {
        const auto* asked = wire::chosen(*relation, &rtppkg::CSPlayerRelationUnion::forwardAddReq);
        if (asked) asker = asked->fromUin.low();
      }
      const auto* told = wire::chosen(each, &CSTcpPkgBody::broadcastEvent);
      if (!told) continue;
      if (const auto* line = wire::chosen(*told, &CSBroadcastEventUnion::publicChatEvent))
        lines.push_back(line->content);
      walks += wire::chosen(*told, &CSBroadcastEventUnion::moveEvent) != nullptr;
    }
    server.change([&](World& world) {
      const Room& now = *world.the<OpenRooms>().see(OpenRooms::kOfficialRoom);
      // The 1 is the player. The company itself must stay between four and eight.
      ASSERT_GE(now.members().size(), 1u + 4);
      ASSERT_LE(now.members().size(), 1u + 8);
    });
  }
  // More than ten lines are needed before the range of the first ten below may be formed.
  ASSERT_GT(lines.size(), 10u);
  EXPECT_EQ(std::set(lines.begin(), lines.begin() + 10).size(), 10u) << "nobody says the same again so soon";
  EXPECT_GT(walks, 50);
  ASSERT_EQ(roleOf(asker), Role::Stranger);
  one->say(&CSTcpPkgBody::relation, &rtppkg::CSPlayerRelationUnion::addReqToInivtor,
           {.fromUin = wire::UInt64(0, asker), .result = rtppkg::RELATION_RESULT_ACCEPT});
  server.change([&](World& world) {
    // Friendship is kept on both sides, so it is looked up from each of the two.
    EXPECT_TRUE(world.the<Friendship>().areFriends(world.player(kMidway), asker));
    EXPECT_TRUE(world.the<Friendship>().areFriends(world.player(asker), kMidway));
  });
  one->say(&CSTcpPkgBody::room, &CSRoomUnion::leaveRoomReq, {});
  // Once the only player has left, the company must go too and leave the room empty.
  server.change([](World& world) {
    EXPECT_TRUE(world.the<OpenRooms>().see(OpenRooms::kOfficialRoom)->members().empty());
  });
}

TEST_F(PartiesTest, WhoPlaysOneOfTheWorldsPeopleIsNoCompany) {
  company(true);
  // Whom a party suits best is the one who comes.
  constexpr std::uint32_t kHighest = 640320020;
  const auto host = guest(kRich), highest = guest(kHighest);
  host->say(
      &CSTcpPkgBody::room, &CSRoomUnion::createRoomReq,
      {.roomInfo = {.name = "晚安", .requireClubLv = findPerson(kHighest)->level, .maxMemberCount = 12}});
  const auto* created = host->hears(&CSTcpPkgBody::room, &CSRoomUnion::createRoomRsp);
  ASSERT_TRUE(created);
  const std::uint32_t party = created->roomData.roomInfo.id;
  host->say(&CSTcpPkgBody::room, &CSRoomUnion::leaveRoomReq, {});
  ASSERT_TRUE(enter(*highest, party));
  highest->hangUp();

  int played = 0;
  for (const Person& person : people()) {
    // Takes only those who may come as company and have the level to get in. The count at the end
    // makes sure that this filter still leaves enough people to test.
    const bool comesToParties = person.role == "neighbour" || person.role == "stranger";
    if (!comesToParties || person.level < 8) continue;
    const auto one = guest(person.uin);
    ASSERT_TRUE(enter(*one)) << person.uin;
    // Clears what belongs to entering, so the 30 seconds below hold only what happens while the
    // player does nothing.
    one->heard();
    pass(30, {one.get()});
    for (const auto& each : one->heard()) {
      const auto* told = wire::chosen(each, &CSTcpPkgBody::broadcastEvent);
      if (!told) continue;
      const auto* walks = wire::chosen(*told, &CSBroadcastEventUnion::moveEvent);
      const auto* leaves = wire::chosen(*told, &CSBroadcastEventUnion::leaveEvent);
      EXPECT_FALSE(walks && walks->uin.low() == person.uin) << "nobody has told them to";
      EXPECT_FALSE(leaves && leaves->uin.low() == person.uin);
    }
    one->say(&CSTcpPkgBody::room, &CSRoomUnion::leaveRoomReq, {});
    ++played;
  }
  EXPECT_GT(played, 20);
}

TEST_F(PartiesTest, NobodyComesUnaskedWhereTheHostWantsToBeAlone) {
  company(true);
  // A password keeps company out even with twelve places. Without one, two places are still too
  // few and three are enough.
  const struct {
    const char* password;
    std::uint32_t places;
    bool isOpen;
  } cases[] = {{"8866", 12, false}, {"", 2, false}, {"", 3, true}};
  for (const auto& each : cases) {
    const auto host = guest(kRich);
    // Set anew for each case, so the price of the room cannot decide whether a party is created.
    server.change([](World& world) { world.player(kRich).money = 1'000'000'000; });
    host->say(&CSTcpPkgBody::room, &CSRoomUnion::createRoomReq,
              {.roomInfo = {.name = "晚安", .password = each.password, .maxMemberCount = each.places}});
    ASSERT_TRUE(host->hears(&CSTcpPkgBody::room, &CSRoomUnion::createRoomRsp));
    pass(200, {host.get()});
    EXPECT_EQ(event(*host, &CSBroadcastEventUnion::enterEvent) != nullptr, each.isOpen) << each.places;
    host->hangUp();
    clock.advance(25 * 3600 * std::int64_t{1000});  // one party a day
  }
}

TEST_F(PartiesTest, CompanyComesByTheDoorAndWalksWhereverItGoes) {
  company(true);
  const auto one = guest(kMidway);
  const auto room = enter(*one);
  ASSERT_TRUE(room);
  // What the events so far say about one person: the last tile they were known to be on, and,
  // while they walk, the goal and the second they set out.
  struct Seen {
    RoomTile at;
    std::optional<RoomTile> goesTo = {};
    int since = 0;  // s
  };
  std::map<std::uint32_t, Seen> seen;
  for (const auto& each : room->memberList.player) seen[each.uin.low()] = {Room::tileOf(each)};
  ASSERT_GE(seen.size(), 1u + 4) << "they are there before the player";
  const auto tileOf = [](const rtppkg::CSLocation& at) {
    return RoomTile{static_cast<int>(at.xpos), static_cast<int>(at.ypos)};
  };
  int seated = 0, came = 0, stood = 0;
  for (int second = 0; second < 600; ++second) {
    pass(1, {one.get()});
    for (const auto& each : one->heard()) {
      const auto* told = wire::chosen(each, &CSTcpPkgBody::broadcastEvent);
      if (!told) continue;
      if (const auto* enters = wire::chosen(*told, &CSBroadcastEventUnion::enterEvent)) {
        const RoomTile at = Room::tileOf(enters->player);
        EXPECT_LE(std::abs(at.x - kEntrance.x) + std::abs(at.y - kEntrance.y), 4) << "by the door";
        seen[enters->player.uin.low()] = {at};
        ++came;
      }
      if (const auto* moves = wire::chosen(*told, &CSBroadcastEventUnion::moveEvent)) {
        Seen& who = seen[moves->uin.low()];
        // A new walk may begin only after an arrival was announced, and its path must start on the
        // tile where that arrival put the person.
        EXPECT_FALSE(who.goesTo) << "has not arrived";
        EXPECT_EQ(tileOf(moves->movePath.items.front()), who.at);
        who = {who.at, tileOf(moves->movePath.items.back()), second};
      }
      // The place of arrival may be one step from the goal, as when somebody walks up to a seat.
      // With the goal {3, 4}, sitting on {3, 5} is fine and {4, 5} is not. Without a walk, the
      // last known tile is the measure.
      const auto arrives = [&](std::uint32_t uin, const rtppkg::CSLocation& at) {
        Seen& who = seen[uin];
        const RoomTile from = who.goesTo.value_or(who.at);
        EXPECT_LE(std::abs(tileOf(at).x - from.x) + std::abs(tileOf(at).y - from.y), 1);
        who = {tileOf(at)};
      };
      if (const auto* stands = wire::chosen(*told, &CSBroadcastEventUnion::standEvent)) {
        arrives(stands->uin.low(), stands->curLocation);
        ++stood;
      }
      if (const auto* sits = wire::chosen(*told, &CSBroadcastEventUnion::sitEvent)) {
        arrives(sits->uin.low(), sits->sitStatus.curLocation);
        ++seated;
      }
      if (const auto* dance = wire::chosen(*told, &CSBroadcastEventUnion::danceEvent)) {
        // A dance puts both partners straight onto their places, so their old tiles and goals are
        // replaced without a check of the distance.
        seen[dance->fromUin.low()] = {tileOf(dance->fromDanceStatus.curLocation)};
        seen[dance->toUin.low()] = {tileOf(dance->toDanceStatus.curLocation)};
      }
    }
    // A walk may last at most 25 s. Leave events are not followed here, so somebody who went away
    // in the middle of a walk would also be caught.
    for (const auto& [uin, who] : seen) EXPECT_TRUE(!who.goesTo || second - who.since < 26) << uin;
  }
  // Lower bounds on what was seen, so the checks above cannot pass merely because nothing
  // happened.
  EXPECT_GT(came, 2);
  EXPECT_GT(stood, 30);
  EXPECT_GT(seated, 5);
}

TEST_F(PartiesTest, FourRoomsWithAPlayerHaveCompanyAtTheSameTime) {
  company(true);
  const auto official = guest(kMidway), host = guest(kRich), masked = guest(kEverything),
             visitor = guest(10001);
  ASSERT_TRUE(enter(*official));
  host->say(&CSTcpPkgBody::room, &CSRoomUnion::createRoomReq,
            {.roomInfo = {.name = "晚安", .requireClubLv = 75, .requireCharmLv = 50, .maxMemberCount = 20}});
  masked->say(&CSTcpPkgBody::room, &CSRoomUnion::createRoomReq,
              {.roomInfo = {.name = "谁是谁", .maxMemberCount = 12, .themePartyID = 1}});
  std::uint32_t theirs = 0;
  server.change([&](World& world) {
    auto& rooms = world.the<OpenRooms>();
    world.player(10001).level = 20;
    // Looks for an open room whose owner is one of the world's people and which this visitor may
    // enter without a password. The level is set first because whyNot judges the player as they
    // are now.
    for (const std::uint32_t id : rooms.all()) {
      if (livesHere(rooms.see(id)->owner()) && id != OpenRooms::kOfficialRoom &&
          rooms.whyNot(world.player(10001), *rooms.see(id), "") == 0)
        theirs = id;
    }
  });
  ASSERT_TRUE(enter(*visitor, theirs));
  // All four connections are kept alive together, so the rooms have to share the available people
  // during the same minute.
  pass(60, {official.get(), host.get(), masked.get(), visitor.get()});
  server.change([&](World& world) {
    auto& rooms = world.the<OpenRooms>();
    // The suffix on 10001u is needed: a braced list in a range-for must have elements of one type.
    for (const std::uint32_t uin : {kMidway, kRich, kEverything, 10001u}) {
      ASSERT_NE(rooms.whereIs(uin), 0u) << uin;
      // The counts include the player, so the themed party needs seven others and each of the
      // remaining rooms four.
      EXPECT_GE(rooms.see(rooms.whereIs(uin))->members().size(), uin == kEverything ? 8u : 5u) << uin;
    }
  });
}

TEST_F(PartiesTest, AFullBarPaysCreditForWhatEachBroughtAndGoesOnWithTheRest) {
  const auto host = guest(kRich), one = guest(kMidway);
  const std::uint32_t id = give(*host).roomData.roomInfo.id;
  ASSERT_TRUE(enter(*one, id));
  std::uint32_t most = 0, credit = 0, money = 0;
  server.change([&](World& world) {
    most = world.row<cspkg::CSResExpansion>(world.player(kRich).expansion)->MaxHotDegree;
    credit = world.player(kMidway).credit;
    money = world.player(kRich).money;
    Room& room = *world.the<OpenRooms>().room(id);
    // Leaves the bar 7 short of full. The shares match it: most - 57 from the host and 50 from the
    // guest add up to most - 7.
    room.info().hotDegree = most - 7;
    room.brought = {{kRich, most - 57}, {kMidway, 50}};
  });
  one->say(&CSTcpPkgBody::player, &CSPlayerUnion::drinkAllReq, {.type = 2});
  const auto* full =
      one->hears(&CSTcpPkgBody::responseEvent, &rtppkg::CSResponseEventUnion::hotDegreeIsFullEvent);
  ASSERT_TRUE(full);
  // Only the part that fills the bar counts for this round: 50 + 7 = 57 gives 5 in whole numbers.
  // The drink brings 10, so the remaining 3 start the next round.
  EXPECT_EQ(full->addCredit, (50u + 7) / 10);
  EXPECT_EQ(full->curHotDegree, 3u);
  const auto* others =
      host->hears(&CSTcpPkgBody::responseEvent, &rtppkg::CSResponseEventUnion::hotDegreeIsFullEvent);
  ASSERT_TRUE(others);
  EXPECT_EQ(others->addCredit, (most - 57) / 10);
  server.change([&](World& world) {
    EXPECT_EQ(world.player(kMidway).credit, credit + 5 + 2) << "and what the drink brings who pays it";
    EXPECT_EQ(world.player(kRich).money, money + 50) << "a tenth of what guests spend";
  });
}

TEST_F(PartiesTest, RosesCostWhatTheyCostAndComeWithFurniture) {
  const auto one = guest(kRich), other = guest(kMidway);
  ASSERT_TRUE(enter(*one) && enter(*other));
  std::uint32_t gold = 0;
  // Counts by number and not by entry, since one entry in the storage may stand for several
  // pieces.
  const auto pieces = [this](std::uint32_t furniture) {
    std::uint32_t count = 0;
    server.change([&](World& world) {
      for (const auto& each : world.player(kMidway).storage.items)
        count += each.id == furniture ? each.number : 0;
    });
    return count;
  };
  // Counted beforehand because the player may own such pieces already. Only the increase is
  // checked at the end.
  const std::uint32_t before[] = {pieces(28098), pieces(22032)};
  server.change([&](World& world) {
    world.player(kRich).addToBag(12013, 100);
    gold = world.player(kRich).gold;
  });
  // Takes the kind of bunch as a member pointer, so one lambda serves all sizes. It gives -1 when
  // no answer came, so that silence is not mistaken for a result.
  const auto result = [&](auto bunch, std::uint32_t to) {
    one->say(&CSTcpPkgBody::player, bunch, to);
    const auto* told = one->hears(&CSTcpPkgBody::player, &CSPlayerUnion::flowerResultRsp);
    return told ? static_cast<int>(told->result) : -1;
  };
  EXPECT_EQ(result(&CSPlayerUnion::middleFlowerReq, kMidway), rtppkg::CS_FLOWER_DONE);
  // The middle bunch has used up so much of the added 100 that even the small one can no longer be
  // made.
  EXPECT_EQ(result(&CSPlayerUnion::smallFlowerReq, kMidway), rtppkg::CS_FLOWER_ERROR_NO_ENOUGH);
  // The addressee is connected but never entered this room, so the bunch must be refused.
  EXPECT_EQ(result(&CSPlayerUnion::bigFlowerReq, kEverything), rtppkg::CS_FLOWER_ERROR_USER_QUIT);
  EXPECT_EQ(result(&CSPlayerUnion::bigFlowerReq, kMidway), rtppkg::CS_FLOWER_DONE);
  EXPECT_EQ(pieces(28098), before[0] + 1);
  EXPECT_EQ(pieces(22032), before[1] + 1);
  // One total for all four attempts, so a refused bunch that had taken gold would show here.
  server.change([&](World& world) { EXPECT_EQ(world.player(kRich).gold, gold - 5200); });
}

}  // namespace
}  // namespace velora::sandbox
