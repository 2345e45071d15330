#pragma once

// Who works in a club: the player's own, or a friend's that is being visited.

#include <algorithm>
#include <string>
#include <vector>

#include "app/StaffRules.h"
#include "wire/UInt64.h"

namespace velora {

/// Somebody at work. The name may be text of another player.
struct HireInfo {
  std::uint32_t position = 0, playerType = 0;
  int jobType = 0;
  wire::UInt64 employerId;  // the worker: a friend's account, or the number of an assistant
  std::uint32_t startHireTime = 0;
  std::uint32_t comfortAddition = 0;  // in hundredths of a percent
  std::string name;
  std::uint32_t avatarID = 0;  // of a friend the outfit, of an assistant the figure
  std::uint32_t fireMoney = 0;
  std::uint32_t skillUses = 0;  // today

  std::uint32_t uin() const { return employerId.low(); }
  bool isAssistant() const { return StaffRules::isAssistant(uin()); }
  /// What friends are called now, as far as that is known.
  std::string knownName() const;
  /// Until the time is up; 0 from then on.
  std::uint32_t secondsLeft() const;
  /// Address of the head picture.
  std::string urlPortrait() const;
};

struct ClubStaff {
  std::uint32_t owner = 0;  // the account of whose club it is
  std::vector<HireInfo> workers;

  /// None for a vacant post.
  const HireInfo* at(int post) const {
    const auto found = std::ranges::find(workers.rbegin(), workers.rend(), post, &HireInfo::jobType);
    return found == workers.rend() ? nullptr : &*found;
  }
};

}  // namespace velora
