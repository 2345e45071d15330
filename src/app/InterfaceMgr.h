#pragma once

// The registry through which every part of the game reaches the long-lived managers.
//
//   InterfaceMgr::g_user->addMoney(50);
//   InterfaceMgr::g_hire->onGetHireInfo(reply.hire);
//
// A field is never empty. Until a feature puts its manager there, calls find one that answers "nothing yet":
// the interfaces below say what the others ask of it. The start fills the fields (see Game.h), its end
// empties them.

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace cspkg {
struct CSBlackList;
struct CSCharacter;
struct CSClubPackageList;
struct CSCommericalFurnitureList;
struct CSFinancialPlan;
struct CSFriend;
struct CSHire;
struct CSMessageInfo;
struct CSMixingGlass;
struct CSPartyDecoration;
struct CSPropExchangeInfo;
struct CSRoomInfomation;
struct CSTaskData;
struct CSWineCabinet;
}  // namespace cspkg

namespace velora {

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
  /// Asks for the friend lists, and again every half hour.
  virtual void sendGetAllInfo() {}
  virtual void onGetVisitInfo(const cspkg::CSFriend&) {}
  /// Whether the club that is shown is the player's own.
  virtual bool isAtHome() const { return true; }
};

struct IExchangeManager {
  virtual ~IExchangeManager() = default;
  virtual void onGetExchangeData(const cspkg::CSPropExchangeInfo&) {}
  virtual void checkExchangeTips(int /*itemID*/) {}
  virtual int getExchangeComfort() const { return 0; }
};

struct IFinancialMgr {
  virtual ~IFinancialMgr() = default;
  virtual void onGetFinancialInfo(const cspkg::CSFinancialPlan&) {}
};

struct IMessageBoard {
  virtual ~IMessageBoard() = default;
  virtual void onGetState(std::uint32_t /*lastReadTime*/, int /*newMessages*/) {}
};

struct IStateRoomMgr {
  virtual ~IStateRoomMgr() = default;
  virtual void onGetInfo(const cspkg::CSRoomInfomation&) {}
  virtual void createStateRoomDec() {}
  virtual int getComfortAdd() const { return 0; }
  virtual double getComfortPerAdd() const { return 1; }
};

struct IBusinessFrnManager {
  virtual ~IBusinessFrnManager() = default;
  virtual void onGetBusinessFrnInfo(const cspkg::CSCommericalFurnitureList&) {}
};

struct IPartyRooms {
  virtual ~IPartyRooms() = default;
  virtual void updateRooms(const cspkg::CSPartyDecoration&) {}
};

struct IHireManager {
  virtual ~IHireManager() = default;
  virtual void onGetHireInfo(const cspkg::CSHire&) {}
  virtual void onGetSkillGetStart(std::uint32_t /*startSkillTime*/) {}
  virtual int hireComfort() const { return 0; }  // hundredths of a percent
  virtual int sylexAdd() const { return 0; }
};

struct ITaskManager {
  virtual ~ITaskManager() = default;
  virtual void updateAllTask(const cspkg::CSTaskData&) {}
  virtual void checkCreateTask() {}
  /// Whether a new player's first steps are being shown.
  virtual bool guiding() const { return false; }
};

struct IMsgGiftMgr {
  virtual ~IMsgGiftMgr() = default;
  virtual void onGetMsg(const cspkg::CSMessageInfo&) {}
};

struct ISysMessageMgr {
  virtual ~ISysMessageMgr() = default;
  virtual void generateMessage() {}
};

struct IUnlockNPCManager {
  virtual ~IUnlockNPCManager() = default;
  virtual void onGetUnlockNPC(const std::vector<std::uint32_t>&) {}
  virtual void checkNewUnlockNPC() {}
};

struct IDressUp {
  virtual ~IDressUp() = default;
  virtual void onGetCharacter(const cspkg::CSCharacter&) {}
  virtual void setCharm(std::uint32_t) {}
};

struct IClubWine {
  virtual ~IClubWine() = default;
  virtual void onGetWineStoreInfo(const cspkg::CSWineCabinet&) {}
  virtual void onGetWineMixedInfo(const cspkg::CSMixingGlass&) {}
};

struct IClubExpand {
  virtual ~IClubExpand() = default;
  virtual void initExpand() {}
};

struct IChat {
  virtual ~IChat() = default;
  virtual void onGetBlackList(const cspkg::CSBlackList&) {}
};

struct IController {
  virtual ~IController() = default;
  /// 0: the club as it runs; 1 to 4: it is being furnished; 5: a party room.
  virtual int state() const { return 0; }
};

class GameManager;
class GameUser;
class GameMap;
class FrnResManager;
class SharedActorDataMgr;

struct InterfaceMgr {
  // Of the game itself. Set before anything else runs.
  inline static GameManager* g_client = nullptr;
  inline static GameUser* g_user = nullptr;
  inline static GameMap* g_map = nullptr;
  inline static FrnResManager* g_frnResManager = nullptr;
  inline static SharedActorDataMgr* g_sharedActorResMgr = nullptr;

  // Of the features.
  inline static Slot<IGameBuddy> g_buddy;
  inline static Slot<IExchangeManager> g_exchangeManager;
  inline static Slot<IFinancialMgr> g_financialPlan;
  inline static Slot<IMessageBoard> g_messageBoard;
  inline static Slot<IStateRoomMgr> g_stateRoomMgr;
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
  inline static Slot<IChat> g_chat;
  inline static Slot<IController> g_controller;
};

}  // namespace velora
