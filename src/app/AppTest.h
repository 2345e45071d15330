#pragma once

// For tests: a running game with the player's state, a few rows of tables, and a game server that answers
// what the test says.

#include <gmock/gmock.h>

#include "app/Channel.h"
#include "app/EventDef.h"
#include "app/GameConfig.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "core/NetClient.h"
#include "runtime/TestRuntime.h"
#include "runtime/net/TestWebServer.h"
#include "tables/ResManager.h"
#include "tables/codes.schema.h"
#include "tables/tables.schema.h"
#include "wire/codes.schema.h"
#include "wire/game.schema.h"

namespace velora {

/// Keeps what was asked, and lets the test answer.
struct RecordingBoxes : IMessageBoxes {
  struct Box {
    std::string content;
    std::function<void()> yes, no;
  };
  std::vector<Box> shown;
  std::vector<std::string> said;  // in passing

  void say(const std::string& plain) override { said.push_back(plain); }
  void showUIOK(const std::string& content) override { shown.push_back({content, {}, {}}); }
  void showUIYesNo(Scope&, const std::string& content, std::function<void()> onYes,
                   std::function<void()> onNo) override {
    shown.push_back({content, std::move(onYes), std::move(onNo)});
  }
};

class AppTest : public testing::Test, protected rt::TestRuntime {
 protected:
  AppTest() {
    InterfaceMgr::g_config = &config;
    InterfaceMgr::g_client = &client;
    InterfaceMgr::g_user = &user;
    InterfaceMgr::g_boxes = &boxes;
    InterfaceMgr::g_channel = &channel;
    server.other = [this](const std::string& body) { return answer(body); };
    NetClient::instance().setServerIP(server.url("/data"));
  }
  ~AppTest() override {
    InterfaceMgr::g_config = nullptr;
    InterfaceMgr::g_client = nullptr;
    InterfaceMgr::g_user = nullptr;
    InterfaceMgr::g_boxes = nullptr;
    InterfaceMgr::g_channel = nullptr;
    ResManager::onUserLocalSave();
  }

  /// Upgrade rows of levels from 1: level n takes 100 × n experience, and lets stamina grow to 10 × n.
  static std::shared_ptr<cspkg::CSResourceRsp> levels(std::uint32_t count) {
    auto tables = std::make_shared<cspkg::CSResourceRsp>();
    for (std::uint32_t n = 1; n <= count; ++n) {
      cspkg::CSResUpgrade row{.Level = n, .Experience = 100 * n, .maxSP = 10 * n, .addSPbyLV = n};
      row.rewards.resize(cspkg::CSRES_UPGRADE_REWARDS_COUNT);
      row.unlock.resize(cspkg::CSRES_UNLOCK_COUNT);
      tables->upgrade.push_back(row);
    }
    tables->upgradeCount = count;
    return tables;
  }

  /// The server can't do it.
  static cspkg::CSPkg refusal() {
    cspkg::CSPkg made = command(cspkg::CS_CMD_ERROR_RESULT);
    made.body.errorResult.emplace();
    return made;
  }

  /// What the server says to a command. None leaves the game waiting, an empty package is rubbish.
  std::function<std::optional<cspkg::CSPkg>(const cspkg::CSPkg& asked)> reply;
  cspkg::CSResourceRsp* tables = nullptr;  // follow each package, as they do that for the tables
  std::vector<int> asked;                  // the commands

  /// Lets the server answer. The game's clock hardly moves meanwhile.
  template <class Condition>
  bool settle(Condition condition) {
    for (int i = 0; i < 3000 && !condition(); ++i) {
      server.step();
      runtime.http().wait(1);
      clock.advance(1);
      runtime.frame();
    }
    return condition();
  }
  bool settle() {
    return settle([] { return NetClient::instance().underWay() == 0; });
  }

  rt::WebServer server;
  GameConfig config;
  GameManager client;
  GameUser user;
  RecordingBoxes boxes;
  Channel channel;
  Scope scope;

 private:
  std::optional<std::string> answer(const std::string& body) {
    wire::ByteBuffer buffer(std::vector<std::uint8_t>(body.begin(), body.end()));
    cspkg::TWebPkg frame;
    EXPECT_EQ(frame.decode(buffer), 0);
    asked.push_back(static_cast<int>(frame.Body.head.cmd));
    auto package = reply ? reply(frame.Body) : std::nullopt;
    if (!package) return std::nullopt;
    if (package->head.cmd == 0) return rt::WebServer::ok("<html>busy</html>");
    frame.Body = std::move(*package);
    wire::ByteBuffer bytes;
    EXPECT_EQ(frame.encode(bytes), 0);
    if (tables) tables->encode(bytes);
    return rt::WebServer::ok({bytes.bytes().begin(), bytes.bytes().end()});
  }
};

/// Notes events as they come: their numbers, or the type of a task event.
class Events : public IActionListener {
 public:
  explicit Events(std::initializer_list<std::uint32_t> ids) {
    for (const std::uint32_t id : ids) EventCenter::instance().addActionListener(this, id);
  }
  void onAction(const IEvent& event) override { heard_.push_back(event.getEventID()); }
  /// Those since the last call.
  std::vector<std::uint32_t> heard() { return std::exchange(heard_, {}); }

 private:
  std::vector<std::uint32_t> heard_;
};

}  // namespace velora
