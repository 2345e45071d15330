#pragma once

// The registry through which every part of the game reaches the long-lived managers.
//
//   InterfaceMgr::g_user->addMoney(50);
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
struct CSCommericalFurnitureList;
struct CSFriend;
struct CSFriendEmploymentInfo;
struct CSMixingGlass;
struct CSTaskData;
struct CSWineCabinet;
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
  virtual void closeFriendBar() {}
  /// Leaves a friend's club.
  virtual void returnHome() {}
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
  /// The player has a close friend for the first time: that unlocks the garden.
  virtual void initFirstGarden() {}
  /// Somebody has used a potion, and may help friends so many more times.
  virtual void addHelps(std::uint32_t /*count*/) {}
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
  /// One of the two lists of friends is there, from which the rooms' guests are dressed.
  virtual void createGuestFriend(bool /*privateList*/) {}
};

struct IBusinessFrnManager {
  virtual ~IBusinessFrnManager() = default;
  virtual void onGetBusinessFrnInfo(const cspkg::CSCommericalFurnitureList&) {}
  /// Whether the piece waits for a repair.
  virtual bool isBroken(std::uint32_t /*uid*/) const { return false; }
  virtual void sendRepair(std::uint32_t /*uid*/) {}
  /// False when nothing was sent.
  virtual bool sendGetMoney(std::uint32_t /*uid*/) { return false; }
};

struct IPartyRooms {
  virtual ~IPartyRooms() = default;
  virtual bool isInParty() const { return false; }
  /// Whether it is a party room that is being furnished.
  virtual bool isDecorateParty() const { return false; }
};

struct IHireManager {
  virtual ~IHireManager() = default;
  /// Who works in the club of a friend whom the player visits. It counts for as long as that club is shown.
  virtual void onGetFriendHireInfo(std::uint32_t /*owner*/, const cspkg::CSFriendEmploymentInfo&) {}
  virtual int hireComfort() const { return 0; }  // hundredths of a percent
  virtual int sylexAdd() const { return 0; }
  /// Hires the best free friend, or an assistant, for the first vacant post.
  virtual void sendInnerAllHire() {}
  /// A vacant post; when all are filled, whose time ends next and in how many seconds.
  virtual void tellNextEnd(std::string& /*vacant*/, std::string& /*staff*/, int& /*seconds*/) {}
  /// Takes the guard and the waiter off the club's floor.
  virtual void removeAllHireActor() {}
  static constexpr int kPosts = 5;
  virtual int vacantPosts() const { return 0; }
  virtual bool hasLeadDancer() const { return false; }
  /// Whether the player's own figure stands behind a counter of the club that is shown.
  virtual bool isOwnerAtWork() const { return false; }
};

struct ITaskManager {
  virtual ~ITaskManager() = default;
  virtual void updateAllTask(const cspkg::CSTaskData&) {}
  /// Begins to show a new player around.
  virtual void checkNewbieTask() {}
  /// Whether a new player's first steps are being shown.
  virtual bool guiding() const { return false; }
  /// The step that they are shown, 0 for none.
  virtual int getNewbieTaskID() const { return 0; }
  virtual void finishCurrTask() {}
  /// The tasks that run now, without those that are done: what the HUD's strip shows.
  struct Running {
    std::uint32_t id;
    std::uint32_t icon;  // its picture's number
    bool finished;       // all conditions are met
    bool isNew;          // nobody has looked at it yet
  };
  virtual std::vector<Running> runningTasks() const { return {}; }
  /// Shows one of them, and takes it for seen.
  virtual void openTask(std::uint32_t /*id*/) {}
  /// One of the day's tasks, as it hangs over a member of the staff.
  struct Daily {
    std::uint32_t id;
    std::uint32_t icon;     // its picture's number
    std::string condition;  // the first one
    int done, needed;
    bool finishedToday;
  };
  /// The first, second or third of them that runs; none when there are fewer.
  virtual std::optional<Daily> getFireDairyTask(int /*n*/) const { return {}; }
};

