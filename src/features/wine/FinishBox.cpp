/*
 * Puts up a gold question whose price is read afresh on each second's tick, until the box is gone
 * or the price reaches 0.
 */
#include "features/wine/FinishBox.h"

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "core/EventCenter.h"
#include "shell/GameUtil.h"
#include "shell/Needs.h"
#include "shell/Obstacle.h"

namespace velora {

void FinishBox::ask(std::function<int()> price, std::function<void(int)> pay) {
  price_ = std::move(price);
  const int gold = price_();
  if (gold == 0) return;
  if (const Obstacle obstacle = needsGold(gold)) return obstacle.tell();
  box_ = GameUtil::showDynamicGoldUI(scope_, "直接完成需要花费金币", std::move(pay));
  update();
  // Ends the listener of an earlier ask(), or update() would run twice a tick.
  asking_.end();
  listen(asking_, EventDef::CLIENT_SECOND_TIMER, [this] { update(); });
}

void FinishBox::update() {
  const auto box = box_.get();
  if (!box || !box->stage()) return asking_.end();
  if (price_() == 0) return box->close();
  box->setMoneyGold(-price_(), false);
}

}  // namespace velora
