#include "features/building/ClubExpand.h"

#include "app/ClubReplies.h"
#include "app/GameManager.h"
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
#include "features/building/MoveHome.h"
#include "features/building/SceneManager.h"
#include "features/building/codes.schema.h"
#include "features/building/expansion.schema.h"
#include "features/rooms/IPrivateRooms.h"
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
const Hears entered(&ClubExpand::initExpand, Phase::Entered);

GameUser& user() {
  return *InterfaceMgr::g_user;
}

/// The levels that a membership saves; 0 without one.
int levelsSaved() {
  return static_cast<int>(memberRights().expansionLv);
}

}  // namespace

const cspkg::CSResExpansion* ClubExpand::next() {
  return ResManager::row<cspkg::CSResExpansion>(user().clubExpandLevel + 1);
}

int ClubExpand::requiredLevel(const cspkg::CSResExpansion& step) {
  return static_cast<int>(step.RequiredLevel) - levelsSaved();
}

bool ClubExpand::canVisitFriend() const {
  return !expanding_ && !rt::the<SceneManager>().isMoving();
}

// --- the buttons ---

void ClubExpand::onTap(trelis::Button& button, void (ClubExpand::*call)()) {
  auto tap = std::make_unique<trelis::DragBehavior_Util>(button, trelis::DragBehavior_Util::NONE);
  tap->pureClickHandler = trelis::Handler([this, call] { (this->*call)(); });
  taps_.push_back(std::move(tap));
}

void ClubExpand::initExpand() {
  views_.end();
  taps_.clear();
  hideExpandBtn();
  expendBtnLeft_ = make<banjiaLeftUI>();
  expendBtnRight_ = make<banjiaRightUI>();
  onTap(*expendBtnLeft_->button_kuojianleft, &ClubExpand::onExpand);
  onTap(*expendBtnRight_->button_kuojianright, &ClubExpand::onExpand);
  onTap(*expendBtnLeft_->button_banjia, &ClubExpand::onChangeScene);
  onTap(*expendBtnRight_->button_banjia, &ClubExpand::onChangeScene);
  for (trelis::View* view :
       std::initializer_list<trelis::View*>{expendBtnLeft_.get(), expendBtnRight_.get()}) {
    view->on(views_, rt::PointerEvent::Click, [](rt::PointerEvent& event) { event.stop(); });
  }
  for (const auto change : {EventDef::UPDATE_CLUB_LEVEL, EventDef::VIP_INFO_UPDATE}) {
    listen(views_, change, [this] { setExpandBtn(); });
  }
  setExpandBtn();
}

void ClubExpand::hideExpandBtn() {
  if (expendBtnLeft_) expendBtnLeft_->remove();
  if (expendBtnRight_) expendBtnRight_->remove();
}

