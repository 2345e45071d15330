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

}  // namespace velora
