#pragma once

// Who works for the player, for other features.

#include <cstdint>
#include <string>

#include "app/InterfaceMgr.h"

namespace cspkg {
struct CSFriendEmploymentInfo;
}  // namespace cspkg

namespace velora {

struct IStaff {
  virtual ~IStaff() = default;
  static constexpr int kPosts = 5;
  virtual int vacantPosts() const { return 0; }
  virtual bool hasLeadDancer() const { return false; }
  virtual bool hasDJ() const { return false; }
  /// Whether the player has somebody at a post (CS_HIRE_JOB_TYPE_).
  virtual bool hasWorker(int /*post*/) const { return false; }
  /// Whether somebody works in the club that is shown.
  virtual bool isAtWork(std::uint32_t /*uin*/) const { return false; }
  /// Who works in the club of a friend whom the player visits. It counts for as long as that club is shown.
  virtual void onGetFriendHireInfo(std::uint32_t /*owner*/, const cspkg::CSFriendEmploymentInfo&) {}
  /// Hires the best free friend, or an assistant, for the first vacant post.
  virtual void sendInnerAllHire() {}
  /// A vacant post; when all are filled, whose time ends next and in how many seconds.
  virtual void tellNextEnd(std::string& /*vacant*/, std::string& /*staff*/, int& /*seconds*/) {}
};
inline Slot<IStaff> g_staff;

}  // namespace velora
