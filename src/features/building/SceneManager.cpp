#include "features/building/SceneManager.h"

#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/club.schema.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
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

GameUser& user() {
  return *InterfaceMgr::g_user;
}

std::string refusal(std::uint32_t result) {
  switch (result) {
    case cspkg::CS_CHANGE_SCENE_ERROR_MONEY_NOT_ENOUGH:
      return "金钱不够，无法搬家";
    case cspkg::CS_CHANGE_SCENE_ERROR_INVALID_SCENE_ID:
      return "场景id不正确，无法搬家";
    case cspkg::CS_CHANGE_SCENE_ERROR_SAME_SCENE_ID:
      return "当前场景id相同，无法搬家";
    case cspkg::CS_CHANGE_SCENE_ERROR_COMFORT_NOT_ENOUGH:
      return "奢华度不够，无法搬家";
    default:
      return "未知错误" + std::to_string(result) + "，无法搬家";
  }
}

}  // namespace

const cspkg::CSResScene* SceneManager::getSceneInfo() {
  return ResManager::row<cspkg::CSResScene>(user().sceneID);
}

const cspkg::CSResScene* SceneManager::getNextSceneInfo() {
  return ResManager::row<cspkg::CSResScene>(user().sceneID + 1);
}

std::string SceneManager::decimal(std::uint32_t parts, int digits) {
  std::string text = std::to_string(parts);
  if (static_cast<int>(text.size()) <= digits) text.insert(0, digits + 1 - text.size(), '0');
  text.insert(text.size() - digits, ".");
  text.erase(text.find_last_not_of('0') + 1);
  if (text.back() == '.') text.pop_back();
  return text;
}

int SceneManager::getExpandSize() const {
  const auto* scene = getSceneInfo();
  return scene ? static_cast<int>(scene->expansionId) : 0;
}

void SceneManager::sendChangeScene() {
  if (!getSceneInfo() || std::exchange(moving_, true)) return;
  ask(scope_, &cspkg::CSPkgBody::changeScene, &cspkg::CSChangeSceneUion::changeReq,
      {.sceneId = static_cast<std::uint32_t>(user().sceneID + 1)},
      [this](const cspkg::CSChangeScenePkg* answer, ServerReply::End end) { onChangeScene(answer, end); });
}

void SceneManager::onChangeScene(const cspkg::CSChangeScenePkg* answer, ServerReply::End end) {
  if (mayBeDone(end)) return askAnew();
  moving_ = false;
  if (const auto* moved = answer ? wire::chosen(*answer, &cspkg::CSChangeSceneUion::changeRsp) : nullptr) {
    user().setMoney(moved->money);
    return move();
  }
  const auto* error = answer ? wire::chosen(*answer, &cspkg::CSChangeSceneUion::changeErrorRsp) : nullptr;
  GameUtil::showUIOK(error ? refusal(error->result) : "搬家失败");
}

void SceneManager::askAnew() {
  InterfaceMgr::g_client->askOwned(scope_, [this](const cspkg::CSClubRsp* club) {
    moving_ = false;
    club&& static_cast<int>(club->sceneId) > user().sceneID ? move() : GameUtil::showUIOK("搬家失败");
  });
}

void SceneManager::move() {
  ++user().sceneID;
  if (GameMap::isOwnClub()) InterfaceMgr::g_map->changeBG(user().sceneID);
  g_clubExpand->setExpandBtn();
  constexpr int kAnimation = 1000;  // ms
  InterfaceMgr::g_ui->showAnimation("mov_banjiazhong", kAnimation);
  rt::Runtime::current().timers().after(scope_, kAnimation, [] {
    rt::the<showList>().setUIInArray([]() -> Ref<rt::DisplayObject> {
      const auto notice = InterfaceMgr::g_ui->showUI(UIDefines::UIID_MOVE_TIP);
      return Ref(notice ? notice->getRes() : nullptr);
    });
    InterfaceMgr::g_unlockNPC->checkNewUnlockNPC();  // who comes there is announced afterwards
  });
  fire(EventDef::UI_CHANGE_SCENE);
}

}  // namespace velora
