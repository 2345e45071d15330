#include "shell/Act.h"

#include "app/ClubReplies.h"
#include "app/GameManager.h"
#include "app/InterfaceMgr.h"
#include "shell/MsgBox.h"

namespace velora {

namespace {

/// Said instead of "try again" where the server may have done it: who did as told would pay twice. A result
/// is promised only where it will be found out.
constexpr const char *kNoAnswer = "服务器没有回答。", *kWillShow = "服务器没有回答，结果稍后就会显示。";

/// Whether there is something of which nobody knows if it was done.
struct Doubt {
  Doubt() {
    rt::the<ClubReplies>().owned.listen(scope, [this](const auto&) { exists = false; });
  }
  bool exists = false;
  Scope scope;
};

void say(const AnyDeed& deed, const char* text) {
  if (deed.aloud) MsgBox::ShowMsgBox(text);
}

void finish(const AnyDeed& deed, bool done) {
  if (deed.busy) deed.busy->set(false);
  if (deed.over) deed.over(done);
}

}  // namespace

bool mayAct(Scope& scope, const AnyDeed& deed) {
  if (deed.busy && *deed.busy) {
    say(deed, kStillBusy);
    return false;
  }
  if (deed.busy) deed.busy->set(true);
  if (!rt::the<Doubt>().exists) return true;
  InterfaceMgr::g_client->askOwned(scope, [deed](const cspkg::CSClubRsp* club) {
    if (deed.busy) deed.busy->set(false);
    say(deed, club ? "已重新连上服务器，请再试一次。" : kNoServer);
  });
  return false;
}

void endDeed(Scope& scope, const AnyDeed& deed, ServerReply::End end, bool taken, wire::Said said) {
  using End = ServerReply::End;
  if (taken) return finish(deed, true);
  const auto readAnew = [&](std::function<void(bool)> done) {
    if (deed.read) return deed.read(scope.guard(std::move(done)));
    InterfaceMgr::g_client->askOwned(
        scope, [done = std::move(done)](const cspkg::CSClubRsp* club) { done(club != nullptr); });
  };
  if (mayBeDone(end)) {
    return readAnew([deed](bool read) {
      if (!read && !deed.read) rt::the<Doubt>().exists = true;
      const bool done = read && deed.isDone && deed.isDone();
      if (!done) say(deed, !deed.isDone ? kNoAnswer : read ? kNoServer : kWillShow);
      finish(deed, done);
    });
  }
  if (end == End::NotSent) say(deed, kNoServer);
  if (end == End::NotSent || end == End::Cheater) return finish(deed, false);
  const Obstacle reason = deed.refused ? deed.refused.of(said) : Obstacle{.text = kTryAgain};
  if (!reason) return finish(deed, true);
  if (reason.text == kTryAgain) {
    say(deed, kTryAgain);  // in passing: a box would cover what new players are shown
  } else if (deed.aloud) {
    reason.tell();
  }
  if (reason.lacks == Obstacle::Nothing && !reason.isNews) return finish(deed, false);
  readAnew([deed](bool) { finish(deed, false); });
}

}  // namespace velora
