#pragma once

// The view of one spot of the garden: its planter, what stands in it, and the marks over it, which are tapped
// to care for the plant. update() makes all of it as it is now; only what has changed is made anew.

#include <map>
#include <memory>
#include <string>

#include "features/garden/GardenSpot.h"
#include "runtime/display/Container.h"
#include "shell/legacy/UITooltip.h"

namespace velora {

class GardenMgr;

class GardenPlanetBitmap {
 public:
  GardenPlanetBitmap(GardenMgr& garden, int index);
  ~GardenPlanetBitmap();

  const GardenSpot& spot() const { return spot_; }
  void update(const GardenSpot& spot);
  /// Puts it on its place in the club that is shown.
  void updatePos(int roomHeight);

  void showHelp(const cspkg::CSGardenHelp* help);
  void showGuide(bool shown) { mark(kGuide, shown, {}); }
  void removeTool() { mark(kTool, false, {}); }
  /// The planter and what stands in it.
  const rt::DisplayObject& pot() const { return *container_; }
  /// On the flower or in a gap of it, which a finger means as well.
  bool isAmongBlossoms(rt::Point stage) const;
  /// A tap there plants, harvests, or offers to clear it.
  void onTap();
  /// After the harvest.
  void flyFlower(rt::Point to);
  /// On the stage.
  rt::Point place() const { return container_->toStage({}); }

 private:
  using Action = void (GardenPlanetBitmap::*)();
  static constexpr const char *kWater = "pic_jiaoshui", *kFood = "pic_shifei", *kGathe = "pic_shouhuo",
                              *kHelp = "pic_huayuantouxiang", *kGuide = "pic_jiantou",
                              *kExpand = "pic_jiayige", *kTool = "btn_chanchu";

  /// Shows a mark, or takes it away. Without an action it takes no taps.
  void mark(const char* symbol, bool shown, Action action);
  bool isMarked(const char* symbol) const { return marks_.contains(symbol); }
  void listenForTap(rt::Container& mark, Action action);
  void showFlower(const std::string& picture);
  void updateExpand();
  std::string tip() const;

  // What taps do.
  void onWater();
  void onFood();
  void onGathe();
  void onHelp();
  void onDel();
  void onExpand();
  /// Waters or fertilises, which `name` says in words.
  void care(std::uint32_t how, const char* name);

  GardenMgr& garden_;
  const int index_;
  GardenSpot spot_;
  Ref<rt::Container> container_ = make<rt::Container>();
  Ref<rt::Container> front_ = make<rt::Container>();  // the marks, before the flowers of all other pots
  std::map<std::string, Ref<rt::Container>> marks_;
  Ref<rt::Container> flower_;
  std::string picture_;  // the flower's
  std::uint32_t helper_ = 0;
  std::int64_t offered_ = 0;  // when a tap brought the spade, under the finger
  bool isLocked_ = false;     // the next pot, which the club's level does not allow yet
  UITooltip tip_;
  Scope loading_, scope_;
};

}  // namespace velora
