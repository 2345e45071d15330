#pragma once

// The garden's rules that the game and the built-in world share. Times are in whole seconds by the server.

#include <cstddef>
#include <cstdint>

#include "features/garden/garden.schema.h"
#include "tables/items.schema.h"

namespace velora {

struct GardenRules {
  static constexpr std::size_t kFirstPots = 3, kMostPots = 22;
  static constexpr std::uint32_t kStamina = 10;  // what caring for an own plant takes
  static constexpr std::uint32_t kLoveWaterItem = 12034;
  static constexpr std::uint32_t kLoveWater = 20;  // the closeness that one brings

  static bool isRipe(const cspkg::CSFlowerPlanting& plant, std::int64_t now) { return now > plant.endTime; }
  /// From its end time on, for whoever asks.
  template <class Flower>
  static bool isWithered(const Flower& flower, std::int64_t now) {
    return flower.id != 0 && now >= flower.endTime;
  }
  /// Whether a growing plant can be watered again. A ripe one needs nothing.
  static bool isThirsty(const cspkg::CSFlowerPlanting& plant, const cspkg::CSResSeed& seed,
                        std::int64_t now) {
    return now - plant.lastWaterTime >= seed.waterInter * 60;
  }
  /// Whether it still takes fertiliser at all.
  static bool canGrowMore(const cspkg::CSFlowerPlanting& plant, const cspkg::CSResSeed& seed) {
    return plant.fertilizeCount < seed.maxFertilize;
  }
  static bool isHungry(const cspkg::CSFlowerPlanting& plant, const cspkg::CSResSeed& seed, std::int64_t now) {
    return canGrowMore(plant, seed) && now - plant.lastFertilizeTime >= seed.fertilizeInter * 60;
  }

  /// The comfort of the flowers on show. `findSeed` finds their rows, or none.
  template <class FindSeed>
  static int comfort(const cspkg::CSGardenShow& area, std::int64_t now, FindSeed findSeed) {
    int sum = 0;
    for (const auto& flower : area.show) {
      const cspkg::CSResSeed* seed =
          flower.id != 0 && !isWithered(flower, now) ? findSeed(flower.id) : nullptr;
      if (seed) sum += seed->addHotDegree;
    }
    return sum;
  }
};

}  // namespace velora
