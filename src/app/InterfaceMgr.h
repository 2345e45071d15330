#pragma once

// The registry through which every part of the game reaches the long-lived managers.
//
//   user().addMoney(50);
//   if (InterfaceMgr::g_buddy->isAtHome()) ...
//
// A field is never empty. Until a feature puts its manager there, calls find one that answers "nothing yet":
// the interfaces below say what the others ask of it. Features put theirs in by JoinsGame.h; what the game
// itself owns comes from start/VantorMobile.h.

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Scope.h"

namespace cspkg {
struct CSClubDecorationList;
}  // namespace cspkg

namespace velora {

class Furniture;

/// Where a manager stands. T's own functions do nothing; a feature's manager derives from it.
template <class T>
class Slot {
 public:
  T* operator->() const {
    static T nothingYet;
    return manager_ ? manager_ : &nothingYet;
  }
  Slot& operator=(T* manager) {
    manager_ = manager;
    return *this;
  }
  explicit operator bool() const { return manager_ != nullptr; }

 private:
  T* manager_ = nullptr;
};

struct IGameBuddy {
  virtual ~IGameBuddy() = default;
  /// Whether the club that is shown is the player's own.
  virtual bool isAtHome() const { return true; }
};

struct IExchangeManager {
  virtual ~IExchangeManager() = default;
  virtual void checkExchangeTips(int /*itemID*/) {}
  virtual int getExchangeComfort() const { return 0; }
};

/// The garden beside the club, in which close friends help each other. What grows there is known in every
/// game, also while nobody shows it.
struct IGarden {
  virtual ~IGarden() = default;
  /// The comfort of the flowers on show.
  virtual int getComfortAdd() const { return 0; }
  /// How many tiles its pots reach out from the club's left front edge; 0 while there are none to be seen.
  virtual int getDepth() const { return 0; }
};

struct IStateRoomMgr {
  virtual ~IStateRoomMgr() = default;
  virtual void createStateRoomDec() {}
  virtual int getComfortAdd() const { return 0; }
  virtual double getComfortPerAdd() const { return 1; }
  /// Calls with each piece of furniture of a private room, 0 to 2.
  virtual void eachSRoomFrn(int /*room*/, const std::function<void(Furniture&)>&) {}
  virtual int getStateRoomUnlockNum() const { return 0; }
  /// Asks whether to pay, and unlocks the next room.
  virtual void sendUnlockSRoom() {}
};

struct IBusinessFrnManager {
  virtual ~IBusinessFrnManager() = default;
  virtual void sendRepair(std::uint32_t /*uid*/) {}
  /// False when nothing was sent.
  virtual bool sendGetMoney(std::uint32_t /*uid*/) { return false; }
};

struct IPartyState {
  virtual ~IPartyState() = default;
  virtual bool isInParty() const { return false; }
  /// Whether it is a party room that is being furnished.
  virtual bool isDecorateParty() const { return false; }
};

struct IHireManager {
  virtual ~IHireManager() = default;
  virtual int hireComfort() const { return 0; }  // hundredths of a percent
  virtual int sylexAdd() const { return 0; }
  /// Takes the guard and the waiter off the club's floor.
  virtual void removeAllHireActor() {}
  /// Whether the player's own figure stands behind a counter of the club that is shown.
  virtual bool isOwnerAtWork() const { return false; }
};

struct ITaskManager {
  virtual ~ITaskManager() = default;
  /// Whether a new player's first steps are being shown.
  virtual bool guiding() const { return false; }
  /// The step that they are shown, 0 for none.
  virtual int getNewbieTaskID() const { return 0; }
  virtual void finishCurrTask() {}
};

struct IUnlockNPCManager {
  virtual ~IUnlockNPCManager() = default;
  virtual void checkNewUnlockNPC() {}
};

struct IDressUp {
  virtual ~IDressUp() = default;
  /// The outfit that the player wears; 0 while there is no character.
  virtual std::uint32_t avatarId() const { return 0; }
  /// An outfit is the player's, until the server's time comes to `endUseTime`; 0 for ever.
  virtual void addToAvatar(std::uint32_t /*outfit*/, std::uint32_t /*endUseTime*/) {}
};

struct IBag {
  virtual ~IBag() = default;
  virtual void useItem(std::uint32_t /*itemID*/) {}
  /// Shows the box that sells it.
  virtual void buyItem(std::uint32_t /*itemID*/) {}
};

/// What floats over people's heads and can be tapped.
struct IHeadIconMgr {
  virtual ~IHeadIconMgr() = default;
  /// Collects as many hearts and rating stars as the stamina allows.
  virtual void collectAll(int /*stamina*/) {}
};

struct INPCGenerator {
  virtual ~INPCGenerator() = default;
  /// Whether this friend stands in the club already, as a guest or at work.
  virtual void setFriendInScene(std::uint32_t /*uin*/, bool) {}
  /// Scatters guests over the floor, as after a party.
  virtual void createRandomActor(int /*guests*/ = 3, int /*tries*/ = 10) {}
};

/// The vampires who come as guests when the day's rating is high enough.
struct IVampireGuests {
  virtual ~IVampireGuests() = default;
  /// A star has brought this one, who is going to spend so much.
  virtual void vampireCame(std::uint32_t /*id*/, std::uint32_t /*money*/) {}
};

/// The club on the screen, as far as the player's state sets it up.
struct IClubScene {
  virtual ~IClubScene() = default;
  /// An empty room of so many tiles. A background is a scene's number or that of an item.
  virtual void createMap(int /*background*/, int /*width*/, int /*height*/) {}
  /// Puts floor, wall, door and furniture in.
  virtual void onDecoration(const cspkg::CSClubDecorationList&) {}
  /// The usual view of a club.
  virtual void moveCenter() {}
  /// Fits it to the stage.
  virtual void setMapScale() {}
  /// The comfort of all that stands in the player's own club.
  virtual int getAllFrnComfort() const { return 0; }
  /// Takes pieces whose time has run out off the floor.
  virtual void checkFurnitureTimeout() {}
  /// Whether furniture moves and the dance floor shines.
  virtual void showEffects(bool) {}
};

/// The boxes in which the game tells and asks things. Contents are marked-up text.
struct IMessageBoxes {
  virtual ~IMessageBoxes() = default;
  virtual void showUIOK(const std::string& /*content*/) {}
  /// The question goes when its scope ends.
  virtual void showUIYesNo(Scope&, const std::string& /*content*/, std::function<void()> /*onYes*/,
                           std::function<void()> /*onNo*/ = {}) {}
  /// Says it in passing, without a box to close.
  virtual void say(const std::string& /*plain*/) {}
  /// Says that stamina is missing, and offers the potion.
  virtual void showAddSpUI(const std::string& /*content*/) {}
};

/// What the player sees between signing in and standing in the club.
struct IEntrance {
  virtual ~IEntrance() = default;
  /// Covers the screen, shows how far the game's pictures have come, and tells whether they could be had.
  virtual void loadMainUI(std::function<void(bool loaded)> done) { done(true); }
  /// Uncovers the screen, shows the display over the club, calls `fun`, then lets a new player choose a
  /// character.
  virtual void startTimer(bool /*isNewUser*/, std::function<void()> fun) { fun(); }
  /// Shows the sign-in dialog, the first time or again.
  virtual void backToLogin() {}
};

/// Boxes that must not overlap: each comes up when the one before has closed.
struct IShowList {
  virtual ~IShowList() = default;
  virtual void levelUp(int /*level*/) {}
  /// Money that the club earned while the player was away, to be collected from the floor.
  virtual void welcomeBack(std::uint32_t /*money*/, std::uint32_t /*experience*/) {}
};

struct IController {
  enum State {
    NORMAL = 0,
    SELECT,  // from here to MOVING the club is being furnished
    SELECTED,
    NO_PLACE,
    MOVING,
    PARTY
  };
  virtual ~IController() = default;
  virtual int state() const { return NORMAL; }
  /// While the club is furnished, nobody is in it.
  bool isBuilding() const { return state() >= SELECT && state() <= MOVING; }
  /// As if the device had been shaken.
  virtual void emuShake() {}
};

class Channel;
class Controller;
class EzDialogController;
class GameConfig;
class GameManager;
class GameUser;
class LoadWndProcessWindow;
class MusicLogic;
class NetworkChecker;
class GameMap;
class FrnResManager;
class SharedActorDataMgr;
class UIManager;
class ModuleLoader;

struct InterfaceMgr {
  // Of the game itself. Set before anything else runs.
  inline static NetworkChecker* g_netWorkState = nullptr;
  inline static GameConfig* g_config = nullptr;
  inline static GameManager* g_client = nullptr;
  inline static GameUser* g_user = nullptr;
  inline static GameMap* g_map = nullptr;
  inline static FrnResManager* g_frnResManager = nullptr;
  inline static SharedActorDataMgr* g_sharedActorResMgr = nullptr;
  inline static Channel* g_channel = nullptr;
  inline static MusicLogic* g_music_mobile = nullptr;
  inline static EzDialogController* g_nuiDialog = nullptr;
  inline static LoadWndProcessWindow* g_dlg = nullptr;
  inline static UIManager* g_ui = nullptr;
  inline static ModuleLoader* g_mdLoader = nullptr;

