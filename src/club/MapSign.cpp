/*
 * Enlarges a sign as the map shrinks, at scale 0.5 to double size, and hides near-only ones below
 * 0.8; fitted on entry and on wheel events.
 */
#include "club/MapSign.h"

#include "app/EventDef.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"

namespace velora {

void MapSign::onStage() {
  constexpr double kNear = 0.8;
  const auto fit = [this] {
    const double scale = InterfaceMgr::g_map->scale();
    setScale(std::max(1.0, 1 / scale));
    setVisible(!onlyNear_ || scale >= kNear);
  };
  listen(shown_, EventDef::MOBILE_MOUSE_WHEEL, fit);
  fit();
}

}  // namespace velora