struct IMsgGiftMgr {
  virtual ~IMsgGiftMgr() = default;
  /// Messages, gifts and news that wait for the player.
  virtual int getMsgNum() const { return 0; }
  /// Asks the server for all of them: something has been put there.
  virtual void sendGetAllMsg() {}
};

struct ISysMessageMgr {
  virtual ~ISysMessageMgr() = default;
  /// Notices that nobody has opened yet.
  virtual int getUnClickedNum() const { return 0; }
};

struct IUnlockNPCManager {
  virtual ~IUnlockNPCManager() = default;
  virtual void checkNewUnlockNPC() {}
};

struct IDressUp {
  virtual ~IDressUp() = default;
  /// The outfit that the player wears; 0 while there is no character.
  virtual std::uint32_t avatarId() const { return 0; }
  /// A new player has chosen a look: it is all that they own.
  virtual void initCharacterInfo(int /*sex*/, std::uint32_t /*outfit*/) {}
  /// An outfit is the player's, until the server's time comes to `endUseTime`; 0 for ever.
  virtual void addToAvatar(std::uint32_t /*outfit*/, std::uint32_t /*endUseTime*/) {}
  /// Whether the player owns an outfit for this theme of parties.
  virtual bool haveThemeDress(int /*theme*/) const { return false; }
};

struct IClubWine {
  virtual ~IClubWine() = default;
  virtual void onGetWineStoreInfo(const cspkg::CSWineCabinet&) {}
  virtual void onGetWineMixedInfo(const cspkg::CSMixingGlass&) {}

  /// An unlocked drink.
  struct Drink {
    int id = 0, level = 0;
    std::uint32_t curStoreNum = 0;  // portions in stock
  };
  /// By their ids, which begin with 1 and leave none out.
  virtual std::vector<Drink> drinks() const { return {}; }
  /// What a guest orders, in stock or not; none from an empty cabinet. What guests buy leaves the stock by
  /// the server's count.
  virtual std::optional<Drink> getRandomWine() const { return {}; }
  /// What guests pay for a portion on average.
  virtual double getAvrSellMoney() const { return 0; }
  /// Portions of a drink that there is room for; 0 for a locked one.
  virtual int getMaxWineStockByID(int /*wineID*/) const { return 0; }
  /// Places of the mixing queue.
  virtual int getMixGlassNum() const { return 0; }
  /// What it costs to finish all mixing now; 0 when nothing is being mixed.
  virtual int getAllWineMixFshGold() const { return 0; }
  /// Takes a drink out of its place in the queue.
  virtual void cancelMixing(int /*place*/) {}
  /// Begins to make room for one more batch of a drink.
  virtual void upWineStock(int /*wineID*/) {}
  /// More or fewer guests come than before.
  virtual void calcTimeForSale() {}

  /// The drink that is sold out next and in how many minutes, 0 for one that is already.
  virtual void tellNextSoldOut(std::string& /*name*/, int& /*minutes*/) {}
  /// How the cellar stands, for what the HUD says of it.
  struct Cellar {
    bool onSale = true;     // at least one drink has time left for sale
    bool allOnSale = true;  // every drink has
    bool soldOut = false;   // a drink's stock is 0
    bool hasRoom = false;   // for more than one batch of a drink
    bool mixing = false;
    double served = 0;  // how much of what guests ask for is in stock, 0 to 1
    std::uint32_t hourlyIncome = 0;
  };
  virtual Cellar cellar() const { return {}; }
};

/// What a visit to a friend's club brought.
struct VisitPrizeInfo {
  std::uint32_t uinKX = 0;  // the friend
  std::string friendName, portrait;
  std::uint32_t energy = 0, money = 0;
  std::string goodsName;  // empty for no item
  std::uint32_t goodsIconID = 0;
};

