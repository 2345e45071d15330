#pragma once

// The player's close friends: up to five of the friend list, each with an intimacy that grows to levels with
// titles. Nothing in the game begins such a tie yet, and only the garden, once it is shown, has them read
// from the sign-in. Until then others are told that there is no close friend.
//
// Up to level 3 a level follows from intimacy; from 3 to 4 the friend is asked, and higher ones are granted
// by the server alone.

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "features/friends/ICloseFriends.h"
#include "features/friends/IFriendList.h"
#include "features/friends/close.schema.h"
#include "shell/Act.h"

namespace velora {

struct CloseFriend {
  std::uint32_t kx = 0;
  std::uint32_t degree = 0;  // intimacy
  std::uint32_t level = 0;
  std::uint32_t upgradeCount = 0;  // the highest level that the server grants
  std::uint32_t gender = 0;
  std::string name, urlPortrait;
  bool hasDetail = false;
  bool isSameSex = false;  // chooses between the two titles of a level
};

class CloseFriendsMgr : public ICloseFriends {
 public:
  /// Takes what the server keeps, the marriage too.
  void initCloseFriends(const cspkg::CSDearFriendGetDearFriendRsp& state) override;
  void addDetails() override;
  /// All is read anew. Who has no ties yet hears of them from the garden.
  void onOwned(const cspkg::CSDearFriendGetDearFriendRsp& state);

  // --- who ---

  const CloseFriend* getCloseFriend(std::uint32_t uin) const;
  bool isCloseFriend(std::uint32_t uin) const override { return getCloseFriend(uin) != nullptr; }
  const CloseFriend& getCloseFriendByIndex(std::size_t index) const { return friends_.at(index); }
  std::uint32_t getFriendsNum() const { return static_cast<std::uint32_t>(friends_.size()); }
  /// How many the player may have: by the club's level, and by the membership.
  std::uint32_t getMaxFriendsNum() const { return getNormalMaxNum() + getVipAddNum(); }
  std::uint32_t getNormalMaxNum() const;
  std::uint32_t getVipAddNum() const;
  /// Begins a tie with somebody of the friend list.
  void addNewFrd(std::uint32_t uin);
  /// The first one ever unlocks the garden.
  void addCloseFriend(CloseFriend one);
  /// Whether there was one.
  bool rmvCloseFriend(std::uint32_t uin);
  /// A divorce begins the tie anew.
  void resetCloseness(std::uint32_t uin);

  // --- intimacy ---

  int getMaxCloseFriendLevel() const override;
  /// The highest level that there is.
  std::uint32_t getMaxLv() const { return static_cast<std::uint32_t>(thresholds_.size()); }
  /// The level that so much intimacy reaches.
  std::uint32_t getDegreeLv(std::uint32_t degree) const;
  /// What of it has been gained since that level.
  std::uint32_t getCurLvDegree(std::uint32_t level, std::uint32_t degree) const;
  /// The title of the tie, "" with somebody else.
  std::string getRelationName(std::uint32_t uin) const;
  /// The title that so much intimacy brings, at the highest that of the level `most`.
  std::string getRelationByDegree(bool otherSex, std::uint32_t most, std::uint32_t degree) const;
  /// The intimacy of a level; of the next one of a friend, -1 when there is none to reach.
  std::uint32_t getMaxExpByLv(std::uint32_t level) const;
  std::int64_t getMaxExp(std::uint32_t uin) const;
  /// What is missing until then: below 0 when there is more than that, or nobody to reach it with.
  std::int64_t getNeedExpBy(std::uint32_t uin) const;
  void addExp(std::uint32_t uin, std::uint32_t amount) override;
  /// Whether the tie's intimacy is enough for one more level.
  bool canLvUp(std::uint32_t uin) const;
  void levelUp(std::uint32_t uin);

  // --- applying ---

  /// Picks a friend for the next application. False when there is no room, or they are picked already.
  bool addIntoApplyList(std::uint32_t uin);
  void rmvFromApplyList(std::uint32_t uin) { std::erase(applyList_, uin); }
  bool inApplyList(std::uint32_t uin) const { return std::ranges::find(applyList_, uin) != applyList_.end(); }
  void resetApplyList() { applyList_.clear(); }
  void reqBecomeCloseFriend();
  /// Whether somebody has been asked already.
  bool hasApplyed(std::uint32_t uin) const { return std::ranges::find(applied_, uin) != applied_.end(); }
  void initApplyList(const std::vector<std::uint32_t>& uins) {
    applied_.insert(applied_.end(), uins.begin(), uins.end());
  }
  void delCloseFriend(std::uint32_t uin);

 private:
  CloseFriend* find(std::uint32_t uin);
  void opReq(std::uint8_t type, const std::vector<std::uint32_t>& uins);
  Obstacle whyRefused(std::uint32_t error, const std::vector<std::uint32_t>& uins);
  void onDone(const cspkg::CSDearFriendActionRsp& answer, const std::vector<std::uint32_t>& uins);

  std::vector<CloseFriend> friends_;
  bool hasAddedCloseFrd_ = false;  // ever
  std::vector<std::uint32_t> applyList_, applied_;
  std::vector<std::uint32_t> thresholds_;  // of the levels from 1; none until the server's state is there
  bool asked_ = false;                     // whether to ask a friend for level 4: once in a run
  Busy acting_;
  Scope scope_;
};

}  // namespace velora
