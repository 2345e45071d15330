/*
 * Moves the club forward through the scenes and keeps the player's sceneID in step with the
 * server. mayMove() looks for an obstacle before anything is sent, and sendChangeScene() asks the
 * server for the next scene. Both its reply and a scene id reported in a club reply end in move(),
 * which sets the number, redraws the club, plays the animation and tells the rest of the game.
 */
#include "features/building/SceneManager.h"

#include "app/Amount.h"
#include "app/ClubReplies.h"
#include "app/GameUser.h"
#include "app/club.schema.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/building/FurnitureDeals.h"
#include "features/building/IClubExpand.h"
#include "features/building/codes.schema.h"
#include "features/building/scene.schema.h"
#include "runtime/Runtime.h"
#include "shell/GameUtil.h"
#include "shell/legacy/UIManager.h"
#include "shell/showList.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

// Hands the scene id of a club reply to onOwned(), so the number can advance without an answer to
// sendChangeScene().
const Hears told(&cspkg::CSClubRsp::sceneId, &SceneManager::onOwned);

/// Of what the server alone has found: the game says before what is missing (SceneManager::mayMove()).
Obstacle whyNotMoved(wire::Said said) {
  // Only the error member carries a code worth explaining; anything else gets the general text.
  if (said.member != cspkg::CS_CHANGE_SCENE_CMD_ERROR_RSP) return {.text = "搬家失败"};
  switch (said.code) {
    case cspkg::CS_CHANGE_SCENE_ERROR_MONEY_NOT_ENOUGH:
      return {.text = "金钱不够，无法搬家", .lacks = Obstacle::Money};
    case cspkg::CS_CHANGE_SCENE_ERROR_INVALID_SCENE_ID:
      return {.text = "场景id不正确，无法搬家"};
    case cspkg::CS_CHANGE_SCENE_ERROR_SAME_SCENE_ID:
      return {.text = "当前场景id相同，无法搬家"};
    case cspkg::CS_CHANGE_SCENE_ERROR_COMFORT_NOT_ENOUGH:
      return {.text = "奢华度不够，无法搬家"};
    default:
      return {.text = "未知错误" + std::to_string(said.code) + "，无法搬家"};
  }
}

}  // namespace

const cspkg::CSResScene* SceneManager::getSceneInfo() {
  return ResManager::row<cspkg::CSResScene>(user().sceneID);
}

const cspkg::CSResScene* SceneManager::getNextSceneInfo() {
  return ResManager::row<cspkg::CSResScene>(user().sceneID + 1);
}

int SceneManager::getExpandSize() const {
  const auto* scene = getSceneInfo();
  return scene ? static_cast<int>(scene->expansionId) : 0;
}

// The first obstacle found is the one told: no next scene, then level, comfort, unsaved sales,
// money, and last the background in use.
Obstacle SceneManager::mayMove() {
  const auto* scene = getNextSceneInfo();
  if (!scene) return {.text = "场景id不正确，无法搬家"};
  const auto notYet = [](const std::string& what) { return Obstacle{.text = what + "\n暂时不能搬家哦"}; };
  if (static_cast<int>(scene->requireClubLevel) > user().clubLevel) {
    return notYet("您的夜店等级未达到" + std::to_string(scene->requireClubLevel) + "级");
  }
  if (static_cast<int>(scene->requireComfort) > user().clubComfort) {
    return notYet("您的夜店奢华度没达到" + std::to_string(scene->requireComfort));
  }
  // This has to come before the plain comparison with the balance. With a price of 1000, a balance
  // of 900 and unsaved sales of 200, the player should hear that saving helps, not that money is
  // missing.
  if (const Obstacle obstacle = rt::the<FurnitureDeals>().needsSaving(scene->requireMoney, "搬家")) {
    return obstacle;
  }
  if (scene->requireMoney > user().clubMoney) {
    return notYet("您的钞票没达到" + shortAmount(scene->requireMoney, 0, 4));
  }
  if (user().bkID > 0) return {.text = "您目前使用的是中式庄园背景\n请恢复至默认背景在进行搬家"};
  return Obstacle::none();
}

void SceneManager::sendChangeScene() {
  // Fixed once and captured, so the answer is judged by the scene that was asked for even if
  // sceneID changes meanwhile. From scene 2 this asks for 3, and the move counts as done once
  // sceneID is 3 or more.
  const auto scene = static_cast<std::uint32_t>(user().sceneID + 1);
  act(scope_, &cspkg::CSPkgBody::changeScene, &cspkg::CSChangeSceneUion::changeReq, {.sceneId = scene},
      &cspkg::CSChangeSceneUion::changeRsp,
      {.busy = &moving_,
       .take =
           [this, scene](const cspkg::CSChangeSceneRsp& moved) {
             // The server's total after paying for the move replaces the balance before the new
             // scene is shown.
             user().setMoney(moved.money);
             move(scene);
           },
       .isDone = [scene] { return user().sceneID >= static_cast<int>(scene); },
       .refused = whyNotMoved});
}

// Accepts steps forward alone. A report of the present scene, or of an earlier one, would
// otherwise play the move again.
void SceneManager::onOwned(std::uint32_t scene) {
  if (static_cast<int>(scene) > user().sceneID) move(scene);
}

void SceneManager::move(std::uint32_t scene) {
  // The number comes first, because the background below is chosen by it and listeners to the
  // event may read it.
  user().sceneID = static_cast<int>(scene);
  // The map may be showing someone else's club, whose background must stay.
  if (GameMap::isOwnClub()) InterfaceMgr::g_map->changeBG(user().sceneID);
  g_clubExpand->setExpandBtn();
  constexpr int kAnimation = 1000;  // ms
  InterfaceMgr::g_ui->showAnimation("mov_banjiazhong", kAnimation);
  rt::Runtime::current().timers().after(scope_, kAnimation, [] {
    rt::the<showList>().setUIInArray([]() -> Ref<rt::DisplayObject> {
      // showUI() may give nothing, in which case an empty reference is returned.
      const auto notice = InterfaceMgr::g_ui->showUI(UIDefines::UIID_MOVE_TIP);
      return Ref(notice ? notice->getRes() : nullptr);
    });
    InterfaceMgr::g_unlockNPC->checkNewUnlockNPC();  // who comes there is announced afterwards
  });
  // Fires at once, while the animation is still running and before the notice appears.
  fire(EventDef::UI_CHANGE_SCENE);
}

}  // namespace velora
