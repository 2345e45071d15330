// Guests as the player meets them: they come in, drink, pay, leave stars behind, dance and sit. Whatever
// becomes of the answers, the game's balance is that of the world.

#include <set>

#include "actors/Actor.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "club/BusinessIcons.h"
#include "club/FurnitureRow.h"
#include "club/GameMap.h"
#include "club/SignTap.h"
#include "features/guests/BusinessFrnManager.h"
#include "features/guests/EvaluationIcon.h"
#include "features/guests/GuestStates.h"
#include "features/staff/IStaff.h"
#include "features/wine/IClubWine.h"
#include "runtime/display/Clip.h"
#include "sandbox/Answers.h"
#include "shell/Drops.h"
#include "shell/ItemDeals.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tests/Balances.h"
#include "tests/Visiting.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using Manner = sandbox::GameServer::Manner;

// The fixture owns a running game and the server it talks to. A test acts through the game, bends
// the server's answers with behave() and looks into the server's world with change(), then
// compares both sides. GoogleTest builds a new fixture object for each test, so no account state
// passes from one test to the next through it.
class Guests : public testing::Test {
 protected:
  sandbox::GameServer& server() { return game.servers->game; }
  // Works on the server's world directly, behind the client's back: the client knows nothing of
  // the change until some answer tells it. Tests also use it to read, by copying a value out in
  // the callback. The account is text here because enterClub() takes it so.
  void change(const std::string& account, const std::function<void(sandbox::Player&)>& change) {
    server().change([&](sandbox::World& world) { change(world.player(std::stoul(account))); });
  }

  /// All but the player's own figure.
  static std::vector<Ref<Actor>> guests() {
    // The references are copied into a vector of their own, so a caller can remove actors or let
    // time pass while it goes through them. Actors with a number other than 0, such as friends,
    // are left out as well.
    std::vector<Ref<Actor>> all;
    for (const auto& person : map().getActorList()) {
      if (person->getUinKX() == 0) all.push_back(person.as<Actor>());
    }
    return all;
  }
  // Null for no guest, for a guest without an icon and for one whose icon is of another kind, so
  // callers can use it as a plain test for a star.
  static Ref<EvaluationIcon> starOf(const Ref<Actor>& guest) {
    return guest && guest->getHeadIcon() ? guest->getHeadIcon().as<EvaluationIcon>() : nullptr;
  }
  /// A guest who shows a star, waited for; another one than this.
  Ref<Actor> pleased(const Ref<Actor>& besides = nullptr) {
    // The search doesn't stop at the first match: of several guests with stars, the last in the
    // actor list is taken. When the wait runs out, a failure is recorded, yet the test goes on and
    // null is returned.
    Ref<Actor> found;
    EXPECT_TRUE(game.until([&] {
      for (const auto& guest : guests()) {
        if (guest != besides && starOf(guest)) found = guest;
      }
      return static_cast<bool>(found);
    }));
    return found;
  }
  static rt::Point middleOf(const Ref<EvaluationIcon>& star) {
    // In coordinates of the stage, which is what tapAt() and SignTap are given.
    return star->getRes()->boundsIn(rt::Runtime::current().stage()).centre();
  }
  // Boxes can follow one another, so the next is looked for after the game has settled. The button
  // is asked for before it is tapped, which makes a club without boxes a normal case.
  void closeBoxes() {
    while (game.control("button_ok") && game.tap("button_ok")) game.settle();
  }

  /// Enters account 10001's club, in which one stands that has just begun to earn.
  Ref<Furniture> slotMachine() {
    constexpr std::uint32_t kSlotMachine = 31001;
    EXPECT_TRUE(game.enterClub("10001"));
    change("10001", [](sandbox::Player& player) {
      // The piece is put straight into the world, so the client can't know of it; the restart
      // below makes it read the club anew.
      player.decoration.items.push_back({.id = kSlotMachine, .xpos = 3, .ypos = 8});
      player.stamina = 30;
    });
    game.restart();
    EXPECT_TRUE(game.enterClub("10001"));
    closeBoxes();
    // Tests that use the piece compare exact balances, and money brought by new guests would blur
    // them.
    fire(EventDef::GENERATOR_GUEST_STOP);
    return map().findFurniture(kSlotMachine);
  }

  void expectAgreement(std::uint32_t account) {
    // Adds the rating to what balancesAgree() compares. The cast brings the world's score to the
    // client's type, so that the comparison is one of plain ints.
    EXPECT_TRUE(balancesAgree(game, account, [&](sandbox::World& world) {
      return user().evaluation == static_cast<int>(world.player(account).score);
    }));
  }

  Playing game;
  // Declared after the game and therefore destroyed before it, so requests bound to this scope end
  // while the game still exists.
  Scope scope;
};

