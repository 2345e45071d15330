#pragma once

// Leads back to the sign-in when the server has gone, or doesn't know the player any more.
//
// While the club is open, the server is heard at least once a minute. One that keeps silent for half of that
// is asked for a sign of life, and again every few seconds; a short gap in the network is no loss. The game
// then starts again from the beginning, where it finds its servers as at every start.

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
  int heard_ = 0;                          // answers until the last second
  std::int64_t silent_ = 0, checked_ = 0;  // ms; the game's clock, which leaps while the device sleeps
  Scope scope_;
};

}  // namespace velora
