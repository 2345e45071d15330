#pragma once

// For tests: a running game without a window, and a web server for it.

#include <gmock/gmock.h>

#include "runtime/TestRuntime.h"
#include "runtime/net/TestWebServer.h"

namespace velora {

class ServedTest : public testing::Test, protected rt::TestRuntime {
 protected:
  /// Lets the server, the disk and the game work until something has come true. The server answers nothing
  /// outside of this, and the game's clock hardly moves meanwhile.
  template <class Condition>
  bool settle(Condition condition) {
    for (int i = 0; i < 5000 && !condition(); ++i) {
      server.step();
      runtime.http().wait(1);
      runtime.files().finish();
      clock.advance(1);
      runtime.frame();
    }
    return condition();
  }
  bool settle() {
    return settle([this] { return runtime.http().underWay() == 0; });
  }

  /// An address that nobody answers.
  static constexpr const char* kNowhere = "http://127.0.0.1:1/";

  rt::WebServer server;
  Scope scope;
};

}  // namespace velora
