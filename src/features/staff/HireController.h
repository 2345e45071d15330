#pragma once

// The hire window: the five posts of the club. A vacant one slides to the left and makes room for those who
// can be hired for it. "查看好友" shows them only to look at.

#include "features/staff/HireControllerUI.h"
#include "features/staff/HireFriendItem.h"
#include "features/staff/HireMainListItem.h"

namespace velora {

class HireController : public HireControllerUI {
 public:
  /// From one post to the next.
  static constexpr int getDis() { return 152; }
  /// Shows the posts again.
  void returnToHireWindow();

 private:
  void onCompCreated() override;
  void onStage() override;
  void offStage() override;

  std::array<HireMainListItem*, StaffRules::kPosts> slots() const;
  void updateHireData();
  void choose(int post);
  void showFriends(bool looking);

  std::optional<HireFriendItem> friendList_part;
  Later friendsChanged_{*this, [this] { friendList_part->update(); }};
  Scope sliding_;
};

}  // namespace velora
