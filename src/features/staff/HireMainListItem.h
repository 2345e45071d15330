#pragma once

// One of the five posts in the hire window: who works there, what that brings and for how long, and the
// button that hires or dismisses.

#include <functional>
#include <optional>

#include "features/staff/ClubStaff.h"
#include "features/staff/HireMainListItemUI.h"

namespace velora {

class HireMainListItem : public HireMainListItemUI {
 public:
  /// None for a vacant post.
  void show(int post, const HireInfo* worker);
  /// Brings the time up to date.
  void updateTime();
  /// The player wants to hire somebody for it.
  std::function<void()> chosen;

 private:
  void dismiss();

  int post_ = 0;
  std::optional<HireInfo> worker_;
};

}  // namespace velora
