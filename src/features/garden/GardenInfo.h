#pragma once

// What the server tells of gardens. It is kept in every game, for the club's comfort and for a garden that is
// shown later; GardenMgr shows it and works in it.

#include <vector>

#include "app/InterfaceMgr.h"
#include "base/Signal.h"
#include "features/friends/close.schema.h"
#include "features/garden/IGardenHelp.h"
#include "features/garden/garden.schema.h"
#include "features/party/room.schema.h"

namespace cspkg {
struct CSClubRsp;
struct CSOnTimerRsp;
struct CSFriendListOneFriendDetailInfo;
}  // namespace cspkg

namespace velora {

class GardenInfo : public IGarden, public IGardenHelp {
 public:
  GardenInfo();

  // The player's own. Pots and places for flowers are equally many.
  cspkg::CSGardenBasket basket;
  cspkg::CSGardenShow show;
  cspkg::CSGardenPlanting planting;
  cspkg::CSGardenFrdHelp frdHelp;
  std::uint32_t helpCount = 0;  // helps for friends that are left today
  cspkg::CSDearFriendGetDearFriendRsp closeFriends;

  // That of the friend whose club was shown last, and of the party's host.
  std::uint32_t friendUin = 0;
  cspkg::CSGardenShow frdShow;
  cspkg::CSGardenPlanting frdPlanting;
  rtppkg::CSPartyGardenShow partyShow;

  Signal<> read;     // all that the player owns was read
  Signal<> changed;  // something else is known anew
  Signal<> moved;    // another place is shown
  Signal<> begun;    // the first close friend unlocks the garden
  bool isShown = false;

  /// Whether the own club can be seen. On the way to a friend's it still is.
  static bool isOwnShown();

  void onGetGardenInfo(const cspkg::CSClubRsp& club);
  void onGetServerTimerInfo(const cspkg::CSOnTimerRsp& state);
  void onGetFrdFlowerInfo(std::uint32_t uin, const cspkg::CSFrdGardenInfo& garden);
  /// The player has cared for a friend's plant, and these are the pots since then.
  void onHelped(std::uint32_t uin, const cspkg::CSGardenPlanting& pots);
  /// Asks how the garden of the friend is who was visited last.
  void askFriend();

  /// Counts the comfort of the flowers on show again. The club hears of each change.
  void updateComfort();

  bool hasGarden() const override { return !planting.planting.empty(); }
  void initFirstGarden() override;
  void addHelps(std::uint32_t count) override;
  int getComfortAdd() const override { return comfort_; }
  int getDepth() const override;

 private:
  int countComfort() const;

  int comfort_ = 0;
  bool hasHelped_ = false;  // since the friend's garden was told last
  Scope scope_;
};

}  // namespace velora
