// The pending window, while a connection to a party, chat or room server is being made.

#include "app/InterfaceMgr.h"
#include "app/JoinsGame.h"
#include "core/GameSocket.h"
#include "shell/legacy/UIManager.h"

namespace velora {

namespace {

struct Connecting {
  Connecting() {
    ConnectionNotices& notices = rt::the<ConnectionNotices>();
    notices.showPending = [](const std::string& tip) {
      if (const auto box = InterfaceMgr::g_ui->showUI(UIDefines::UIID_PENDING)) box->setTips(tip);
    };
    notices.hidePending = [] { InterfaceMgr::g_ui->hideUI(UIDefines::UIID_PENDING); };
  }
};

const JoinsGame<Connecting> joins;

}  // namespace

}  // namespace velora
