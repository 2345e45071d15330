#pragma once

// The friends along the lower edge of the screen. A tap on one leads into their club, a tap on oneself home. At
// home the bar closes when a window opens; in a friend's club it stays at hand.
//
// Two of its tabs, for close friends and for people nearby, are still to come and hidden; with the latter
// belongs a choice of women or men.

#include "features/friends/BuddyControllerUI.h"
#include "features/friends/BuddyInvateWindowUI.h"
#include "features/friends/haoyouxinxiUI.h"

namespace velora {

struct BuddyInfo;

class BuddyController : public BuddyControllerUI {
 public:
  static constexpr int CLOSEFRD_LIMIT_LV = 15;

  enum Tab { ALL_FRIENDS, CLOSE_FRIENDS, NEAR_FRIENDS };
  void showTab(Tab tab);

 private:
  void onCompCreated() override;
  void makeWay();
  /// The wider the stage, the more friends.
  void fit();
  void updatePage();
  void redraw();
  static void draw(haoyouxinxiUI& card, const BuddyInfo& buddy);
};

/// Asks where an invitation goes.
class BuddyInvateWindow : public BuddyInvateWindowUI {
  void onCompCreated() override;
};

}  // namespace velora
