/*
 * Turns the reward entries of a task row into what the task windows show: sums of money and
 * experience, and one thing with its picture. TaskRewards::of() walks the row and hands what is
 * neither to TaskReward::of(), which looks an id up among the items first, then among the
 * decorations.
 */
#include "features/tasks/TaskReward.h"

#include "club/Pictures.h"
#include "features/tasks/TaskManager.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/figures.schema.h"
#include "tables/items.schema.h"
#include "tables/tasks.schema.h"

namespace velora {

TaskReward TaskReward::of(const cspkg::CSResRewards& reward) {
  const int id = static_cast<int>(reward.id);
  if (id == Money) return {"png.renwu.money", reward.value};
  if (id == Experience) return {"png.icon.vipgift.exp", reward.value};
  if (const auto* item = ResManager::row<cspkg::CSResPackage>(id)) return {pictureOf(*item), reward.value};
  if (const auto* piece = ResManager::row<cspkg::CSResDecoration>(id))
    return {pictureOf(*piece), reward.value};
  return {};
}

TaskRewards TaskRewards::of(const cspkg::CSResTask& row) {
  const bool daily = TaskManager::kindOf(row) == TaskManager::Kind::Daily;
  TaskRewards all;
  // Comes from the difficulty; the loop below takes just the experience from a daily row.
  if (daily) all.money = TaskManager::getDairyTaskPrizeMoney(row.difficulty);
  for (const auto& reward : row.rewards) {
    if (reward.id == TaskReward::Experience) {
      all.experience = reward.value;
    } else if (daily || reward.id == TaskReward::None) {
      continue;
    } else if (reward.id == TaskReward::Money) {
      all.money = reward.value;
    } else if (const TaskReward thing = TaskReward::of(reward); thing.amount > 0) {
      // An unknown id has amount 0 and doesn't get here. Of several things the last stays.
      all.thing = thing;
    }
  }
  return all;
}

}  // namespace velora
