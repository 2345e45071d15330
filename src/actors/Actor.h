#pragma once

// A person in the club: a guest, a member of the staff, a vampire, a visiting friend, a player at a party.
//
// A person is built from the number of its look (its row in the table of figures, which also says how people
// of this kind move). It stands on a tile, faces one of four directions and shows one action, over and over,
// until it is given another one. Its pictures may come later than itself: see ActorLook.
//
// On the map its feet are in the middle of its tile, and the wrapper follows them. Inside a piece of
// furniture (a worker, or a guest who was seated) the furniture puts figure and wrapper where they belong.
//
// Directions: 0 and 1 lead to the lower right and lower left and show the person from the front, 2 and 3 to
// the upper left and upper right and show its back.
//
// A walk leads along tiles, half a second for each, however often updateFrame() is called. From half way on
// the person counts as standing on the next tile. A walk ends with a call: on its last tile, or where it was
// stopped.

#include <any>
#include <optional>

#include "actors/AbstractActorState.h"
#include "actors/ActorLook.h"
#include "actors/ActorOverlays.h"
#include "base/Signal.h"
#include "club/TileGrid.h"
#include "wire/UInt64.h"

namespace velora {

class GameMap;

class Actor : public ActorOverlays {
 public:
  enum Type {  // Profession of the row
    NPCTYPE_DJ = 1,
    NPCTYPE_DRINK,
    NPCTYPE_SECURITY,
    NPCTYPE_DANCE,
    NPCTYPE_WAITER,
    NPCTYPE_GUEST,
    NPCTYPE_M_VAMPIRE,
    NPCTYPE_E_VAMPIRE,
    NPCTYPE_UNLOCK_GUEST,
    NPCTYPE_BUSINESS_MAN,
    NPCTYPE_MIREL,
  };
  static constexpr int kTileTime = 500;  // ms for a tile of a walk

  /// Lets the map make its people of this class.
  static void serve(GameMap& map);

  /// Only with make<Actor>(). Nothing is shown before setPosDir() or setHost(), and setAction().
  explicit Actor(int npcID, std::uint64_t uid = 0);
  ~Actor() override;

  // --- Who it is

  /// Another look, at once for the type and with the next action for the figure. An unknown number changes
  /// nothing.
  void changeView(int npcID);
  int getResID() const { return look_.npcID(); }
  int getType() const { return look_.type(); }
  bool isVampire() const override { return getType() == NPCTYPE_E_VAMPIRE; }

  void setActorUID(std::optional<wire::UInt64> uid) { uid_ = uid.value_or(uid_); }
  wire::UInt64 getActorUID() const { return uid_; }
  std::uint32_t getUinKX() const override { return uid_.low(); }

  std::uint32_t unlockNPCID = 0;       // the special guest that it is, or 0
  std::uint32_t neutralVampireID = 0;  // the neutral vampire that it is, or 0
  std::uint32_t spyID = 0;             // the spy vampire that it is, or 0
  std::uint32_t spySetterID = 0;       // and the player who sent it

  // --- Where it is

  RoomTile getPos() const override { return pos_; }
  int getDir() const { return dir_; }
  /// A place somewhere on its tile, in tiles.
  rt::Point getRandomPos() const;
  /// Puts it on a tile, from where a walk goes on. With `forceStopWalking` the walk ends without its call,
  /// and the action goes on.
  void setPos(RoomTile tile, bool forceStopWalking = false);
  /// It will stand on the map.
  void setPosDir(RoomTile tile, int direction, rt::Container* layer) override;
  /// It will be shown inside a piece of furniture.
  void setHost(RoomTile tile, int direction, rt::Container* furniture);

  // --- What it does

  /// Shows an action. One that the look does not have in this direction leaves the figure as it is.
  void setAction(const std::string& name, int direction) override;
  /// Shows the last action again, after a change of the look.
  void resetAction() { setAction(actionName_, dir_); }
  const std::string& getAction() const { return actionName_; }
  bool haveActionName(const std::string& name) const { return look_.has({name, 1}); }
  /// Whether it is shown mirrored.
  bool isFlip() const { return dir_ == 0 || dir_ == 3; }
  /// Walks and stands with a tray.
  void setWaiterState(bool on = true) { waiterState_ = on; }
  bool isWaiter() const { return waiterState_; }
  /// Runs where it would walk.
  void setRun(bool on) { isRun_ = on; }

  // --- Walking

  using MoveOver = std::function<void(Actor&)>;
  /// False without a way there; then nothing changes.
  bool walkTo(RoomTile target, MoveOver moveOver = {});
  /// False for an empty path. A path that begins elsewhere is joined by the shortest way to its end. A tile that
  /// comes twice is a rest.
  bool walkByPath(const Path& path, MoveOver moveOver = {});
  /// Walks there and lets others pass: on each tile it looks for the way on anew, around them.
  bool walkAmongPeople(RoomTile target, MoveOver moveOver = {});
  /// Ends the walk where it is, or on the next tile.
  void stopWalk(bool quickStop = true);
  bool isWalking() const { return currRoadIndex_ >= 0; }
  /// The tiles of the present walk, or of the last one.
  const Path& getWalkPath() const { return roadLine_; }
  /// Where it will be from now on, one tile for each step.
  Path tilesAhead() const;
  void updateFrame(int elapsedMs) override;

  /// Loses its state, walks to the entrance and leaves.
  void kicked();
  /// Leaves the map for good.
  void exited();

  // --- What it wants

  void gotoState(int stateID, std::any parms = {});
  /// For the state that ends: starts the one that was asked for.
  void endStateOver(const std::any& parms);
  void killState() override;
  int getStateID() const;
  AbstractActorState* getState() const { return currState_.get(); }

  struct BuyWine {
    int id = 0, level = 0;
  };
  std::optional<BuyWine> buyWine;  // the drink that it ordered
  bool buyWineOK = false;          // and whether it was served and paid

  // --- Fighting

  /// The dead stay dead.
  void addHP(int delta);
  int getHP() const { return hp_; }
  Signal<Actor&> killed;
  WeakRef<Actor> attackFrom, attackTo;

  // --- What is seen

  ActorAction* getCurrAction() const override { return currAction_.get(); }
  /// Shows its wrapper in front of all others.
  void switchWrapperTopmost();

  void release() override;
  void removeActorData() override { look_.release(); }

 private:
  bool walk(const Path& path, bool letsPass, MoveOver moveOver);
  Path wayAmongPeople(RoomTile target) const;
  void lookAhead();
  void nextStep();
  void endWalk();
  bool endsAt(int roadIndex) const;
  MapPoint feet(int aheadMs) const;
  void place(int aheadMs = 0);
  void glide();
  void retire(Ref<AbstractActorState> state);

  ActorLook look_;
  wire::UInt64 uid_;

  RoomTile pos_;
  int dir_ = 1;
  WeakRef<rt::Container> layer_;   // of the map; none inside furniture
  WeakRef<rt::Container> parent_;  // where the next figure is shown
  Ref<ActorAction> currAction_;
  std::string actionName_;
  bool waiterState_ = false, isRun_ = false;

  Path roadLine_;
  int currRoadIndex_ = -1;  // the tile reached last; -1 when not walking
  RoomTile legStart_;       // where the way to the next tile began
  int legTime_ = 0;         // ms since then
  std::int64_t walkedAt_;   // when updateFrame() was called last
  bool needStop_ = false, letsPass_ = false;
  MoveOver moveOver_;

  Ref<AbstractActorState> currState_;
  int nextStateID_ = -1;
  int hp_ = 100;

  Scope scope_;
};

}  // namespace velora
