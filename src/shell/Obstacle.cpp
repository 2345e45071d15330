/*
 * Picks the dialog that fits an obstacle, by what is lacking first and by its price after that.
 */
#include "shell/Obstacle.h"

#include "shell/GameUtil.h"
#include "shell/HudButton.h"

namespace velora {

void Obstacle::tell() const {
  // Kept outside the Obstacle, which is often a temporary and gone before the player answers.
  struct Questions {
    Scope scope;
  };
  if (!exists) return;
  if (lacks == Stamina) return GameUtil::showAddSpUI(text);
  if (lacks == Gold) {
    const std::string needed = price != 0 ? "，需要" + std::to_string(price) + "金币" : "";
    return GameUtil::showUIRecharge(rt::the<Questions>().scope, text + needed + "\n是否立即充值？",
                                    [] { HudButton::press(HudButton::kRecharge); });
  }
  // Any other lack comes here, so the price alone decides.
  if (price != 0) return GameUtil::showMoneyUIOK(text, -price);
  InterfaceMgr::g_boxes->showUIOK(text);
}

}  // namespace velora
