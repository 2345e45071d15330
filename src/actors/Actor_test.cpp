// People on a map of their own, with looks made here: each sheet is as wide as its person's number.

#include "actors/Actor.h"

#include <gmock/gmock.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "actors/Avatar.h"
#include "actors/GeneralEffect.h"
#include "actors/OwnAvatar.h"
#include "app/GameUser.h"
#include "base/Log.h"
#include "club/GameMap.h"
#include "core/MobileLoaderManager.h"
#include "runtime/Glide.h"
#include "runtime/TestRuntime.h"
#include "runtime/display/Shape.h"
#include "runtime/files/Zlib.h"
#include "tables/ResManager.h"
#include "tables/tables.schema.h"

namespace velora {
namespace {

using testing::ElementsAre;

// Writes each number as four bytes, lowest first, whatever the byte order of the machine: 300
// becomes 44, 1, 0, 0, and -1 becomes four times 255.
rt::Bytes numbers(const std::vector<std::int32_t>& all) {
  rt::Bytes bytes;
  for (const std::int32_t n : all) {
    for (int shift = 0; shift < 32; shift += 8) bytes.push_back(static_cast<std::uint8_t>(n >> shift));
  }
  return bytes;
}

// Builds a pack in memory. Entries are collected in entries_ and their deflated contents in
// blobs_; file() then puts the two together and may be called at any time, since it changes
// neither.
class PackMaker {
 public:
  void picture(const std::string& name, int width, int height) {
    add({{"kind", "picture"}, {"width", width}, {"height", height}}, name,
        rt::Bytes(width * height * 4, 255));
  }
  void data(const std::string& name, const rt::Bytes& bytes) { add({{"kind", "data"}}, name, bytes); }
  rt::Bytes file() const {
    const std::string index = nlohmann::json{{"entries", entries_}}.dump();
    rt::Bytes all = rt::bytesOf("VPAK");
    // After the four letters come the number 1 and the length of the index, then the index itself
    // and the contents. The length lets a reader find where the contents begin.
    for (const rt::Bytes& part : {numbers({1, static_cast<int>(index.size())}), rt::bytesOf(index), blobs_})
      all.insert(all.end(), part.begin(), part.end());
    return all;
  }

 private:
  void add(nlohmann::json entry, const std::string& name, const rt::Bytes& content) {
    const rt::Bytes packed = rt::deflated(content);
    // The offset counts from the start of the contents, not of the file, and has to be taken
    // before the new content is appended below. With 100 bytes collected, the next entry gets
    // offset 100.
    entry.update(
        {{"name", name}, {"offset", blobs_.size()}, {"packed", packed.size()}, {"size", content.size()}});
    entries_.push_back(std::move(entry));
    blobs_.insert(blobs_.end(), packed.begin(), packed.end());
  }
  nlohmann::json entries_ = nlohmann::json::array();
  rt::Bytes blobs_;
};

class ActorTest : public testing::Test, protected rt::TestRuntime {
 protected:
  // These ids are also the widths of the sheets that lookOf() draws, so a look is recognised by
  // measuring its picture. That works only while the ids differ.
  static constexpr int kMan = ActorLook::DEFAULT_MALE, kGuest = 21, kLate = 22, kBroken = 23;

