/*
 * Puts one hired worker on the club's floor for as long as the object lives. The constructor adds
 * the actor to the map and sets its name. The hover tip follows only when the player is in their
 * own club, and the waiter then also gets the button for the tips. From then on a second timer and
 * the manager's skill signal both lead to updateTips(), which reads its state from HireManager and
 * keeps none here. The destructor stops those listeners before it takes the parts down.
 */
#include "features/staff/HireActor.h"

#include <cmath>
#include <limits>

#include "actors/FrnService.h"
#include "app/EventDef.h"
#include "app/TimeUtil.h"
#include "club/GameMap.h"
#include "club/Placement.h"
#include "club/SignTap.h"
#include "core/EventCenter.h"
#include "features/staff/FrnWork.h"
#include "features/staff/HireManager.h"
#include "runtime/Runtime.h"
#include "runtime/text/TextField.h"

namespace velora {

namespace {

/// The waiter's own tile, or the nearest free one. Where guests are served, or where she or her name would hide
/// the guard, she stands only if there is no other.
RoomTile placeOfWaiter() {
  constexpr double kUnwanted = 100;  // farther than any club reaches
  const FurnitureRow::Row body{.IsBlock = Node::BLOCK_FURNITURE};
  const RoomTile own = HireActor::kWaiter;
  RoomTile nearest = own;
  double least = std::numeric_limits<double>::infinity();
  for (const RoomTile tile : tilesOf({map().sizeX() - 1, map().sizeY() - 1}, map().getCurSize())) {
    // A tile must be walkable and able to bear something that blocks like furniture. If no tile
    // passes, the waiter's own tile is returned all the same.
    if (map().getNode(tile)->walkable != Node::BLOCK_NONE || !mayCoverTile(map(), body, tile)) continue;
    const bool isNearGuard = tile != own && tile.x - tile.y <= own.x - own.y;  // as it is seen
    // The penalty ranks tiles without ruling them out. Seen from {3, 0}, tile {4, 0} scores 1,
    // while {4, 1} has x - y = 3, counts as near the guard and scores about 101.4. It wins only
    // when each free tile elsewhere is penalised too.
    const double distance =
        std::hypot(tile.x - own.x, tile.y - own.y) + (isNearGuard || isPlaceToStand(tile) ? kUnwanted : 0);
    if (distance >= least) continue;
    nearest = tile;
    least = distance;
  }
  return nearest;
}

}  // namespace

HireActor::HireActor(const HireInfo& who) : who_(who) {
  constexpr int kGuardFigure = 3, kWaiterFigure = 4, kFacing = 1;
  const bool isGuard = who_.jobType == StaffRules::Guard;
  // Zero stands for an assistant, who is no friend and so is not marked as present in the scene.
  const std::uint32_t uin = who_.isAssistant() ? 0 : who_.uin();
  actor_ = InterfaceMgr::g_map
               ->addActor(FrnWork::figureOf(&who_, isGuard ? kGuardFigure : kWaiterFigure),
                          isGuard ? kGuard : placeOfWaiter(), kFacing, uin)
               .as<Actor>();
  if (!actor_) return;
  if (uin != 0) InterfaceMgr::g_npcGenerator->setFriendInScene(uin, true);
  actor_->setActorName(who_.name);
  if (isGuard) {
    moveNameAside();
    wearBadge();
  }
  if (!InterfaceMgr::g_buddy->isAtHome()) return;
  tip_ = std::make_unique<HireTip>(actor_, who_);
  if (!isGuard) carryTips();
}

HireActor::~HireActor() {
  // The listeners go first, because updateTips() and the tap handler use the button and the tip
  // that are taken down next.
  scope_.end();
  feeTip_.removeTip();
  tip_.reset();
  if (!actor_) return;
  actor_->delWrapper(fee_);
  InterfaceMgr::g_map->removeActorReal(actor_);
  if (!who_.isAssistant()) InterfaceMgr::g_npcGenerator->setFriendInScene(who_.uin(), false);
}

void HireActor::moveNameAside() {
  constexpr double kAbove = 9, kLeftOfTips = 35;  // whose button is over the waiter
  for (const auto& overlay : actor_->getWrapper()->children()) {
    const auto* label = dynamic_cast<const rt::Container*>(overlay.get());
    const auto* name = label ? label->child<rt::TextField>("label_name") : nullptr;
    if (!name) continue;
    // Long names move left and short ones stay: a width of 80 gives 35 - 40 = -5, a width of 50
    // gives 10, which is cut to 0. The height changes only if the name is less than 9 above the
    // origin.
    overlay->setPosition(std::min(kLeftOfTips - name->textWidth() / 2, 0.0), std::min(overlay->y(), -kAbove));
  }
}

void HireActor::wearBadge() {
  const auto badge = rt::Clip::create("pic_huizhang");
  if (!badge) return;
  // The name of somebody dressed as a guard leaves room for it; else it is above the name.
  constexpr double kUnderName = -128, kAboveName = -159;
  badge->setPosition(-32, actor_->getType() == Actor::NPCTYPE_SECURITY ? kUnderName : kAboveName);
  badge->setTakesPointer(false);
  badge->setChildrenTakePointer(false);
  actor_->addWrapper(badge);
}

void HireActor::carryTips() {
  feeTip_.useHtml = true;
  feeTip_.addTip(tip_->area());
  fee_ = rt::Clip::create("pic_shouqian");
  if (fee_) {
    if (auto* button = fee_->child<rt::Clip>("btn_shouqian")) button->gotoAndStop(1);
    constexpr double kAboveName = 128;
    fee_->setPosition(0, -kAboveName - fee_->height());  // the guard's name is on the left
    actor_->addWrapper(fee_);
    rt::the<SignTaps>().listen(scope_, [this](SignTap& tap) {
      tap.offer(*fee_, [at = tap.at] { rt::the<HireManager>().collectFee(at); });
    });
  }
  listen(scope_, EventDef::CLIENT_SECOND_TIMER, [this] { updateTips(); });
  rt::the<HireManager>().skillsChanged.listen(scope_, [this] { updateTips(); });
  // Sets the button and the text at once, or they would be wrong until the first tick.
  updateTips();
}

void HireActor::updateTips() {
  const HireManager& staff = rt::the<HireManager>();
  const std::uint32_t left = staff.feeSecondsLeft();
  // A start time of 0 means it is not known yet. feeSecondsLeft() returns 0 then as well, so
  // without this test the button would show too early.
  const bool known = staff.feeStartTime() != 0;
  if (fee_) fee_->setVisible(known && left == 0);
  feeTip_.msg = known && left > 0
                    ? "<font color='#00ff6c'>" + TimeUtil::UintToTime(left) + "</font>秒之后可以收取小费"
                    : "";
}

}  // namespace velora
