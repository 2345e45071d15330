#pragma once

// The staff of the player's club, and of a friend's that is being visited.
//
// HIRE_CHANGE tells that the own staff has changed. Who is shown at work, and where, is told in StaffScene.h.
//
// One hire or dismissal is under way at a time. Whoever has served the time is asked after, until the server
// has let them go.

#include <functional>
#include <string>

#include "app/InterfaceMgr.h"
#include "features/staff/ClubStaff.h"
#include "features/staff/IStaff.h"
#include "features/staff/hire.schema.h"
#include "features/staff/skill.schema.h"
#include "runtime/display/Geometry.h"
#include "shell/Act.h"

namespace cspkg {
struct CSClubRsp;
}

namespace velora {

class HireManager : public IHireManager, public IStaff {
 public:
  HireManager();

  // --- who works ---

  const ClubStaff& own() const { return own_; }
  /// Of the club on the screen.
  const ClubStaff& shown() const {
    return visited_.owner == 0 || InterfaceMgr::g_buddy->isAtHome() ? own_ : visited_;
  }
  /// What a worker adds to the club's comfort as it is, in points.
  static int pointsOf(std::uint32_t comfortAddition);

  // --- hiring ---

  /// What the contracts of an assistant cost.
  struct Contracts {
    std::uint32_t item = 0;
    int held = 0, missing = 0;  // of those that are needed
    std::int64_t price = 0;     // of the missing ones
    bool paperMoney = false;
  };
  static Contracts contractsFor(std::uint32_t assistant);
  /// `id` is a friend's account or the number of an assistant. Missing contracts are paid for.
  static Obstacle mayHire(std::uint32_t id);
  Obstacle mayDismiss(int post) const;
  /// False when it can't be; the player has been told why. While another one is under way, this one waits.
  bool hire(int post, std::uint32_t id);
  bool dismiss(int post);
  const Busy& busy() const { return busy_; }
  /// Somebody was hired for this post.
  Signal<int> hired;

  // --- skills ---

  /// Whether the bartender can still finish all mixing at once today.
  bool canFinishMixing() const;
  void finishMixing();
  /// When the waiter begins to collect the tips; 0 while nobody does.
  std::uint32_t feeStartTime() const { return feeStartTime_; }
  /// Seconds until they can be had; 0 when they wait.
  std::uint32_t feeSecondsLeft() const;
  /// They fly to the balance from a place of the stage.
  void collectFee(rt::Point from);
  /// A skill was used, or can be used again.
  Signal<> skillsChanged;

  // --- what the others ask, and tell ---

  void onOwned(const cspkg::CSClubRsp& club);
  void onGetFriendHireInfo(std::uint32_t owner, const cspkg::CSFriendEmploymentInfo& info) override;
  int hireComfort() const override;
  int sylexAdd() const override;
  void sendInnerAllHire() override;
  void tellNextEnd(std::string& vacant, std::string& staff, int& seconds) override;
  void removeAllHireActor() override;
  int vacantPosts() const override;
  bool hasLeadDancer() const override { return own_.at(StaffRules::LeadDancer); }
  bool hasDJ() const override { return own_.at(StaffRules::Dj); }
  bool hasWorker(int post) const override { return post >= 0 && post < kPosts && own_.at(post); }
  bool isAtWork(std::uint32_t uin) const override {
    return std::ranges::count(shown().workers, uin, &HireInfo::uin) > 0;
  }
  bool isOwnerAtWork() const override;

 private:
  void take(const std::vector<cspkg::CSHireEmployment>& items);
  /// Marks friends in the list of friends as they have been hired or dismissed here.
  void markFriends(const std::vector<HireInfo>& before) const;
  void sendGetHireInfo();
  void sendSkillGetStartReq();
  /// Nobody collects tips where there is no waiter.
  void setFeeStart(std::uint32_t time);
  void onSecond();

  ClubStaff own_, visited_;
  std::uint32_t feeStartTime_ = 0;
  Busy busy_, collecting_, finishing_;
  bool hiringAll_ = false;
  int changes_ = 0;                                // of the staff, so far
  std::int64_t nextQuery_ = 0, nextFeeQuery_ = 0;  // ms
  std::int64_t lastSecond_ = 0;
  Scope scope_;
};

}  // namespace velora