  // Sets up tables, packs and globals before the map, so that actors put on it find their rows and
  // looks. Only kMan and kGuest are shipped here; the tests on late and broken looks ship the
  // other packs themselves.
  ActorTest() {
    traceTo() = [this](const std::string& line) { traced += line + "\n"; };
    using Row = cspkg::CSResNPCAction;
    auto tables = std::make_shared<cspkg::CSResourceRsp>();
    for (const int id : {kGuest, kLate, kBroken, kMan}) {
      tables->npcAction.push_back(Row{.ID = static_cast<std::uint32_t>(id),
                                      .Profession = Actor::NPCTYPE_GUEST,
                                      .Sex = 1,
                                      .ResID = "p" + std::to_string(id),
                                      .stand = 2,
                                      .walk = 2,
                                      .sit_b = 1,
                                      .stand_w = id == kLate ? 1u : 0u,
                                      .NPCID = static_cast<std::uint32_t>(id)});
    }
    tables->npcActionCount = static_cast<std::uint32_t>(tables->npcAction.size());
    // Links what is worn to a look: 1 is shown as kGuest, 2 as kMan. The test on changing clothes
    // switches between them.
    tables->avatar = {{.id = 1, .actionId = kGuest}, {.id = 2, .actionId = kMan}};
    tables->avatarCount = 2;
    ResManager::onCSResource(tables);
    MobileLoaderManager::setUrl("http://127.0.0.1:1/");
    for (const int id : {kMan, kGuest}) ship(packOf(id), lookOf(id));

    InterfaceMgr::g_sharedActorResMgr = &shared;
    map = make<GameMap>();
    InterfaceMgr::g_map = map.get();
    Actor::serve(*map);
    runtime.stage().add(map);
    map->setRoomSize({12, 12});
  }
  ~ActorTest() override {
    // The map goes while the globals set by the constructor still point to live objects; they are
    // cleared after it.
    map->remove();
    InterfaceMgr::g_map = nullptr;
    InterfaceMgr::g_sharedActorResMgr = nullptr;
    InterfaceMgr::g_controller = nullptr;
    ResManager::onUserLocalSave();
    // The sink installed by the constructor writes to a member of this fixture, so it must not
    // outlive it.
    traceTo() = before;
  }

  static std::string packOf(int id) { return "res/npc/p" + std::to_string(id) + ".pack"; }
  // Every picture of a look is one frame as wide as the id. Its table, under the picture's name
  // with "con" added, gives the hot point, the number of frames and eight numbers for the frame.
  // For id 21 the hot point is 10, 10 and the frame is 21 wide and 10 high.
  static rt::Bytes lookOf(int id) {
    PackMaker pack;
    for (const char* action : {"stand_1", "stand_2", "walk_1", "walk_2", "sit_b_1", "stand_w_1"}) {
      const std::string sheet = "p" + std::to_string(id) + "_" + action;
      pack.picture(sheet, id, 10);
      pack.data(sheet + "con", numbers({0, id / 2, 10, 1, 80, 0, 0, 0, id, 10, 0, 0}));
    }
    return pack.file();
  }
  void ship(const std::string& name, const rt::Bytes& bytes) {
    const auto path = runtime.files().path(rt::Place::Application, name);
    // The folder must exist, as a file stream does not create one. The temporary stream below
    // closes at the end of its statement, so the pack is complete on disk when this method
    // returns.
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path, std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), std::ssize(bytes));
  }

  Ref<Actor> put(int npcID, RoomTile tile, int direction = 1, std::uint64_t uid = 0) {
    return map->addActor(npcID, tile, direction, uid).as<Actor>();
  }
  // Gives the width of the sheet on show, which is the id of the look, or 0 while there is no
  // picture.
  static int lookShown(const Ref<Actor>& actor) {
    const auto& picture = actor->getCurrAction()->animation().data();
    return picture ? picture->pixelWidth() : 0;
  }
  static MapPoint figureAt(const Ref<Actor>& actor) {
    return {actor->getCurrAction()->x(), actor->getCurrAction()->y()};
  }
  static MapPoint middleOf(RoomTile tile) { return tileToPoint(toMap(tile)); }

  SharedActorDataMgr shared;
  Ref<GameMap> map;
  std::string traced;

 private:
  // Member initializers run before the constructor's body, so this still gets the sink that was in
  // place before the fixture set its own.
  std::function<void(const std::string&)> before = traceTo();
};

// --- Walking

