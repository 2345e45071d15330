#pragma once

// The whole game off screen, with servers and a clock of its own, for tests that play it like a person:
//
//   Playing game;
//   ASSERT_TRUE(game.enterClub("10001"));
//   game.save("/tmp/club.png");

#include <gtest/gtest.h>

#include <string>

#include "gallery/Steering.h"
#include "runtime/TestRuntime.h"
#include "sandbox/Sandbox.h"
#include "start/VantorMobile.h"
#include "ui/trelis/Component.h"

namespace velora {

class Playing {
 public:
  /// A yes or no that a test prints with its reason.
  using Outcome = testing::AssertionResult;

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
  void hear() { steering_->hear(); }
  /// The device sleeps. What was on its way has come before, as its answer would be lost.
  void sleep(std::int64_t milliseconds) {
    settle();
    clock.advance(milliseconds);
  }
  Outcome until(const std::function<bool()>& condition, int seconds = 60);
  bool settle(int seconds = 10) { return steering_->settle(seconds); }

  // --- what the player does ---
  //
  // Controls go by their names, those of older screens too. Where several have one name, the front-most is
  // meant; "MobileMainHud/button_open" says in what: something with a name, a screen's class, or an older
  // screen's id.

  /// What can be seen, or none.
  template <class T = trelis::Component>
  T* control(const std::string& name) const {
    for (rt::DisplayObject* each : called(name)) {
      if (auto* found = dynamic_cast<T*>(each)) return found;
    }
    return nullptr;
  }
  /// What fails says why: there is no such control, or something lies over its middle.
  Outcome tap(const std::string& name) { return hold(name, runtime->frameLength()); }
  Outcome hold(const std::string& name, std::int64_t milliseconds);
  /// Moves it by so much on the stage, in half a second.
  Outcome drag(const std::string& name, rt::Point by);
  void tapAt(rt::Point stage);
  void type(const std::string& name, const std::string& text);
  /// From the start to the pressed login button.
  void signIn(const std::string& account, const std::string& password = "secret");
  /// From the start into the club, with a character, until nothing moves. New players are not shown around,
  /// unless the test asks for that.
  Outcome enterClub(const std::string& account);
  bool guided = false;

  // --- what the player sees ---

  /// Whether this text can be read somewhere.
  bool sees(const std::string& text) const;
  /// All texts that can be read, from back to front.
  std::string texts() const;
  void save(const std::string& file, int width = 800, int height = 480);

 private:
  /// From front to back.
  std::vector<rt::DisplayObject*> called(const std::string& name) const;
  /// Where a finger has to go to use it.
  Outcome reach(const std::string& name, rt::Point& middle) const;
  std::unique_ptr<Steering> steering_;
  WeakRef<rt::DisplayObject> tapped_;
  rt::Point tappedAt_;
};

}  // namespace velora
