#include "runtime/display/Stroke.h"

#include <algorithm>

namespace velora::rt {

Box Box::intersect(const Box& other) const {
  const int left = std::max(x, other.x), top = std::max(y, other.y);
  const Box both{left, top, std::min(right(), other.right()) - left,
                 std::min(bottom(), other.bottom()) - top};
  return both.empty() ? Box{} : both;
}

Box Box::unite(const Box& other) const {
  if (empty()) return other;
  if (other.empty()) return *this;
  const int left = std::min(x, other.x), top = std::min(y, other.y);
  return {left, top, std::max(right(), other.right()) - left, std::max(bottom(), other.bottom()) - top};
}

namespace {

/// Adds an area. Two become one where drawing both would cost as much as what lies around them.
void add(std::vector<Box>& areas, Box area) {
  constexpr std::int64_t kCostOfOne = 5000;  // in pixels
  if (area.empty()) return;
  for (std::size_t i = 0; i < areas.size();) {
    const Box both = area.unite(areas[i]);
    if (both.size() > area.size() + areas[i].size() + kCostOfOne) {
      ++i;
      continue;
    }
    area = both;
    areas.erase(areas.begin() + static_cast<std::ptrdiff_t>(i));
    i = 0;  // the larger one may reach others
  }
  areas.push_back(area);
}

/// How many strokes of each list to pass over until both go on with the same one.
std::pair<std::size_t, std::size_t> untilSame(std::span<const Stroke> before, std::span<const Stroke> now) {
  constexpr std::size_t kFar = 256;
  if (before.empty() || now.empty()) return {before.size(), now.size()};
  for (std::size_t i = 1; i < std::min(kFar, std::max(before.size(), now.size())); ++i) {
    if (i < before.size() && before[i] == now[0]) return {i, 0};
    if (i < now.size() && now[i] == before[0]) return {0, i};
  }
  return {1, 1};
}

}  // namespace

std::vector<Box> changedAreas(std::span<const Stroke> before, std::span<const Stroke> now) {
  // Strokes that both have in the same order leave the same pixels wherever no other one draws.
  std::vector<Box> areas;
  while (true) {
    const std::size_t same = commonStart(before, now);
    before = before.subspan(same);
    now = now.subspan(same);
    if (before.empty() && now.empty()) return areas;
    const auto [gone, come] = untilSame(before, now);
    for (const Stroke& stroke : before.first(gone)) add(areas, stroke.area());
    for (const Stroke& stroke : now.first(come)) add(areas, stroke.area());
    before = before.subspan(gone);
    now = now.subspan(come);
  }
}

std::size_t commonStart(std::span<const Stroke> one, std::span<const Stroke> other) {
  return std::ranges::mismatch(one, other).in1 - one.begin();
}

}  // namespace velora::rt
