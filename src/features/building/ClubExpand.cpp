/*
 * Brings the club from one expansion step to the next. mayExpand() finds what stands in the way,
 * onExpand() asks the player, startExpand() sends the request, and grow() books the new size and
 * rebuilds the room. A status list from the server reaches grow() too, through onOwned(). The step
 * reached is user().clubExpandLevel, from which the next row, the checks and the signs follow, so
 * grow() sets it before it redraws anything.
 */
#include "features/building/ClubExpand.h"

#include "app/ClubReplies.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/MemberRights.h"
#include "app/TaskFinishEvent.h"
#include "app/club.schema.h"
#include "app/codes.schema.h"
#include "club/Diagram.h"
#include "club/GameFloor.h"
#include "club/GameMap.h"
#include "club/GameWall.h"
#include "core/EventCenter.h"
#include "features/building/FurnitureDeals.h"
#include "features/building/MoveHome.h"
#include "features/building/SceneManager.h"
#include "features/building/codes.schema.h"
#include "features/building/expansion.schema.h"
#include "features/rooms/IPrivateRooms.h"
#include "features/vampires/IVampires.h"
#include "features/wine/IClubWine.h"
#include "shell/EzDialogController.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/gifts.schema.h"

namespace velora {

namespace {

const JoinsGame<ClubExpand> joins(g_clubExpand);
const Hears told(&cspkg::CSClubRsp::status, &ClubExpand::onOwned);
const Hears entered(&ClubExpand::initExpand, Phase::Entered);

/// The levels that a membership saves; 0 without one.
int levelsSaved() {
  return static_cast<int>(memberRights().expansionLv);
}

// Only the lack of money is marked in `lacks`, so that it can be told apart from refusals that
// have just a text.
Obstacle whyNotExpanded(wire::Said said) {
  switch (said.code) {
    case cspkg::CS_EXPANSION_RESULT_NOT_ENOUGH_MONEY:
      return {.text = "钞票不够，扩建失败", .lacks = Obstacle::Money};
    case cspkg::CS_EXPANSION_RESULT_LOW_LEVEL:
      return {.text = "夜店等级不够，扩建失败"};
    default:
      return {.text = "扩建失败"};
  }
}

}  // namespace

const cspkg::CSResExpansion* ClubExpand::next() {
  // At step 3 this looks up row 4; past the last row there is none, and callers must check for
  // that.
  return ResManager::row<cspkg::CSResExpansion>(user().clubExpandLevel + 1);
}

int ClubExpand::requiredLevel(const cspkg::CSResExpansion& step) {
  // A row that asks for level 20 comes down to 17 with a membership that saves 3.
  return static_cast<int>(step.RequiredLevel) - levelsSaved();
}

bool ClubExpand::canVisitFriend() const {
  return !expanding_ && !rt::the<SceneManager>().isMoving();
}

// --- the buttons ---

void ClubExpand::initExpand() {
  // Runs on each entry. Without this the listeners of the former entry would stay and
  // setExpandBtn() would run several times for one event. The old signs are taken down before
  // their references are replaced.
  views_.end();
  hideExpandBtn();
  expendBtnLeft_ = make<banjiaLeftUI>();
  expendBtnRight_ = make<banjiaRightUI>();
  left_ = make<MapSign>();
  right_ = make<MapSign>();
  left_->add(expendBtnLeft_);
  right_->add(expendBtnRight_);
  expendBtnLeft_->setPosition(-70, -100);
  expendBtnRight_->setPosition(-45, -95);
  for (const auto& button : {expendBtnLeft_->button_kuojianleft, expendBtnRight_->button_kuojianright}) {
    button->setClickHandler([this] { onExpand(); });
  }
  for (const auto& button : {expendBtnLeft_->button_banjia, expendBtnRight_->button_banjia}) {
    button->setClickHandler([this] { onChangeScene(); });
  }
  // Either change can alter the result of mayExpand(), and with it how the signs look.
  for (const auto change : {EventDef::UPDATE_CLUB_LEVEL, EventDef::VIP_INFO_UPDATE}) {
    listen(views_, change, [this] { setExpandBtn(); });
  }
  setExpandBtn();
}

void ClubExpand::hideExpandBtn() {
  if (left_) left_->remove();
  if (right_) right_->remove();
}

double ClubExpand::lowerEdge() const {
  const rt::Stage& stage = rt::Runtime::current().stage();
  double edge = 0;
  for (const auto& sign : {left_, right_}) {
    // A sign that is missing or off the stage gives an empty rectangle, which fails the next test.
    const rt::Rect place = sign && sign->stage() ? sign->boundsIn(stage) : rt::Rect{};
    // Only signs that are at least partly in view from side to side count. If neither is, the edge
    // is 0.
    if (place.right() > 0 && place.x < stage.stageWidth()) edge = std::max(edge, place.bottom());
  }
  return edge;
}

void ClubExpand::setExpandBtn() {
  // First of all, so that each early return below leaves the room without signs.
  hideExpandBtn();
  const auto* step = next();
  // left_ is empty until initExpand() has run, and this method can be called from outside before
  // that.
  if (!left_ || !step || !GameMap::isOwnClub() || InterfaceMgr::g_partyState->isDecorateParty()) return;
  if (g_vampires->atWar()) return;
  const Obstacle obstacle = mayExpand();
  const auto show = [&](const Ref<MapSign>& sign, trelis::View& view, RoomTile corner) {
    const MapPoint at = GameMap::tileToScreen(toMap(corner));
    sign->setPosition(at.x, at.y);
    // Pale only where a tap can do no more than tell the reason, such as a level that is too low.
    // A lack of money or of room keeps the sign at full strength.
    view.setAlpha(obstacle && obstacle.lacks == Obstacle::Nothing ? 0.5 : 1);
    view.setToolTip({});
    if (levelsSaved()) {
      view.setToolTip("当前为VIP" + std::to_string(memberLevel()) + "\n扩建要求夜店等级降低" +
                      std::to_string(levelsSaved()) + "级");
    }
    InterfaceMgr::g_map->layerObj().add(sign);
  };
  const int width = user().roomSizeX, height = user().roomSizeY;
  // Each side has its sign only if the next step is larger in that direction: from 12x12 to 12x13
  // just the left one is shown.
  if (height < static_cast<int>(step->YPos)) {
    show(left_, *expendBtnLeft_, {0, height + InterfaceMgr::g_garden->getDepth()});
  }
  if (width < static_cast<int>(step->XPos)) show(right_, *expendBtnRight_, {width, 0});
  // In the last scene there is nowhere to move on to, so the button and its picture disappear from
  // both signs, while the rest remains.
  const bool canMove = user().sceneID < GDef::MAX_SCENE_ID;
  for (trelis::Component* part : std::initializer_list<trelis::Component*>{
           expendBtnLeft_->button_banjia.get(), expendBtnLeft_->pic_banjia.get(),
           expendBtnRight_->button_banjia.get(), expendBtnRight_->pic_banjia.get()}) {
    part->setVisible(canMove);
  }
}

void ClubExpand::onChangeScene() {
  if (!GameMap::isOwnClub() || InterfaceMgr::g_task->getNewbieTaskID() != 0) return;
  InterfaceMgr::g_nuiDialog->showNUI<MoveHome>();
}

// --- growing ---

Obstacle ClubExpand::mayExpand() {
  const auto* step = next();
  if (!step) return {.text = "当前夜店面积已达最大"};
  // The scene sets its own bound below that of the table. If it allows 8 steps and the club is at
  // 8, the answer is to move, although a further row exists.
  if (user().clubExpandLevel >= rt::the<SceneManager>().getExpandSize()) {
    return {.text = "当前夜店面积已达最大\n前往新地图后可以继续扩建", .lacks = Obstacle::Room};
  }
  const int level = requiredLevel(*step);
  if (user().clubLevel < level) return {.text = "扩建失败，需要夜店等级 " + std::to_string(level)};
  const std::int64_t cost = step->PaperMoneyConsumption;
  if (user().clubMoney >= cost) return Obstacle::none();
  // Sales of this visit may cover the cost but aren't paid out before saving. The player is then
  // told to save rather than that money is lacking.
  if (const Obstacle obstacle = rt::the<FurnitureDeals>().needsSaving(cost, "扩建")) return obstacle;
  return {.text = "扩建失败，需要夜店钞票 ", .lacks = Obstacle::Money, .price = cost};
}

void ClubExpand::onExpand() {
  if (!GameMap::isOwnClub() || InterfaceMgr::g_task->getNewbieTaskID() != 0) return;
  const Obstacle obstacle = mayExpand();
  if (obstacle.lacks == Obstacle::Room) {
    return GameUtil::showUIOK(scope_, obstacle.text, [] { InterfaceMgr::g_nuiDialog->showNUI<MoveHome>(); });
  }
  if (obstacle) return obstacle.tell();
  // next() can't be null here, as mayExpand() reports its absence as an obstacle. The cost is
  // passed as a negative amount.
  GameUtil::showMoneyUIYesNo(scope_, "扩建夜店需要消耗 ", -std::int64_t{next()->PaperMoneyConsumption},
                             [this] { startExpand(); });
}

void ClubExpand::startExpand() {
  // Kept from before the request: it gives the step to ask for, and the request counts as done
  // once the club is past it, even if the news came through onOwned().
  const int before = user().clubExpandLevel;
  act(scope_, &cspkg::CSPkgBody::expansion, &cspkg::CSExpansionUnion::expansionReq,
      {.id = static_cast<std::uint32_t>(before + 1), .payType = cspkg::CS_PAYTYPE_MONEY},
      &cspkg::CSExpansionUnion::expansionRsp,
      {.busy = &expanding_,
       .take =
           [this](const cspkg::CSExpansionRsp& grown) {
             // The server's answer holds the new balance itself, not the difference.
             user().setMoney(grown.money);
             grow(grown.id);
           },
       .isDone = [before] { return user().clubExpandLevel > before; },
       .refused = whyNotExpanded});
}

void ClubExpand::onOwned(const cspkg::CSClubStatusList& status) {
  for (const auto& each : status.Status) {
    // Entries of another type, or without a value, count as step 0 and are passed over.
    const std::uint32_t step = each.type == cspkg::CS_ID_EXPANSION_ID ? each.value.expansionId.valueOr(0) : 0;
    // The step already reached is left out, so the same status coming twice, or after the answer
    // to the request, doesn't enlarge the club again.
    if (step > static_cast<std::uint32_t>(user().clubExpandLevel)) grow(step);
  }
}

void ClubExpand::grow(std::uint32_t step) {
  const auto* size = ResManager::row<cspkg::CSResExpansion>(step);
  if (!size) return;
  user().clubExpandLevel = static_cast<int>(step);
  user().roomSizeX = static_cast<int>(size->XPos);
  user().roomSizeY = static_cast<int>(size->YPos);
  fireTaskEvent(TaskFinishEvent::EXTEND);
  // The player's own figures change wherever they are, but the map on display is rebuilt only if
  // it is their club.
  if (GameMap::isOwnClub()) {
    GameMap& map = *InterfaceMgr::g_map;
    // The old size has to be read before setRoomSize(). The private rooms are moved by the
    // difference: from 12 to 13 tiles wide, by 1.
    const TileSize room{user().roomSizeX, user().roomSizeY}, before = map.getCurSize();
    map.setRoomSize(room);
    map.gameFloor().changeSize(room);
    map.diagram().changeSize(room);
    map.gameWall().expandWall(room);
    map.lightEff->create();
    g_privateRooms->updatePos(room.width - before.width, room.height - before.height);
    // The corners have moved and another step is next, so the signs are placed anew.
    setExpandBtn();
  }
  g_clubWine->calcTimeForSale();
  fire(EventDef::UI_UPDATE_BUILD_MONEY);
  MsgBox::ShowMsgBox("夜店扩建到了" + std::to_string(user().roomSizeX) + "x" +
                     std::to_string(user().roomSizeY));
  if (GameMap::isOwnClub()) InterfaceMgr::g_map->checkFurnitureLimit();  // warns of what it lacks now
}

}  // namespace velora
