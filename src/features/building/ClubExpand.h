#pragma once

// Enlarging the club's room, step by step: the rows of the expansion table.
//
// Two views stand at the room's corners, each where the next step makes it larger; they also lead to the next
// scene. One request is out at a time, and while it is nobody leaves the club.

#include "app/InterfaceMgr.h"
#include "club/MapSign.h"
#include "features/building/IClubExpand.h"
#include "features/building/banjiaLeftUI.h"
#include "features/building/banjiaRightUI.h"
#include "shell/Act.h"

namespace cspkg {
struct CSClubStatusList;
struct CSResExpansion;
}  // namespace cspkg

namespace velora {

class ClubExpand : public IClubExpand {
 public:
  void initExpand();
  void onOwned(const cspkg::CSClubStatusList&);
  void setExpandBtn() override;
  void hideExpandBtn() override;
  double lowerEdge() const override;
  bool canVisitFriend() const override;

  /// The next step; none for the largest room of all.
  static const cspkg::CSResExpansion* next();
  /// The club's level that it takes. A paid membership lowers it.
  static int requiredLevel(const cspkg::CSResExpansion& step);
  /// The next step. It `lacks` room where the scene has no more of it.
  static Obstacle mayExpand();

  void onExpand();
  void onChangeScene();

 private:
  void startExpand();
  /// The room has this size now.
  void grow(std::uint32_t step);

  Ref<banjiaLeftUI> expendBtnLeft_;
  Ref<banjiaRightUI> expendBtnRight_;
  Ref<MapSign> left_, right_;  // which hold them at their corners
  Busy expanding_;
  Scope views_, scope_;
};

}  // namespace velora