TEST_F(ActorTest, AWalkTakesItsTimeWhateverTheFrames) {
  // Three steps of 500 ms each. A step along x moves the figure by 30, 15 and a step along y by
  // -30, 15, so after 100 ms it is a fifth of the way, at 6, 3. The tile changes halfway through a
  // step, at 250 ms for the first one.
  const Path path{{3, 3}, {4, 3}, {4, 4}, {4, 5}};
  for (const int frame : {1, 16, 83, 250, 700}) {
    SCOPED_TRACE(frame);
    const auto actor = put(kGuest, {3, 3});
    int arrived = 0;
    ASSERT_TRUE(actor->walkByPath(path, [&](Actor&) { ++arrived; }));
    int time = 0;
    const auto until = [&](int end) {
      // The last frame is shortened to end exactly at the wanted time: with frames of 83 ms, 100
      // ms are made of 83 and 17. Long frames also cross corners, as 250 to 750 in one go does.
      for (; time < end; time += std::min(frame, end - time)) actor->updateFrame(std::min(frame, end - time));
    };
    until(100);
    EXPECT_EQ(actor->getPos(), (RoomTile{3, 3}));
    EXPECT_EQ(figureAt(actor), (MapPoint{middleOf({3, 3}).x + 6, middleOf({3, 3}).y + 3}));
    EXPECT_EQ(actor->getWrapper()->x(), figureAt(actor).x);
    until(250);
    EXPECT_EQ(actor->getPos(), (RoomTile{4, 3}));
    until(750);
    EXPECT_EQ(actor->getDir(), 1);
    EXPECT_EQ(figureAt(actor), (MapPoint{middleOf({4, 3}).x - 15, middleOf({4, 3}).y + 7.5}));
    until(1499);
    EXPECT_EQ(arrived, 0);
    EXPECT_EQ(actor->getAction(), "walk");
    until(1500);
    EXPECT_EQ(arrived, 1);
    EXPECT_FALSE(actor->isWalking());
    EXPECT_EQ(actor->getAction(), "stand");
    EXPECT_EQ(figureAt(actor), middleOf({4, 5}));
    // Time that passes after the arrival must not report it a second time.
    actor->updateFrame(5000);
    EXPECT_EQ(arrived, 1);
  }
}

TEST_F(ActorTest, BetweenFramesAWalkIsSeenWhereTheNextOneWillFindIt) {
  const auto actor = put(kGuest, {3, 3});
  actor->walkByPath({{3, 3}, {4, 3}, {4, 4}});
  // The two steps take 1000 ms. Since 80 divides neither 500 nor 1000, the corner and the end both
  // fall inside a frame, and the last rounds check that a figure at rest stays put.
  for (int time = 80; time <= 1200; time += 80) {
    const RoomTile tile = actor->getPos();
    clock.advance(80);
    // Moves only what is seen. The tile is still the old one here and changes in updateFrame()
    // alone, which must then leave the figure where the glide has already brought it.
    rt::the<rt::Glide>().run();
    EXPECT_EQ(actor->getPos(), tile);
    const MapPoint seen = figureAt(actor);
    actor->updateFrame(80);
    EXPECT_EQ(figureAt(actor), seen) << time;
  }
  EXPECT_EQ(figureAt(actor), middleOf({4, 4}));
}

TEST_F(ActorTest, AStoppedWalkEndsOnATile) {
  const struct {
    int after;
    bool quick;
    int more;  // ms until it stands
    RoomTile end;
  } cases[] = {{200, true, 0, {3, 3}}, {300, true, 0, {4, 3}}, {200, false, 300, {4, 3}}};
  // A quick stop settles on the tile that the actor counts as standing on: the first one at 200
  // ms, the second at 300 ms, as the change comes at 250. Otherwise the step is finished, which
  // takes 300 ms more after 200. Either way the arrival is reported once.
  for (const auto& c : cases) {
    const auto actor = put(kGuest, {3, 3});
    int arrived = 0;
    actor->walkByPath({{3, 3}, {4, 3}, {5, 3}}, [&](Actor&) { ++arrived; });
    actor->updateFrame(c.after);
    actor->stopWalk(c.quick);
    EXPECT_EQ(arrived, c.more == 0);
    actor->updateFrame(c.more);
    EXPECT_EQ(arrived, 1);
    EXPECT_EQ(actor->getPos(), c.end);
    EXPECT_EQ(figureAt(actor), middleOf(c.end));
  }
}

