#pragma once

// What players' cards tell of them, for other features.

#include "features/profile/profile.schema.h"
#include "sandbox/Player.h"

namespace velora::sandbox {

struct ProfileBook {
  virtual ~ProfileBook() = default;
  /// As games see it.
  virtual cspkg::CSPersonalInfo profileOf(Player&) { return {}; }
  /// The address of the cover of an album; "" without one.
  static std::string photoOf(const cspkg::CSPersonalInfo& info) {
    for (const auto& photo : info.headImg.items) {
      if (photo.id == info.headImg.curHeadImgId) return photo.url;
    }
    return "";
  }
};

}  // namespace velora::sandbox
