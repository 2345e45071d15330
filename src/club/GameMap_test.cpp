/*
 * Puts pieces and people on a small map and checks what a player would notice: which tiles are
 * blocked, what is drawn in front, what a finger hits, who gets time and what a stored layout
 * keeps. The fixture adds test actors and steps frames by hand, so drawing order and time are
 * settled only after a frame has run. Rooms are given in room tiles, which toMap turns into map
 * tiles before blocks are asked for. Stored layouts and rented pieces are followed through
 * loading, saving and running out, with the server's time set by the test.
 */
#include "club/GameMap.h"

#include <gmock/gmock.h>

#include "app/TimeUtil.h"
#include "club/ClubContent.h"
#include "club/ClubTest.h"
#include "core/EventCenter.h"

namespace velora {
namespace {

using testing::ElementsAre;

class Club : public ClubTest {
 protected:
  // Goes through addActorExisted, so the actor is listed and drawn as in the game. Several may
  // share a uin, which one test relies on.
  Ref<TestActor> person(RoomTile tile, std::uint32_t uin = 0) {
    auto actor = make<TestActor>(uin);
    map->addActorExisted(actor, tile, 0);
    return actor;
  }
  int depthOf(const rt::DisplayObject* object) const { return map->layerObj().indexOf(object); }
  /// Frames until nothing is drawn any more.
  bool settles() {
    // The stage has to be drawn after each frame that asks for it, or it would go on asking. Five
    // frames are the limit, so a map that changes its order for ever fails instead of hanging.
    const auto canvas = rt::Canvas::inMemory(80, 48);
    for (int i = 0; i < 5; ++i) {
      frames(1);
      if (!runtime.stage().needsDrawing()) return true;
      runtime.stage().draw(*canvas);
    }
    return false;
  }
};

TEST_F(Club, APieceThatIsLiftedLeavesNothingBehindAndComesBackAsItWas) {
  const auto sofa = map->addFurniture(SOFA, {5, 5}, 0);
  // Turned to 0 the sofa is 2 by 3 and reaches back from its tile: from {5, 5} it covers x 4 to 5
  // and y 3 to 5. {4, 3} is its far corner.
  EXPECT_EQ(map->getBlockValue(toMap({4, 3})), Node::BLOCK_FURNITURE);
  EXPECT_TRUE(map->removeFurniture(sofa, false));
  // It has left the list, so the second removal is refused.
  EXPECT_FALSE(map->removeFurniture(sofa, false));
  EXPECT_EQ(map->getBlockValue(toMap({4, 3})), Node::BLOCK_NONE);
  EXPECT_EQ(map->layerObj().count(), 0);

  map->addFurnitureExisted(sofa, {6, 8}, 1);
  EXPECT_EQ(sofa->getSize(), (TileSize{3, 2}));
  // Now 3 by 2 from {6, 8}: x 4 to 6 and y 7 to 8, with {4, 7} as the far corner.
  EXPECT_EQ(map->getBlockValue(toMap({4, 7})), Node::BLOCK_FURNITURE);
  EXPECT_EQ(sofa->getPosInScreen(), map->tileToStage({6, 8}));

  sofa->changeDir(2);  // turned where it stands
  // Turned back to 2 by 3 it covers x 5 to 6 and y 6 to 8, so {4, 7} must be freed and {5, 6}
  // taken.
  EXPECT_EQ(map->getBlockValue(toMap({4, 7})), Node::BLOCK_NONE);
  EXPECT_EQ(map->getBlockValue(toMap({5, 6})), Node::BLOCK_FURNITURE);
  sofa->hide();
  // Hidden pieces give up even the tile they are placed on.
  EXPECT_EQ(map->getBlockValue(toMap({6, 8})), Node::BLOCK_NONE);
}

TEST_F(Club, DancePiecesBlockAsSuchAndLampsOnlyTheirWall) {
  map->addFurniture(STAGE, {5, 5}, 0);
  EXPECT_EQ(map->getBlockValue(toMap({5, 5})), Node::BLOCK_DANCETILE);
  const auto lamp = map->addFurniture(LAMP, {4, 0}, 0);
  EXPECT_EQ(lamp->getDir(), 1) << "it looks away from its wall";
  // The tile in front of the wall stays free to walk on; only the wall itself is taken.
  EXPECT_EQ(map->getBlockValue(toMap({4, 0})), Node::BLOCK_NONE);
  EXPECT_TRUE(map->isWallBlock(toMap({4, 0})));
  map->removeFurniture(lamp);
  EXPECT_FALSE(map->isWallBlock(toMap({4, 0})));
}

TEST_F(Club, WhatIsInFrontHidesWhatIsBehind) {
  const auto bar = map->addFurniture(BAR, {5, 6}, 0);  // y 4 to 6
  const auto rug = map->addFurniture(RUG, {9, 9}, 0);
  const auto lamp = map->addFurniture(LAMP, {0, 5}, 0);
  // Same tile as the lamp, which is allowed as the lamp takes no ground. The lamp has to be drawn
  // behind.
  const auto plant = map->addFurniture(PLANT, {0, 5}, 0);
  const auto guest = person({4, 5});
  frames(1);
  EXPECT_LT(depthOf(guest->feet.get()), depthOf(bar.get()));
  EXPECT_LT(depthOf(lamp.get()), depthOf(plant.get()));
  const MapPoint front = tileToPoint(toMap({6, 5}));
  // Only the feet are moved, the actor still says {4, 5}. The order must follow where the figure
  // is drawn, or people would jump through furniture between two tiles.
  guest->feet->setPosition(front.x, front.y);  // on its way, whatever tile it says it is on
  frames(1);
  EXPECT_GT(depthOf(guest->feet.get()), depthOf(bar.get()));

  // A rug is as flat as its picture: one that rises above its tiles isn't lain upon.
  EXPECT_TRUE(rug->isUnderMost());
  // Index 0 is drawn first, beneath everything else.
  EXPECT_EQ(depthOf(rug.get()), 0);
  // Sorting by depth must come to rest, or the stage would be drawn anew in every frame.
  EXPECT_TRUE(settles());
}

TEST_F(Club, TheFrontMostUnderAFingerIsHit) {
  const auto behind = person({4, 4}), front = person({5, 5}), elsewhere = person({8, 2});
  const auto sofa = map->addFurniture(SOFA, {4, 6}, 0), bar = map->addFurniture(BAR, {6, 7}, 0);
  frames(1);
  // Forty above the tile is a point that both figures cover.
  const rt::Point both = map->tileToStage({5, 5}) + rt::Point{0, -40};
  EXPECT_EQ(map->getHitActor(both), front);
  front->figure->data()->fill({0, 0, 40, 60}, 0x7FFFFFFF);  // one looks through it
  EXPECT_EQ(map->getHitActor(both), behind);
  // Neither of them is a vampire, so the filter leaves nobody.
  EXPECT_FALSE(map->getHitActor(both, true));
  EXPECT_FALSE(map->getHitActor({0, 0}));

  EXPECT_EQ(map->getHitFurniture(map->tileToStage({4, 6}) + rt::Point{0, -5}), sofa);
  EXPECT_EQ(map->getHitFurniture(map->tileToStage({6, 7}) + rt::Point{-15, -50}), bar);
  bar->setVisible(false);
  // An invisible piece can't be hit, even where its picture would be.
  EXPECT_NE(map->getHitFurniture(map->tileToStage({6, 7}) + rt::Point{-15, -50}), bar);
}

TEST_F(Club, PeopleGetTheTimeThatHasPassedAtAnyFrameRate) {
  const auto guest = person({4, 4}), leaver = person({5, 5}), last = person({6, 6});
  // Leaves in the middle of the map's own walk through the list, which must neither skip nor
  // repeat whoever comes next.
  leaver->onUpdate = [&] { map->removeActor(leaver); };
  pass(1000);
  runtime.setFrameRate(60);
  pass(1000);
  clock.advance(777);  // a frame that took long
  runtime.frame();
  // 1000 at the first frame rate, 1000 at 60 frames and the long frame of 777 add up to 2777.
  EXPECT_EQ(guest->time, 2777);
  EXPECT_EQ(last->time, 2777) << "who stands behind somebody that leaves loses nothing";
  EXPECT_THAT(map->getActorList(), ElementsAre(guest, last));
  // After a reset the actors get no more time, so the next 500 don't count.
  map->reset();
  pass(500);
  EXPECT_EQ(guest->time, 2777);
}

TEST_F(Club, PeopleLeaveForAWhileOrForGood) {
  const auto friendOne = person({4, 4}, 77), friendTwo = person({4, 5}, 77), other = person({4, 6}, 78);
  map->removeActor(other);
  // Gone for a while only: the state hasn't ended, but the wrapper is off its layer.
  EXPECT_EQ(other->ended, 0);
  EXPECT_FALSE(other->wrapper->parent());
  map->addActorExisted(other, {3, 3}, 1);
  map->removeActorByUin(77);
  EXPECT_EQ(friendOne->ended, 1);
  // Only the first of the two with 77 has left. The other guest comes last, since coming back puts
  // it at the end of the list.
  EXPECT_THAT(map->getActorList(), ElementsAre(friendTwo, other));
  // A new map ends everybody who is left and empties both layers.
  map->createMap(2, 8, 8);
  EXPECT_EQ(other->ended, 1);
  EXPECT_EQ(map->layerObj().count() + map->layerWrapperObject().count(), 0);
}

// --- Stored clubs

struct WorkersCalled : IActionListener {
  int times = 0;
  // Registers at once, so it has to be made before the layout is loaded: where all pictures are
  // there, the event comes within onDecoration.
  WorkersCalled() { EventCenter::instance().addActionListener(this, EventDef::GENERATOR_WORKER); }
  void onAction(const IEvent&) override { ++times; }
};

TEST_F(Club, NothingOfAStoredClubIsLost) {
  WorkersCalled workers;
  // The second plant lies on the sofa's tile, and the table has no row for 99. The other two stand
  // in the door and in a free place.
  const std::vector<cspkg::CSClubDecorationItem> stored{
      {SOFA, 5, 5, 0, 3, 0}, {PLANT, 5, 5, 0, 4, 9}, {99, 1, 1, 0, 5, 0}, {PLANT, 0, 2, 0}, {PLANT, 7, 7, 0}};
  map->onDecoration({.count = 5, .items = stored});
  // Five items less the unknown one.
  ASSERT_EQ(map->getFurnitureList().size(), 4u);
  const auto misplaced = map->getFurnitureList()[1];
  EXPECT_EQ(misplaced->getPos(), (RoomTile{5, 5}));
  EXPECT_EQ(misplaced->getEndUseTime(), 9u);
  const auto saved = map->getDecoration();
  ASSERT_EQ(saved.count, 5u);
  EXPECT_EQ(saved.items[1].endUseTime, 9u);
  // The unknown item moved from third place to the end, behind the four pieces, and still has its
  // uid.
  EXPECT_EQ(saved.items[4].uid, 5u);
  EXPECT_EQ(workers.times, 1);
  EXPECT_FALSE(map->findPath({0, 2}, {3, 3}).empty()) << "the plant in the door blocks nobody";
  map->removeFurniture(misplaced);
  // A misplaced piece never owned the tile, so taking it off mustn't free it.
  EXPECT_EQ(map->getBlockValue(toMap({5, 5})), Node::BLOCK_FURNITURE) << "of the sofa";

  // The sofa ends at y 5, so at {5, 6} the plant stands properly and blocks like any other piece.
  map->addFurnitureExisted(misplaced, {5, 6}, 0);
  EXPECT_EQ(map->getBlockValue(toMap({5, 6})), Node::BLOCK_FURNITURE);
  map->removeFurniture(misplaced);
  map->addFurnitureExisted(misplaced, {5, 5}, 0);  // the player thought better of it

  // Its value brings it back, after whatever happened.
  const ClubContent content = ClubContent::capture(*map);
  map->removeFurniture(map->findFurniture(SOFA));
  // The count alone proves nothing, as one piece less and one more makes four again. The layouts
  // are compared for that reason.
  map->addFurniture(PLANT, {8, 8}, 0);
  content.restore(*map);
  EXPECT_EQ(ClubContent::capture(*map).layout, content.layout);
  EXPECT_EQ(map->getFurnitureList().size(), 4u);
}

TEST_F(Club, APieceWithoutPicturesShowsItsGround) {
  WorkersCalled workers;
  map->onDecoration({.count = 1, .items = {{UNDRAWN, 5, 5, 1}}});
  const auto piece = map->getFurnitureList()[0];
  // The pictures are still to come, so the load isn't over and no workers may be called yet.
  EXPECT_EQ(workers.times, 0);
  ASSERT_TRUE(until([&] { return piece->IsResLoaded(); }));
  EXPECT_EQ(workers.times, 1);
  EXPECT_EQ(map->getHitFurniture(map->tileToStage({5, 5})), piece);
  // Turned to 1 the piece lies along x, so {4, 5} belongs to it and {5, 4} doesn't.
  EXPECT_EQ(map->getHitFurniture(map->tileToStage({4, 5})), piece);
  EXPECT_FALSE(map->getHitFurniture(map->tileToStage({5, 4})));
}

/// A counter with one place on the tile in front of it, which is taken at the moment.
struct BarService : IFrnService {
  explicit BarService(Furniture& piece) : piece(piece) {}
  // Ignores who is asking, as genMinBarPath passes null. The way runs from the door at {0, 2} to
  // the tile beside the counter: for one at {6, 8} it ends at {7, 8}.
  Path getServicePath(const MapActor*) override {
    return InterfaceMgr::g_map->findPath({0, 2}, {piece.getPos().x + 1, piece.getPos().y});
  }
  Furniture& piece;
};

TEST_F(Club, RentedPiecesGoWhenTheirTimeIsOverAndGuestsFindAnotherBar) {
  map->makers.service = [](Furniture& piece) -> std::unique_ptr<IFrnService> {
    if (piece.getTypeID() != Furniture::FRN_TYPE_COUNTER) return nullptr;
    return std::make_unique<BarService>(piece);
  };
  // The nearest is deliberately not the first in the list, so it must win by the length of its
  // way.
  const auto far = map->addFurniture(BAR, {6, 8}, 0), near = map->addFurniture(BAR, {2, 5}, 0),
             besides = map->addFurniture(BAR, {8, 5}, 0);
  map->genMinBarPath();
  EXPECT_EQ(map->minBar(), near);
  EXPECT_EQ(map->minBarPathBack().back(), (RoomTile{0, 2}));

  TimeUtil::adjustServerTime(1000);
  // At 1000 the ends 999 and 998 are past and 5000 isn't. The two that go are neighbours in the
  // list, so a loop that skips after a removal would leave one behind.
  near->setEndUseTime(999);
  besides->setEndUseTime(998);
  far->setEndUseTime(5000);
  map->checkFurnitureTimeout();
  EXPECT_THAT(map->getFurnitureList(), ElementsAre(far));
  EXPECT_TRUE(user.buildItems.empty());
  // Nobody called genMinBarPath here: the timeout itself has to choose the new bar.
  EXPECT_EQ(map->minBar(), far);
  EXPECT_EQ(map->minBarPath().back(), (RoomTile{7, 8}));
  map->removeFurniture(far);
  map->genMinBarPath();
  EXPECT_FALSE(map->minBar());
  EXPECT_EQ(map->minBarPathBack().front(), (RoomTile{7, 8})) << "guests who are inside still find out";
}

TEST_F(Club, TheViewNeverLeavesTheScene) {
  const auto guest = person({9, 0});
  // Wide, narrow and upright screens, since the scale and the limits of the view depend on the
  // shape.
  for (const auto& [width, height] :
       {std::pair{800, 480}, {1280, 720}, {2400, 1080}, {640, 480}, {480, 800}}) {
    runtime.stage().fit(width, height);
    map->setScale(1);
    map->moveCenter();
    map->setMapScale();
    // These two corners lie farthest left and right on the screen, so if both are seen the whole
    // width is.
    for (const RoomTile corner : {RoomTile{0, 9}, {9, 0}}) {
      const rt::Point there = map->tileToStage(corner);
      EXPECT_TRUE(there.x > 0 && there.x < runtime.stage().stageWidth()) << width << " shows the whole club";
    }
    // Centring on a guest in the outermost corner pulls the view as far to the side as it will go.
    map->moveActorCenter(*guest);
    // The scene's left edge may not come inside the view, nor its right edge in the next check.
    // The tiny margin allows for rounding.
    EXPECT_LE(map->x() + 8 * map->scale(), 1e-9);
    EXPECT_GE(map->x() + 2008 * map->scale(), runtime.stage().stageWidth() - 1e-9);
    // From tile to screen and back must give the same tile, at whatever scale and position the map
    // now has.
    EXPECT_EQ(toRoom(map->screenToTile(map->tileToStage({9, 0}))), (RoomTile{9, 0}));
  }
}

}  // namespace
}  // namespace velora
