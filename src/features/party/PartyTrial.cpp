/*
 * Builds callbacks that bring the player into a room and then run a follow-up. Somebody already
 * inside gets the bars and the follow-up at once; otherwise the follow-up waits until the room
 * holds two actors.
 */
#include "features/party/IPartyTrial.h"

#include "app/EventDef.h"
#include "app/PartyRules.h"
#include "core/EventCenter.h"
#include "features/hall/IPartyHall.h"
#include "features/party/PartySession.h"
#include "features/party/codes.schema.h"
#include "shell/legacy/UIManager.h"

namespace velora {

namespace {

std::function<void()> into(std::function<void()> enter, std::function<void()> then) {
  return [enter = std::move(enter), then = std::move(then)] {
    struct Waiting {
      Scope scope;
    };
    PartySession& session = rt::the<PartySession>();
    if (session.state() == PartySession::Inside) {
      session.showBars();
      return then ? then() : void();
    }
    // Both public methods share this one scope, so a new request drops the follow-up of an earlier
    // one.
    Scope& waiting = rt::the<Waiting>().scope;
    waiting.end();
    if (then) {  // there is somebody to show it with
      listen(waiting, EventDef::UI_UPDATE_PARTY_ACTOR_NUM, [&waiting, then] {
        if (g_partyManager->getNumActors() < 2) return;
        // Copied out first, because ending the scope may destroy this closure and its own copy.
        const auto call = then;
        waiting.end();
        call();
      });
    }
    enter();
  };
}

}  // namespace

std::function<void()> PartyTrial::room(std::function<void()> then) {
  return into([] { g_partyManager->enterParty({.enterType = rtppkg::ROOM_ENTER_TYPE_QUICK_ACTIVE}); },
              std::move(then));
}

std::function<void()> PartyTrial::masquerade(std::function<void()> then) {
  return into([] { g_party->quickJoin(rtppkg::ROOM_ENTER_TYPE_QUICK_ACTIVE, PartyRules::kMasquerade); },
              std::move(then));
}

}  // namespace velora