TEST_F(ActorTest, WhoIsPutElsewhereIsThereAtOnce) {
  const auto actor = put(kGuest, {3, 3});
  int arrived = 0;
  actor->walkByPath({{3, 3}, {4, 3}, {5, 3}}, [&](Actor&) { ++arrived; });
  actor->updateFrame(400);
  // Without the second argument the figure jumps but the walk is still on. With it, further down,
  // the walk is dropped: no arrival is reported and the action stays as it was.
  actor->setPos({4, 4});
  EXPECT_EQ(figureAt(actor), middleOf({4, 4}));
  EXPECT_TRUE(actor->isWalking());
  actor->setPos({7, 7}, true);
  actor->updateFrame(3000);
  EXPECT_EQ(figureAt(actor), middleOf({7, 7}));
  EXPECT_EQ(actor->getAction(), "walk");
  EXPECT_EQ(arrived, 0);
}

TEST_F(ActorTest, WhoArrivesMayWalkOnOrLeave) {
  auto actor = put(kGuest, {3, 3});
  // An empty path is refused, while a path of just the actor's own tile counts as arrived before
  // the call returns.
  EXPECT_FALSE(actor->walkByPath({}));
  bool stood = false;
  actor->walkByPath({{3, 3}}, [&](Actor&) { stood = true; });
  EXPECT_TRUE(stood);

  actor->walkTo({4, 3}, [](Actor& arrived) {
    arrived.walkTo({4, 4}, [](Actor& arrivedAgain) { arrivedAgain.exited(); });
  });
  // The first way uses up 500 ms, and the rest is not lost but spent on the way begun in the
  // callback: 400 of 500 ms along y give -24, 12.
  actor->updateFrame(900);  // 400 ms of them on the second way
  EXPECT_EQ(figureAt(actor), (MapPoint{middleOf({4, 3}).x - 24, middleOf({4, 3}).y + 12}));
  const WeakRef<Actor> gone = actor;
  actor = nullptr;
  // The test has let go of its own reference, so the actor takes itself off the map in the middle
  // of its own update and has to survive until that call is over.
  map->getActorList().front()->updateFrame(100);
  EXPECT_THAT(map->getActorList(), testing::IsEmpty());
  EXPECT_EQ(map->layerObj().count(), 0);
  frames();
  EXPECT_TRUE(gone.expired());
}

TEST_F(ActorTest, APathThatBeginsElsewhereIsJoined) {
  const auto actor = put(kGuest, {8, 8});
  // The actor is five tiles away from the start of the path in both directions. A way to it is put
  // in front, so the walk begins at the actor's own tile and keeps the given end.
  ASSERT_TRUE(actor->walkByPath({{3, 3}, {2, 3}, {1, 3}}));
  EXPECT_EQ(actor->getWalkPath().front(), (RoomTile{8, 8}));
  EXPECT_EQ(actor->getWalkPath().back(), (RoomTile{1, 3}));
  MapPoint last = figureAt(actor);
  while (actor->isWalking()) {
    // 50 ms are a tenth of a step, and a step moves x by 30, hence the limit of 3 below.
    actor->updateFrame(50);
    EXPECT_LE(std::abs(figureAt(actor).x - last.x), 3);  // never a jump
    last = figureAt(actor);
  }
  EXPECT_EQ(actor->getPos(), (RoomTile{1, 3}));
}

