#include "features/party/IPartyTrial.h"

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "features/party/PartyRing.h"
#include "features/party/PartySession.h"
#include "features/party/codes.schema.h"
#include "shell/legacy/UIManager.h"

namespace velora {

std::function<void()> PartyTrial::taps(std::function<void()> then) {
  return [then = std::move(then)] {
    rt::the<PartySession>().input().passesTaps = true;
    then();
  };
}

std::function<void()> PartyTrial::room(std::function<void()> then) {
  return taps([then = std::move(then)] {
    struct Waiting {
      Scope scope;
    };
    PartySession& session = rt::the<PartySession>();
    if (session.state() == PartySession::Inside) {
      session.showBars();
      return then ? then() : void();
    }
    Scope& waiting = rt::the<Waiting>().scope;
    waiting.end();
    if (then) {  // there is somebody to show it with
      listen(waiting, EventDef::UI_UPDATE_PARTY_ACTOR_NUM, [&waiting, then] {
        if (g_partyManager->getNumActors() < 2) return;
        const auto call = then;
        waiting.end();
        call();
      });
    }
    session.enterParty({.enterType = rtppkg::ROOM_ENTER_TYPE_QUICK_ACTIVE});
  });
}

void PartyInput::onMouseDown(rt::PointerEvent& event) {
  pressed_ = event.stage;
  BaseControllerState::onMouseDown(event);
}

/// Who has moved the view does not mean the place where the finger is lifted.
void PartyInput::onClick(rt::PointerEvent& event) {
  constexpr double kStill = 12;
  const rt::Point moved = event.stage - pressed_;
  if (passesTaps && std::abs(moved.x) < kStill && std::abs(moved.y) < kStill)
    rt::the<PartyRing>().onClick(event.stage);
}

}  // namespace velora
