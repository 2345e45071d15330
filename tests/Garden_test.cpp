// The garden beside the club, played by two close friends.

#include "app/EventDef.h"
#include "app/GameManager.h"
#include "app/GameServer.h"
#include "club/Controller.h"
#include "core/EventCenter.h"
#include "features/friends/ICloseFriends.h"
#include "features/friends/close/CloseFriendsMgr.h"
#include "features/friends/codes.schema.h"
#include "features/friends/marriage.schema.h"
#include "features/garden/GardenInfo.h"
#include "features/garden/GardenMgr.h"
#include "features/garden/codes.schema.h"
#include "features/messages/codes.schema.h"
#include "features/party/IPartyManager.h"
#include "shell/Drops.h"
#include "shell/GameScreen.h"
#include "tables/ResManager.h"
#include "tests/OtherPlayer.h"
#include "tests/Visiting.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

constexpr std::uint32_t kFriend = 640320016, kLoveWater = 12034;

// The tests act as a player does, by tapping controls named "garden", the pot's number from 0, and
// the mark, and then read the client's own state. What a test changes in the sandbox world it
// changes before the client enters, so that the client loads it that way.
class Gardens : public testing::Test {
 protected:
  using Manner = sandbox::GameServer::Manner;

  static GardenInfo& info() { return rt::the<GardenInfo>(); }
  static GardenMgr& garden() { return rt::the<GardenMgr>(); }
  static const auto& pots() { return info().planting.planting; }

  // Boxes that greet the player are confirmed first, until none is left or a tap fails. Only then
  // is the garden started, which entering the club alone does not do.
  void enter(const std::string& account) {
    ASSERT_TRUE(game.enterClub(account));
    while (game.control("button_ok") && game.tap("button_ok")) game.settle();
    GameScreen::all().at("Garden")();
    game.settle();
  }
  void look() {
    garden().moveIntoView();
    game.settle();
  }
  // A missing mark is recorded as a failure here; the result lets a test stop where its later
  // steps depend on the tap.
  bool tap(int pot, const std::string& mark) {
    const auto done = game.tap("garden" + std::to_string(pot) + "/" + mark);
    EXPECT_TRUE(done) << "pot " << pot << ", " << mark;
    game.settle();
    return bool(done);
  }
  // The player has to be a close friend already, as the entry is used without a check.
  static std::uint32_t closenessTo(std::uint32_t uin) {
    return rt::the<CloseFriendsMgr>().getCloseFriend(uin)->degree;
  }
  bool shows(int pot, const std::string& mark) {
    return game.control<rt::DisplayObject>("garden" + std::to_string(pot) + "/" + mark) != nullptr;
  }
  /// Taps the ground of a spot, as for planting.
  void tapGround(int pot) {
    GameMap& map = *InterfaceMgr::g_map;
    game.tapAt(map.tileToStage(GardenSpot::cornerOf(pot, map.getCurSize().height)));
    game.settle();
  }

  Playing game;
  Scope scope;
};

// Pot 0 is cared for, pot 3 is harvested and planted again, and spot 6 of the show area gets a
// flower from the basket.
TEST_F(Gardens, ASeedIsPlantedCaredForHarvestedAndPutOnShowWithTaps) {
  enter("66666");
  const std::uint32_t stamina = user().actorHP;
  ASSERT_TRUE(tap(0, "pic_jiaoshui"));
  EXPECT_EQ(user().actorHP, static_cast<int>(stamina) - 10);
  EXPECT_FALSE(shows(0, "pic_jiaoshui"));
  ASSERT_TRUE(tap(0, "pic_shifei"));
  EXPECT_EQ(pots()[0].fertilizeCount, 1);

  ASSERT_TRUE(tap(1, "pic_huayuantouxiang")) << "the note of a help lies before the marks";
  ASSERT_TRUE(tap(3, "pic_shouhuo"));
  // An id of 0 stands for an empty pot.
  EXPECT_EQ(pots()[3].id, 0u);
  EXPECT_EQ(info().basket.basket.size(), 3u);

  tapGround(3);
  ASSERT_TRUE(game.sees("种哪一种？"));
  ASSERT_TRUE(game.tap("FlowerKindUI"));
  game.settle();
  const std::uint32_t seed = pots()[3].id;
  ASSERT_NE(seed, 0u);
  EXPECT_EQ(user().getBagItem(seed)->number, 4u) << "of the five";

  ASSERT_TRUE(game.tap("pic_guanshangqu"));
  game.settle();
  const int comfort = user().clubComfort;
  tapGround(6);
  ASSERT_TRUE(game.tap("FlowerKindUI"));
  game.settle();
  // The seed's row in the tables says how much comfort its flower adds, so the test holds for
  // whichever kind the tap has chosen.
  const auto* flower = ResManager::row<cspkg::CSResSeed>(static_cast<std::int32_t>(info().show.show[6].id));
  ASSERT_TRUE(flower);
  EXPECT_EQ(user().clubComfort, comfort + static_cast<int>(flower->addHotDegree));
  // One of the three in the basket has moved to the show.
  EXPECT_EQ(info().basket.basket.size(), 2u);
}