TEST_F(Guests, OrderWhatTheCellarHasPayAndTip) {
  ASSERT_TRUE(game.enterClub("55555"));
  closeBoxes();
  const Ref<Actor> guest = pleased();
  ASSERT_TRUE(guest);
  ASSERT_TRUE(guest->buyWine);
  const auto drinks = g_clubWine->drinks();
  // The order must name a drink that is in stock at the very level ordered; the same drink at
  // another level doesn't count.
  EXPECT_TRUE(std::any_of(drinks.begin(), drinks.end(), [&](const auto& drink) {
    return drink.id == guest->buyWine->id && drink.level == guest->buyWine->level && drink.curStoreNum > 0;
  }));
  // The guest is still held by reference here, so leaving is seen by the figure's wrapper having
  // no stage any more.
  EXPECT_TRUE(game.until([&] { return !guest->getWrapper()->stage(); })) << "goes home";
  EXPECT_GT(user().clubTempMoney, 0u) << "the tip is on its way";
  expectAgreement(55555);

  std::uint32_t stock = 0, later = 0;
  for (const auto& drink : drinks) stock += drink.curStoreNum;
  // Three minutes, in which guests go on drinking. The sum over all drinks is compared, since
  // which of them is ordered isn't fixed.
  game.pass(180'000);
  game.settle();
  for (const auto& drink : g_clubWine->drinks()) later += drink.curStoreNum;
  EXPECT_LT(later, stock) << "drunk";
}

TEST_F(Guests, FindNothingInAnEmptyCellar) {
  ASSERT_TRUE(game.enterClub("10001"));
  closeBoxes();
  const std::uint32_t money = user().clubMoney;
  bool crossed = false;
  // The condition becomes true as soon as a star is seen, so the wait is expected to run out: 30
  // seconds without a single one.
  EXPECT_FALSE(game.until(
      [&] {
        for (const auto& guest : guests()) {
          // Remembered across all frames of the wait, because the icon of a guest about to leave
          // shows for a while only. It is looked at before the star, so one pass can notice both.
          crossed =
              crossed || (guest->getHeadIcon() && guest->getStateID() == ActorStateID::STATE_BEFORE_LEAVE);
          if (starOf(guest)) return true;
        }
        return false;
      },
      30));
  EXPECT_TRUE(crossed);
  // Held money is added in, so that a drop collected meanwhile, which moves money from one to the
  // other, wouldn't change the sum.
  EXPECT_EQ(user().clubMoney + user().clubTempMoney, money);
}

TEST_F(Guests, BringWhatTheirStarsAreWorthOnce) {
  ASSERT_TRUE(game.enterClub("55555"));
  closeBoxes();
  change("55555", [](sandbox::Player& player) { player.stamina = 60; });
  expectAgreement(55555);
  const int rating = user().evaluation;

  // A tap, and one too many.
  Ref<Actor> guest = pleased();
  const rt::Point at = middleOf(starOf(guest));
  Ref<HeadIcon> star;  // that of the guest, or of somebody who stands before it
  // Guests can overlap, so a tap at this place may belong to another star. All stars are offered
  // to the same SignTap, and the callback of the one it chooses stores that star.
  SignTap look(at);
  for (const auto& each : guests()) {
    if (const Ref<HeadIcon> icon(each->getHeadIcon()); starOf(each)) {
      look.offer(*icon->getRes(), [&star, icon] { star = icon; });
    }
  }
  look.answer();
  ASSERT_TRUE(star);
  game.tapAt(at);
  // Clicked again directly after the tap, before time has passed for an answer. The rating must
  // still rise by 1, not 2.
  star->onClick();
  ASSERT_TRUE(game.until([&] { return user().evaluation != rating; }));
  EXPECT_EQ(user().evaluation, rating + 1);
  EXPECT_FALSE(star->getActor()) << "it has flown to the rating";
  EXPECT_GT(rt::the<Drops>().count(), 0u);
  // Money on the floor is already in clubTempMoney, and is moved out of there when the drop is
  // collected.
  EXPECT_GE(user().clubTempMoney, 100u) << "it lies on the floor";
  ASSERT_TRUE(game.until([&] { return rt::the<Drops>().count() == 0; }, 12)) << "and comes by itself";
  expectAgreement(55555);

  // A guest who has left before the answer comes.
  guest = pleased();
  starOf(guest)->onClick();
  // Removed between the click and the answer, so the answer finds no guest to take the star from.
  // Rating and drops must come all the same.
  map().removeActorReal(guest);
  ASSERT_TRUE(game.until([&] { return rt::the<Drops>().count() == 2; }));
  EXPECT_EQ(user().evaluation, rating + 2) << "also when a minute's reply told of it first";
  fire(EventDef::REMOVE_ALL_DROP);
  EXPECT_EQ(rt::the<Drops>().count(), 0u);
  expectAgreement(55555);

  // Refusals and silence leave the star, or what it has brought.
  for (const Manner manner : {Manner::Failing, Manner::Rubbish, Manner::Silent}) {
    // A new guest for each manner, since the star of the round before has been used up by its
    // second click.
    guest = pleased();
    const auto star = starOf(guest);
    const int before = user().evaluation;
    server().behave(cspkg::CS_CMD_GUEST_SCORE, manner);
    star->onClick();
    // Long enough for a request without an answer to be given up; until then a second click would
    // meet one that is still under way.
    game.settle(60);
    server().behave(cspkg::CS_CMD_GUEST_SCORE, Manner::Answering);
    EXPECT_EQ(user().evaluation, before);
    expectAgreement(55555);
    // The same star must be clickable again, and count by exactly one: a first try that had been
    // counted secretly would show here as two.
    star->onClick();
    EXPECT_TRUE(game.until([&] { return user().evaluation == before + 1; })) << static_cast<int>(manner);
  }
}

TEST_F(Guests, KeepTheStarThatWasNotCountedWhenBothAnswersAreLost) {
  ASSERT_TRUE(game.enterClub("55555"));
  closeBoxes();
  const int rating = user().evaluation;
  const auto collect = [&](const Ref<Actor>& guest, Manner manner) {
    guest->gotoState(ActorStateID::STATE_NONE);  // it doesn't leave meanwhile
    server().behave(cspkg::CS_CMD_GUEST_SCORE, manner);
    starOf(guest)->onClick();
  };
  const Ref<Actor> counted = pleased();
  // The world counts this star but its answer is lost. With Silent, used for the other guest
  // below, the star isn't counted at all. From the client both look alike.
  collect(counted, Manner::Unheard);
  // The world itself is watched, since the client hears nothing. Only when the score has risen is
  // it certain that the first star was counted before the second is sent.
  ASSERT_TRUE(game.until([&] {
    int real = 0;
    change("55555", [&](sandbox::Player& player) { real = static_cast<int>(player.score); });
    return real == rating + 1;
  }));
  // The first guest may still show the star, so that guest is excluded.
  const Ref<Actor> other = pleased(counted);
  collect(other, Manner::Silent);
  game.settle(60);
  // One star of two was counted, and the client has to find out which: the first guest loses the
  // star and the second keeps it for another click.
  EXPECT_EQ(user().evaluation, rating + 1);
  EXPECT_FALSE(starOf(counted));
  EXPECT_TRUE(starOf(other));
  expectAgreement(55555);
}

TEST_F(Guests, StandEachOnATileOfTheirOwn) {
  for (const char* account : {"55555", "10001"}) {
    ASSERT_TRUE(game.enterClub(account));
    closeBoxes();
    // 1200 steps of 250 ms are five minutes for each account.
    for (int steps = 0; steps < 1200; ++steps) {
      game.pass(250);
      std::set<std::pair<int, int>> taken;
      for (const auto& guest : guests()) {
        const RoomTile tile = guest->getPos();
        // Walkers may pass over a tile that is taken, and several guests can be at the entrance at
        // once; the rule is for those who stand.
        if (guest->isWalking() || tile == kEntrance) continue;
        // emplace() reports false when the tile is already in the set, that is, when another guest
        // of the same moment stands there.
        ASSERT_TRUE(taken.emplace(tile.x, tile.y).second) << tile.x << ", " << tile.y;
      }
    }
    game.restart();
  }
}

TEST_F(Guests, WalkPastEachOtherAndLookDifferent) {
  for (const char* account : {"55555", "10001", "66666"}) {
    ASSERT_TRUE(game.enterClub(account));
    closeBoxes();
    int walking = 0, inside = 0;
    for (int frames = 0; frames < 12 * 600; ++frames) {
      game.pass(game.runtime->frameLength());
      const auto all = guests();
      std::set<int> looks;
      bool walks = false, met = false;
      for (const auto& guest : all) {
        // No two guests present at the same time may have the same figure. The set is new in each
        // frame, so a figure can come back later.
        ASSERT_TRUE(looks.insert(guest->getResID()).second) << "twins";
        if (!guest->isWalking()) continue;
        walks = true;
        const Path& way = guest->getWalkPath();
        constexpr int kOften = 5;
        // The end of the path that still lies ahead is cut off, and the rest is searched for the
        // present tile. More than five visits to one tile mean that the guest wavers instead of
        // getting anywhere.
        ASSERT_LE(std::count(way.begin(), way.end() - guest->tilesAhead().size(), guest->getPos()), kOften)
            << "to and fro";
        for (const auto& other : all) {
          constexpr double kHalfTile = GDef::TILESIZE / 2.0;
          const rt::DisplayObject &a = *guest->getCurrAction(), &b = *other->getCurrAction();
          // Two figures count as inside each other when they are less than half a tile apart
          // sideways and less than a quarter in height. A walker is compared with all guests,
          // standing ones too.
          met = met || (guest != other && std::abs(a.x() - b.x()) < kHalfTile &&
                        std::abs(a.y() - b.y()) < kHalfTile / 2);
        }
      }
      walking += walks;
      // Counted by frames and not by pairs: three guests in one heap add 1, just as two do.
      inside += walks && met;
    }
    // Makes the share below meaningful. With 3000 walking frames, for example, fewer than 300 may
    // show guests inside each other.
    EXPECT_GT(walking, 1000);
    EXPECT_LT(inside, walking / 10) << "inside each other, in pictures in which anybody walks";
    game.restart();
  }
}

TEST_F(Guests, PaidWhileThePlayerWasAwayWhereverThatIsRead) {
  ASSERT_TRUE(game.enterClub("55555"));
  closeBoxes();
  const std::uint32_t money = user().clubMoney;
  const auto isInRoom = [] {
    const auto& above = map().layerWrapperObject().children();
    // The last child of the layer is the one drawn on top, here the drop just added. Its centre is
    // turned into a tile, and that into a place in the room.
    const MapPoint at{above.back()->x() + above.back()->width() / 2,
                      above.back()->y() + above.back()->height() / 2};
    return map().inRoom(toRoom(pointToTile(at)));
  };
  // Repeated because one good landing would prove little. Each round sweeps its drop away, so that
  // a count of 1 means the new one.
  for (int times = 0; times < 10; ++times) {
    InterfaceMgr::g_showlist->welcomeBack(10, 0);
    ASSERT_TRUE(game.until([&] { return game.sees("外出期间您的夜店获得"); }));
    game.settle();
    ASSERT_TRUE(game.tap("button_ok"));
    ASSERT_TRUE(game.until([] { return rt::the<Drops>().count() == 1; }));
    game.pass(700);
    EXPECT_TRUE(isInRoom());
    fire(EventDef::REMOVE_ALL_DROP);
  }
  // In somebody else's club there is no floor of the player's own to lay the money on. It has to
  // come back to clubMoney directly, without a drop.
  ASSERT_TRUE(visit(game, 640320008));
  const std::uint32_t there = user().clubMoney;
  InterfaceMgr::g_showlist->welcomeBack(10, 0);
  ASSERT_TRUE(game.until([&] { return game.sees("外出期间您的夜店获得"); }));
  game.settle();
  ASSERT_TRUE(game.tap("button_ok"));
  EXPECT_TRUE(game.until([&] { return user().clubMoney == there; }, 2)) << "at once: it was taken off before";
  EXPECT_EQ(rt::the<Drops>().count(), 0u);
  EXPECT_GE(user().clubMoney, money);
}

TEST_F(Guests, WhoAreHiredAreNoGuestsAnyMore) {
  ASSERT_TRUE(game.enterClub("10001"));
  closeBoxes();
  const auto visitor = [] {
    for (const auto& person : map().getActorList()) {
      // Neither a plain guest, whose number is 0, nor the player; 0 is returned when nobody of
      // that sort is there.
      if (person->getUinKX() != 0 && person->getUinKX() != user().userid) return person->getUinKX();
    }
    return 0u;
  };
  ASSERT_TRUE(game.until([&] { return visitor() != 0; }, 600));
  const std::uint32_t who = visitor();
  InterfaceMgr::g_npcGenerator->setFriendInScene(who, true);
  // Another visitor may have come in, so the number is compared instead of expecting 0.
  EXPECT_NE(visitor(), who);
}

TEST_F(Guests, LeaveMoneyThatIsCollectedByTouchDraggingOrTime) {
  ASSERT_TRUE(game.enterClub("10001"));
  closeBoxes();
  fire(EventDef::GENERATOR_GUEST_STOP);
  rt::Input& input = game.runtime->input();
  const auto& drops = rt::the<Drops>();
  constexpr RoomTile kTile{8, 2};
  const auto lies = [&] {
    // What is held has to match the drop. It isn't part of clubMoney until the drop is collected,
    // which is checked before each way is tried.
    user().holdMoney(100);
    rt::the<Drops>().add(kTile, dropMoney(100, {}));
    game.pass(700);
    ASSERT_EQ(drops.count(), 1u);
  };
  const rt::Point there = map().tileToStage(kTile), elsewhere = there + rt::Point{0, 120};
  const std::uint32_t money = user().clubMoney;
  // Touching the drop, dragging somewhere else on the floor, and doing nothing. The drag starts
  // 120 below the drop and moves 9 to the left, so the pointer doesn't pass over the money.
  const std::function<void()> ways[] = {
      [&] { input.move(there); },
      [&] {
        input.press(elsewhere);
        game.pass(100);
        input.move(elsewhere + rt::Point{-9, 0});
        game.pass(100);
        input.release(elsewhere);
      },
      [&] { game.pass(9500); },
  };
  std::uint32_t collected = 0;
  for (const auto& way : ways) {
    // The pointer is taken to the corner first; left where the first way put it, it would touch
    // the next drop at once.
    input.move({1, 1});
    lies();
    EXPECT_EQ(user().clubMoney, money + collected);
    way();
    game.pass(100);
    EXPECT_EQ(drops.count(), 0u);
    collected += 100;
    EXPECT_EQ(user().clubMoney, money + collected);
    game.settle();
  }
}

TEST_F(Guests, LeaveMaterialsThatCountOnceWhenAllIsReadAnew) {
  constexpr std::uint32_t kMaterial = 10601;
  ASSERT_TRUE(game.enterClub("10001"));
  // The world already has the material, while the client still sees it lying on the floor. Reading
  // the bag anew brings it in, and the drop collected afterwards must not add a second.
  change("10001", [](sandbox::Player& player) { player.addToBag(kMaterial, 1); });
  rt::the<Drops>().add({8, 2}, dropItem({.id = kMaterial, .quantity = 1}, {}));
  bool read = false;
  // Declared after the flag and so destroyed before it, which keeps the callback's reference
  // valid.
  Scope scope;
  InterfaceMgr::g_client->askOwned(scope, [&](const cspkg::CSClubRsp*) { read = true; });
  ASSERT_TRUE(game.until([&] { return read; }));
  game.pass(12'000);  // nothing lies for longer
  ASSERT_TRUE(user().getBagItem(kMaterial));
  EXPECT_EQ(user().getBagItem(kMaterial)->number, 1u);
}

TEST_F(Guests, GiveAllTheirStarsToAShake) {
  ASSERT_TRUE(game.enterClub("55555"));
  closeBoxes();
  change("55555", [](sandbox::Player& player) {
    player.stamina = 60;
    // Twelve short of 250, where stars become big. A round adds at least 3, so four rounds are
    // enough: 238, 241, 244, 247, 250.
    player.score = 238;
  });
  expectAgreement(55555);
  const auto shake = [&] {
    // A shake is a jump between two readings, so the second value must follow in the next frame.
    for (const double x : {30.0, 0.0}) {
      game.runtime->input().accelerate(x, 0, 9.8);
      game.pass(game.runtime->frameLength());
    }
  };
  const auto stars = [] {
    const auto all = guests();
    return std::count_if(all.begin(), all.end(), [](const auto& guest) { return starOf(guest) != nullptr; });
  };
  for (int rating = user().evaluation; rating < 250; rating = user().evaluation) {
    ASSERT_TRUE(game.until([&] { return stars() >= 3; }));
    for (const auto& guest : guests()) {
      if (starOf(guest)) guest->gotoState(ActorStateID::STATE_NONE);  // nobody leaves meanwhile
    }
    const auto all = stars();
    shake();
    game.settle();
    ASSERT_GE(user().evaluation, rating + all);  // one more may have been pleased meanwhile
    int real = 0;
    change("55555", [&](sandbox::Player& player) { real = static_cast<int>(player.score); });
    ASSERT_EQ(user().evaluation, real) << "whichever answer comes last";
  }
  const int rating = user().evaluation;
  EXPECT_TRUE(starOf(pleased())->isBig());
  const auto big = static_cast<int>(stars());
  shake();
  // A big star is worth 10: with three of them, a rating of 250 must reach 280. New guests may
  // have added to it, hence no exact number.
  EXPECT_TRUE(game.until([&] { return user().evaluation >= rating + 10 * big; }));
  EXPECT_TRUE(game.until([&] { return rt::the<Drops>().count() >= 3; })) << "with a material";
  expectAgreement(55555);
}

/// The number of a seat of each kind that can stand in so many directions.
struct Seat {
  int id, kind, directions;
};
std::vector<Seat> seats() {
  std::vector<Seat> all;
  for (int id = 23000; id < 24000; ++id) {
    const auto* row = ResManager::row<cspkg::CSResDecoration>(id);
    // Numbers without a row are passed over. Of those that share a SubTypeID the first stands for
    // all, which keeps the test short without leaving out a kind.
    const bool isNew = row && std::none_of(all.begin(), all.end(), [&](const Seat& seat) {
                         return seat.kind == static_cast<int>(row->SubTypeID);
                       });
    if (isNew) all.push_back({id, static_cast<int>(row->SubTypeID), static_cast<int>(row->Direction)});
  }
  return all;
}

TEST_F(Guests, SitInEverySeatInEveryDirectionAndWalkOut) {
  ASSERT_TRUE(game.enterClub("10001"));
  fire(EventDef::GENERATOR_GUEST_STOP);
  ASSERT_EQ(seats().size(), 4u);
  for (const Seat& seat : seats()) {
    for (int direction = 0; direction < seat.directions; ++direction) {
      SCOPED_TRACE(testing::Message() << "seat " << seat.id << " in direction " << direction);
      map().removeAllActor();
      map().removeAllFurniture();
      const auto piece = map().addFurniture(seat.id, {6, 6}, direction);
      ASSERT_TRUE(piece);
      const int places = piece->service().getFreeServiceNum();
      for (int i = 0; i < places; ++i) {
        // As many guests as there are places, each starting on another tile, so the piece must
        // fill up completely.
        map().addActor(20 + i, {1 + i, 8}, 0).as<Actor>()->gotoState(ActorStateID::STATE_REST);
      }
      const auto sitting = [&] {
        int count = 0;
        for (const auto& guest : piece->service().getServiceActor()) {
          const rt::DisplayObject* figure = guest ? guest->getCurrAction() : nullptr;
          // A place may be empty or its guest still on the way. Sitting means that the figure has
          // become a child of the piece itself.
          count += figure && figure->parent() == piece.get();
        }
        return count;
      };
      ASSERT_TRUE(game.until([&] { return sitting() == places; }, 20));
      EXPECT_TRUE(guests().empty()) << "they belong to the seat";
      double last = -1000;
      // Children are drawn in their order, so y must not fall from one figure to the next, or
      // somebody further back would cover the one in front.
      for (const auto& child : piece->children()) {
        const auto* figure = dynamic_cast<const ActorAction*>(child.get());
        if (!figure) continue;
        EXPECT_GE(figure->y(), last) << "who sits further back is behind the others";
        last = figure->y();
        EXPECT_EQ(figure->maskBitmap() != nullptr, places > 1) << "the seat's front lies before them";
      }
      ASSERT_TRUE(game.until([&] { return sitting() == 0; }, 25));
      // Those who stand up must all return to the map's list, from which they were missing while
      // they sat.
      EXPECT_EQ(guests().size(), places);
      EXPECT_TRUE(game.until([&] { return guests().empty(); })) << "they leave by the door";
    }
  }
}

TEST_F(Guests, DanceAndLeaveHoweverLongTheGameStoodStill) {
  ASSERT_TRUE(game.enterClub("10001"));
  fire(EventDef::GENERATOR_GUEST_STOP);
  const auto floors = [] {
    std::vector<std::uint32_t> all;
    for (const auto& row : ResManager::rows<cspkg::CSResDecoration>()) {
      if (FurnitureRow::isDanceFloor(row)) all.push_back(row.ID);
    }
    return all;
  }();
  ASSERT_FALSE(floors.empty());
  // In milliseconds, 25 days are 2,160,000,000, more than a signed 32-bit number holds
  // (2,147,483,647), and 50 days are 4,320,000,000, more than an unsigned one holds
  // (4,294,967,295). The short times end the sleep at different moments of a dance.
  for (const std::int64_t seconds : {5, 18, 21, 25 * 24 * 3600, 50 * 24 * 3600}) {
    SCOPED_TRACE(seconds);
    map().removeAllActor();
    map().removeAllFurniture();
    const auto floor = map().addFurniture(static_cast<int>(floors.front()), {6, 6}, 0);
    ASSERT_TRUE(floor);
    const auto guest = map().addActor(20, {1, 8}, 0).as<Actor>();
    guest->gotoState(ActorStateID::STATE_DANCE);
    // The sleep should find the guest dancing, not on the way to the floor.
    ASSERT_TRUE(game.until([&] { return !guest->isWalking(); }));
    game.sleep(seconds * 1000);
    EXPECT_TRUE(game.until([&] { return guests().empty(); }, 60));
  }
}

TEST_F(Guests, KeepPiecesRunningThatBreakAndAreRepaired) {
  const auto piece = slotMachine();
  ASSERT_TRUE(piece);
  const auto& business = rt::the<BusinessFrnManager>();
  // Returns a copy looked up anew at each call, so the conditions below see what the latest answer
  // has changed.
  const auto state = [&] { return *business.getBusinessFrn(piece->getUID()); };
  const auto icon = [&]() -> const rt::DisplayObject* {
    for (const auto& child : piece->getWrapper().children()) {
      if (dynamic_cast<const rt::Clip*>(child.get())) return child.get();
    }
    return nullptr;
  };
  const auto tapIcon = [&] {
    ASSERT_TRUE(game.until([&] { return icon() != nullptr; }, 3));
    game.tapAt(icon()->boundsIn(game.runtime->stage()).centre());
  };
  const auto later = [&](std::uint32_t seconds) {
    // The product is formed in 64 bits. After the sleep the client is made to ask the server,
    // since the end of the run has to be told by it.
    game.sleep(seconds * std::int64_t{1000});
    InterfaceMgr::g_client->sendTimerReq();
    ASSERT_TRUE(game.until([&] { return state().leftSeconds == 0; }, 5));
  };
  EXPECT_GT(state().leftSeconds, 1700);
  EXPECT_FALSE(icon());

  later(1800);
  EXPECT_GT(state().income, 0u);
  // Emptied in the client alone; the world keeps its stamina, and the old value is put back before
  // the real tries begin.
  const int stamina = std::exchange(user().actorHP, 0);
  tapIcon();
  EXPECT_TRUE(game.sees("体力不足，无法收钱")) << game.texts();
  ASSERT_TRUE(game.tap("button_close"));
  game.settle();
  user().actorHP = stamina;
  // Answering comes last, as it takes the money and ends the series. After the others the icon has
  // to return, or the next tapIcon() would fail.
  for (const Manner manner : {Manner::Failing, Manner::Rubbish, Manner::Silent, Manner::Answering}) {
    server().behave(cspkg::CS_CMD_COM_FURNITURE, manner);
    tapIcon();
    EXPECT_TRUE(manner != Manner::Silent || !icon()) << "while the server thinks";
    game.settle(60);
    expectAgreement(10001);
  }
  EXPECT_GT(state().leftSeconds, 1700);
  EXPECT_FALSE(icon());

  // A repair whose answer is lost may have been done or not.
  for (const Manner repaired : {Manner::Answering, Manner::Unheard}) {
    // A piece doesn't break at every run, so it is run and emptied until it does.
    while (state().status != BusinessFrn::BROKEN) {
      later(1800);
      tapIcon();
      game.settle();
    }
    // Three tries that must leave it broken, then the one that repairs it. With Unheard the world
    // has done the repair, and the client must learn of it in some other way than by the answer.
    for (const Manner manner : {Manner::Failing, Manner::Silent, Manner::Rubbish, repaired}) {
      EXPECT_EQ(state().status, BusinessFrn::BROKEN);
      server().behave(cspkg::CS_CMD_COM_FURNITURE, manner);
      tapIcon();
      game.settle(60);
      expectAgreement(10001);
    }
    server().behave(cspkg::CS_CMD_COM_FURNITURE, Manner::Answering);
    EXPECT_EQ(state().status, BusinessFrn::RUNNING);
    EXPECT_FALSE(icon());
  }
}

TEST_F(Guests, PayOnceHoweverLateTheirMoneyIsTold) {
  constexpr std::uint32_t kStool = 23001, kPotion = 10501;
  const auto piece = slotMachine();
  ASSERT_TRUE(piece);
  // Half an hour, the length of one run, so that there is money to take.
  game.sleep(1'800'000);
  game.pass(3000);
  auto& business = rt::the<BusinessFrnManager>();
  const auto balance = [] { return std::pair(user().clubMoney + user().clubTempMoney, user().actorHP); };
  const auto inWorld = [this] {
    std::pair<std::uint32_t, int> has;
    change("10001", [&](sandbox::Player& player) { has = {player.money, static_cast<int>(player.stamina)}; });
    return has;
  };

  server().behave(cspkg::CS_CMD_COM_FURNITURE, Manner::Late);
  ASSERT_TRUE(business.sendGetMoney(piece->getUID()));
  ASSERT_TRUE(game.until([&] { return server().silent(); }));
  int done = 0;
  // Adds 1 only for a purchase that succeeded completely; a refusal leaves the count, and the wait
  // for it fails.
  const auto count = [&](bool all) { done += all; };
  // One after the other: which of two that cross is right the world could tell only when nothing is under way.
  sendBuyFrn(scope, {kStool, 1}, BuyWith::PaperMoney, count);
  ASSERT_TRUE(game.until([&] { return done == 1; }));
  sendBuyItemsVec(scope, {{kPotion, 1}}, BuyWith::Gold, count);
  ASSERT_TRUE(game.until([&] { return done == 2; }));
  InterfaceMgr::g_bag->useItem(kPotion);
  ASSERT_TRUE(game.until([] { return !user().getBagItem(kPotion); }));
  // The answers to the purchases have already told the balance with the piece's income in it,
  // although the answer about the piece is still held back.
  ASSERT_EQ(balance(), inWorld());
  const auto after = balance();

  server().behave(cspkg::CS_CMD_COM_FURNITURE, Manner::Answering);
  const int asked = server().asked(cspkg::CS_CMD_ON_TIMER_EVENT);
  // For three seconds in which the late answer arrives, the balance must not move: adding the
  // income now would count it twice.
  for (int i = 0; i < 30; ++i) {
    game.pass(100);
    ASSERT_EQ(balance(), after);
  }
  EXPECT_GT(server().asked(cspkg::CS_CMD_ON_TIMER_EVENT), asked)
      << "which of them is right only the world knows";
}

TEST_F(Guests, AreWonOnceHoweverOftenTheStaffComesAndGoes) {
  constexpr const char* kFirst = "邮递员";  // comes when there is staff
  ASSERT_TRUE(game.enterClub("10001"));
  closeBoxes();
  for (const bool isNew : {true, false}) {
    // In the second round this also shows that the thirteen hours were enough for all the staff to
    // have left.
    EXPECT_EQ(g_staff->vacantPosts(), IStaff::kPosts);
    g_staff->sendInnerAllHire();
    // The wait must succeed in the first round and run out in the second, where the same guest has
    // been won already.
    EXPECT_EQ(bool(game.until([&] { return game.sees(kFirst); }, 20)), isNew) << game.texts();
    game.pass(60'000);
    game.sleep(std::int64_t{13} * 3600 * 1000);
    game.restart();
    ASSERT_TRUE(game.enterClub("10001"));
    closeBoxes();
  }
}

TEST_F(Guests, PayWhileThePlayerIsAway) {
  ASSERT_TRUE(game.enterClub("55555"));
  game.sleep(3'600'000);
  game.restart();
  ASSERT_TRUE(game.enterClub("55555"));
  ASSERT_TRUE(game.until([&] { return game.sees("外出期间您的夜店获得"); }));
  fire(EventDef::GENERATOR_GUEST_STOP);
  // Read before the box is closed, while the whole sum is still held and none of it has been
  // collected.
  const std::uint32_t earned = user().clubTempMoney, shown = user().clubMoney;
  EXPECT_GT(earned, 1000u);
  EXPECT_TRUE(game.sees("+" + std::to_string(earned)));
  ASSERT_TRUE(game.tap("button_ok"));
  game.pass(1000);
  // At least one drop for each full 10,000: 45,000 earned would need four or more.
  EXPECT_GE(rt::the<Drops>().count(), earned / 10'000);
  EXPECT_LT(user().clubMoney, shown + earned / 10) << "it lies on the floor; guests pay all the time";
  fire(EventDef::REMOVE_ALL_DROP);
  EXPECT_GE(user().clubMoney, shown + earned);
  expectAgreement(55555);
}

TEST_F(Guests, HavePaidWhatTheScreenShowsAndItCanBeSpent) {
  constexpr std::uint32_t kStool = 23001, kPrice = 900, kAccount = 55555;
  ASSERT_TRUE(game.enterClub("55555"));
  closeBoxes();
  for (int i = 0; i < 20; ++i) {
    SCOPED_TRACE(i);
    // From 3 seconds in the first round to 35.3 in the last (3000 + 1700 * 19), so the purchase
    // meets the guests' payments at different moments.
    game.pass(3000 + 1700 * i % 60'000);
    game.settle();
    // All that the player has, and just enough.
    change("55555", [&](sandbox::Player& player) { player.money -= user().clubMoney - kPrice; });
    user().setMoney(kPrice, false);
    bool bought = false;
    sendBuyFrn(scope, {kStool, 1}, BuyWith::PaperMoney, [&](bool all) { bought = all; });
    game.settle();
    EXPECT_TRUE(bought);
    // Refills the world for the next round; the agreement below makes sure the client has learnt
    // of it before it is spent.
    change("55555", [](sandbox::Player& player) { player.money += 100'000; });
    expectAgreement(kAccount);
  }
}

TEST_F(Guests, WhoAreSpecialAreAnnouncedOneAfterTheOther) {
  ASSERT_TRUE(game.enterClub("10001"));
  closeBoxes();
  user().setComfort(450);
  InterfaceMgr::g_showlist->levelUp(2);
  std::vector<std::string> told;
  // Ends when no further box comes within three seconds. The text is read after settling and
  // before the tap, so each entry belongs to one box.
  while (game.until([&] { return game.control("button_ok") != nullptr; }, 3)) {
    game.settle();
    told.push_back(game.texts());
    ASSERT_TRUE(game.tap("button_ok"));
  }
  // Two new guests with different texts, then the level. None of the three may replace another or
  // come twice.
  ASSERT_EQ(told.size(), 3u);
  for (const int i : {0, 1}) EXPECT_NE(told[i].find("解锁新客人"), std::string::npos);
  EXPECT_NE(told[0], told[1]);
  EXPECT_NE(told[2].find("夜店等级: 2"), std::string::npos);
}

}  // namespace
}  // namespace velora