/// What lies over the club: one display for the own one, one for a friend's.
struct IHuds {
  virtual ~IHuds() = default;
  virtual void showMain() {}
  /// Over a party room: of the own club's display only stamina, gold and money.
  virtual void showParty() {}
  /// Empty until the friend's club is there.
  virtual void showFriend() {}
  virtual void friendCame(const std::string& /*portrait*/, int /*level*/, int /*comfort*/) {}
  virtual void showVisitPrize(const VisitPrizeInfo&) {}
  /// Opens the own club's menu with the buttons of the features, or closes it and the music panel.
  virtual void showMenu(bool /*open*/) {}
};

/// How long a player whom a law protects has been playing today.
struct IAntiAddictSys {
  enum Status { STATUS_HEALTHY, STATUS_TIRED, STATUS_UNHEALTHY };
  virtual ~IAntiAddictSys() = default;
  virtual Status getStatus() const { return STATUS_HEALTHY; }
  virtual std::uint32_t getOnLineTime() const { return 0; }  // ms
  /// What the player gets of what the club earns: all of it, half, or nothing.
  std::uint32_t shareOf(std::uint32_t income) const {
    return getStatus() == STATUS_HEALTHY ? income : getStatus() == STATUS_TIRED ? income / 2 : 0;
  }
};

struct IClubExpand {
  virtual ~IClubExpand() = default;
  /// Shows the buttons at the room's corners where it can still grow, and takes them away.
  virtual void setExpandBtn() {}
  virtual void hideExpandBtn() {}
  /// Not while the room is being enlarged or the club is moving.
  virtual bool canVisitFriend() const { return true; }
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
  /// A vampire of this number comes for the first time.
  virtual void welcomeVampire(std::uint32_t) {}
  /// Whether this friend stands in the club already, as a guest or at work.
  virtual void setFriendInScene(std::uint32_t /*uin*/, bool) {}
  /// Scatters guests over the floor, as after a party.
  virtual void createRandomActor(int /*guests*/ = 3, int /*tries*/ = 10) {}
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
  /// A warning over everything else. While one is up, others are dropped.
  virtual void showWarning(const std::string& /*content*/) {}
  /// Says it in passing, without a box to close.
  virtual void say(const std::string& /*plain*/) {}
  /// Says that stamina is missing, and offers the potion.
  virtual void showAddSpUI(const std::string& /*content*/) {}
  /// Whether a box or another screen lies under the pointer.
  virtual bool isMouseOverUI() const { return false; }
};

/// What the player sees between signing in and standing in the club.
struct IEntrance {
  virtual ~IEntrance() = default;
  /// Covers the screen, shows how far the game's pictures have come, and tells whether they could be had.
  virtual void loadMainUI(std::function<void(bool loaded)> done) { done(true); }
  /// Uncovers the screen, then calls `fun`, then lets a new player choose a character.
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
  inline static Slot<IPartyRooms> g_partyRooms;
  inline static Slot<IHireManager> g_hire;
  inline static Slot<ITaskManager> g_task;
  inline static Slot<IMsgGiftMgr> g_msgGift;
  inline static Slot<ISysMessageMgr> g_sysMessageMgr;
  inline static Slot<IUnlockNPCManager> g_unlockNPC;
  inline static Slot<IDressUp> dressup;
  inline static Slot<IClubWine> g_clubWine;
  inline static Slot<IClubExpand> g_clubExpand;
  inline static Slot<IController> g_controller;
  inline static Slot<IBag> g_bag;
  inline static Slot<IHeadIconMgr> g_headIcons;
  inline static Slot<INPCGenerator> g_npcGenerator;
  inline static Slot<IShowList> g_showlist;
  inline static Slot<IClubScene> g_scene;
  inline static Slot<IMessageBoxes> g_boxes;
  inline static Slot<IEntrance> g_entrance;
  inline static Slot<IHuds> g_huds;
  inline static Slot<IAntiAddictSys> g_antiAddictSys;
};

}  // namespace velora
