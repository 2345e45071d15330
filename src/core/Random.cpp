/*
 * Draws numbers from the runtime's generator: a fraction is stretched between the bounds, and
 * rounded for whole ones.
 */
#include <cmath>

#include "core/Containers.h"
#include "runtime/Runtime.h"

namespace velora {

double Random::getNumberRandom(double min, double max) {
  return min + (max - min) * std::uniform_real_distribution<double>(0, 1)(rt::Runtime::current().random());
}

int Random::getIntRandom(int min, int max) {
  return static_cast<int>(std::floor(getNumberRandom(min, max) + 0.5));
}

}  // namespace velora
