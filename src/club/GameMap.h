#pragma once

// The club on the screen: the player's own, a friend's, or a party room.
//
// One map serves them all. createMap() makes an empty room; then come floor, wall, door, furniture and
// people. While the scene runs, the map moves people and furniture once a frame and keeps them in the order
// in which they hide each other.
//
// From back to front it shows the surroundings, the floor, the building grid, the walls, everything that
// stands in the club (layerObj), and above all that the names, icons and drops (layerWrapperObject). The map
// itself is scrolled and zoomed.
//
// It is also the grid of the room's tiles: see TileGrid for blocks and ways.

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "app/InterfaceMgr.h"
#include "club/DepthOrder.h"
#include "club/Furniture.h"
#include "club/FurnitureLimits.h"
#include "club/MapActor.h"
#include "club/TileGrid.h"
#include "features/building/decoration.schema.h"

namespace velora {

class Diagram;
class GameFloor;
class GameWall;
class Surroundings;

/// The light show of the dance floors.
struct IFrnDanceMgr {
  virtual ~IFrnDanceMgr() = default;
  virtual void addFrnDance(Furniture&) {}
  virtual void removeFrnDance(Furniture&) {}
};

/// The coloured lights on the walls.
struct ILightEffect {
  virtual ~ILightEffect() = default;
  /// Hangs them up anew, for the present room.
  virtual void create() {}
  virtual void beginColorDance(int /*ticks*/) {}
};

class GameMap : public rt::Container, public TileGrid, public IClubScene {
 public:
  GameMap();
  ~GameMap() override;

  /// What those who build on the map give it, before the first scene.
  struct Makers {
    /// A person of this kind; `uin` is the player whom it stands for, or 0.
    std::function<Ref<MapActor>(int npcID, std::uint64_t uin)> actor;
    std::function<std::unique_ptr<IFrnService>(Furniture&)> service;  // none for a piece that serves nobody
    std::function<std::unique_ptr<IFrnWork>(Furniture&)> work;
    std::function<void()> removeAllActorData;  // drops the pictures that people share
  };
  Makers makers;
  Slot<IFrnDanceMgr> danceMgr;
  Slot<ILightEffect> lightEff;

  // --- The scene

  /// An empty room of so many tiles, shown from its usual side.
  void createMap(int background, int width, int height) override;
  /// Stops the scene.
  void reset();
  bool gameRunning() const { return running_; }
  /// Neither a friend's club nor a party room.
  static bool isOwnClub() {
    return InterfaceMgr::g_buddy->isAtHome() && !InterfaceMgr::g_partyState->isInParty();
  }
  /// Other surroundings: a scene's number or that of a background item.
  void changeBG(int background);
  int bgID() const { return bgID_; }

  /// Each takes the number of a decoration. 0 leaves what is there.
  void changeFloor(int floorID);
  void changeStateRoomFloor(int room, int floorID);
  void changeWall(int wallID);
  void changeDoor(int doorID);
  int getFloorID() const { return floorID_; }
  int getWallID() const { return wallID_; }
  int getDoorID() const { return doorID_; }

  GameFloor& gameFloor() const { return *floor_; }
  GameWall& gameWall() const { return *wall_; }
  rt::Container& layerObj() const { return *objects_; }
  rt::Container& layerWrapperObject() const { return *wrappers_; }

  // --- The view

  /// Where a tile's middle lies, for what is placed on the layers, and on the stage.
  static MapPoint tileToScreen(MapTile tile) { return tileToPoint(tile); }
  rt::Point tileToStage(RoomTile tile) const;
  MapTile screenToTile(rt::Point stage) const;

  static constexpr double kLargestScale = 3;
  double scale() const { return scaleX(); }
  /// All of these go as far as the scene does, which always covers the stage.
  void moveView(double dx, double dy) { scrollTo({x() + dx, y() + dy}); }
  /// Zooms about a place of the stage, which stays where it is.
  void zoom(rt::Point stage, double factor) { show(fromStage(stage), stage, scale() * factor); }
  void moveCenter() override;
  void moveActorCenter(const MapActor& actor);
  /// Zooms so that a club fills the stage.
  void setMapScale() override;
  /// Zooms out as far as it takes to see so much ground with its walls, below the counters.
  void showWhole(TileSize ground);

  // --- People

  Ref<MapActor> addActor(int npcID, RoomTile tile, int direction, std::uint64_t uin = 0);
  /// Puts back one who left for a while.
  void addActorExisted(const Ref<MapActor>& actor, RoomTile tile, int direction);
  /// For a while: the person keeps its state.
  void removeActor(const Ref<MapActor>& actor);
  /// For good.
  void removeActorReal(const Ref<MapActor>& actor);
  void removeActorByUin(std::uint32_t uin);
  void removeAllActor();
  const std::vector<Ref<MapActor>>& getActorList() const { return actors_; }

  // --- What floats above: wrappers and drops

  void addWrapper(const Ref<rt::DisplayObject>& wrapper);
  void removeWrapper(rt::DisplayObject* wrapper);
  void switchWrapperTopmost(rt::DisplayObject* wrapper);
  void addDropObject(const Ref<rt::DisplayObject>& drop);
  void removeDropObject(rt::DisplayObject* drop) { removeWrapper(drop); }

  // --- What lies under a finger: the front-most with a solid pixel there, or none

  Ref<MapActor> getHitActor(rt::Point stage, bool onlyVampires = false);
  Ref<Furniture> getHitFurniture(rt::Point stage);

  // --- Furniture of the club room