TEST_F(Gardens, WhoHasNoSeedsIsLedToThem) {
  game.servers->game.change([](sandbox::World& world) {
    // An item is a seed if the seed table has a row for its id, so every kind goes.
    std::erase_if(world.player(66666).bag.items,
                  [&](const auto& item) { return world.row<cspkg::CSResSeed>(item.id); });
  });
  enter("66666");
  ASSERT_TRUE(tap(1, "pic_huayuantouxiang"));
  ASSERT_TRUE(tap(3, "pic_shouhuo"));
  // Pot 3 has just been emptied, so the tap asks for a seed that the bag does not have.
  tapGround(3);
  EXPECT_TRUE(game.sees("种子")) << game.texts();
}

TEST_F(Gardens, AFriendsHelpIsSeenWithinAMinuteUntilItIsTakenNoteOf) {
  enter("66666");
  ASSERT_TRUE(tap(1, "pic_huayuantouxiang"));
  EXPECT_FALSE(shows(1, "pic_huayuantouxiang"));
  // Kept from before the help, to be compared with the value after the restart.
  const std::uint32_t closeness = info().closeFriends.friendUin[0].value;

  // The friend talks to the server directly, so this client learns of the help only by what it
  // asks or hears afterwards; 61 seconds allow for a full minute between two looks.
  OtherPlayer friend_(*game.servers, kFriend);
  using Cmd = cspkg::CSFrdGardenUnion;
  ASSERT_TRUE(friend_.ask(&cspkg::CSPkgBody::garden, &Cmd::doFrdFlowerReq,
                          {.uin = 66666, .type = cspkg::CS_FLOWER_GARDEN_WATER, .position = 0},
                          &Cmd::doFrdFlowerRsp));
  EXPECT_TRUE(game.until([&] { return shows(0, "pic_huayuantouxiang"); }, 61));
  EXPECT_TRUE(game.sees("城南旧事"));
  EXPECT_FALSE(shows(0, "pic_jiaoshui"));
  EXPECT_FALSE(shows(1, "pic_huayuantouxiang")) << "that was taken note of";

  ASSERT_TRUE(tap(0, "pic_huayuantouxiang"));
  // After a restart and a new entry, what is shown comes from what the server has kept: the note
  // stays taken and the closeness has grown by one.
  game.restartServers();
  enter("66666");
  EXPECT_FALSE(shows(0, "pic_huayuantouxiang"));
  EXPECT_EQ(info().closeFriends.friendUin[0].value, closeness + 1);
}

// Each help uses up one of five: two leave 3, three more leave 0. The next tap only brings the
// question about the potion, which fills the count up to 5 again, and the tap has to be repeated
// to help.
TEST_F(Gardens, HelpingAFriendBringsBothCloser) {
  enter("66666");
  ASSERT_TRUE(visit(game, kFriend));  // where the garden is in sight
  EXPECT_FALSE(shows(0, "pic_jiayige")) << "no pots are bought here";
  for (const char* mark : {"pic_jiaoshui", "pic_shifei"}) ASSERT_TRUE(tap(0, mark));
  EXPECT_EQ(info().helpCount, 3u);
  rt::the<Drops>().collectAll();
  for (int pot = 1; pot < 3; ++pot) ASSERT_TRUE(tap(pot, "pic_jiaoshui"));
  ASSERT_TRUE(tap(1, "pic_shifei"));
  EXPECT_EQ(info().helpCount, 0u);
  ASSERT_TRUE(tap(2, "pic_shifei"));
  ASSERT_TRUE(game.sees("是否使用【帮助药水】"));
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  EXPECT_EQ(info().helpCount, 5u) << "at once";
  ASSERT_TRUE(tap(2, "pic_shifei"));

  ASSERT_TRUE(goHome(game));
  look();
  EXPECT_TRUE(shows(0, "pic_jiaoshui")) << "the own plants again";
  InterfaceMgr::g_client->askOwned(scope);
  game.settle();
  // Two helps, three more, and the one after the potion make six, at one point each.
  EXPECT_EQ(info().closeFriends.friendUin[0].value, 6u);
}

