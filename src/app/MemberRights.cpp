/*
 * Reads the membership from the user's vipRights: its level selects the table row, and its end,
 * set against the server's clock, gives the text of the time left.
 */
#include "app/MemberRights.h"

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/TimeUtil.h"
#include "base/Day.h"
#include "tables/ResManager.h"
#include "tables/gifts.schema.h"

namespace velora {

int memberLevel() {
  // A finishedTime of 0 means level 0, whatever level is still stored.
  const auto& held = InterfaceMgr::g_user->vipRights;
  return held.finishedTime.value() == 0 ? 0 : static_cast<int>(held.level);
}

const cspkg::CSResVIPRights& memberRights() {
  // Static, because callers get a reference that must outlive this call.
  static const cspkg::CSResVIPRights none;
  const auto* row = ResManager::row<cspkg::CSResVIPRights>(memberLevel());
  return row ? *row : none;
}

std::string memberTimeLeft() {
  const auto until = static_cast<std::int64_t>(InterfaceMgr::g_user->vipRights.finishedTime.value());
  const std::int64_t left = until - TimeUtil::getServerSeconds();
  return left > 0 ? "您的VIP还有" + TimeUtil::getFormatedCountDown(static_cast<double>(left), 1) + "到期"
                  : "";
}

}  // namespace velora
