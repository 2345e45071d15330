#pragma once

// What everybody is told: the town's news as they happen, the last winners at the bar, and the notices of the
// day.
//
// News come with the polls. Each is taken in once, also when the game is started again, and waits until its
// time has come; getNextShowingMessage() then hands them out one by one. Notices are rows of a table; the
// player's device remembers which ones they have seen.

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "app/InterfaceMgr.h"
#include "features/messages/ISysMessageMgr.h"
#include "features/messages/notices.schema.h"
#include "runtime/files/ObjectStore.h"
#include "tables/social.schema.h"

namespace velora {

struct SysMessage {
  enum Type { MESSAGE_NORMAL, MESSAGE_SPEAKOUT };
  std::string content;
  std::int64_t nTime = 0;           // ms of the server's time from which on it can be shown
  bool hzone = true, tzone = true;  // outside party rooms, in them
  Type type = MESSAGE_NORMAL;
};

class SysMessageMgr : public ISysMessageMgr {
 public:
  static constexpr int MaxShowingLength = 50, kMostWinners = 9, kMostNotices = 9;

  SysMessageMgr();

  // --- news ---

  void onBoardMessage(const cspkg::CSBroadcastMsgList& news);
  /// What somebody shouts in the party room, before all other news.
  void onRcvPartyBoardMsg(const std::string& text);
  void clearPartyBoardMsg() { spoken_.clear(); }
  /// None when there is nothing to show now.
  std::optional<SysMessage> getNextShowingMessage();

  std::vector<DrawWin> getMixerLuckyStore() const override { return {winners_.begin(), winners_.end()}; }
  void addMixerLuckyMsg(int prizeType, std::uint32_t prizeID) override;

  // --- notices ---

  /// Those of today in their order; empty until the tables are there.
  const std::vector<cspkg::CSResNotice>& getAdsList();
  void setAdsClicked(std::uint32_t notice);
  bool isAdsClick(std::uint32_t notice) const;
  int getUnClickedNum() const override;

  /// What the game shows instead of an account number.
  static std::string masked(const std::string& name);

 private:
  /// "" for news that the game has no words for.
  static std::string textOf(const cspkg::CSBroadcastMsg& news);
  static bool isOwn(const cspkg::CSBroadcastMsg& news);
  void checkShowMessage();
  void addWinner(DrawWin winner);
  /// Reads what the device remembers of this account, once.
  void recall();

  std::deque<SysMessage> pending_, showing_, spoken_;
  std::int64_t lastTime_ = 0;    // of the last news taken in, in ms
  std::deque<DrawWin> winners_;  // of the last prizes at the bar, newest first
  std::vector<cspkg::CSResNotice> notices_;
  std::vector<std::uint32_t> seen_;
  std::uint32_t account_ = 0;  // whose memories these are
  rt::ObjectStore store_;
  Scope scope_;
};

}  // namespace velora