TEST_F(Gardens, AfterALostAnswerEverythingIsAsTheServerHasIt) {
  enter("66666");
  const std::uint32_t seeds = user().getBagItem(13001)->number;
  // The request is carried out but its answer does not arrive, so the client has to find out by
  // itself that pot 7 is planted.
  game.servers->game.behave(cspkg::CS_CMD_FRD_GARDEN, Manner::Unheard);
  garden().sendDealPlantAreaReq(cspkg::CS_FLOWER_GARDEN_PLANT, 13001, 7);
  ASSERT_TRUE(game.until([] { return pots()[7].id == 13001; }, 90));
  // One seed fewer, not two: whatever the client did to recover has not planted twice.
  EXPECT_EQ(user().getBagItem(13001)->number, seeds - 1);
  game.servers->game.behave(cspkg::CS_CMD_FRD_GARDEN, Manner::Answering);
  garden().sendDealPlantAreaReq(cspkg::CS_FLOWER_GARDEN_DELETE, 13001, 7);
  game.settle();
  EXPECT_EQ(pots()[7].id, 0u) << "the next request goes out";
}

/// A picture of the friend's club that was on its way during a help shows the plants as they were.
TEST_F(Gardens, AHelpStaysDoneWhateverElseIsUnderWay) {
  enter("66666");
  ASSERT_TRUE(visit(game, kFriend));
  look();
  // The count shows when the client has asked for the friend list again. Only then is the help
  // given, so that the late answer is under way while the plant is being watered.
  const int asked = game.servers->game.asked(cspkg::CS_CMD_FRIEND_LIST);
  game.servers->game.behave(cspkg::CS_CMD_FRIEND_LIST, Manner::Late);
  ASSERT_TRUE(game.until([&] { return game.servers->game.asked(cspkg::CS_CMD_FRIEND_LIST) > asked; }, 61));
  ASSERT_TRUE(game.tap("garden0/pic_jiaoshui"));
  ASSERT_TRUE(game.until([&] { return !shows(0, "pic_jiaoshui"); }));
  game.servers->game.behave(cspkg::CS_CMD_FRIEND_LIST, Manner::Answering);
  // Here the wait is meant to run out: the mark must not come back in the five seconds in which
  // the older picture can arrive.
  EXPECT_FALSE(game.until([&] { return shows(0, "pic_jiaoshui"); }, 5));

  InterfaceMgr::g_client->askOwned(scope);  // which knows of the heart that still lies there
  game.settle();
  EXPECT_EQ(closenessTo(kFriend), 1u);
}

TEST_F(Gardens, BeginWithTheFirstFriendWhoAgrees) {
  constexpr std::uint32_t kFirst = 640320005, kSecond = 640320006;
  game.servers->game.change([](sandbox::World& world) {
    for (const std::uint32_t uin : {std::uint32_t{10001}, kFirst, kSecond}) world.player(uin).level = 30;
  });
  enter("10001");
  EXPECT_TRUE(garden().getGardenPlanet().empty());
  // The player applies and the other one accepts over a connection of their own. The game settles
  // in between, so that the application has been dealt with before it is accepted.
  const auto agree = [this](std::uint32_t uin) {
    using Cmd = cspkg::CSDearFriendCmd;
    ask(scope, &cspkg::CSPkgBody::dearFriend, &Cmd::actionReq,
        {.type = cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_APPLY, .uin = {uin}}, &Cmd::actionRsp, [](const auto*) {});
    game.settle();
    OtherPlayer other(*game.servers, uin);
    other.ask(&cspkg::CSPkgBody::dearFriend, &Cmd::actionReq,
              {.type = cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_AGREE, .uin = {10001}}, &Cmd::actionRsp);
  };
  agree(kFirst);
  EXPECT_TRUE(game.until([this] { return game.sees("您已解锁亲密花园"); }, 61));
  game.settle();
  ASSERT_TRUE(game.tap("button_ok"));
  EXPECT_EQ(garden().getGardenPlanet().size(), 4u) << "and the next one";
  agree(kSecond);
  for (const std::uint32_t uin : {kFirst, kSecond}) {
    ASSERT_TRUE(visit(game, uin));
    look();
    EXPECT_TRUE(tap(0, "pic_jiaoshui")) << uin;
  }
  // One help for each of two friends leaves 5 - 2 = 3: the count is shared among all friends.
  EXPECT_EQ(info().helpCount, 3u);
}

