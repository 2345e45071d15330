/*
 * Works out what the levels from before to now have brought, lists it as rewards, and starts what
 * those levels open once the button is pressed. update() stores both levels, and closed() decides
 * by them, so update() has to come before the press. The box adds nothing to the player's account:
 * it shows the gains, then fires a guide or adds a button.
 */
#include "features/guests/LevelUpMessageBox.h"

#include "app/EventDef.h"
#include "app/LevelGain.h"
#include "club/GameFloor.h"
#include "club/GameMap.h"
#include "club/PrivateRoom.h"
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

void LevelUpMessageBox::update(int before, int now) {
  before_ = before;
  now_ = now;
  box->label_text->setText("夜店等级: " + std::to_string(now));
  const LevelGain gain = LevelGain::of(before, now);
  std::vector<Reward> rewards;
  if (gain.money > 0) rewards.push_back({"res/icon/item/10002.png", "+" + std::to_string(gain.money)});
  if (gain.stamina > 0) rewards.push_back({"res/icon/sp.png", "体力+" + std::to_string(gain.stamina)});
  const auto* last = ResManager::row<cspkg::CSResUpgrade>(before);
  const auto* row = ResManager::row<cspkg::CSResUpgrade>(now);
  // Compares the two ends and not each step: from level 3 to 5 the line shows the maxSP of row 5
  // less that of row 3.
  if (row && last && row->maxSP > last->maxSP)
    rewards.push_back({"res/icon/sp.png", "上限+" + std::to_string(row->maxSP - last->maxSP)});
  showRewards(*box, rewards);
}

void LevelUpMessageBox::closed() const {
  constexpr int kDrinksGuide = 2;
  // The old level is left out and the new one counts: from 1 to 3, levels 2 and 3 are reached. A
  // jump over several levels thus misses none.
  const auto reached = [this](int level) { return before_ < level && level <= now_; };
  if (reached(kDrinksGuide)) fire(EventDef::MOBILE_TASK_GUIDE_FANIL);
  if (!reached(PrivateRoom::kClubLevel) || !GameMap::isOwnClub() ||
      InterfaceMgr::g_controller->state() != IController::NORMAL) {
    return;
  }
  InterfaceMgr::g_map->gameFloor().addUnlockSRoomBtn();
  GameUtil::showUIOK("成功解锁包房功能<br/>包房可以提高整体奢华度<br/>在夜店右下方处点击解锁");
}

}  // namespace velora
