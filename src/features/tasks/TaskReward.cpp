#include "features/tasks/TaskReward.h"

#include "club/FurnitureRow.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"
#include "tables/items.schema.h"
#include "tables/tasks.schema.h"

namespace velora {

TaskReward TaskReward::of(const cspkg::CSResRewards& reward) {
  const int id = static_cast<int>(reward.id);
  if (id == Money) return {"png.renwu.money", reward.value};
  if (id == Experience) return {"png.icon.vipgift.exp", reward.value};
  if (const auto* item = ResManager::findResPackage(id)) {
    return {"res/icon/item/" + std::to_string(item->iconId) + ".png", reward.value};
  }
  if (const auto* piece = ResManager::findResDecoration(id)) {
    return {"res/furniture_new/" + piece->Type + "/" + FurnitureRow::symbolOf(*piece) + "_s.png",
            reward.value};
  }
  return {};
}

}  // namespace velora
