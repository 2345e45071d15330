/*
 * Shortens sums by cutting, not rounding, and writes scaled whole numbers as decimals.
 */
#include "app/Amount.h"

namespace velora {

std::string shortAmount(std::int64_t value, std::int64_t limit, int decimals) {
  if (value < limit) return std::to_string(value);
  // With 1 decimal, part is 1000: 179999 gives 179, shown as 17.9万.
  std::int64_t part = 10'000;
  for (int i = 0; i < decimals; ++i) part /= 10;
  return decimal(value / part, decimals) + "万";
}

std::string decimal(std::int64_t parts, int decimals) {
  std::string text = std::to_string(parts);
  if (decimals == 0) return text;
  // 5 with 2 decimals becomes 005, then 0.05.
  if (static_cast<int>(text.size()) <= decimals) text.insert(0, decimals + 1 - text.size(), '0');
  text.insert(text.size() - decimals, ".");
  text.erase(text.find_last_not_of('0') + 1);
  if (text.back() == '.') text.pop_back();
  return text;
}

}  // namespace velora