TEST_F(ActorTest, AtAPartyPlayersStopBeforeATakenPlace) {
  struct Party : IController {
    int state() const override { return PARTY; }
  } party;
  InterfaceMgr::g_controller = &party;
  map->setBlock(toMap({5, 3}), Node::BLOCK_PARTY_WALK);
  // A uid other than 0 makes this a player. The 5000 ms are far more than the two steps need, so
  // it is the block that ends the walk one tile early.
  const auto player = put(kGuest, {3, 3}, 1, 77);
  player->walkByPath({{3, 3}, {4, 3}, {5, 3}});
  player->updateFrame(5000);
  EXPECT_EQ(player->getPos(), (RoomTile{4, 3}));
  EXPECT_EQ(player->getAction(), "walk");  // the party says what the player does now
}

// --- Actions

TEST_F(ActorTest, AnActionTakesThePlaceOfTheOneBefore) {
  // Three actors in a row from back to front, so a new figure that was merely added on top would
  // be noticed: it has to take index 1, where the old one was.
  const auto back = put(kGuest, {2, 2}), actor = put(kGuest, {3, 3}), front = put(kGuest, {4, 4});
  const struct {
    const char* action;
    int direction;
    double scale;
  } cases[] = {{"walk", 0, -1}, {"walk", 1, 1}, {"stand", 2, 1}, {"stand", 3, -1}};
  for (const auto& c : cases) {
    actor->setAction(c.action, c.direction);
    EXPECT_EQ(map->layerObj().count(), 3);
    EXPECT_EQ(map->layerObj().indexOf(actor->getCurrAction()), 1);
    EXPECT_EQ(actor->getCurrAction()->scaleX(), c.scale) << c.action << c.direction;
  }
  const auto* shown = actor->getCurrAction();
  // With only sit_b_1 to show, the figure on display stays the same object, but the new direction
  // is still remembered.
  actor->setAction("sit_b", 2);  // was not drawn from behind
  EXPECT_EQ(actor->getCurrAction(), shown);
  EXPECT_EQ(actor->getDir(), 2);
  EXPECT_FALSE(actor->isFlip());
}

TEST_F(ActorTest, FurnitureSaysWhereItsPeopleAre) {
  const auto seat = make<rt::Container>();
  const auto actor = put(kGuest, {3, 3});
  // Off the map, but still held by the test, the figure can be given to another container. From
  // then on each new figure takes over the parent and position of the last, and not a place worked
  // out from the tile.
  map->removeActor(actor);
  actor->setAction("sit_b", 1);
  seat->add(Ref<rt::DisplayObject>(actor->getCurrAction()));
  actor->getCurrAction()->setPosition(-30, -15);
  const auto mask = make<rt::Picture>(rt::PictureData::create(20, 20, 0xFFFFFFFF));
  actor->getCurrAction()->setMaskBitmap(mask);
  actor->setAction("stand", 0);
  EXPECT_EQ(actor->getCurrAction()->parent(), seat.get());
  EXPECT_EQ(figureAt(actor), (MapPoint{-30, -15}));
  // This is the action whose figure was given the mask above, so it shows that coming back to it
  // does not bring the mask back.
  actor->setAction("sit_b", 1);
  EXPECT_EQ(actor->getCurrAction()->maskBitmap(), nullptr);  // the next seat may have none

  map->addActorExisted(actor, {5, 5}, 1);
  EXPECT_EQ(actor->getCurrAction()->parent(), &map->layerObj());
  EXPECT_EQ(figureAt(actor), middleOf({5, 5}));
}

// --- Looks

TEST_F(ActorTest, AStandInIsSeenUntilTheLookArrives) {
  const auto actor = put(kLate, {3, 3});
  ASSERT_TRUE(until([&] { return lookShown(actor) == kMan; }));
  // Nothing is asked for again here: the request that put() started has to find the pack once it
  // is there.
  ship(packOf(kLate), lookOf(kLate));
  ASSERT_TRUE(until([&] { return lookShown(actor) == kLate; }));
  EXPECT_EQ(shared.getActorData(kMan), nullptr);  // nobody looks like that any more
  actor->setAction("stand_w", 1);
  EXPECT_EQ(lookShown(actor), kLate);
}

