/*
 * Carries out a shake without a tap on the button: it opens the link and shakes without the
 * animation. With a callback it also waits for the result, opens a talk with everybody found and
 * then goes on.
 */
#include "features/chat/ChatTrial.h"

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "features/chat/ChatSvrMgr.h"
#include "features/chat/ShakeMgr.h"
#include "features/chat/UIShakeChat.h"
#include "runtime/Runtime.h"
#include "shell/legacy/UIManager.h"

namespace velora {

namespace {

struct Waiting {
  Scope scope;
};

}  // namespace

void ChatTrial::shake() {
  rt::the<ChatSvrMgr>().connect(rt::the<Waiting>().scope, [](bool connected) {
    if (connected) rt::the<ShakeMgr>().shake(false);
  });
}

std::function<void()> ChatTrial::talks(std::function<void()> then) {
  return [then = std::move(then)] {
    Scope& waiting = rt::the<Waiting>().scope;
    // A listener left over from an earlier run goes first, so that one result opens the talks
    // once.
    waiting.end();
    listen(waiting, EventDef::UI_SHAKE_RESULT_UPDATE, [&waiting, then] {
      UIShakeChat::open([then] {
        for (const std::uint32_t uin : rt::the<ShakeMgr>().getShakeResult()) {
          UIShakeChat::openTalk(uin);
          if (rt::the<ChatTrial>().greets) UIShakeChat::shown()->say("你好，很高兴认识你！[微笑]");
        }
        InterfaceMgr::g_ui->hideUI(UIDefines::UIID_SHAKE_RESULT);
        if (then) then();
      });
      // Later shakes of the player's own must not open talks again.
      waiting.end();
    });
    shake();
  };
}

}  // namespace velora
