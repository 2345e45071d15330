/*
 * Gathers profiles from the server and keeps them in known_ by account. reqUsrInfo marks accounts
 * in asked_ and sends them in small groups; request hears the answer and tries once more for those
 * left out; take ends the asking, stores the profile and fires it. Room numbers also come by a
 * request of their own, for people already known.
 */
#include "features/chat/UsrInfoMgr.h"

#include "app/EventDef.h"
#include "app/GameServer.h"
#include "core/EventCenter.h"
#include "features/friends/codes.schema.h"
#include "features/friends/friends.schema.h"
#include "features/party/own-party.schema.h"
#include "shell/GameUtil.h"

namespace velora {

using cspkg::CSFriendListCmd;

const ShakeUsrInfo* UsrInfoMgr::getUsrInfo(std::uint32_t uin) const {
  const auto found = known_.find(uin);
  return found == known_.end() ? nullptr : &found->second;
}

ShakeUsrInfo UsrInfoMgr::shown(std::uint32_t uin) const {
  const ShakeUsrInfo* known = getUsrInfo(uin);
  return known ? *known : ShakeUsrInfo{.uin = uin, .name = std::to_string(uin)};
}

void UsrInfoMgr::reqUsrInfo(const std::vector<std::uint32_t>& uins) {
  constexpr std::size_t kMost = 3;  // in one request
  std::vector<std::uint32_t> group;
  for (const std::uint32_t uin : uins) {
    // Passes over accounts that are under way, also when one stands twice in the list. Seven new
    // ones go out as 3, 3 and 1. Profiles already known are asked for again.
    if (!asked_.insert(uin).second) continue;
    group.push_back(uin);
    if (group.size() == kMost) request(std::exchange(group, {}), false);
  }
  if (!group.empty()) request(group, false);
}

void UsrInfoMgr::request(const std::vector<std::uint32_t>& uins, bool again) {
  ask(scope_, &cspkg::CSPkgBody::friendList, &CSFriendListCmd::getShakersInfoReq, {.uin = uins},
      &CSFriendListCmd::getShakersInfoRsp, [this, uins, again](const cspkg::CSGetShakersInfoRsp* told) {
        if (told) {
          for (const cspkg::CSShaker& each : told->shakers) take(from(each));
        }
        std::vector<std::uint32_t> missing;
        // Whoever is still in asked_ was not in the answer, or none came. If 12 is left out of 11,
        // 12 and 13, it alone is asked for again; if that fails, too, it is taken as it was known,
        // or with "12" as its name, and so leaves asked_ and can be requested later.
        std::ranges::copy_if(uins, std::back_inserter(missing),
                             [this](std::uint32_t uin) { return asked_.contains(uin); });
        if (missing.empty()) return;
        if (!again) return request(missing, true);
        for (const std::uint32_t uin : missing) take(shown(uin));
      });
}

void UsrInfoMgr::take(const ShakeUsrInfo& info) {
  asked_.erase(info.uin);
  // Stored before the event, because a listener such as the shake's result reads it from here.
  known_[info.uin] = info;
  fire(EventDef::ON_GET_SHAKE_USER, info);
}

void UsrInfoMgr::sendGetFriendPartyInfo(const std::vector<std::uint32_t>& uins) {
  if (uins.empty()) return;
  ask(scope_, &cspkg::CSPkgBody::friendList, &CSFriendListCmd::getPartyInfoReq, {.friendUin = uins},
      &CSFriendListCmd::getPartyInfoRsp, [this](const cspkg::CSFriendGetPartyInfoRsp* parties) {
        if (!parties) return;
        for (const auto& party : parties->friendPartyInfo) {
          // Rooms of people without a profile are dropped; the event comes once for the whole
          // answer.
          if (const auto known = known_.find(party.uin); known != known_.end())
            known->second.roomID = party.ownerRoomId;
        }
        fire(EventDef::UI_UPDATE_PARTY_INFO);
      });
}

ShakeUsrInfo UsrInfoMgr::from(const cspkg::CSShaker& told) {
  constexpr std::uint32_t kLevel = 15, kLuxury = 64;
  // A list that is too short counts as 0. An entry of 67 gives the level 67 & 15 = 3, and 67 & 64
  // = 64 means luxury.
  const auto tier = [&](std::size_t i) { return i < told.VIPInfo.size() ? told.VIPInfo[i] : 0; };
  return {.uin = told.uin,
          .name = told.hasChangedPartyNickName ? told.name : std::to_string(told.uin),
          .gender = told.gender,
          .birthYear = told.birthday.year,
          .birthMonth = told.birthday.month,
          .birthDay = told.birthday.day,
          .city = GameUtil::getCityName(told.location.province, told.location.city),
          .signature = told.signature,
          .charmLv = told.charmLv,
          .vipLv = told.vipLv,
          .vermoLv = tier(0) & kLevel,
          .calixLv = tier(1) & kLevel,
          .dunmarLv = tier(2) & kLevel,
          .kxLv = tier(3) & kLevel,
          .isCalixLuxury = (tier(1) & kLuxury) != 0,
          .headIcon = told.headImgURL.empty() ? ShakeUsrInfo().headIcon : told.headImgURL,
          .photo = told.isHasPic ? told.photoURL : "",
          .avatarID = told.isHasPic ? 0 : told.avatarId,
          .roomID = told.roomId};
}

}  // namespace velora
