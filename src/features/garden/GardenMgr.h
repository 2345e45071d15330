#pragma once

// The close friends' garden beside the club: pots where seeds grow, and the same places again for flowers on
// show, which add comfort. Close friends help each other, which brings them closer.
//
// Nothing in the game starts it; the gallery's page "Garden" does. What is known of gardens is in GardenInfo,
// also when this manager is not there. refresh() shows it as it is now, and comes after every change.
//
// One request is out at a time, love water apart. Its answer belongs to the friend and the pot that it was
// sent for, whatever is shown by then.

#include <memory>
#include <vector>

#include "features/garden/GardenPlanetBitmap.h"
#include "runtime/files/ObjectStore.h"
#include "shell/Act.h"
#include "shell/legacy/UITabGroup.h"

namespace cspkg {
struct CSResFlowerpot;
}

namespace velora {

class GardenInfo;
class SignTap;

class GardenMgr {
 public:
  GardenMgr();
  ~GardenMgr();

  /// 0 for the pots, 1 for the flowers on show.
  int getCurrShowing() const { return currShowing_; }
  const std::vector<std::unique_ptr<GardenPlanetBitmap>>& getGardenPlanet() const { return views_; }
  /// Scrolls the club.
  void moveIntoView();
  /// What one more pot takes; none when there are all.
  const cspkg::CSResFlowerpot* nextPot() const;

  // --- asking the server. `operation` is one of CS_FLOWER_GARDEN_

  void sendDealPlantAreaReq(std::uint32_t operation, std::uint32_t id, int position);
  void sendDealShowAreaReq(std::uint32_t operation, std::uint32_t id, int position);
  /// For the friend whose club is shown.
  void sendDealFrdFlowerReq(std::uint32_t operation, int position);
  void onUseLoveWater(std::uint32_t uin, std::uint32_t count);
  /// Clears a place. With a withered flower go all others that are withered.
  void removeFlower(int position);

  // --- for the views

  /// Whether taps count now. What the tap before has opened goes, but for the remove button itself.
  bool beginTap(const GardenPlanetBitmap& on, bool isTool);
  void clickHelpInfo();
  /// Asks what, unless there is only one thing to plant.
  void plant(int position);

 private:
  using Union = cspkg::CSFrdGardenUnion;

  void createTab();
  void placeTab();
  /// Another club is shown, or the own one again.
  void enter();
  /// Whoever has a garden may have agreed to be a close friend since the player's were read.
  void checkFriend();
  void refresh();
  void refreshHelp();
  void choose(int area);
  std::vector<GardenSpot> spots() const;

  void tapPot(SignTap& tap);

  void onHarvest(const cspkg::CSGetFlowerRsp& harvest, int position);
  void onPlantArea(const cspkg::CSGardenPlanting& pots, const cspkg::CSDoFlowerReq& asked);
  void takePots(const cspkg::CSGardenPlanting& pots, int stamina);
  void forgetHelp(std::uint32_t position);
  void onShowArea(const cspkg::CSGardenShow& flowers, const cspkg::CSDoFlowerReq& asked);
  void removeNext();
  void onHelped(const cspkg::CSGardenPlanting& pots, const cspkg::CSDoFrdFlowerReq& asked);
  /// `friendUin` is 0 for the own garden.
  Obstacle onRefused(std::uint32_t code, int position, std::uint32_t friendUin);
  /// Something rises from a pot of the area that is shown.
  void showTip(int position, const char* symbol, rt::Point from, const std::string& text = {}) const;
  void showCare(std::uint32_t operation, int position, std::uint32_t id, const char* cost) const;

  GardenInfo& info_;
  int currShowing_ = 0;
  std::vector<std::unique_ptr<GardenPlanetBitmap>> views_;
  Ref<rt::Clip> changeTab_;
  UITabGroup tabGroup_;
  Busy sendingReq_, givesWater_;
  bool isQuickDelFlower_ = false;  // all withered flowers go, one after the other
  rt::ObjectStore store_;
  std::int64_t dismissed_;  // until when help was taken note of
  std::int64_t noted_ = 0;  // until when withered flowers were
  Scope scope_;
};

}  // namespace velora