TEST_F(ActorTest, ALookThatArrivesTooLateIsDropped) {
  const auto actor = put(kLate, {3, 3});
  // Gives the request for the missing look time to start before the view changes, so that it is
  // really under way when it becomes outdated.
  frames();
  actor->changeView(kGuest);
  actor->resetAction();
  ship(packOf(kLate), lookOf(kLate));
  bool arrived = false;
  Scope scope;
  // A second request for the same pack tells the test when it can be read. Two more frames then
  // give the outdated look its chance to appear wrongly.
  MobileLoaderManager::getBinaryLoader(scope, packOf(kLate), [&](const rt::Bytes&) { arrived = true; });
  ASSERT_TRUE(until([&] { return arrived; }));
  frames(2);
  EXPECT_EQ(lookShown(actor), kGuest);
  // No row has this id, so the change is refused and the actor keeps the look it has.
  actor->changeView(9999);
  EXPECT_EQ(actor->getResID(), kGuest);
}

TEST_F(ActorTest, ALookIsKeptWhileSomebodyHasIt) {
  auto one = put(kGuest, {3, 3}), other = put(kGuest, {4, 4});
  frames(2);
  EXPECT_EQ(one->getCurrAction()->animation().data(), other->getCurrAction()->animation().data());
  map->removeActorReal(one);
  EXPECT_NE(shared.getActorData(kGuest), nullptr);
  // The test still holds both actors, so it is their removal from the map, not their end, that
  // gives the look back.
  map->removeActorReal(other);
  EXPECT_EQ(shared.getActorData(kGuest), nullptr);
}

TEST_F(ActorTest, PicturesOfActionsNotShownForLongAreGivenBack) {
  const auto actor = put(kGuest, {3, 3});
  frames(2);
  // A weak reference, so that the test itself does not keep the picture alive.
  const WeakRef<rt::PictureData> standing = actor->getCurrAction()->animation().data();
  for (const auto& [action, direction] : {std::pair{"stand", 2}, {"walk", 1}, {"walk", 2}}) {
    actor->setAction(action, direction);
  }
  EXPECT_FALSE(standing.expired());
  // Up to here four actions have been shown: stand and walk, in directions 1 and 2. The fifth
  // pushes out the one shown longest ago, stand in direction 1.
  actor->setAction("sit_b", 1);
  EXPECT_TRUE(standing.expired());
  actor->setAction("stand", 1);
  EXPECT_EQ(lookShown(actor), kGuest) << "read again";
}

TEST_F(ActorTest, ABrokenLookShowsADarkFigure) {
  PackMaker pack;
  pack.picture("p23_stand_1", 10, 10);
  // The table promises three frames and ends before the first. The sheet is only 10 high, so a
  // figure of more than 50 cannot come from this pack.
  pack.data("p23_stand_1con", numbers({0, 5, 10, 3}));
  ship(packOf(kBroken), pack.file());
  const auto actor = put(kBroken, {3, 3});
  frames(2);
  EXPECT_GT(actor->getCurrAction()->animation().height(), 50);
  EXPECT_THAT(traced, testing::HasSubstr("no figure p23_stand_1"));
}

