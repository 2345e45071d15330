#pragma once

// Leads back to the sign-in when the server has gone, or doesn't know the player any more.
//
// While the club is open, the server is asked for something at least once a minute. One that leaves a question
// without an answer is asked for a sign of life, again and again; a short gap in the network is no loss. One
// that has kept silent for a minute is lost, and the game starts again from the beginning, where it finds its
// servers as at every start.

#include "base/Scope.h"
#include "core/EventCenter.h"

namespace velora {

class ServerWatch : public IActionListener {
 public:
  ServerWatch();
  /// Each second in the club.
  void onAction(const IEvent& event) override;

 private:
  void askForSign();
  void tell(const char* text);

  bool told_ = false;
  int heard_ = 0;             // answers until the last second
  std::int64_t checked_ = 0;  // by the game's clock, which leaps while the device sleeps
  std::int64_t silent_ = 0;   // ms since the last answer
  std::int64_t waited_ = 0;   // ms since the first question after it
  Scope scope_;
};

}  // namespace velora