  /// Whether a piece may stand there. Says no for a decoration that the table doesn't have.
  bool canAddFurniture(int id, RoomTile tile, int direction) const;
  /// None when it may not stand there.
  Ref<Furniture> addFurniture(int id, RoomTile tile, int direction);
  /// Puts a piece down again, also where it may not stand; it blocks nothing there.
  void addFurnitureExisted(const Ref<Furniture>& piece, RoomTile tile, int direction);
  /// False when it isn't in the club. Without `realRemove` it can be put down again.
  bool removeFurniture(const Ref<Furniture>& piece, bool realRemove = true);
  void removeAllFurniture();
  const std::vector<Ref<Furniture>>& getFurnitureList() const { return furniture_; }
  bool isFrnInFrnList(const Furniture* piece) const;
  /// The first of this decoration.
  Ref<Furniture> findFurniture(int id) const;
  /// Those of a type that can serve one more guest.
  std::vector<Ref<Furniture>> findFurnitureType(int typeID) const;
  /// What stands here, for FurnitureLimits.
  FurnitureRows furnitureRows() const;
  int counterNum() const;
  int getDanceStopNum() const;

  /// Pieces of the private rooms stand in the club, but their rooms keep the lists.
  Ref<Furniture> addFurnitureSRoom(int id, RoomTile tile, int direction);
  void removeSRoomFrn(const Ref<Furniture>& piece, bool realRemove = true);

  /// Shows all pieces again.
  void unHideAllFrn();
  /// Only what stands along the back walls stays while vampires are fought. unHideAllFrn() ends it.
  void hideFurnitureVWar();

  /// Lays out a stored club in an empty room. What may not stand where it was stored is shown there all the
  /// same and blocks nothing.
  void onDecoration(const cspkg::CSClubDecorationList& list) override;
  /// The club as it is stored: every piece, floor, wall, door, and what came from the store and isn't known
  /// here. ClubContent keeps it and puts it back.
  cspkg::CSClubDecorationList getDecoration() const;
  void checkFurnitureTimeout() override;
  int getAllFrnComfort() const override;
  void showEffects(bool shown) override;

  // --- How many pieces a club may hold; see FurnitureLimits

  /// Whether so many more of this kind may come in. With `isShowLog` the player is told why not.
  bool checkFurnitureMax(int subTypeID, int typeID, bool isShowLog, int more = 1);
  /// Whether the club may be saved as it is. The player is told why not.
  bool checkFurnitureLimit();
  /// Remembers a piece of a kind that is full, so that lists show it; false when there is one already.
  bool setObject(const Ref<Furniture>& piece);
  void clearObjectList() { full_.clear(); }

  // --- The building grid

  /// Shows the grid.
  void getDialogMap();
  Diagram& diagram() const { return *diagram_; }

  // --- Ways

  /// To a tile somewhere in the room; mostly there is one. Tiles before `least` on either axis are left out.
  Path getRandomPath(RoomTile start, int least = 1) const;
  /// Works out how guests get from the entrance to the nearest counter, and back.
  void genMinBarPath();
  const Path& minBarPath() const { return barPath_; }
  const Path& minBarPathBack() const { return barPathBack_; }
  const Ref<Furniture>& minBar() const { return bar_; }
  /// After a change to the staff, and when the club runs again after it was furnished.
  void batchFrn() { genMinBarPath(); }
  void batchAllFrn() { genMinBarPath(); }
  /// When the club is going to be furnished: all pieces can be seen.
  void unbatchFrn();

  // --- For the map's own parts

  /// A piece stands elsewhere, or looks otherwise.
  void depthChanged() { depthStale_ = true; }
  /// A piece of the club has its pictures.
  void checkLoadOver();

 private:
  void created() override;
  void scrollTo(rt::Point wanted);
  /// Shows a point of the map at a place of the stage.
  void show(rt::Point point, rt::Point stage, double wantedScale);
  void mapLoop();
  void sortObjects();
  void arrange(const std::vector<int>& order);
  bool isOnMap(const Ref<MapActor>& actor) const;
  void takeOff(MapActor& actor);
  /// The piece stands on its tile: shows it.
  void putDown(const Ref<Furniture>& piece);
  void takeOff(const Ref<Furniture>& piece, bool realRemove);
  /// Puts in one decoration of a stored club.
  void addStored(const cspkg::CSClubDecorationItem& item);

  rt::Point stageSize_;  // as the view knows it
  bool running_ = false;
  std::int64_t lastUpdate_ = 0;
  int bgID_ = 0;
  int floorID_ = 0, wallID_ = 0, doorID_ = 0;
  mutable int ownComfort_ = 0;
  bool loading_ = false;

  Ref<Surroundings> surroundings_;
  Ref<rt::Container> gridLayer_, objects_, wrappers_, moveGuide_;
  Ref<GameFloor> floor_;
  Ref<GameWall> wall_;
  std::unique_ptr<Diagram> diagram_;

  std::vector<Ref<Furniture>> furniture_;
  std::vector<Ref<MapActor>> actors_;
  std::vector<cspkg::CSClubDecorationItem> unknown_;
  std::map<std::pair<int, int>, Ref<Furniture>> full_;

  DepthOrder depth_;
  std::vector<const rt::DisplayObject*> sorted_;  // by their numbers in depth_: furniture, then people
  std::size_t fixed_ = 0;                         // how many of them are furniture
  std::vector<Ground> feet_;
  bool depthStale_ = true, orderStale_ = true;

  Path barPath_, barPathBack_;
  Ref<Furniture> bar_;

  Scope scope_;
};

}  // namespace velora
