/*
 * Works out what the screens show of one vampire kind, from the player's own entry in
 * VampireGuests and the level tables. VampireRow::of does the arithmetic; the other methods only
 * read its result and the current rating.
 */
#include "features/vampires/VampireRows.h"

#include <algorithm>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "features/vampires/VampireGuests.h"
#include "runtime/Runtime.h"
#include "tables/ResManager.h"

namespace velora {

VampireRow VampireRow::of(int type) {
  const cspkg::CSNeutralVampire& own = rt::the<VampireGuests>().neutralVampire[type];
  const auto* row = own.id != 0 ? ResManager::row<cspkg::CSResNeutralVampireAttr>(own.id)
                                : ResManager::findResNeturalVampireType(type, true);
  // A kind that has not come is shown by one row, but its threshold is taken from another, looked
  // up separately.
  const auto* calls = own.id != 0 ? row : ResManager::findResNeturalVampireType(type, false);
  VampireRow vampire{.row = row, .threshold = calls ? static_cast<int>(calls->needScore) : 5 * (type + 1)};
  if (!row) return vampire;
  const auto level = [&](std::uint32_t level) {
    return ResManager::findResNeturalVampireTypeLv(type, level);
  };
  // Without a next level needed stays 0, which progress reads as full and expTip as the highest
  // level.
  if (!level(vampire.row->level + 1)) return vampire;
  const auto* before = level(vampire.row->level - 1);
  // Table experience counts from the very start, so the previous level's end is taken off. With
  // levels ending at 200 and 500, 250 experience gives needed 300 and gained 50.
  const int begins = before ? static_cast<int>(before->needExpByUpgrade) : 0;
  const int exp = own.id != 0 ? static_cast<int>(own.exp) : 0;
  vampire.needed = std::max(static_cast<int>(vampire.row->needExpByUpgrade) - begins, 0);
  vampire.gained = std::clamp(exp - begins, 0, vampire.needed);
  return vampire;
}

bool VampireRow::invitedToday() const {
  return InterfaceMgr::g_user->evaluation >= threshold;
}

double VampireRow::progress() const {
  return needed > 0 ? 1.0 * gained / needed : 1;
}

std::string VampireRow::expTip() const {
  const bool grown = needed == 0;
  return (grown ? "已是最高等级" : "升级还需" + std::to_string(needed - gained) + "经验") +
         "\n高级吸血鬼客人将消耗更多酒水";
}

std::string VampireRow::invitation() const {
  if (invitedToday()) return "今日已邀请";
  return std::to_string(InterfaceMgr::g_user->evaluation) + "/" + std::to_string(threshold);
}

}  // namespace velora