TEST_F(Gardens, LoveWaterBringsFriendsCloserOnce) {
  game.servers->game.change([](sandbox::World& world) {
    // Whatever the account had is taken out first, so that there are exactly three.
    world.player(66666).takeFromBag(kLoveWater, world.player(66666).inBag(kLoveWater));
    world.player(66666).addToBag(kLoveWater, 3);
  });
  enter("66666");
  // Four are more than the three in the bag, so nothing is used and the closeness stays at 0.
  garden().onUseLoveWater(kFriend, 4);
  game.settle();
  EXPECT_TRUE(game.sees("道具不够"));
  EXPECT_EQ(closenessTo(kFriend), 0u);
  garden().onUseLoveWater(kFriend, 1);
  game.settle();
  EXPECT_EQ(closenessTo(kFriend), 20u);
  EXPECT_EQ(user().getBagItem(kLoveWater)->number, 2u);
  game.servers->game.behave(cspkg::CS_CMD_FRD_GARDEN, Manner::Unheard);
  // The answer gets lost again. One bottle brought 20, so two more make 20 + 2 * 20 = 60; a
  // request counted twice would show here.
  garden().onUseLoveWater(kFriend, 2);
  ASSERT_TRUE(game.until([] { return !user().getBagItem(kLoveWater); }, 90));
  EXPECT_EQ(closenessTo(kFriend), 60u);
}

TEST_F(Gardens, CannotBeWorkedInWhileFurnishingOrTravelling) {
  enter("66666");
  // Tries watering, harvesting and planting. It tells whether a choice of seeds has opened or a
  // garden request has reached the server; the taps themselves may miss, as marks can be absent.
  const auto asks = [this] {
    const int before = game.servers->game.asked(cspkg::CS_CMD_FRD_GARDEN);
    for (const char* mark : {"garden0/pic_jiaoshui", "garden3/pic_shouhuo"}) game.tap(mark);
    tapGround(7);
    return game.control("FlowerKindUI") || game.servers->game.asked(cspkg::CS_CMD_FRD_GARDEN) != before;
  };
  // The note would lie before the other marks, and the last check needs taps that do reach the
  // garden.
  ASSERT_TRUE(tap(1, "pic_huayuantouxiang"));
  // Without an answer the visit stays under way, which is the state to be tested.
  game.servers->game.behave(cspkg::CS_CMD_FRIEND_LIST, Manner::Silent);
  ASSERT_TRUE(g_visits->enterBuddyHome(kFriend, ""));
  EXPECT_FALSE(asks()) << "on the way the own plants are still shown";
  ASSERT_TRUE(game.until([] { return g_visits->canEnterPartyFromBuddy(); }, 120));
  game.settle();
  while (game.control("button_ok") && game.tap("button_ok")) game.settle();

  // The cast is to a reference, so a controller of another type throws and fails the test instead
  // of giving null.
  auto& controller = dynamic_cast<Controller&>(*InterfaceMgr::g_controller.operator->());
  controller.setState(IController::SELECT);
  look();
  EXPECT_FALSE(asks()) << "the club is furnished";
  controller.setState(IController::NORMAL);
  // The same taps work now, which shows that the two refusals above did not come from marks that
  // were missing.
  EXPECT_TRUE(asks());
}

TEST_F(Gardens, FlowersOfTheHostAreSeenAtTheParty) {
  enter("66666");
  EXPECT_TRUE(game.control<rt::DisplayObject>("pic_zhongzhiqu"));
  GameScreen::all().at("club_chuangjianpaidui")();
  game.settle();
  game.type("label_name", "花园派对");
  ASSERT_TRUE(game.tap("btn_kaishipaidui"));
  ASSERT_TRUE(game.until([] { return g_partyManager->isPartyOwner(); }));
  game.settle();
  // The host's own pots, as many as in the garden before the ninth is bought.
  EXPECT_EQ(garden().getGardenPlanet().size(), 8u);
  EXPECT_FALSE(game.control<rt::DisplayObject>("pic_zhongzhiqu")) << "nobody plants there";
  g_partyManager->exitParty();
  ASSERT_TRUE(game.until(GameMap::isOwnClub));
  look();
  EXPECT_TRUE(shows(0, "pic_jiaoshui")) << "the own plants again";
}