TEST(ActionAniData, ReadsNothingBeyondItsTableAndSheet) {
  const auto sheet = rt::PictureData::create(20, 10, 0, 1);
  constexpr int kMost = std::numeric_limits<std::int32_t>::max();
  const struct {
    std::vector<std::int32_t> table;
    // Each frame takes eight numbers after the first four, so two frames need 20. The fourth case
    // has 14 and is broken; the huge and negative counts must be caught before anything is sized
    // by them.
    int frames;  // 0: broken
  } cases[] = {
      {{0, 5, 9, 2, 80, 0, 0, 0, 10, 10, 0, 0, 80, 0, 1, 2, 10, 10, 10, 0}, 2},
      {{0, 5, 9, 1, 80, 0, 0, 0, 10, 10, kMost, 0}, 1},  // the sum would wrap around
      {{0, 5, 9, 1, 80, 0, 0, 0, -1, 10, 0, 0}, 0},
      {{0, 5, 9, 2, 80, 0, 0, 0, 10, 10, 0, 0, 80, 0}, 0},  // ends early
      {{0, 5, 9, kMost, 80, 0, 0, 0, 10, 10, 0, 0}, 0},
      {{0, 5, 9, -1, 80, 0, 0, 0, 10, 10, 0, 0}, 0},
      {{0, 5, 9, 0}, 0},
      {{0, 5}, 0},
      {{}, 0},
  };
  for (const auto& c : cases) {
    // A table without frames and a broken one both come out as 0 in this loop. The check on an
    // empty table further down tells them apart, because it reads through the result.
    const auto action = ActionAniData::read(numbers(c.table), sheet);
    EXPECT_EQ(action ? action->numFrames : 0, c.frames) << testing::PrintToString(c.table);
  }
  const auto good = ActionAniData::read(numbers(cases[0].table), sheet);
  EXPECT_EQ(good->hotPoint, (rt::Point{5, 9}));
  EXPECT_EQ(good->frameData->at(1).offsetY, 2);
  EXPECT_EQ(good->frameData->at(1).posX, 10);
  EXPECT_EQ(ActionAniData::read(numbers({0, 5, 9, 0}), sheet)->numFrames, 0) << "empty, not broken";

  // Only what lies on the sheet is shown, and it stays where it was.
  const auto cut = ActionAniData::read(
      numbers({0, 5, 9, 2, 80, 0, 3, 3, 10, 10, 15, 2, 80, 0, 0, 0, 8, 30, -2, -5}), sheet);
  // The sheet is 20 by 10. The first frame starts at 15, 2, which leaves 5 by 8 of its 10 by 10.
  // The second starts at -2, -5: it loses 2 on the left and 5 at the top, its offsets grow by as
  // much, and the 25 rows left are cut to the sheet's 10.
  const auto &right = cut->frameData->at(0), &around = cut->frameData->at(1);
  EXPECT_THAT((std::array{right.offsetX, right.posX, right.width, right.height}), ElementsAre(3, 15, 5, 8));
  EXPECT_THAT((std::array{around.offsetX, around.posX, around.width}), ElementsAre(2, 0, 6));
  EXPECT_THAT((std::array{around.offsetY, around.posY, around.height}), ElementsAre(5, 0, 10));
}

struct Wardrobe : IDressUp {
  std::uint32_t worn = 1;
  std::uint32_t avatarId() const override { return worn; }
};

TEST_F(ActorTest, ThePlayerChangesClothesWhereTheyStand) {
  GameUser user;
  Wardrobe wardrobe;
  InterfaceMgr::g_user = &user;
  InterfaceMgr::dressup = &wardrobe;
  map->createMap(1, 12, 12);
  OwnAvatar avatar;
  fire(EventDef::GENERATOR_WORKER);
  fire(EventDef::UI_DRESSUP_UPDATE);  // before the first look has come
  ASSERT_TRUE(until([&] { return lookShown(avatar.actor()) == kGuest; }));
  wardrobe.worn = 2;
  fire(EventDef::UI_DRESSUP_UPDATE);
  EXPECT_TRUE(until([&] { return lookShown(avatar.actor()) == kMan; }));
  // Both globals point to locals of this test and are cleared before those go.
  InterfaceMgr::dressup = nullptr;
  InterfaceMgr::g_user = nullptr;
}

// --- States

std::vector<std::string> told;

