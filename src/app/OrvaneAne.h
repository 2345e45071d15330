#pragma once

// What the game asks of the device: the exit question, sharing, the installer.

#include <string>

#include "runtime/Runtime.h"
#include "runtime/native/Native.h"

namespace velora {

struct OrvaneAne {
  enum Scene { YvSceneSession = 0, YvSceneTimeLine = 1 };  // a chat, the timeline

  static bool sendTextMessage(const std::string& text, Scene scene) {
    return native().shareText(text, std::to_string(scene));
  }
  static bool invateFriend() {
    return sendTextMessage("我现在在玩Velora，这是我的夜店，一起来玩吧！", YvSceneSession);
  }
  static bool showMessage(const std::string& text) { return native().showMessage(text); }
  /// Hands a downloaded package to the installer.
  static bool updateApk(const std::filesystem::path& package) { return native().installPackage(package); }
  /// Asks whether to leave, and leaves for a yes.
  static void showWndYesNo(Scope& scope) {
    native().askToLeave(scope, "退出Velora？", [] { rt::Runtime::current().quit(); });
  }

 private:
  static rt::Native& native() { return rt::Runtime::current().native(); }
};

}  // namespace velora
