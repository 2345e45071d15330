#pragma once

// The adventure at Halloween: as the club reaches five levels, it hands out a present at each, and a
// partner's farm game another one. Members of the platform get furniture and an outfit besides. Only the
// edition on a web page has the buttons that lead there.

#include <vector>

#include "features/activities/Activity.h"
#include "features/activities/HalloweenRules.h"
#include "shell/Act.h"
#include "shell/legacy/GiftTip.h"

namespace cspkg {
struct CSResGiftPackage;
struct CSVIPGiftGetHallowmasVipGiftRsp;
}  // namespace cspkg

namespace velora {

class HalloweenActivity : public Activity, public HalloweenRules {
 public:
  HalloweenActivity() : Activity("2012-10-25 00:00:00", "2012-11-11 23:59:59") {}
  /// That of the festivals' list.
  static HalloweenActivity& instance();

  // Stages are numbered from 1.
  static bool isReached(int stage);
  /// Whether the stage's present of the club, or of the farm, has been fetched.
  static bool hasGot(bool club, int stage);
  static const cspkg::CSResGiftPackage* packageOf(int stage);
  static std::vector<GiftEntry> gainsOf(int stage);

  /// The player has opened the adventure.
  void onClickIcon();
  /// Fetches a stage's present. Its box shows what has come.
  void onGetGift(bool club, int stage);
  const Busy& claiming() const { return claiming_; }

  /// The two presents for members; GameUser::hasGetHallowmasVipGift is their sum, as far as fetched.
  static bool hasGot(MemberGift gift);
  void getMemberGift(MemberGift gift);

 private:
  static void showGift(bool club, int stage);
  static Obstacle whyNoGift(bool club, wire::Said said);
  static void take(MemberGift gift, const cspkg::CSVIPGiftGetHallowmasVipGiftRsp& given);

  Busy claiming_;
  Scope scope_;
};

}  // namespace velora