// Stays for a second and then asks to be replaced from its own timer. It notes each step in told,
// which lies outside the fixture because the states are made from their registered type and not by
// the test.
struct Busy : AbstractActorState {
  using AbstractActorState::AbstractActorState;
  int getStateID() const override { return 90; }
  void startState(const std::any& parms) override {
    // The value has to be a std::string; any_cast throws for anything else, a plain literal
    // included.
    told.push_back("start " + std::any_cast<std::string>(parms));
    rt::Runtime::current().timers().after(scope_, 1000, [this] {
      actor_->gotoState(91, std::string("tired"));
      // gotoState() has ended this state by now and it has no actor any more. The object must
      // still exist, since this line reads its member.
      told.push_back(actor_ ? "still busy" : "done");
    });
  }
  void endState(int next, const std::any& parms) override {
    told.push_back("end for " + std::to_string(next) + " " + std::any_cast<std::string>(parms));
    AbstractActorState::endState(next, parms);
  }
};

/// Goes on to something else at once.
struct Undecided : AbstractActorState {
  using AbstractActorState::AbstractActorState;
  int getStateID() const override { return 91; }
  void startState(const std::any&) override { actor_->gotoState(12345); }
};

TEST_F(ActorTest, OneStateEndsBeforeTheNextBegins) {
  ActorStateID::regist<Busy>(90);
  ActorStateID::regist<Undecided>(91);
  told.clear();
  const auto actor = put(kGuest, {3, 3});
  actor->gotoState(90, std::string("fresh"));
  EXPECT_EQ(actor->getStateID(), 90);
  // Enough for the timer at 1000 ms. State 90 gives way to 91, which at once asks for 12345 while
  // it is still starting. As that id is not registered, the actor is left with STATE_NONE, which
  // is a state object and not null.
  pass(1100);
  EXPECT_THAT(told, ElementsAre("start fresh", "end for 91 tired", "done"));
  ASSERT_NE(actor->getState(), nullptr);  // nobody registered that one
  EXPECT_EQ(actor->getStateID(), ActorStateID::STATE_NONE);

  actor->gotoState(90, std::string("again"));
  actor->killState();
  told.clear();
  // Longer than the timer would need, so silence shows that it went with the killed state.
  pass(2000);
  EXPECT_THAT(told, testing::IsEmpty());
}

// --- Effects

TEST_F(ActorTest, AnEffectIsShownAsOftenAsAsked) {
  PackMaker pack;
  pack.picture("sparks", 8, 8);
  ship("res/effect/sparks.pack", pack.file());
  const auto layer = make<rt::Container>();
  GeneralEffect effect(layer);
  effect.setDelay(1000);
  effect.setPlayTimes(2);
  effect.setWaitTime(500);
  effect.loadRes("res/effect/sparks.pack");
  ASSERT_TRUE(until([&] { return layer->count() == 1; }));
  std::string seen;
  // Shown for 1000 ms, away for 500, shown for 1000 again. The looks at 250, 750, 1250 and so on
  // fall well away from each change, giving two hits, a gap, two hits and then nothing.
  for (int i = 0; i < 8; ++i) {
    pass(i == 0 ? 250 : 500);
    seen += layer->count() ? "x" : ".";
  }
  EXPECT_EQ(seen, "xx.xx...");

  effect.setPlayTimes(5);
  effect.loadRes("res/effect/sparks.pack");
  EXPECT_EQ(layer->count(), 1);
  effect.stop();
  // Five rounds would last 7000 ms, so the layer is empty here because of stop() and not because
  // the effect ran out.
  pass(3000);
  EXPECT_EQ(layer->count(), 0);
}

TEST_F(ActorTest, AFigureThatCouldNotBeHadIsAskedForAgain) {
  const auto figure = make<Avatar>("p7");
  int shown = 0;
  const auto note = [&shown](const Ref<Avatar>&) { ++shown; };
  figure->loadShowPack(note);
  ASSERT_TRUE(until([&] { return traced.find("load file error") != traced.npos; }));
  ship("res/actor/p7.pack", lookOf(7));
  // The failure has dropped the first call, so only this one is answered. Had both been kept,
  // shown would go from 0 to 2 in one go and never be seen as 1.
  figure->loadShowPack(note);
  EXPECT_TRUE(until([&] { return shown == 1; }));
}

}  // namespace
}  // namespace velora
