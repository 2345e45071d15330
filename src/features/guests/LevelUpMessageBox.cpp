#include "features/guests/LevelUpMessageBox.h"

#include "app/EventDef.h"
#include "club/GameFloor.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "shell/GameUtil.h"
#include "shell/Rewards.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

void LevelUpMessageBox::onCompCreated() {
  box->pic_title->setUrl("png.dialogbgs.levelup");
  box->button_ok->setLabel("确 定");
  box->button_ok->setClickHandler([this] {
    close();
    closed();
  });
}

void LevelUpMessageBox::update(int level) {
  level_ = level;
  box->label_text->setText("夜店等级: " + std::to_string(level));
  const auto* row = ResManager::row<cspkg::CSResUpgrade>(level);
  const auto* before = ResManager::row<cspkg::CSResUpgrade>(level - 1);
  std::vector<Reward> rewards;
  constexpr std::uint32_t kPaperMoney = 1;
  for (const auto& reward : row ? row->rewards : decltype(row->rewards)()) {
    if (reward.type == kPaperMoney && reward.value > 0)
      rewards.push_back({"res/icon/item/10002.png", "+" + std::to_string(reward.value)});
  }
  if (row && row->addSPbyLV > 0)
    rewards.push_back({"res/icon/sp.png", "体力+" + std::to_string(row->addSPbyLV)});
  if (row && before && row->maxSP > before->maxSP)
    rewards.push_back({"res/icon/sp.png", "上限+" + std::to_string(row->maxSP - before->maxSP)});
  showRewards(*box, rewards);
}

void LevelUpMessageBox::closed() const {
  constexpr int kDrinksGuide = 2, kPrivateRooms = 30;
  if (level_ == kDrinksGuide) fire(EventDef::MOBILE_TASK_GUIDE_FANIL);
  if (level_ != kPrivateRooms || !GameMap::isOwnClub() ||
      InterfaceMgr::g_controller->state() != IController::NORMAL) {
    return;
  }
  InterfaceMgr::g_map->gameFloor().addUnlockSRoomBtn();
  GameUtil::showUIOK("成功解锁包房功能<br/>包房可以提高整体奢华度<br/>在夜店右下方处点击解锁");
}

}  // namespace velora
