#pragma once

// The title that a level of charm earns, in its colours.

#include "runtime/text/TextField.h"
#include "tables/ResManager.h"
#include "tables/social.schema.h"

namespace velora {

/// "" for a level that the table doesn't have.
inline void showCharmTitle(rt::TextField& label, std::uint32_t charmLevel) {
  const auto* row = ResManager::row<cspkg::CSResCharm>(static_cast<std::int32_t>(charmLevel));
  label.setText(row ? row->nickName : "");
  if (!row) return;
  label.setColour(row->fontClr);
  label.setFilters({rt::Glow{.colour = row->outlineClr, .blurX = 4, .blurY = 4, .strength = 8}});
}

}  // namespace velora
