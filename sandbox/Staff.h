#pragma once

// What other features' answers ask about who works for whom: world().the<Staff>().

#include "features/staff/hire.schema.h"
#include "sandbox/Player.h"

namespace velora::sandbox {

struct Staff {
  /// Of somebody who works for another player; `by` is 0 for who is free.
  struct Employment {
    std::uint32_t by = 0, since = 0;
  };
  virtual ~Staff() = default;
  virtual Employment employmentOf(Player&) { return {}; }
  /// Whether a club had a lead dancer at some time up to now. Guests tip the whole sum then, else 0.8 of it.
  virtual bool hadLeadDancer(Player&, std::uint32_t /*time*/) { return false; }
  /// Whether somebody works at a post (CS_HIRE_JOB_TYPE_).
  virtual bool hasWorker(Player&, std::uint32_t /*job*/) { return false; }
  /// Who works in a club, for those who visit it.
  virtual cspkg::CSFriendEmploymentInfo shownToVisitors(Player&) { return {}; }
};

}  // namespace velora::sandbox
