#pragma once

// What the shop and the wardrobe say of an outfit.

#include <string>

#include "features/shop/dressUp.h"

namespace velora {

struct OutfitTexts {
  static std::string nameOf(const dressUp::Row& outfit);
  /// The player's charm, and what the outfit would add to it.
  static std::string charmWith(const dressUp::Row& outfit);
  /// What it adds to the charm, and when it can be worn.
  static std::string gainOf(const dressUp::Row& outfit);
  /// When it can be worn: at masquerades only, or how long; empty for always.
  static std::string timeOf(const dressUp::Row& outfit);
  /// Marked up.
  static std::string tipOf(const dressUp::Row& outfit);
  static std::string datesOfSale(const dressUp::Row& outfit);
};

}  // namespace velora
