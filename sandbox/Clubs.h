#pragma once

// The clubs that Clubs.plan draws, each with an idea of its own: those of everybody in People.table but the
// strangers.

#include <filesystem>
#include <map>

#include "features/building/decoration.schema.h"
#include "tables/tables.schema.h"

namespace velora::sandbox {

/// Whose club it is in place of an owner: the room for masquerades, without walls, floor and door.
inline constexpr std::uint32_t kMasqueradeRoom = 0;

/// By their owners. A plan that can't be read is a TableError with the file's line; whether the building mode
/// would take the club is not looked at.
std::map<std::uint32_t, cspkg::CSClubDecorationList> readClubs(const std::filesystem::path& file,
                                                               const cspkg::CSResourceRsp& tables);

}  // namespace velora::sandbox
