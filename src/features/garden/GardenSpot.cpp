/*
 * Works out what a spot is at a given second. statusAt() derives the stage from the stored times,
 * and pictureAt() and tipAt() choose by it, so callers must ask again as time passes. The tile of
 * a pot and the texts for error codes are here too.
 */
#include "features/garden/GardenSpot.h"

#include "features/garden/codes.schema.h"

namespace velora {

GardenSpot::Status GardenSpot::statusAt(std::int64_t now) const {
  if (id == 0) return STATUS_NONE;
  // A flower on show is old from endTime itself on, while a plant below is ripe one second after
  // it.
  if (type != Planting) return now >= endTime ? STATUS_OLD : STATUS_ADULT;
  if (GardenRules::isRipe(plantInfo, now)) return STATUS_ADULT;
  const std::int64_t left = plantInfo.endTime - now,
                     growth = std::int64_t{plantInfo.endTime} - plantInfo.beginTime;
  // The first half of the growth, middle included, is the seed. Planted at 0 and ending at 100, it
  // is a seed at 50, a child at 51 and ripe at 101.
  return left * 2 >= growth ? STATUS_SEED : STATUS_CHILD;
}

std::string GardenSpot::pictureAt(std::int64_t now, const cspkg::CSResSeed* seed) const {
  const std::string folder = "res/garden/";
  const auto ofSeed = [&](const char* stage) {
    return folder + (seed ? std::to_string(seed->iconId) + stage : "seed.png");
  };
  switch (statusAt(now)) {
    case STATUS_SEED:
      return folder + "seed.png";
    case STATUS_CHILD:
      return ofSeed("_a.png");
    case STATUS_ADULT:
      return ofSeed("_b.png");
    case STATUS_OLD:
      return folder + "old.png";
    default:
      return "";
  }
}

std::string GardenSpot::tipAt(std::int64_t now, const cspkg::CSResSeed* seed, bool atHome) const {
  const Status status = statusAt(now);
  if (type == PartyShow || status == STATUS_NONE) return "";
  if (type == Planting && status == STATUS_ADULT) {
    return atHome ? "点击可收获\n在观赏区中放置该植物可增加奢华度" : "";
  }
  if (status == STATUS_OLD) return atHome ? "点击铲除枯萎植物" : "已经枯萎";
  if (!seed) return "";
  return type == Planting ? seed->name : seed->name + "\n奢华度增加：" + std::to_string(seed->addHotDegree);
}

RoomTile GardenSpot::cornerOf(int index, int roomHeight) {
  // Pots stand in pairs, two tiles apart: index 5 gives x = 1 + 4 = 5 and y = roomHeight + 3.
  return {1 + index / 2 * 2, roomHeight + (index % 2 == 0 ? 1 : 3)};
}

std::string gardenError(std::uint32_t code) {
  // The code is the index, so the order must stay.
  static constexpr const char* kTexts[] = {
      "未知类型错误",
      "未知类型错误",
      "操作位置不对哦",
      "操作失败哦",
      "没有这个种子或者植物哦",
      "今天已经不能帮助好友了哦",
      "你们不是亲密好友，不能帮助哦",
      "已经施过肥了，请等待下次吧",
      "已经浇过水了，请等待下次吧",
      "体力不足啦",
      "种子ID不对",
      "还没有成熟，不能收获哦",
      "篮子满了，无法收获啦",
      "已经成熟啦，不用再浇水施肥了哦",
      "已经达到顶级，无法再扩建花盆了哦",
      "等级不够，无法进行扩建花盆哦",
      "钞票不足，无法扩建花盆哦",
      "亲密度等级不够哦",
      "达到上限，已经不能再对它进行施肥啦",
      "该植物已经不存在\n可能已经被铲除了",
      "该植物已经不存在\n可能已经被移动过了",
      "这里可能已经被移动过了",
      "该植物已经收获过了哦",
  };
  return kTexts[code < std::size(kTexts) ? code : 0];
}

}  // namespace velora
