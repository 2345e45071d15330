#pragma once

// Who can be hired: the three assistants, then the friends, those of the highest level first and last those
// who are taken. A tap hires them for the post that was chosen, after a question; without a post it does
// nothing.

#include <map>

#include "features/friends/IFriendList.h"
#include "features/staff/HireManager.h"
#include "features/staff/guyongchakanduixiangUI.h"
#include "ui/trelis/FlingList.h"

namespace velora {

class HireFriendItem {
 public:
  explicit HireFriendItem(trelis::FlingList& list) : list_(list) {}

  /// Somebody in the list: an assistant by its number, or a friend.
  struct Candidate {
    std::uint32_t assistant = 0;
    Ref<BuddyInfo> buddy;
  };
  static std::vector<Candidate> candidates();

  void update();
  /// For which post a tap hires; none while the player only looks.
  void setPost(std::optional<int> post) { post_ = post; }
  std::optional<int> post() const { return post_; }
  /// Brings the cells up to date that are shown.
  void updateTime();

 private:
  void draw(guyongchakanduixiangUI& cell, const Candidate& who) const;
  void onTap(const Candidate& who);
  void chooseTime(int post, std::uint32_t assistant, int choice);

  trelis::FlingList& list_;
  std::map<guyongchakanduixiangUI*, Candidate> shown_;
  std::optional<int> post_;
  Scope scope_;
};

}  // namespace velora
