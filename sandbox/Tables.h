#pragma once

// What the game server hands out after sign-in: the configuration tables, and the club of a new player. Both
// are text files below sandbox/, in the format that TableFile.h tells. The build copies them beside the
// program.

#include <filesystem>
#include <memory>

#include "features/building/decoration.schema.h"
#include "tables/tables.schema.h"

namespace velora::sandbox {

/// Where the files are: sandbox/ in the application's folder.
std::filesystem::path dataFolder();

/// All tables of a folder. Each file is named after the field of CSResourceRsp that it fills: wine.table
/// becomes `wine` and `wineCount`. A table without a file has no rows. Throws TableError.
std::shared_ptr<cspkg::CSResourceRsp> loadTables(const std::filesystem::path& folder = dataFolder() /
                                                                                       "tables");

/// Everything that stands in the club of a new player, floor, wall and door too. Throws TableError.
cspkg::CSClubDecorationList newClub(const std::filesystem::path& file = dataFolder() / "NewClub.table");

}  // namespace velora::sandbox
