/*
 * Fills in the tiers and party rooms of the entries in g_friendList. A renewed list starts all
 * three requests, because its new entries have bLoadVip and bLoadSylexVip unset. Tiers and party
 * rooms are asked of the server in groups, and tiersUnderWay_ and partiesUnderWay_ hold back a new
 * round until every group of the last one has come back, with or without an answer. Sylex tiers go
 * out through ExternalInterFaceProxy instead and return by the onLoadSylexVip callback. Values are
 * stored before the UI events fire, so listeners can read them.
 */
#include "features/friends/BuddyTiers.h"

#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/Platform.h"
#include "core/ExternalInterFaceProxy.h"
#include "features/friends/BuddyInfoCtrl.h"
#include "features/friends/friends.schema.h"

namespace velora {

using cspkg::CSFriendListCmd;
using cspkg::CSPkgBody;

namespace {

const JoinsGame<BuddyTiers> joins;

// Cuts the list into runs of at most kAtOnce: 101 numbers give calls with 50, 50 and 1. An empty
// list gives no call, so no request goes out.
template <class Call>
void inGroups(const std::vector<std::uint32_t>& uins, Call call) {
  for (auto first = uins.begin(); first != uins.end();) {
    const auto last =
        uins.end() - first > std::ptrdiff_t{BuddyTiers::kAtOnce} ? first + BuddyTiers::kAtOnce : uins.end();
    call(std::vector<std::uint32_t>(first, last));
    first = last;
  }
}

/// Of GameUser and BuddyInfo alike.
template <class Who>
void setTiers(Who& who, const std::vector<std::uint32_t>& tiers) {
  // One byte holds a tier: the level in the low four bits, luxury and year as flags above. 195 is
  // 0xC3, so level 3 with both flags set.
  constexpr std::uint32_t kLevel = 0x0F, kLuxury = 0x40, kYear = 0x80;
  enum { Vermo, Calix, Dunmar, Messages, kTiers };
  // A shorter list would be read past its end, so the fields stay as they were.
  if (tiers.size() < kTiers) return;
  who.nVermoVip = static_cast<int>(tiers[Vermo] & kLevel);
  who.nCalixVip = static_cast<int>(tiers[Calix] & kLevel);
  who.nDunmarVip = static_cast<int>(tiers[Dunmar] & kLevel);
  who.nVipKX = static_cast<int>(tiers[Messages] & kLevel);
  who.bCalixVipYear = (tiers[Calix] & kYear) != 0;
  who.bCalixLuxury = (tiers[Calix] & kLuxury) != 0;
  // Compiled only for a type that has nVipKXYear, as BuddyInfo does.
  if constexpr (requires { who.nVipKXYear; }) who.nVipKXYear = (tiers[Messages] & kYear) != 0;
}

}  // namespace

BuddyTiers::BuddyTiers() {
  ExternalInterFaceProxy::addCallback("onLoadSylexVip", &BuddyTiers::onLoadSylexVip);
  rt::the<BuddyInfoCtrl>().renewed.listen(scope_, [this] {
    sendGetVipInfo();
    sendGetFriendPartyInfo();
    sendGetSylexVipInfo();
  });
}

void BuddyTiers::sendGetVipInfo() {
  if (tiersUnderWay_ > 0) return;
  const GameUser& user = *InterfaceMgr::g_user;
  std::vector<std::uint32_t> uins;
  for (const auto& buddy : g_friendList->getBuddiesInfo()) {
    if (!buddy->bLoadVip) uins.push_back(buddy->uinKX);
  }
  // The player is normally an entry of the list too, and must not be asked for twice.
  const bool isIn = std::ranges::find(uins, user.userid) != uins.end();
  if (!user.bLoadVIP && !isIn) uins.push_back(user.userid);
  inGroups(uins, [this](std::vector<std::uint32_t> group) {
    // Counted per group, and taken back below even when the answer is null; otherwise the check at
    // the top would block later rounds.
    ++tiersUnderWay_;
    ask(scope_, &CSPkgBody::vipGift, &cspkg::CSVIPGiftUnion::queryVipInfoReq, {.friendUin = std::move(group)},
        &cspkg::CSVIPGiftUnion::queryVipInfoRsp, [this](const cspkg::CSVIPGiftQueryVipInfoRsp* tiers) {
          --tiersUnderWay_;
          if (tiers) take(*tiers);
        });
  });
}

void BuddyTiers::take(const cspkg::CSVIPGiftQueryVipInfoRsp& tiers) {
  GameUser& user = *InterfaceMgr::g_user;
  for (const auto& each : tiers.vipData) {
    if (each.friendUin == user.userid) {
      user.bLoadVIP = true;
      setTiers(user, each.vip);
      user.actType = tiers.vermoActGift;
      user.actCalixType = tiers.calixActGift;
      user.actKXVip = tiers.KXVIPActGift;
      for (const auto changed : {EventDef::UI_UPDATE_VERMO_ACT, EventDef::UI_UPDATE_CALIX_ACT,
                                 EventDef::UI_ACT_KXVIP_UPDATE, EventDef::UI_UPDATE_VIP}) {
        fire(changed);
      }
    }
    // No skip after the player's own part above: the same number may also have an entry in the
    // list. The entry is looked up only now, as the list may have been replaced since the request.
    const auto buddy = g_friendList->getBuddyInfo(each.friendUin);
    if (!buddy || buddy->bLoadVip) continue;
    buddy->bLoadVip = true;
    setTiers(*buddy, each.vip);
    fire(EventDef::UI_UPDATE_VIP);
  }
}

// Party rooms change, so there is no loaded flag and each round asks for everybody.
void BuddyTiers::sendGetFriendPartyInfo() {
  if (partiesUnderWay_ > 0) return;
  std::vector<std::uint32_t> uins;
  for (const auto& buddy : g_friendList->getBuddiesInfo()) uins.push_back(buddy->uinKX);
  inGroups(uins, [this](std::vector<std::uint32_t> group) {
    ++partiesUnderWay_;
    ask(scope_, &CSPkgBody::friendList, &CSFriendListCmd::getPartyInfoReq, {.friendUin = std::move(group)},
        &CSFriendListCmd::getPartyInfoRsp, [this](const cspkg::CSFriendGetPartyInfoRsp* parties) {
          --partiesUnderWay_;
          if (!parties) return;
          for (const auto& party : parties->friendPartyInfo) {
            if (const auto buddy = g_friendList->getBuddyInfo(party.uin))
              buddy->partyRoomId = party.ownerRoomId;
          }
          fire(EventDef::UI_UPDATE_PARTY_INFO);
        });
  });
}

void BuddyTiers::sendGetSylexVipInfo() {
  if (!Platform::checkPlatformVIP(GDef::VIP_SYLEX)) return;
  std::vector<std::uint32_t> uins;
  for (const auto& buddy : g_friendList->getBuddiesInfo()) {
    // Only the low half of hireByKX is compared, as userid has 32 bits.
    const bool isStaff = buddy->hireByKX.low() == InterfaceMgr::g_user->userid;
    if (isStaff && !buddy->bLoadSylexVip) uins.push_back(buddy->uinKX);
  }
  if (!uins.empty()) ExternalInterFaceProxy::call("getSylexVip", uins);
}

void BuddyTiers::onLoadSylexVip(const std::vector<SylexTier>& tiers) {
  for (const SylexTier& each : tiers) {
    const auto buddy = g_friendList->getBuddyInfo(each.uin);
    if (!buddy) continue;
    // Set even for a friend without the tier, so that sendGetSylexVipInfo doesn't ask for them
    // again.
    buddy->bLoadSylexVip = true;
    if (each.vip <= 0) continue;
    buddy->nSylexVip = each.level;
    fire(EventDef::UI_UPDATE_SYLEX_VIP, buddy);
  }
  // Marks the end of the answer, and comes even when no friend had a tier.
  fire(EventDef::UI_UPDATE_SYLEX_VIP, nullptr);
}

}  // namespace velora
