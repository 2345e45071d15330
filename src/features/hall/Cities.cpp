/*
 * Finds cities in a table with one row for each province, by province id and index. Index 0 stands
 * for the province as a whole, the others for its cities. rowOf() is the common check that the
 * name functions and atHome() rest on.
 */
#include "features/hall/Cities.h"

#include <algorithm>

#include "base/Text.h"
#include "tables/ResManager.h"
#include "tables/social.schema.h"

namespace velora {

namespace {

const cspkg::CSResPartyCity* rowOf(PartyCity city) {
  const auto* row = ResManager::row<cspkg::CSResPartyCity>(city.provId);
  // A row comes back if the index is in range and its name is not empty, so callers may use the
  // index unchecked.
  return row && city.cityIdx < row->citys.size() && !row->citys[city.cityIdx].name.empty() ? row : nullptr;
}

}  // namespace

std::vector<Cities::City> Cities::of(std::uint32_t province, bool withWhole) {
  std::vector<City> found;
  const auto* row = ResManager::row<cspkg::CSResPartyCity>(province);
  for (std::uint32_t i = withWhole ? 0 : 1; row && i < row->citys.size(); ++i) {
    // Keeps the index of the table, not of the result: with entry 2 empty, the list runs 1, 3, 4.
    if (!row->citys[i].name.empty()) found.push_back({i, row->citys[i].name});
  }
  return found;
}

PartyCity Cities::atHome(PartyCity city) {
  const auto* row = rowOf(city);
  if (city.provId != 1 || city.cityIdx == 0 || !row) return city;
  const std::string& name = row->citys[city.cityIdx].name;
  // The first row is left out of the search. The table has at least that one, since row was found,
  // so subspan(1) is valid.
  for (const auto& other : ResManager::rows<cspkg::CSResPartyCity>().subspan(1)) {
    const auto same = std::ranges::find(other.citys, name, &cspkg::CSResCityItem::name);
    if (same != other.citys.end()) {
      return {other.provinceId, static_cast<std::uint32_t>(same - other.citys.begin())};
    }
  }
  return city;
}

std::string Cities::nameOf(PartyCity city) {
  const auto* row = rowOf(city);
  if (!row) return "";
  const std::string& name = row->citys[city.cityIdx].name;
  // A city named like its province is not written twice.
  return name == row->provinceName ? name : row->provinceName + " " + name;
}

std::string Cities::shortNameOf(PartyCity city) {
  const auto* row = rowOf(city);
  return !row ? "" : shortened(city.cityIdx == 0 ? row->provinceName : row->citys[city.cityIdx].name);
}

std::string Cities::shortened(const std::string& name) {
  constexpr std::size_t kMost = 5;
  // Counted in UTF-16 units: five stay as they are, while six become the first four and a star,
  // which makes five again.
  return utf16Length(name) > kMost ? std::string(cutToUtf16(name, kMost - 1)) + "*" : name;
}

}  // namespace velora
