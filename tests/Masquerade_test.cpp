// From a missing costume to a masquerade: candies or credit bring one, the player enters with it on, and the
// others see each change.

#include "features/party/IPartyManager.h"
#include "features/party/actions.schema.h"
#include "features/party/events.schema.h"
#include "sandbox/CallerTest.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/Treats.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"
#include "tests/Playing.h"

namespace velora {
namespace {

using rtppkg::CSBroadcastEventUnion;
using rtppkg::CSRoomUnion;
using rtppkg::CSTcpPkgBody;

TEST(Masquerade, CandiesArePromisedToWhoGetsAny) {
  // Two accounts with different prospects, each in a game of its own. The candies are named to
  // both, the promise for today to one.
  for (const auto& [account, promised] : {std::pair{"88888", false}, std::pair{"66666", true}}) {
    Playing game;
    ASSERT_TRUE(game.enterClub(account));
    HudButton::press("club_fangzhudiban/btn_qunmoluanwu");
    game.settle();
    EXPECT_TRUE(game.sees("个糖果")) << game.texts();
    EXPECT_EQ(game.sees("今天还能获得"), promised) << account;
  }
}

TEST(Masquerade, WhoGetsACostumeWearsItThereAndAllSeeIt) {
  constexpr std::uint32_t kCostume = 15, kPumpkin = 183, kRoom = sandbox::OpenRooms::kOfficialRoom;
  Playing game;
  // Put into the bag before signing in, so that the game loads them with the player. The costume
  // bought later takes 120, which leaves the 10 checked below.
  game.servers->game.change([](sandbox::World& world) { world.player(88888).addToBag(12014, 130); });
  ASSERT_TRUE(game.enterClub("88888"));
  // Gives the room a theme, for which the player has no costume yet; the first attempt to enter
  // must therefore fail.
  game.servers->game.change([](sandbox::World& world) {
    world.the<sandbox::Company>().comes = false;
    world.the<sandbox::OpenRooms>().room(kRoom)->info().themePartyID = 1;
  });
  GameScreen::all().at("club_fangzhudiban")();
  EXPECT_TRUE(game.until([&] { return game.sees("没有指定服装，无法加入派对"); })) << game.texts();
  game.settle();
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();

  HudButton::press("club_fangzhudiban/btn_qunmoluanwu");
  game.settle();
  // Noted before the exchange, which costs 400 of it.
  const std::uint32_t credit = InterfaceMgr::g_user->partyData.credit;
  ASSERT_TRUE(game.tap("btn_duihuan")) << "the front-most, for credit";
  ASSERT_TRUE(game.until([&] { return game.sees("成功兑换[假面侯爵]"); })) << game.texts();
  EXPECT_EQ(InterfaceMgr::g_user->partyData.credit, credit - 400);
  game.settle();
  ASSERT_TRUE(game.tap("btn_quxiao"));
  game.settle();

  // A second client joins the room before the player does, so that it hears what the server tells
  // the others from the moment the player enters.
  sandbox::Caller<PartyWire> other(game.servers->party, game.servers->accounts, 66666);
  other.say(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomReq, {.roomId = kRoom});
  ASSERT_TRUE(other.hears(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomRsp));
  // Gives the costume of the next change this client hears of, or 0 if it hears of none.
  const auto seen = [&other] {
    const auto* change =
        other.hears(&CSTcpPkgBody::broadcastEvent, &CSBroadcastEventUnion::playerChangeAvatarEvent);
    return change ? change->avatarIdAfterChange : 0;
  };
  GameScreen::all().at("club_fangzhudiban")();
  ASSERT_TRUE(game.until([] { return g_partyManager->room().id != 0; })) << game.texts();
  game.settle();
  ASSERT_TRUE(game.tap("button_ok")) << "under which name the player is there";
  game.settle();
  // The player chose nothing on the way in: the costume just bought was put on by entering.
  EXPECT_EQ(seen(), kCostume);
  other.say(&CSTcpPkgBody::player, &rtppkg::CSPlayerUnion::changeAvatarReq, {.avatarId = 16});
  // The look of an actor is 100 above its costume here: 16 is shown as 116.
  EXPECT_TRUE(game.until([] { return g_partyManager->findActor(66666)->getResID() == 116; }));
  // The other client hears of its own change as well. Taking that in here keeps it from being
  // mistaken for the player's change further down.
  EXPECT_EQ(seen(), 16u);

  ASSERT_TRUE(game.tap("btn_qunmoluanwu"));
  game.settle();
  ASSERT_TRUE(game.tap("btn_duihuan"));
  ASSERT_TRUE(game.until([&] { return game.sees("成功兑换[南瓜骑士]"); })) << game.texts();
  EXPECT_EQ(InterfaceMgr::g_user->getBagItem(12014)->number, 10u);
  game.settle();
  // Hearing this event shows that the purchase reached the room, so the silence about costumes in
  // the next check means something.
  EXPECT_TRUE(other.hears(&CSTcpPkgBody::broadcastEvent, &CSBroadcastEventUnion::charmEvent));
  EXPECT_EQ(seen(), 0u) << "it is only worn when asked for";
  const rt::Rect button = game.control<rt::DisplayObject>("btn_huashen")->boundsIn(game.runtime->stage());
  constexpr double kCell = 126;
  // Aims one cell to the left of the button's centre. With a button at x = 600 that is 80 wide,
  // the tap goes to 600 + 40 - 126 = 514.
  game.tapAt({button.x + button.width / 2 - kCell, button.y + button.height / 2});
  EXPECT_TRUE(game.until([&] { return game.sees("化身成功"); })) << game.texts();
  EXPECT_EQ(seen(), kPumpkin);
  game.settle();

  // The costumes vanish from the world while the game still believes in them. The server leaves
  // the wish unanswered, and the game has to give up by itself.
  game.servers->game.change([](sandbox::World& world) { world.player(88888).character.list.clear(); });
  ASSERT_TRUE(game.tap("btn_huashen"));
  EXPECT_TRUE(game.until([&] { return game.sees("没有换上这套时装"); }, 10)) << "the server says nothing";
  game.settle();
}

TEST(Masquerade, NobodyIsThereWithoutACostume) {
  Playing game;
  ASSERT_TRUE(game.enterClub("66666"));
  game.servers->game.change([](sandbox::World& world) {
    world.the<sandbox::OpenRooms>().room(sandbox::OpenRooms::kOfficialRoom)->info().themePartyID = 1;
  });
  GameScreen::all().at("club_fangzhudiban")();
  // Waits until the room has filled; otherwise the loops below might have next to nobody to look
  // at.
  ASSERT_TRUE(game.until([] { return g_partyManager->getNumActors() > 3; }));
  game.settle();
  game.servers->game.change([](sandbox::World& world) {
    // The same rule is checked twice: here by the costumes the server has given out, and below by
    // the looks the game shows.
    for (const auto& who : world.the<sandbox::OpenRooms>().see(1)->members()) {
      EXPECT_EQ(world.row<cspkg::CSResAvatar>(who.avatarId)->themePartyType, 1u) << who.name;
    }
  });
  for (const auto& player : g_partyManager->getPlayerInfo()) {
    const int look = g_partyManager->findActor(player.uin.low())->getResID();
    // Looks 113 to 116 belong to costumes 13 to 16, by the same distance of 100 as in the test
    // above.
    EXPECT_TRUE(look >= 113 && look <= 116) << player.name << " " << look;
  }
}

}  // namespace
}  // namespace velora
