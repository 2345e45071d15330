#pragma once

// Pages that the game leads to:
//
//   openPage(InterfaceMgr::g_config->config.payCentre, "/kxvip/index.shtml");

#include <string>

namespace velora {

/// Opens a page of a site that the settings name. Without that setting the player reads that it is still to
/// come.
void openPage(const std::string& site, const std::string& path);

}  // namespace velora
