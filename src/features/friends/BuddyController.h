#pragma once

// The friends along the lower edge of the screen. A tap on one leads into their club, a tap on oneself home.

#include "features/friends/haoyoutiaoUI.h"
#include "features/friends/haoyouxinxiUI.h"
#include "features/friends/yvlinkUI.h"

namespace velora {

struct BuddyInfo;

class BuddyController : public haoyoutiaoUI {
 public:
  static constexpr int kFindAgain = 5000;  // ms, while there are no friends

 private:
  void onCompCreated() override;
  void updatePage();
  static void draw(haoyouxinxiUI& card, const BuddyInfo& buddy);

  Subscription again_;
};

/// Asks where an invitation goes.
class BuddyInvateWindow : public yvlinkUI {
  void onCompCreated() override;
};

}  // namespace velora
