/*
 * Compares what the current user has with what a deed takes; having exactly enough will do. The
 * lack named in the result decides what Obstacle::tell offers.
 */
#include "shell/Needs.h"

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"

namespace velora {

Obstacle needsGold(std::int64_t price) {
  if (price <= InterfaceMgr::g_user->clubGold) return Obstacle::none();
  return {.text = "您的金币不足", .lacks = Obstacle::Gold, .price = price};
}

Obstacle needsMoney(std::int64_t price) {
  if (price <= InterfaceMgr::g_user->clubMoney) return Obstacle::none();
  return {.text = "您的钞票不足", .lacks = Obstacle::Money, .price = price};
}

Obstacle needsStamina(int points, const std::string& lacking) {
  if (points <= InterfaceMgr::g_user->actorHP) return Obstacle::none();
  return {.text = lacking + "，使用体力恢复药水补充？", .lacks = Obstacle::Stamina};
}

Obstacle needsLevel(int level) {
  if (InterfaceMgr::g_user->clubLevel >= level) return Obstacle::none();
  // Names no lack and no price, so tell() shows the plain text without an offer.
  return {.text = "需要夜店等级" + std::to_string(level)};
}

}  // namespace velora
