/*
 * Sums level rewards by walking the rows after `before` through `now`: from 3 to 5 it reads 4 and
 * 5.
 */
#include "app/LevelGain.h"

#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

LevelGain LevelGain::of(int before, int now) {
  constexpr std::uint32_t kPaperMoney = 1;
  LevelGain gain;
  for (int level = before + 1; level <= now; ++level) {
    const auto* row = ResManager::row<cspkg::CSResUpgrade>(level);
    // A level without a row adds nothing; later levels still count.
    if (!row) continue;
    gain.stamina += static_cast<int>(row->addSPbyLV);
    for (const auto& reward : row->rewards) {
      if (reward.type == kPaperMoney) gain.money += reward.value;
    }
  }
  return gain;
}

}  // namespace velora
