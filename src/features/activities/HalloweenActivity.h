#pragma once

// Presents at Halloween, which the club and a partner's farm game hand out by five levels. Only the edition
// on a web page has the buttons that ask for them.

#include <vector>

#include "base/Scope.h"
#include "features/activities/Activity.h"

namespace cspkg {
struct CSUnionGameGetGiftRsp;
}

namespace velora {

class HalloweenActivity : public Activity {
 public:
  HalloweenActivity() : Activity("2012-10-25 00:00:00", "2012-11-11 23:59:59") {}

  /// The player has opened the adventure.
  void onClickIcon();
  /// Fetches the present of a level, 1 to 5, of the club or of the farm.
  void onGetGift(bool club, int level);

  struct Gain {
    std::uint32_t type, id, count;  // CS_MSG_GIFT_PACKAGE_ITEM_TYPE_
  };
  /// What the club's last present held: its box shows it.
  const std::vector<Gain>& gains() const { return gains_; }

 private:
  void take(const cspkg::CSUnionGameGetGiftRsp& gift);
  bool takeClubGift(int level);

  std::vector<Gain> gains_;
  Scope scope_;
};

}  // namespace velora
