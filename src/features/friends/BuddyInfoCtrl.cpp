/*
 * Turns the server's two answers into one ordered vector of shared entries, then fills in the
 * names it lacks. load() sends both requests, onGetList() holds each answer in held_ until merge()
 * can build new entries from the pair, and merge() hands whoever has no name to askDetails().
 * Names wait in the queue nameless_, go out one batch at a time under the flag asking_, and end up
 * in details_, which outlives the entries. Between lists, timer and event handlers change the same
 * entries in place. Listeners may call back from inside an event, so asking_ is set before
 * BUDDY_INFO_LOADED goes out.
 */
#include "features/friends/BuddyInfoCtrl.h"

#include <algorithm>

#include "app/ClubReplies.h"
#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/MemberRights.h"
#include "app/StaffRules.h"
#include "app/TimeUtil.h"
#include "core/EventCenter.h"
#include "features/rooms/IPrivateRooms.h"
#include "runtime/Runtime.h"

namespace velora {

using cspkg::CSFriendListCmd;
using cspkg::CSPkgBody;

namespace {

const JoinsGame<BuddyInfoCtrl> joins(g_friendList);
const Hears entered(&BuddyInfoCtrl::sendGetAllInfo, Phase::Entered);

const IFriendList::Detail kOfficial{"Mirelle老师", "res/actor/mirelle.png"};

Ref<BuddyInfo> entryOf(const cspkg::CSFriendListSingleFriendBriefInfo& brief, BuddyInfo::Type type) {
  const auto entry = make<BuddyInfo>();
  entry->uinKX = brief.friendUin;
  entry->level = brief.friendClubLevel;
  entry->comfort = brief.friendClubComfort;
  entry->avatarID = brief.friendAvatar;
  entry->hireByKX = brief.hiredByUin;
  entry->startEmployTime = brief.startBeingHiredTime;
  entry->hot = brief.friendHot;
  entry->setName(brief.friendName);
  // An empty picture leaves urlPortrait as make() set it.
  if (!brief.friendHeadImg.empty()) entry->urlPortrait = brief.friendHeadImg;
  entry->nVipLv = brief.vipLevel;
  entry->gender = brief.gender;
  entry->buddyType = type;
  return entry;
}

}  // namespace

BuddyInfoCtrl::BuddyInfoCtrl() {
  listen(scope_, EventDef::CLIENT_SECOND_TIMER, [this] { onSecond(); });
  listen(scope_, EventDef::UI_UPDATE_COMFORT, [this] { onComfort(); });
  listen(scope_, EventDef::VIP_INFO_UPDATE, [this] {
    const Ref<BuddyInfo> mine = getMyInfo();
    const auto level = static_cast<std::uint32_t>(memberLevel());
    // The exchange stores the new level and yields the old one, so the screens hear only of a real
    // change.
    if (mine && std::exchange(mine->nVipLv, level) != level) changed.send();
  });
  listen(scope_, EventDef::UI_REFRESH_FRIENDS, [this] {
    nameless_.clear();
    constexpr std::uint32_t kAll = 1, kRefresh = 2;
    if (InterfaceMgr::g_partyState->isInParty()) return findAgain();
    sendGetList(Public, kRefresh);
    // The flag is still set when the private list came but the public one was lost; then the
    // public answer alone completes the pair. After a merge both flags are down and both lists are
    // asked for.
    if (!held_[Private].arrived) sendGetList(Private, kAll);  // it takes both to make the list anew
  });
}

// --- both lists ---

void BuddyInfoCtrl::sendGetAllInfo() {
  load();
  // A second call asks at once again but must not start a second timer beside the first.
  if (!refresh_.active()) {
    refresh_ = rt::Runtime::current().timers().every(scope_, kRefreshTime, [this] { load(); });
  }
}

void BuddyInfoCtrl::load() {
  // After a change of account the held lists belong to somebody else. Without dropping them, an
  // answer that brings no list would merge the former player's friends.
  if (std::exchange(userid_, InterfaceMgr::g_user->userid) != InterfaceMgr::g_user->userid) {
    held_[Public] = held_[Private] = {};
    vecBuddiesInfo_.clear();
    king_ = nullptr;
    isKingFriend_ = false;
    search_.reset();
  }
  // merge() gathers the nameless anew. asking_ stays as it is: a batch under way, or the pause
  // after one, still ends in code that sets it afresh.
  nameless_.clear();
  if (InterfaceMgr::g_partyState->isInParty()) return;
  constexpr std::uint32_t kAll = 1;
  sendGetList(Public, kAll);
  sendGetList(Private, kAll);
}

void BuddyInfoCtrl::sendGetList(Which which, std::uint32_t how) {
  const auto done = [this, which](const cspkg::CSFriendListBriefInfo* list, ServerReply::End end) {
    onGetList(which, list, end);
  };
  if (which == Public) {
    ask(scope_, &CSPkgBody::friendList, &CSFriendListCmd::getPubBriefReq, how,
        &CSFriendListCmd::getPubBfiefRsp, done);
  } else {
    ask(scope_, &CSPkgBody::friendList, &CSFriendListCmd::getPrivBriefReq, how,
        &CSFriendListCmd::getPrivBfiefRsp, done);
  }
}

void BuddyInfoCtrl::onGetList(Which which, const cspkg::CSFriendListBriefInfo* list, ServerReply::End end) {
  using End = ServerReply::End;
  // Only an empty list is worth the quick retry; with friends on the screen a failed request waits
  // for the next refresh.
  if (end != End::Answered && end != End::Cheater && vecBuddiesInfo_.empty()) findAgain();
  if (end == End::NotSent || end == End::Lost) return;
  held_[which].arrived = true;
  if (end == End::Cheater || end == End::Unreadable) return;
  // An answer can come without a list. It still counts as arrived, and the list held from before
  // goes into the next merge.
  if (list) held_[which].list = *list;
  if (held_[Public].arrived && held_[Private].arrived) {
    held_[Public].arrived = held_[Private].arrived = false;
    merge();
    changed.send();
    renewed.send();
  }
  g_privateRooms->createGuestFriend(which == Private);
}

// Both lists can fail at nearly the same time, and the pending timer then serves for both. It
// fires the refresh event, whose handler in the constructor does the asking, or comes back here
// during a party.
void BuddyInfoCtrl::findAgain() {
  if (again_.active()) return;
  again_ =
      rt::Runtime::current().timers().after(scope_, kFindAgain, [] { fire(EventDef::UI_REFRESH_FRIENDS); });
}

// --- one list ---

void BuddyInfoCtrl::merge() {
  vecBuddiesInfo_.clear();
  if (held_[Public].list) {
    bool isKing = true;
    for (const auto& brief : held_[Public].list->friendInfo) {
      const auto entry = entryOf(brief, BuddyInfo::TYPE_PUBLIC);
      // The king is kept out of the vector for now, so that any entry with his uin found below is
      // a further one, which shows that he is a friend too.
      if (std::exchange(isKing, false)) {
        king_ = entry;
      } else {
        vecBuddiesInfo_.push_back(entry);
      }
    }
  }
  if (held_[Private].list) {
    for (const auto& brief : held_[Private].list->friendInfo) {
      vecBuddiesInfo_.push_back(entryOf(brief, BuddyInfo::TYPE_PRIVATE));
    }
  }
  if (vecBuddiesInfo_.empty()) return;

  // Of somebody who is in both lists the private entry stays.
  std::ranges::sort(vecBuddiesInfo_, [](const auto& a, const auto& b) {
    // Equal uins become neighbours with the larger type in front, and unique() keeps the first of
    // each run. This order serves only to remove doubles; sortByComfort() replaces it.
    return a->uinKX != b->uinKX ? a->uinKX > b->uinKX : a->buddyType > b->buddyType;
  });
  const auto again = std::ranges::unique(vecBuddiesInfo_, {}, [](const auto& buddy) { return buddy->uinKX; });
  vecBuddiesInfo_.erase(again.begin(), again.end());
  if (king_) {
    const auto isKing = [this](const auto& buddy) { return buddy->uinKX == king_->uinKX; };
    if (std::erase_if(vecBuddiesInfo_, isKing) > 0) isKingFriend_ = true;
    vecBuddiesInfo_.insert(vecBuddiesInfo_.begin(), king_);
  }
  sortByComfort();
  // The king is at index 0 and the rank puts this uin ahead of all others, so index 1 is the place
  // to look. This must follow the sort.
  if (vecBuddiesInfo_.size() > 1 && vecBuddiesInfo_[1]->uinKX == GDef::TECHER_MIREL) {
    vecBuddiesInfo_[1]->setName(kOfficial.name);
    vecBuddiesInfo_[1]->urlPortrait = kOfficial.urlPortrait;
  }

  // Who had no name may have one by now.
  std::erase_if(details_, [](const auto& known) { return known.second.name.empty(); });
  std::vector<std::uint32_t> nameless;
  for (const auto& buddy : vecBuddiesInfo_) {
    // These are new entries, so names learned for the former ones have to be copied over from
    // details_.
    if (const auto known = details_.find(buddy->uinKX); known != details_.end() && !buddy->hasDetail()) {
      buddy->setName(known->second.name);
    }
    if (!buddy->hasDetail()) nameless.push_back(buddy->uinKX);
  }
  askDetails(nameless);
  if (InterfaceMgr::g_controller->state() == IController::NORMAL) fire(EventDef::GENERATOR_WORKER);
  fire(EventDef::BUDDY_INFO_LOADED);
}

/// Leaves the king in front.
void BuddyInfoCtrl::sortByComfort() {
  const bool isKingThere = !vecBuddiesInfo_.empty() && vecBuddiesInfo_.front() == king_;
  const auto first = vecBuddiesInfo_.begin() + (isKingThere ? 1 : 0);
  // Pairs compare the flag first: with comforts 1 for TECHER_MIREL, 70 and 30 for others, the
  // order is 1, 70, 30. Being stable, the sort leaves friends of equal comfort in their former
  // order.
  std::stable_sort(first, vecBuddiesInfo_.end(), [](const auto& a, const auto& b) {
    const auto rank = [](const BuddyInfo& buddy) {
      return std::pair(buddy.uinKX == GDef::TECHER_MIREL, buddy.comfort);
    };
    return rank(*a) > rank(*b);
  });
  for (int place = 0; const auto& buddy : vecBuddiesInfo_) buddy->seqNum = ++place;
}

Ref<BuddyInfo> BuddyInfoCtrl::getBuddyInfo(std::uint32_t uinKX) const {
  const auto found =
      std::ranges::find_if(vecBuddiesInfo_, [uinKX](const auto& buddy) { return buddy->uinKX == uinKX; });
  return found == vecBuddiesInfo_.end() ? nullptr : *found;
}

Ref<BuddyInfo> BuddyInfoCtrl::getMyInfo() const {
  return getBuddyInfo(InterfaceMgr::g_user->userid);
}

// --- search ---

bool BuddyInfoCtrl::searchFriends(const std::string& text) {
  // Before any search the last text counts as empty, so clearing an empty field does nothing and
  // sends no signal.
  if (text == (search_ ? search_->text : "")) return false;
  search_ = {.text = text, .found = {}};
  std::ranges::copy_if(vecBuddiesInfo_, std::back_inserter(search_->found),
                       [&](const auto& buddy) { return buddy->name().find(text) != std::string::npos; });
  changed.send();
  return true;
}

void BuddyInfoCtrl::resetFriends() {
  search_.reset();
  changed.send();
}

void BuddyInfoCtrl::delBuddyInfo(std::uint32_t uin) {
  std::erase_if(vecBuddiesInfo_, [uin](const auto& buddy) { return buddy->uinKX == uin; });
  resetFriends();
}

// --- names ---

IFriendList::Detail BuddyInfoCtrl::detailOf(std::uint32_t uin) const {
  // The fixed entry comes first, then a named friend on the list, then details_. An unknown uin
  // gives an empty Detail.
  if (uin == GDef::TECHER_MIREL) return kOfficial;
  if (const auto buddy = getBuddyInfo(uin); buddy && buddy->hasDetail()) {
    return {buddy->name(), buddy->urlPortrait};
  }
  const auto found = details_.find(uin);
  return found == details_.end() ? Detail{} : found->second;
}

void BuddyInfoCtrl::askDetails(const std::vector<std::uint32_t>& uins) {
  for (const std::uint32_t uin : uins) {
    const bool waits = std::ranges::find(nameless_, uin) != nameless_.end();
    // Being in details_ is enough, even with an empty picture. If only the picture counted, a
    // listener that asks on each BUDDY_INFO_LOADED would keep the requests going without end.
    const bool isKnown = details_.contains(uin) || !detailOf(uin).urlPortrait.empty();
    if (!waits && !isKnown) nameless_.push_back(uin);
  }
  // While asking_ is set, a batch or the pause after it is under way, and the new uins go out with
  // a later batch.
  if (!asking_) sendGetDetails();
}

void BuddyInfoCtrl::sendGetDetails() {
  asking_ = !nameless_.empty();
  if (!asking_) return;
  const std::size_t count = std::min<std::size_t>(nameless_.size(), DETAIL_NUM_PER_TIME);
  // The batch is copied but stays in the queue until the answer, so that askDetails() sees these
  // uins as waiting and doesn't add them twice. With 24 in the queue the batches are 10, 10 and 4.
  const std::vector<std::uint32_t> asked(nameless_.begin(), nameless_.begin() + static_cast<int>(count));
  ask(scope_, &CSPkgBody::friendList, &CSFriendListCmd::getMoreDetailReq, {.friendUin = asked},
      &CSFriendListCmd::getMoreDetailRsp,
      [this, asked](const cspkg::CSFriendListMoreDetailInfo* details) { onGetDetails(asked, details); });
}

void BuddyInfoCtrl::onGetDetails(const std::vector<std::uint32_t>& asked,
                                 const cspkg::CSFriendListMoreDetailInfo* details) {
  asking_ = false;
  if (!details) return nameless_.clear();  // until the lists come again
  // Removes all that were asked for, not just those answered. Otherwise a uin the server doesn't
  // know would stay at the front and be sent with each batch.
  std::erase_if(nameless_, [&](std::uint32_t uin) { return std::ranges::find(asked, uin) != asked.end(); });
  for (const auto& detail : details->friendInfo) {
    // An empty name in the answer must not wipe out one that is known by now from the list or an
    // earlier answer.
    const std::string name = detail.friendName.empty() ? detailOf(detail.friendUin).name : detail.friendName;
    details_[detail.friendUin] = {name, detail.friendHeadImg};
    if (const auto buddy = getBuddyInfo(detail.friendUin)) buddy->setName(name);
  }
  constexpr std::int64_t kPause = 200;
  asking_ = !nameless_.empty();  // before others hear of the names: they may ask for more
  if (asking_) rt::Runtime::current().timers().after(scope_, kPause, [this] { sendGetDetails(); });
  if (!details->friendInfo.empty()) fire(EventDef::BUDDY_INFO_LOADED);
  changed.send();
}

// --- what changes meanwhile ---

void BuddyInfoCtrl::onSecond() {
  const std::int64_t now = TimeUtil::getServerSeconds();
  bool anyFree = false;
  for (const auto& buddy : vecBuddiesInfo_) {
    // The term ends on the exact second: with 43200 s, a start 43200 s ago is over and one 43199 s
    // ago is not. The start is widened to signed, so one ahead of the server's clock gives a
    // negative difference and not a huge one.
    if (!buddy->isHired() || now - std::int64_t{buddy->startEmployTime} < StaffRules::kTerm) continue;
    buddy->hireByKX = {};
    anyFree = true;
  }
  if (anyFree) changed.send();
}

void BuddyInfoCtrl::onComfort() {
  const auto own = getMyInfo();
  const auto comfort = static_cast<std::uint32_t>(InterfaceMgr::g_user->clubComfort);
  // There is no own entry until a list has brought one. An unchanged comfort needs no new sort.
  if (!own || own->comfort == comfort) return;
  own->comfort = comfort;
  sortByComfort();
}

}  // namespace velora
