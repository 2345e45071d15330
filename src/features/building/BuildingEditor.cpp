/*
 * Turns touches into edits of a piece on the club map. The controller calls its current state
 * object; the states act on the editor's piece_ and switch between SELECT, SELECTED, MOVING and
 * NO_PLACE. BuildingEditor begins an edit with select() or add() and ends it with ok(), cancel(),
 * a sale or a return to storage. piece_ must be set before SELECTED or MOVING begins, and it is
 * released before these ways out switch back to SELECT. Sales go to FurnitureDeals, stored pieces
 * to GameUser, and events tell the rest of the UI.
 */
#include "features/building/BuildingEditor.h"

#include <cmath>

#include "app/GDef.h"
#include "app/GameUser.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/building/BuildingHud.h"
#include "features/building/FurnitureDeals.h"
#include "features/building/SellItemWindow.h"
#include "features/guests/IBusinessFurniture.h"
#include "runtime/Runtime.h"
#include "runtime/input/Touch.h"
#include "shell/EzDialogController.h"
#include "shell/GameUtil.h"
#include "ui/trelis/App.h"
#include "ui/trelis/HudManager.h"

namespace velora {

namespace {

constexpr double kLift = 50, kEdge = 50, kStep = 20;
constexpr double kBars = 70;       // what lies over the club above and below, meanwhile
constexpr double kMargin = 120;    // between a new piece and the edges of the stage
constexpr int kScrollEvery = 100;  // ms
constexpr const char* kSalesFull = "超过单次装修最大出售家具数量限制\n本次操作失败";

rt::Stage& stage() {
  return rt::Runtime::current().stage();
}

}  // namespace

// --- the states ---

void BuildingState::onTap(rt::Point stage) {
  if (const auto piece = map().getHitFurniture(stage)) editor_.select(piece);
}

void ControllerStateBuildingSelect::onSwitchIn(ControllerSwitchSignal&) {
  if (auto* hud = trelis::App::hud().getHud<BuildingHud>()) hud->setState(BuildingHud::STATE_SELECTING);
}

void ControllerStateBuildingSelected::onSwitchIn(ControllerSwitchSignal&) {
  grip_.reset();
  editor_.showPanel(false);
}

void ControllerStateBuildingSelected::onMouseDown(const rt::PointerEvent& event) {
  // Decided at the press and kept for onTap(), which must not select something else when the press
  // was on the piece. Such a press is also kept from the base class.
  onPiece_ = editor_.piece() && editor_.piece()->isUnder(event.stage);
  if (onPiece_) {
    grip_ = event.stage;
    return;
  }
  editor_.showPanel(true);
  BaseControllerState::onMouseDown(event);
}

void ControllerStateBuildingSelected::onMouseMove(const rt::PointerEvent& event) {
  if (grip_ && event.held) {
    const rt::Point moved = event.stage - *grip_;
    // A finger that trembles within kSlip is not dragging yet, so the press can still end as a
    // tap.
    if (std::hypot(moved.x, moved.y) <= rt::kSlip) return;
    editor_.showPanel(true);
    Controller& controller = BuildingEditor::controller();
    // Hands over the point of the grip, not the present one, so that the distance to the piece is
    // right. The same event then goes to the new state, and the piece catches up at once.
    controller.switchState(IController::MOVING, *grip_);
    return controller.stateObject(IController::MOVING)->onMouseMove(event);
  }
  BuildingState::onMouseMove(event);
  editor_.showPanel(event.held);
}

void ControllerStateBuildingSelected::onFrame() {
  editor_.followPiece();
}

void ControllerStateBuildingSelected::onMouseUp(const rt::PointerEvent& event) {
  grip_.reset();
  BuildingState::onMouseUp(event);
  editor_.showPanel(false);
}

void ControllerStateBuildingSelected::onTap(rt::Point stage) {
  if (!onPiece_) BuildingState::onTap(stage);
}

void ControllerStateBuildingNoPlace::onFrame() {
  ControllerStateBuildingSelected::onFrame();
  if (editor_.piece() && editor_.piece()->checkPlace() && editor_.piece()->unAttachFromMouse())
    BuildingEditor::controller().setState(IController::SELECTED);
}

void ControllerStateBuildingMoving::onSwitchIn(ControllerSwitchSignal& signal) {
  // The cast throws unless a point is attached, so this state has to be entered by switchState()
  // with the grip.
  finger_ = std::any_cast<rt::Point>(signal.attachment);
  // Keeps the piece's offset from the finger, raised by kLift. Piece at (300, 400) and finger at
  // (310, 420) give (-10, -70), so it hangs at (300, 350).
  hold_ = editor_.piece()->place() - finger_ - rt::Point{0, kLift};
  editor_.piece()->attachOnMouse();
  editor_.piece()->setDragged(true);
}

void ControllerStateBuildingMoving::onMouseMove(const rt::PointerEvent& event) {
  finger_ = event.stage;
  editor_.piece()->hangAt(finger_ + hold_);
  const bool atEdge = finger_.x < kEdge || finger_.y < kEdge || finger_.x > stage().stageWidth() - kEdge ||
                      finger_.y > stage().stageHeight() - kEdge;
  // Away from the edges the timer stops. Near one, a running timer is kept, since each further
  // move would otherwise start another.
  if (!atEdge) {
    scrolling_.end();
  } else if (!scrolling_.active()) {
    scrolling_ = rt::Runtime::current().timers().every(scope_, kScrollEvery, [this] { scroll(); });
  }
}

void ControllerStateBuildingMoving::scroll() {
  const auto step = [](double at, double length) {
    // On a stage 800 wide, a finger at 30 gives +20, at 770 gives -20 and at 400 gives 0. Each
    // axis is judged by itself, so a corner scrolls diagonally.
    return at < kEdge ? kStep : at > length - kEdge ? -kStep : 0;
  };
  map().moveView(step(finger_.x, stage().stageWidth()), step(finger_.y, stage().stageHeight()));
}

void ControllerStateBuildingMoving::onMouseUp(const rt::PointerEvent& event) {
  // The piece is put where the finger left before it is asked to stand; the answer picks the next
  // state.
  editor_.piece()->hangAt(event.stage + hold_);
  const bool stands = editor_.piece()->unAttachFromMouse();
  BuildingEditor::controller().setState(stands ? IController::SELECTED : IController::NO_PLACE);
}

void ControllerStateBuildingMoving::onFrame() {
  editor_.piece()->hangAt(finger_ + hold_);  // the club may have moved below it
  editor_.piece()->checkPlace();
}

// --- the editor ---

BuildingEditor::BuildingEditor() {
  // The controller gets pointers to members of this object, so the editor must not move or go
  // while they are in use.
  controller().setStateObject(IController::SELECT, &select_);
  controller().setStateObject(IController::SELECTED, &selected_);
  controller().setStateObject(IController::NO_PLACE, &noPlace_);
  controller().setStateObject(IController::MOVING, &moving_);
}

Controller& BuildingEditor::controller() {
  return dynamic_cast<Controller&>(*InterfaceMgr::g_controller.operator->());
}

void BuildingEditor::select(const Ref<Furniture>& piece) {
  // Tapping the piece being edited changes nothing. If the edit before can't be cancelled, it
  // stays, and the new piece is not taken.
  if (piece_ && (piece == piece_->furnityreObj() || !cancel())) return;
  piece_ = std::make_unique<SelectedBuildingProperty>(piece, SelectedBuildingProperty::TYPE_SCENE_FURNITURE,
                                                      piece->getPos());
  controller().setState(IController::SELECTED);
}

RoomTile BuildingEditor::startOf(const Furniture::Row& row) {
  const rt::Point middle{stage().stageWidth() / 2, stage().stageHeight() / 2};
  std::optional<RoomTile> nearest;
  double least = 0;
  const TileSize room = map().getCurSize();
  for (int x = 0; x < room.width; ++x) {
    for (int y = 0; y < room.height; ++y) {
      const RoomTile tile{x, y};
      const rt::Point away = map().tileToStage(tile) - middle;
      const double distance = std::hypot(away.x, away.y);
      // Distance is compared first, so canAddFurniture() is asked just for tiles that would be
      // nearer. Among equally near ones the first found stays.
      if (nearest && distance >= least) continue;
      if (!map().canAddFurniture(static_cast<int>(row.ID), tile, FurnitureRow::directionAt(row, tile, 0)))
        continue;
      nearest = tile;
      least = distance;
    }
  }
  // With no free tile, the one at the middle is taken all the same; add() then lets the piece
  // hang.
  if (!nearest) return toRoom(map().screenToTile(middle));
  // A piece on the wall is seen above its tile.
  const rt::Point at = map().tileToStage(*nearest);
  const auto into = [](double place, double length) {
    // The shift that brings a place inside the margins: at length 800, 60 gives +60, 750 gives -70
    // and 400 gives 0. std::clamp needs a length of at least 240 here.
    return std::clamp(place, kMargin, length - kMargin) - place;
  };
  map().moveView(into(at.x, stage().stageWidth()), into(at.y, stage().stageHeight()));
  return *nearest;
}

void BuildingEditor::add(const Furniture::Row& row, SelectedBuildingProperty::Type type,
                         std::uint32_t endUseTime, std::optional<RoomTile> tile) {
  const RoomTile start = tile ? *tile : startOf(row);
  const auto piece = make<Furniture>();
  piece->createNoPos(row, FurnitureRow::directionAt(row, start, 0));
  piece->setEndUseTime(endUseTime);
  piece_ = std::make_unique<SelectedBuildingProperty>(piece, type, start);
  // A piece still attached found no footing on its tile, so it starts in NO_PLACE.
  controller().setState(piece_->isAttached() ? IController::NO_PLACE : IController::SELECTED);
  fire(EventDef::UI_UPDATE_BUILD_COMFORT);
}

void BuildingEditor::end() {
  piece_.reset();
}

void BuildingEditor::showPanel(bool held) {
  auto* hud = trelis::App::hud().getHud<BuildingHud>();
  if (!hud || !piece_) return;
  hud->setVisible(!held);
  if (!held) hud->edit(*piece_);
}

void BuildingEditor::followPiece() {
  auto* hud = trelis::App::hud().getHud<BuildingHud>();
  if (!hud || !piece_ || !hud->visible()) return;
  // It comes along when the view has left it.
  if (piece_->isAttached()) piece_->hangAt(piece_->place(), kBars);
  hud->follow(*piece_);
}

void BuildingEditor::ok() {
  if (!piece_) return;
  // A hanging piece can't be kept; the edit goes on.
  if (piece_->isAttached()) return GameUtil::showUIOK("当前位置不能放置家具");
  end();
  controller().setState(IController::SELECT);
}

bool BuildingEditor::cancel() {
  // No edit counts as cancelled, so callers may go on.
  if (!piece_) return true;
  switch (piece_->editingBuildingType()) {
    case SelectedBuildingProperty::TYPE_BUY_FURNITURE:
      return sellNow();
    case SelectedBuildingProperty::TYPE_STORAGE_FURNITURE:
      return recycle();
    case SelectedBuildingProperty::TYPE_SCENE_FURNITURE:
      piece_->putBack();
      end();
      controller().setState(IController::SELECT);
      fire(EventDef::UI_UPDATE_BUILD_COMFORT);
  }
  return true;
}

void BuildingEditor::sell() {
  if (!piece_) return;
  InterfaceMgr::g_nuiDialog->showNUI<SellItemWindow>()->setSellItemID(piece_->furnityreObj()->row().ID, 0,
                                                                      [this] { sellNow(); });
}

bool BuildingEditor::sellNow() {
  // Checked again, since the sale window calls this later, when the edit may be over.
  if (!piece_) return false;
  const Furniture& piece = *piece_->furnityreObj();
  // The sale is noted before the piece goes. If it is refused, piece and edit stay as they are.
  if (!rt::the<FurnitureDeals>().sellFrn(piece.row().ID, piece.getEndUseTime())) {
    GameUtil::showUIOK(kSalesFull);
    return false;
  }
  remove();
  return true;
}

bool BuildingEditor::recycle() {
  if (!piece_) return false;
  const Furniture& piece = *piece_->furnityreObj();
  if (g_businessFurniture->isBroken(piece.getUID())) {
    GameUtil::showUIOK("该家具还处于维修状态，无法回收");
    return false;
  }
  GameUser& user = *InterfaceMgr::g_user;
  // A storage that already holds MAX_FRN_NUM of this kind takes no more, so the piece is sold
  // instead, and that can fail too.
  if (user.getFrnNum(piece.row().ID) >= GDef::MAX_FRN_NUM) return sellNow();
  user.addToStorage(piece.row().ID, 1, piece.getEndUseTime());
  remove();
  return true;
}

void BuildingEditor::remove() {
  // takeAway() needs piece_, which end() releases.
  piece_->takeAway();
  end();
  controller().setState(IController::SELECT);
  fire(EventDef::UI_UPDATE_BUILD_COMFORT);
  fire(EventDef::UI_UPDATE_STORAGE);
}

void BuildingEditor::turn() {
  if (!piece_) return;
  if (!piece_->turn()) GameUtil::showUIOK("这里空间不够，家具转不过来");
  // Renews the buttons whether or not the turn worked.
  showPanel(false);
}

}  // namespace velora
