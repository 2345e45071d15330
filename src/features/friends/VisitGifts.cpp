/*
 * Works out which gift a visit brings from two lists, today_ and ever_. The server's answer
 * replaces both, addVisit keeps them up to date in between, and the second timer empties today_
 * when the day changes.
 */
#include "features/friends/VisitGifts.h"

#include <algorithm>

#include "app/ClubReplies.h"
#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/TimeUtil.h"
#include "app/club.schema.h"
#include "features/friends/friends.schema.h"

namespace velora {

namespace {

const Hears told(&cspkg::CSClubRsp::friend_, &VisitGifts::onGetVisitInfo);

bool holds(const std::vector<std::uint32_t>& uins, std::uint32_t uin) {
  return std::ranges::find(uins, uin) != uins.end();
}

std::vector<std::uint32_t> numbers(const std::vector<wire::UInt64>& ids) {
  std::vector<std::uint32_t> uins;
  for (const auto& id : ids) uins.push_back(id.low());
  return uins;
}

}  // namespace

VisitGifts::VisitGifts() {
  listen(scope_, EventDef::CLIENT_SECOND_TIMER, [this] { onSecond(); });
}

VisitGifts::Gift VisitGifts::giftOf(std::uint32_t uin) const {
  const bool gives = uin != GDef::TECHER_MIREL && uin != InterfaceMgr::g_user->userid;
  if (!gives || !canGetBuddyGift() || holds(today_, uin)) return None;
  // Once ever_ is full, somebody never visited before counts as Again.
  return canGetNewGift() && !holds(ever_, uin) ? First : Again;
}

void VisitGifts::onGetVisitInfo(const cspkg::CSFriend& visits) {
  today_ = numbers(visits.visiteFriendsForOneDay);
  ever_ = numbers(visits.visitedFriends);
  day_ = TimeUtil::getServerTime();
  changed.send();
}

void VisitGifts::addVisit(std::uint32_t uin) {
  // Has to be asked before the lists grow, since afterwards the friend is in today_ and the answer
  // would be None.
  const Gift gift = giftOf(uin);
  if (gift == None) return;
  today_.push_back(uin);
  if (gift == First) ever_.push_back(uin);
  // A gift was still possible above, so this fires just once a day, with the thirtieth visit.
  if (!canGetBuddyGift()) fire(EventDef::BUDDY_GIFT_ALL);
  if (gift == First && !canGetNewGift()) fire(EventDef::BUDDY_NEW_ALL);
  changed.send();
}

void VisitGifts::onSecond() {
  const std::int64_t now = TimeUtil::getServerTime();
  // day_ moves on with each tick, even when nothing is cleared, so two neighbouring ticks are
  // compared.
  if (TimeUtil::isSameDaye(std::exchange(day_, now), now) || today_.empty()) return;
  today_.clear();
  changed.send();
}

}  // namespace velora
