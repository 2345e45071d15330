#pragma once

// The cities of parties and players, as partyCity.table has them. The first row is the whole country; its
// cities are those of other rows again. The first city of each row stands for the whole province.

#include <string>
#include <vector>

#include "features/hall/IPartyHall.h"

namespace velora {

struct Cities {
  struct City {
    std::uint32_t index = 0;
    std::string name;
    bool operator==(const City&) const = default;
  };
  /// Those of a row that have a name.
  static std::vector<City> of(std::uint32_t province, bool withWhole);
  /// A city of the first row as one of its own province; every other as it is.
  static PartyCity atHome(PartyCity city);

  /// With the province in front where that says more; "" for what the table does not have.
  static std::string nameOf(PartyCity city);
  /// For a narrow place.
  static std::string shortNameOf(PartyCity city);
  static std::string shortened(const std::string& name);
};

}  // namespace velora
