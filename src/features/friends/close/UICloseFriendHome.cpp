/*
 * Opens a window with an intimacy bar when the player enters a close friend's club, and hides it
 * when the club is left. Badge decides this from the signals of VisitedClub; the window then looks
 * up the friend by the club that g_visits names, on opening and on each UI_UPDATE_CLOSEFRIEND.
 */
#include "features/friends/close/UICloseFriendHome.h"

#include "app/EventDef.h"
#include "app/JoinsGame.h"
#include "core/EventCenter.h"
#include "features/friends/IVisitedClub.h"
#include "features/friends/IVisits.h"
#include "features/friends/close/CloseFriendsMgr.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"

namespace velora {

namespace {

const OlderScreen<UICloseFriendHome> screen(UIDefines::UIID_CLOSEFRIEND_HOME);

/// Shows the badge for as long as the player is in a close friend's club.
class Badge {
 public:
  Badge() {
    rt::the<VisitedClub>().entered.listen(scope_, [](const auto& club) {
      // Hidden before the check, so that the last friend's badge does not stay in the club of
      // somebody who is no close friend.
      hide();
      if (rt::the<CloseFriendsMgr>().getCloseFriend(club.uin)) {
        InterfaceMgr::g_ui->showUI(UIDefines::UIID_CLOSEFRIEND_HOME);
      }
    });
    rt::the<VisitedClub>().left.listen(scope_, [] { hide(); });
  }

 private:
  static void hide() {
    if (InterfaceMgr::g_ui->getUI(UIDefines::UIID_CLOSEFRIEND_HOME)) {
      InterfaceMgr::g_ui->hideUI(UIDefines::UIID_CLOSEFRIEND_HOME);
    }
  }

  Scope scope_;
};
const JoinsGame<Badge> joins;

}  // namespace

void UICloseFriendHome::show(Ref<rt::DisplayObject> skin) {
  IUIModule::show(std::move(skin));
  text("label_guanxi").setText("");
  control("rect_qinmidu").setVisible(false);
  // Has to exist before update(), which uses it unchecked.
  bar_.emplace(Ref<rt::DisplayObject>(&control("jdt_qinmidu")), UIBarview::Mode_Right);
  listen(scope, EventDef::UI_UPDATE_CLOSEFRIEND, [this] { update(); });
  update();
}

void UICloseFriendHome::update() {
  constexpr int kFull = 200;
  if (const auto* one = rt::the<CloseFriendsMgr>().getCloseFriend(g_visits->clubUinKX())) {
    // Limited while still unsigned, so the cast cannot overflow: a degree of 250 draws a full bar,
    // 200 of 200.
    bar_->update(static_cast<int>(std::min<std::uint32_t>(one->degree, kFull)), kFull);
  }
}

}  // namespace velora
