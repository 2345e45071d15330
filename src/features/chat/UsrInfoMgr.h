#pragma once

// Who the people of the chat are. The chat server knows them by number only; the game server tells the rest.
//
//   profiles.reqUsrInfo({uin});                                  // and ON_GET_SHAKE_USER brings it
//   if (const ShakeUsrInfo* known = profiles.getUsrInfo(uin)) show(*known);
//
// What is known can be shown at once, and is asked for anew all the same: people change rooms and pictures.

#include <map>
#include <set>
#include <vector>

#include "base/Scope.h"
#include "features/chat/ShakeUsrInfo.h"
#include "features/chat/profiles.schema.h"

namespace velora {

class UsrInfoMgr {
 public:
  /// None for somebody of whom nothing has been heard.
  const ShakeUsrInfo* getUsrInfo(std::uint32_t uin) const;
  /// The same for who has to be shown now: somebody unknown goes by the account number.
  ShakeUsrInfo shown(std::uint32_t uin) const;
  /// As it was kept with a talk. It counts until the server has told a newer one.
  void saveUsrInfo(const ShakeUsrInfo& info) { known_.emplace(info.uin, info); }
  /// Each is told by ON_GET_SHAKE_USER. Who can't be had after two requests, and was not known, goes by the
  /// account number.
  void reqUsrInfo(const std::vector<std::uint32_t>& uins);

  /// Finds out which parties these people give, 50 at most. UI_UPDATE_PARTY_INFO tells that it is known.
  void sendGetFriendPartyInfo(const std::vector<std::uint32_t>& uins);

  static ShakeUsrInfo from(const cspkg::CSShaker& told);

 private:
  void request(const std::vector<std::uint32_t>& uins, bool again);
  void take(const ShakeUsrInfo& info);

  std::map<std::uint32_t, ShakeUsrInfo> known_;
  std::set<std::uint32_t> asked_;  // and not answered yet
  Scope scope_;
};

}  // namespace velora
