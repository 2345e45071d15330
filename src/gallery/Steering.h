#pragma once

// Runs a game from outside, for pictures and tests: time passes as fast as the files and servers allow, and
// only while somebody here asks for it.
//
//   Steering steering(runtime, [&](std::int64_t milliseconds) { clock.advance(milliseconds); });
//   steering.enterClub("10001");
//   steering.settle();

#include <functional>
#include <string>

#include "runtime/Runtime.h"

namespace velora {

class Steering {
 public:
  /// `advance` moves the game's clock.
  Steering(rt::Runtime& runtime, std::function<void(std::int64_t)> advance)
      : runtime_(runtime), advance_(std::move(advance)) {}

  /// Whether a server is known to leave a request without an answer. The game's time runs fast then.
  std::function<bool()> silence = [] { return false; };

  void pass(std::int64_t milliseconds);
  /// Lets the answers come that are on their way. The game's time stands still.
  void hear();
  /// Lets time pass until something has come true, at most `seconds` of the game's time. Servers and
  /// the disk get the real time that they need.
  bool until(const std::function<bool()>& condition, int seconds = 60);
  /// Until nothing is under way that ends by itself: files, requests, movements; at most `seconds` of the
  /// game's time. What moves for more than two seconds moves for ever, and is not waited for.
  bool settle(int seconds = 10);

  /// From the game's start into the club of an account. A new one gets the first look that is offered.
  bool enterClub(const std::string& account);

 private:
  int realWait() const;

  rt::Runtime& runtime_;
  std::function<void(std::int64_t)> advance_;
};

}  // namespace velora
