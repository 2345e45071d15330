#pragma once

// The paid membership, and buying it. How it stands is in GameUser::vipRights, and whoever shows it hears
// VIP_INFO_UPDATE.

#include <cstdint>

#include "features/membership/MemberRules.h"
#include "shell/Act.h"

namespace cspkg {
struct CSVIPRights;
}

namespace velora {

class Membership {
 public:
  /// Month or year cards.
  void buy(std::uint32_t kind, std::uint32_t cards);
  const Busy& busy() const { return buying_; }
  Signal<> bought;

  void onGetRights(const cspkg::CSVIPRights& rights);

 private:
  void onBought(std::uint32_t kind, bool wasMember);

  Busy buying_;
  Scope scope_;
};

}  // namespace velora