  // Of the features.
  inline static Slot<IGameBuddy> g_buddy;
  inline static Slot<IExchangeManager> g_exchangeManager;
  inline static Slot<IStateRoomMgr> g_stateRoomMgr;
  inline static Slot<IGarden> g_garden;
  inline static Slot<IBusinessFrnManager> g_businessFrnMgr;
  inline static Slot<IPartyState> g_partyState;
  inline static Slot<IHireManager> g_hire;
  inline static Slot<ITaskManager> g_task;
  inline static Slot<IUnlockNPCManager> g_unlockNPC;
  inline static Slot<IDressUp> dressup;
  inline static Slot<IController> g_controller;
  inline static Slot<IBag> g_bag;
  inline static Slot<IHeadIconMgr> g_headIcons;
  inline static Slot<INPCGenerator> g_npcGenerator;
  inline static Slot<IVampireGuests> g_vampireGuests;
  inline static Slot<IShowList> g_showlist;
  inline static Slot<IClubScene> g_scene;
  inline static Slot<IMessageBoxes> g_boxes;
  inline static Slot<IEntrance> g_entrance;
};

/// The player, and the map of the club that is shown.
inline GameUser& user() {
  return *InterfaceMgr::g_user;
}
inline GameMap& map() {
  return *InterfaceMgr::g_map;
}

}  // namespace velora
