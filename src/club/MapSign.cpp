#include "club/MapSign.h"

#include "app/EventDef.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"

namespace velora {

void MapSign::onStage() {
  const auto fit = [this] { setScale(std::max(1.0, 1 / InterfaceMgr::g_map->scale())); };
  listen(shown_, EventDef::MOBILE_MOUSE_WHEEL, fit);
  fit();
}

}  // namespace velora