void ClubExpand::setExpandBtn() {
  hideExpandBtn();
  const auto* step = next();
  if (!expendBtnLeft_ || !step || !GameMap::isOwnClub() || InterfaceMgr::g_partyRooms->isDecorateParty())
    return;
  const auto show = [&](trelis::View& view, RoomTile corner, rt::Point offset) {
    const MapPoint at = GameMap::tileToScreen(toMap(corner));
    view.setPosition(at.x + offset.x, at.y + offset.y);
    view.setAlpha(user().clubLevel >= requiredLevel(*step) ? 1 : 0.5);
    view.setToolTip({});
    if (levelsSaved()) {
      view.setToolTip("当前为VIP" + std::to_string(memberLevel()) + "\n扩建要求夜店等级降低" +
                      std::to_string(levelsSaved()) + "级");
    }
    InterfaceMgr::g_map->layerObj().add(Ref<rt::DisplayObject>(&view));
  };
  const int width = user().roomSizeX, height = user().roomSizeY;
  if (height < static_cast<int>(step->YPos)) {
    show(*expendBtnLeft_, {0, height + InterfaceMgr::g_garden->getDepth()}, {-70, -100});
  }
  if (width < static_cast<int>(step->XPos)) show(*expendBtnRight_, {width, 0}, {-45, -95});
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

void ClubExpand::onExpand() {
  const auto* step = next();
  if (!GameMap::isOwnClub() || InterfaceMgr::g_task->getNewbieTaskID() != 0 || expanding_ || !step) return;
  if (user().clubExpandLevel >= rt::the<SceneManager>().getExpandSize()) {
    return GameUtil::showUIOK(scope_, "当前夜店面积已达最大\n前往新地图后可以继续扩建",
                              [] { InterfaceMgr::g_nuiDialog->showNUI<MoveHome>(); });
  }
  if (user().clubLevel < requiredLevel(*step)) {
    return GameUtil::showUIOK("扩建失败，需要夜店等级 " + std::to_string(requiredLevel(*step)));
  }
  const std::int64_t cost = step->PaperMoneyConsumption;
  if (user().clubMoney < cost) return GameUtil::showMoneyUIOK("扩建失败，需要夜店钞票 ", -cost);
  GameUtil::showMoneyUIYesNo(scope_, "扩建夜店需要消耗 ", -cost, [this] { startExpand(); });
}

void ClubExpand::startExpand() {
  if (std::exchange(expanding_, true)) return;
  ask(scope_, &cspkg::CSPkgBody::expansion, &cspkg::CSExpansionUnion::expansionReq,
      {.id = static_cast<std::uint32_t>(user().clubExpandLevel + 1), .payType = cspkg::CS_PAYTYPE_MONEY},
      &cspkg::CSExpansionUnion::expansionRsp,
      [this](const cspkg::CSExpansionRsp* grown, ServerReply::End end) { onRecvExpansion(grown, end); });
}

void ClubExpand::onRecvExpansion(const cspkg::CSExpansionRsp* grown, ServerReply::End end) {
  if (mayBeDone(end)) return askAnew();
  expanding_ = false;
  if (!grown || grown->result != cspkg::CS_EXPANSION_RESULT_OK) return GameUtil::showUIOK("扩建失败");
  if (grown->payType == cspkg::CS_PAYTYPE_MONEY) {
    user().setMoney(grown->money);
  } else {
    user().setGold(std::int64_t{grown->ZB});
  }
  grow(grown->id);
}

void ClubExpand::askAnew() {
  InterfaceMgr::g_client->askOwned(scope_, [this](const cspkg::CSClubRsp* club) {
    expanding_ = false;
    std::uint32_t step = 0;
    if (club) {
      for (const auto& status : club->status.Status) {
        if (status.type == cspkg::CS_ID_EXPANSION_ID) step = status.value.expansionId.valueOr(0);
      }
    }
    step > static_cast<std::uint32_t>(user().clubExpandLevel) ? grow(step) : GameUtil::showUIOK("扩建失败");
  });
}

void ClubExpand::grow(std::uint32_t step) {
  const auto* size = ResManager::row<cspkg::CSResExpansion>(step);
  if (!size) return;
  user().clubExpandLevel = static_cast<int>(step);
  user().roomSizeX = static_cast<int>(size->XPos);
  user().roomSizeY = static_cast<int>(size->YPos);
  fireTaskEvent(TaskFinishEvent::EXTEND);
  if (GameMap::isOwnClub()) {
    GameMap& map = *InterfaceMgr::g_map;
    const TileSize room{user().roomSizeX, user().roomSizeY}, before = map.getCurSize();
    map.setRoomSize(room);
    map.gameFloor().changeSize(room);
    map.diagram().changeSize(room);
    map.gameWall().expandWall(room);
    map.lightEff->create();
    g_privateRooms->updatePos(room.width - before.width, room.height - before.height);
    setExpandBtn();
  }
  g_clubWine->calcTimeForSale();
  fire(EventDef::UI_UPDATE_BUILD_MONEY);
  MsgBox::ShowMsgBox("夜店扩建到了" + std::to_string(user().roomSizeX) + "x" +
                     std::to_string(user().roomSizeY));
  if (GameMap::isOwnClub()) InterfaceMgr::g_map->checkFurnitureLimit();  // warns of what it lacks now
}

}  // namespace velora
