#pragma once

// Furnishes a club as somebody would who has played up to a level: as large as the expansion, with the best
// that was for sale until then, and as much of it as the building mode allows.

#include "features/building/decoration.schema.h"
#include "tables/tables.schema.h"

namespace velora::sandbox {

/// Everything that stands in the club, floor, wall and door too. With `taste` 0 it has the best of
/// everything; other numbers choose other pieces and change their places. The same arguments give the same
/// club.
cspkg::CSClubDecorationList furnish(const cspkg::CSResourceRsp& tables, std::uint32_t expansion,
                                    std::uint32_t level, std::uint32_t taste);

}  // namespace velora::sandbox
