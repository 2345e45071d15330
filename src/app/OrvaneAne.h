#pragma once

// What the game asks of the device: sharing, the installer.

#include <string>

#include "app/InterfaceMgr.h"
#include "runtime/Runtime.h"
#include "runtime/text/Markup.h"

namespace velora {

struct OrvaneAne {
  enum Scene { YvSceneSession = 0, YvSceneTimeLine = 1 };  // a chat, the timeline

  static bool sendTextMessage(const std::string& text, Scene scene) {
    if (!native().shareText(text, std::to_string(scene))) return false;
    InterfaceMgr::g_boxes->showUIOK(rt::escapeMarkup(text) + "<br/><br/>已复制，可以粘贴发给好友。");
    return true;
  }
  static bool invateFriend(Scene scene = YvSceneSession) {
    return sendTextMessage("我现在在玩Velora，这是我的夜店，一起来玩吧！", scene);
  }
  /// Hands a downloaded package to the installer.
  static bool updateApk(const std::filesystem::path& package) { return native().installPackage(package); }

 private:
  static rt::Native& native() { return rt::Runtime::current().native(); }
};

}  // namespace velora
