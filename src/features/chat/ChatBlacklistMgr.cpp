/*
 * Replaces the held list with the one the server tells; going through addToBlackList() drops
 * repeated uins.
 */
#include "features/chat/ChatBlacklistMgr.h"

#include "app/ClubReplies.h"
#include "app/club.schema.h"

namespace velora {

namespace {

const Hears told(&cspkg::CSClubRsp::backList, &ChatBlacklistMgr::initList);

}  // namespace

void ChatBlacklistMgr::initList(const cspkg::CSBlackList& told) {
  blackList_.clear();
  for (const std::uint32_t uin : told.uin) addToBlackList(uin);
}

}  // namespace velora
