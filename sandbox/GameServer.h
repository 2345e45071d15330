#pragma once

// The game server in small: one address that packages are posted to. What it answers stands in
// sandbox/answers/, a file for each feature (Answers.h); to anything else it says that it failed.

#include <atomic>
#include <functional>

#include "runtime/time/Clock.h"
#include "sandbox/Accounts.h"
#include "sandbox/WebServer.h"
#include "sandbox/World.h"
#include "wire/game.schema.h"

namespace velora::sandbox {

class GameServer {
 public:
  /// The clock says what time it is for the world; it has to stand being read by other threads. `data` and
  /// `world` are the folder and the file that World.h tells of.
  GameServer(const Accounts& accounts, const rt::Clock& clock, const std::filesystem::path& data,
             const std::filesystem::path& world = {});

  std::string address() const { return web_.address() + "/data/webpkg"; }
  /// Where the world's file lies now that was found damaged at the start; empty when all was well.
  const std::filesystem::path& damagedWorld() const { return world_.damaged(); }

  /// Lets the features add their pages to the file server.
  void offer(WebServer& files);

  /// One step of the world. `call` says whether it is kept; what it throws undoes it, too.
  bool step(const std::function<bool(World&)>& call);
  /// Lets the features have the second that has begun, unless they had it already. The stream servers call
  /// this while somebody is connected.
  void tick();

  // --- for tests ---

  enum class Manner {
    Answering,
    Failing,
    Silent,
    Rubbish,
    Banned,
    Unheard,  // it does what it is asked, but nobody can read its answer
    Late      // the same, but the answer comes as soon as it behaves otherwise
  };
  /// How it treats one command from now on.
  void behave(int cmd, Manner manner);
  /// Changes the world between two requests, in a step of its own.
  void change(const std::function<void(World&)>& change);
  std::uint32_t now() const { return static_cast<std::uint32_t>(clock_.date() / 1000); }
  /// How many packages of a command have come in.
  int asked(int cmd) const;
  /// Whether it has been silent since it was last told to behave in another way, or to answer.
  bool silent() const { return silent_; }

 private:
  void answer(const httplib::Request& request, httplib::Response& response);
  Manner mannerFor(int cmd) const;
  cspkg::CSPkg reply(const cspkg::CSPkg& asked, std::uint32_t uin);
  /// Whether the request is accepted.
  bool decide(const cspkg::CSPkg& asked, std::uint32_t uin, cspkg::CSPkg& reply);
  /// A word and a number, such as "money 5000".
  cspkg::CSPkg obey(const std::string& line, Player& player) const;

  const Accounts& accounts_;
  const rt::Clock& clock_;
  World world_;
  const std::string tables_;  // as they travel
  mutable std::mutex mutex_;  // guards what follows
  std::map<int, Manner> manners_;
  std::map<int, int> asked_;
  std::atomic<bool> ending_{false};
  std::atomic<bool> silent_{false};
  std::atomic<std::uint32_t> ticked_{0};  // the second
  WebServer web_;

 public:
  ~GameServer() { ending_ = true; }
};

}  // namespace velora::sandbox