// Pots count from 0, so mark 8 offers the ninth. Once it is bought there are nine pots and the
// offer moves on to place 9. The 11万 of the question are 110,000.
TEST_F(Gardens, TheNextPotCostsWhatItsQuestionSays) {
  enter("66666");
  const std::uint32_t money = user().clubMoney;
  ASSERT_TRUE(tap(8, "pic_jiayige"));
  EXPECT_TRUE(game.sees("您确定消耗11万钞票开启新花盆吗？"));
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  EXPECT_NEAR(user().clubMoney, money - 110'000, 500) << "the club earns a little meanwhile";
  EXPECT_EQ(pots().size(), 9u);
  EXPECT_TRUE(shows(9, "pic_jiayige"));
  EXPECT_FALSE(shows(8, "pic_jiayige"));
}

TEST_F(Gardens, TheNextPotWaitsForTheClubsLevel) {
  game.servers->game.change([](sandbox::World& world) { world.player(66666).level = 18; });
  enter("66666");
  ASSERT_TRUE(tap(8, "pic_jiayige"));
  EXPECT_TRUE(game.sees("需要夜店等级19")) << game.texts();
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  // The level rises in the client alone, and the event tells the views of it. The server still has
  // 18, so the test ends at the question and does not buy.
  user().clubLevel = 19;
  fire(EventDef::UPDATE_CLUB_LEVEL);
  ASSERT_TRUE(tap(8, "pic_jiayige"));
  EXPECT_TRUE(game.sees("您确定消耗11万钞票开启新花盆吗？"));
}

TEST_F(Gardens, MoveOutWhenTheClubGrows) {
  game.servers->game.change([](sandbox::World& world) {
    world.player(66666).level = 80;
    world.player(66666).money = 4'000'000'000;
  });
  enter("66666");
  const GameMap& map = *InterfaceMgr::g_map;
  // A copy, because `map` is the living map, whose size changes with the building.
  const int height = map.getCurSize().height;
  const double before = game.control<rt::DisplayObject>("garden0")->y();
  ASSERT_TRUE(game.tap("button_kuojianleft"));
  game.settle();
  EXPECT_TRUE(game.sees("扩建夜店需要消耗"));
  ASSERT_TRUE(game.tap("button_ok"));
  ASSERT_TRUE(game.until([&] { return map.getCurSize().height > height; }));
  // A row of tiles is 15 units high on the stage: a club that grows by 2 moves the garden by 30.
  EXPECT_EQ(game.control<rt::DisplayObject>("garden0")->y() - before,
            15 * (map.getCurSize().height - height));
}

// One tap with the tool at a withered flower clears all that have withered, not just that one.
TEST_F(Gardens, WitheredFlowersGoTogether) {
  enter("66666");
  ASSERT_TRUE(game.tap("pic_guanshangqu"));
  game.settle();
  const auto* bubble = game.control<rt::Container>("pic_youshiwukuwei");
  EXPECT_FALSE(bubble) << "it leads here";
  tapGround(1);
  const auto* tool = game.control<rt::Container>("btn_chanchu");
  ASSERT_TRUE(tool);
  // The tool's second parent is the pot; in the pot's coordinates its corner can be compared
  // without regard to where the view stands.
  const rt::Container& pot = *tool->parent()->parent();
  EXPECT_EQ(tool->convert({}, pot), (rt::Point{-25, -100})) << "over the middle of the flower";
  ASSERT_TRUE(tap(1, "btn_chanchu"));
  EXPECT_TRUE(game.sees("成功铲除枯萎植物"));
  EXPECT_EQ(std::ranges::count(info().show.show, 0u, &cspkg::CSFlowerShow::id), 4);

  game.settle();
  ASSERT_TRUE(game.tap("pic_zhongzhiqu"));
  game.settle();
  EXPECT_FALSE(game.control<rt::DisplayObject>("pic_youshiwukuwei"));
  // 2880 minutes are two days, enough for more flowers on show to wither.
  game.sleep(std::int64_t{2880} * 60 * 1000);
  EXPECT_TRUE(game.until([this] { return game.control<rt::DisplayObject>("pic_youshiwukuwei"); }))
      << "others have withered since";
}

// The first tap brings up the tools, and the second falls on the same place at once. It must not
// hit the one that clears the flower; that takes a tap of its own.
TEST_F(Gardens, ADoubleClickOnAFlowerDoesNotClearIt) {
  enter("66666");
  ASSERT_TRUE(game.tap("pic_guanshangqu"));
  game.settle();
  const auto flowers = [] {
    return std::ranges::count_if(info().show.show, [](const auto& flower) { return flower.id != 0; });
  };
  const auto before = flowers();
  const auto* flower = game.control<rt::Container>("garden0/flower");
  ASSERT_TRUE(flower);
  const rt::Rect box = flower->boundsIn(game.runtime->stage());
  // About a third of the way down: in a box 100 high that begins at 200, this is 235.
  const rt::Point blossom{box.centre().x, box.y + box.height * 0.35};
  game.tapAt(blossom);
  game.tapAt(blossom);
  game.settle();
  EXPECT_EQ(flowers(), before);
  ASSERT_TRUE(tap(0, "btn_chanchu"));
  EXPECT_EQ(flowers(), before - 1);
}

// For each club the world is changed first, then the pots are bought, then the client enters, and
// at the end it is restarted so that the next club is loaded afresh.
TEST_F(Gardens, CanBeReachedInClubsOfAllSizesAndScenes) {
  const struct { std::uint32_t expansion, scene; } clubs[] = {{1, 1}, {23, 5}, {9, 2}, {14, 3}, {18, 4}};
  for (const auto& club : clubs) {
    game.servers->game.change([&](sandbox::World& world) {
      sandbox::Player& player = world.player(66666);
      player.expansion = club.expansion;
      player.scene = club.scene;
      player.level = 80;
      player.money = 4'000'000'000;
      player.decoration = {};
    });
    OtherPlayer self(*game.servers, 66666);
    using Cmd = cspkg::CSFrdGardenUnion;
    // Sent over a second connection for the same account, before the client enters. From the usual
    // eight pots 14 purchases lead to 22, so the later requests find nothing left to buy.
    for (int i = 0; i < 22; ++i) {
      self.ask(&cspkg::CSPkgBody::garden, &Cmd::doPlantAreaReq, {.type = cspkg::CS_FLOWER_GARDEN_UPDATE},
               &Cmd::doPlantAreaRsp);
    }
    enter("66666");
    ASSERT_EQ(garden().getGardenPlanet().size(), 22u);
    EXPECT_TRUE(game.tap("pic_guanshangqu")) << "scene " << club.scene;
    GameMap& map = *InterfaceMgr::g_map;
    const rt::Stage& stage = game.runtime->stage();
    // The first two and the last two spots, the ends of the garden.
    for (int pot : {0, 1, 20, 21}) {
      const rt::Point at = map.tileToStage(GardenSpot::cornerOf(pot, map.getCurSize().height));
      // Brings the spot to the middle of the stage: with a width of 1000 and the spot at 700, the
      // view moves by -200.
      map.moveView(stage.stageWidth() / 2 - at.x, stage.stageHeight() / 2 - at.y);
      tapGround(pot);
      // Spots 0 and 1 of the show area already hold flowers, so a tap there offers no choice of
      // kinds.
      EXPECT_TRUE(game.control("FlowerKindUI") || pot < 2) << "scene " << club.scene << ", place " << pot;
      if (game.control("FlowerChoice/button_close")) game.tap("FlowerChoice/button_close");
      game.settle();
    }
    game.restart();
  }
}

// Enters the club without opening the garden screen. No pots are drawn, yet the flowers on show
// still add to the comfort, on the client as on the server.
TEST_F(Gardens, AreNotThereUnlessSomebodyStartsThem) {
  ASSERT_TRUE(game.enterClub("66666"));
  EXPECT_FALSE(game.control<rt::DisplayObject>("garden0"));
  // The server's figure is worked out inside the change, where the world can be reached, and
  // handed out by reference.
  const auto comfortByServer = [this] {
    int comfort = 0;
    game.servers->game.change(
        [&](sandbox::World& world) { comfort = static_cast<int>(world.comfort(world.player(66666))); });
    return comfort;
  };
  const int comfort = user().clubComfort;
  EXPECT_EQ(comfort, comfortByServer()) << "but flowers on show count";
  const int flowers = InterfaceMgr::g_garden->getComfortAdd();
  EXPECT_GT(flowers, 0);
  game.sleep(std::int64_t{2880} * 60 * 1000);
  EXPECT_TRUE(game.until([&] { return InterfaceMgr::g_garden->getComfortAdd() == 0; }))
      << "until they wither";
  // With a comfort of 100, of which flowers gave 12, at most 88 may be left after two days; other
  // things may have lowered it too.
  EXPECT_LE(user().clubComfort, comfort - flowers);
}

}  // namespace
}  // namespace velora
