#pragma once

// Whether the player is a member, and what that allows: whoever asks hears of changes by VIP_INFO_UPDATE.
//
//   const int needed = static_cast<int>(step.RequiredLevel - memberRights().expansionLv);

#include <string>

namespace cspkg {
struct CSResVIPRights;
}

namespace velora {

/// 0 for who is none now. GameUser::vipRights keeps the level that a former member had.
int memberLevel();
/// The row of that level; full of zeros for who is none.
const cspkg::CSResVIPRights& memberRights();
/// "您的VIP还有30天到期"; empty for who is none.
std::string memberTimeLeft();
/// The server's time in seconds, by which days that are left are counted. It is a little ahead: the game's
/// clock may lag behind by a reply's way, and a month that was just bought has no 31 days.
std::int64_t memberClock();

}  // namespace velora
