#pragma once

// The whole game off screen, with servers and a clock of its own, for tests that play it like a person:
//
//   Playing game;
//   ASSERT_TRUE(game.enterClub("10001"));
//   game.save("/tmp/club.png");

#include <string>

#include "gallery/Steering.h"
#include "runtime/TestRuntime.h"
#include "sandbox/Sandbox.h"
#include "start/VantorMobile.h"
#include "ui/trelis/Component.h"

namespace velora {

class Playing {
 public:
  /// Starts the game, as far as `until` asks. `prepare` may change the folders and servers before.
  explicit Playing(std::function<void(Playing&)> prepare = {});
  ~Playing();

  rt::TemporaryFolder folder;
  rt::ManualClock clock;
  rt::RecordingNative native;
  std::unique_ptr<rt::Runtime> runtime;
  std::unique_ptr<sandbox::Sandbox> servers;
  std::function<Servers()> builtInServers = [this] { return servers->servers(); };  // what the game finds
  std::unique_ptr<VantorMobile> game;

  /// Ends the game and starts it again, with the same servers and the same files on the device.
  void restart();
  /// Ends the servers too: those that start know of the world what has been kept.
  void restartServers();
  /// Does that with the servers alone. The game does not find the new ones before it starts again.
  void startServers();

  // --- time ---

  // See gallery/Steering.h.
  void pass(std::int64_t milliseconds) { steering_->pass(milliseconds); }
  bool until(const std::function<bool()>& condition, int seconds = 60) {
    return steering_->until(condition, seconds);
  }
  bool settle(int seconds = 10) { return steering_->settle(seconds); }

  // --- what the player does ---

  /// A component that can be seen, by its name; the front-most one. None when there is none. Where several
  /// have the same name, "bottom/button_open" says in which other one it is.
  trelis::Component* control(const std::string& name) const;
  /// False when there is no such control, or something lies over its middle.
  bool tap(const std::string& name);
  void tapAt(rt::Point stage);
  void type(const std::string& name, const std::string& text);
  /// From the start to the pressed login button.
  void signIn(const std::string& account, const std::string& password = "secret");
  /// From the start into the club, with a character, until nothing moves. False when that fails.
  bool enterClub(const std::string& account);

  // --- what the player sees ---

  /// Whether this text can be read somewhere.
  bool sees(const std::string& text) const;
  /// All texts that can be read, from back to front.
  std::string texts() const;
  void save(const std::string& file, int width = 800, int height = 480);

 private:
  std::unique_ptr<Steering> steering_;
};

}  // namespace velora
