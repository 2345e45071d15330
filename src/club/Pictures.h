#pragma once

// The addresses of the small pictures by which screens show items, furniture and people.

#include <string>

#include "club/FurnitureRow.h"
#include "tables/figures.schema.h"
#include "tables/items.schema.h"

namespace velora {

inline std::string pictureOf(const cspkg::CSResPackage& item) {
  return "res/icon/item/" + std::to_string(item.iconId) + ".png";
}
inline std::string pictureOf(const cspkg::CSResDecoration& piece) {
  return "res/furniture_new/" + piece.Type + "/" + FurnitureRow::symbolOf(piece) + "_s.png";
}
inline std::string pictureOf(const cspkg::CSResNPCAction& figure) {
  return "res/actor/" + figure.ResID + ".png";
}

}  // namespace velora
