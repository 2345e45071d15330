/*
 * Tells the player that a request came to nothing, and first reads the ties anew where its fate is
 * unknown.
 */
#include "features/friends/close/NoAnswer.h"

#include "app/GameManager.h"
#include "app/club.schema.h"
#include "features/friends/close/CloseFriendsMgr.h"
#include "runtime/Runtime.h"
#include "shell/Act.h"

namespace velora {

void tellNoAnswer(Scope& scope, ServerReply::End end) {
  using End = ServerReply::End;
  if (end == End::Cheater) return;  // has been told
  if (end == End::Answered || end == End::Failed) return InterfaceMgr::g_boxes->showUIOK("操作失败");
  const auto again = [] { InterfaceMgr::g_boxes->showUIOK(kNoServer); };
  // Nothing has left the client, so the server's state is unchanged and needs no reading.
  if (end == End::NotSent) return again();
  InterfaceMgr::g_client->askOwned(scope, [again](const cspkg::CSClubRsp* club) {
    if (club) {
      rt::the<CloseFriendsMgr>().initCloseFriends(club->dearFriendInfo);
      rt::the<CloseFriendsMgr>().addDetails();
    }
    // Said even when the reading fails too.
    again();
  });
}

}  // namespace velora
