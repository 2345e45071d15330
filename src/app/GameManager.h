#pragma once

// What goes on between the game and its server once the player has signed in.
//
// sendGetTableInfo() starts it: the configuration tables are asked for while the game's pictures load; when
// both are in, the club is, and everybody hears of its reply (ClubReplies.h). Then the clock starts. Each
// wait has an end. One that ends badly asks the player whether to try again or to leave.

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "app/GameServer.h"
#include "app/TimerSvrReq.h"

namespace cspkg {
struct CSClubRsp;
struct CSGMCmdRsp;
struct CSOfflineIncome;
}  // namespace cspkg

namespace velora {

class GameManager {
 public:
  static constexpr int kTableWait = 10'000;  // ms until the tables are asked for again
  static constexpr int kTableWaits = 3;      // then the player is asked
  static constexpr int kRetries = 3;         // after refusals and waits together

  /// Needs the account number and the session key in GameUser.
  void sendGetTableInfo();
  /// Asks the server now how the club stands, and not only with the next minute.
  void sendTimerReq() { timerSvrReq_.sendMsg(); }
  /// Reads anew what the player owns: after an answer was lost, nobody knows whether the server did what it
  /// was asked for. When `done` is called everybody has been told (Phase::Owned). It gets the whole reply, or
  /// none when there was no answer again; then it is asked for until there is one.
  ///
  /// One reading serves all who ask meanwhile. It waits until nothing else is being changed, as it would take
  /// that back.
  void askOwned(Scope& scope, std::function<void(const cspkg::CSClubRsp*)> done = {});
  /// Asks for the stamina when a point should have grown back.
  void sendGetHPInfo();

  /// Developers' commands, one in each line; only with debugMode. The next line goes out when the one before
  /// was answered, and a line that is refused or not answered ends the list.
  void GMCall(const std::string& text);

 private:
  enum class Step { Idle, Tables, Club, Playing };

  void askTables();
  void onTablesLate();
  void onConfigRes(const ServerReply& reply);
  void onLoadMainUI(bool loaded);
  void sendGetUserInfo();
  void onGetUserInfo(const cspkg::CSClubPkg* club, ServerReply::End end);
  void enterClub(const cspkg::CSClubRsp& club);
  static void tellOwned(const cspkg::CSClubRsp& club);
  void onGetWelcomeInfo(const cspkg::CSOfflineIncome& income);
  /// Ends the sign-in with a question: again, or leave.
  void fail(const std::string& text, std::function<void()> again);

  void sendGMLine();
  void onGMAnswer(const cspkg::CSGMCmdRsp& answer);

  void readOwned();
  void readOwnedAfter(std::int64_t pause);

  Step step_ = Step::Idle;
  bool bUILoaded_ = false, bConfigLoaded_ = false;
  int retryConfigRes_ = 0, tableWaits_ = 0;
  TimerSvrReq timerSvrReq_;
  std::vector<std::function<void(const cspkg::CSClubRsp*)>> askers_;
  bool reading_ = false;
  Subscription peace_;
  std::deque<std::string> gmCallList_;
  bool gmMany_ = false;
  Scope signIn_;  // ends with each attempt
  Scope scope_;
};

}  // namespace velora
