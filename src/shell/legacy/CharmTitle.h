#pragma once

// The title that somebody's charm has earned, in its colours: the last one reached, as few levels have one.

#include "runtime/text/TextField.h"
#include "tables/ResManager.h"
#include "tables/social.schema.h"

namespace velora {

/// None before the first title.
inline const cspkg::CSResCharm* charmTitle(std::uint32_t charmLevel) {
  const cspkg::CSResCharm* reached = nullptr;
  for (const auto& row : ResManager::rows<cspkg::CSResCharm>()) {
    if (row.level <= charmLevel && !row.nickName.empty()) reached = &row;
  }
  return reached;
}

inline void showCharmTitle(rt::TextField& label, std::uint32_t charmLevel) {
  const auto* row = charmTitle(charmLevel);
  label.setText(row ? row->nickName : "");
  if (!row) return;
  label.setColour(row->fontClr);
  label.setFilters({rt::Glow{.colour = row->outlineClr, .blurX = 4, .blurY = 4, .strength = 8}});
}

}  // namespace velora
